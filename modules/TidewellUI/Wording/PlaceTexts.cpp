#include "TidewellUI/Wording/PlaceTexts.h"

std::string passingPlaceText(const TidewellCopy& copy) {
  return copy.text("연결하려면 앱을 응용 프로그램 폴더로 옮긴 뒤 다시 열어 주세요.",
                   "To connect, move the app to the Applications folder and open it again.");
}
