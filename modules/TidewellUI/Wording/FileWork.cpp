#include "TidewellUI/Wording/FileWork.h"

#include "TidewellUI/Wording/SkippedItemTexts.h"

std::string awaitedPlaceText(const Path& place, const TidewellCopy& copy) {
  return copy.text("{}의 응답을 기다리는 중…", "Waiting for {} to answer…", tildeAbbreviatedPath(place));
}

std::string comparingCopiesText(const TidewellCopy& copy) {
  return copy.text("사본이 남는지 확인하는 중…", "Making sure that a copy stays…");
}

std::string fileWorkText(FileWork running, const TidewellCopy& copy) {
  switch (running) {
    case FileWork::check:
      return copy.text("점검하는 중…", "Checking…");
    case FileWork::move:
      return copy.movingToTrashText();
    case FileWork::restore:
      return copy.restoringFromTrashText();
    case FileWork::purge:
      return copy.text("휴지통에서 지우는 중…", "Deleting from the Trash…");
    case FileWork::dailyCleanup:
      return copy.text("자동 비우기가 도는 중…", "Automatic cleanup is running…");
  }
  return {};
}
