/*
 * Supplies the one text that asks the user to install Pebblo or copy it somewhere lasting.
 */
#include "TidewellUI/Wording/PlaceTexts.h"

std::string passingPlaceText(const TidewellCopy& copy) {
  return copy.text(
      "Pebblo가 곧 사라질 위치에서 실행 중이에요. 설치하거나 계속 남는 폴더로 복사한 뒤 거기서 열어 주세요.",
      "Pebblo is running from a temporary place. Install it, or copy it to a folder that stays, and open it "
      "from there.");
}
