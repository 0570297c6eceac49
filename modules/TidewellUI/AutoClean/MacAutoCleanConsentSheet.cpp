#include "TidewellUI/AutoClean/MacAutoCleanConsentSheet.h"

#include "TidewellUI/AutoClean/AutoCleanTexts.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/ConsentSheet.h"
#include "views/Views.h"

namespace {

/// From what holds for every cleanup to what this way of doing it brings with it.
std::vector<MacAutoCleanLimit> limitsOf(AutoCleanDisposal disposal) {
  using enum MacAutoCleanLimit;
  std::vector<MacAutoCleanLimit> limits = {runsOnlyWhileAppIsOpen, staleMeansNotRebuilt,
                                           choosesByNameAndGitIgnore};
  if (disposal == AutoCleanDisposal::deleteImmediately) {
    limits.insert(limits.end(), {immediateDeleteCannotBeUndone, deletedSizeMayExceedSpaceGained});
  } else {
    limits.insert(limits.end(), {trashNeedsEmptyingForSpace, deletedSizeMayExceedSpaceGained,
                                 restoreFromTrashWithinRetention, emptyingNeedsTrashAccess});
  }
  return limits;
}

View lineText(const std::string& line) {
  return text(line);
}

}  // namespace

View MacAutoCleanConsentSheet::body(ViewContext& context) const {
  // Without anything to clean up, no sizes are shown.
  const View sizesNote = when(!asked.preview.countByKind.empty(), [&] {
    return text(copy.text(
               "크기는 저장 공간을 나눠 쓰는 파일도 따로 세므로 실제로 생기는 공간은 더 작을 수 있어요.",
               "Sizes count files that share storage separately, so the space actually gained can be "
               "smaller."))
           | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText);
  });
  const View content =
      group(text(ruleSummary(asked.config, copy)),
            text(copy.text(
                "켠 날에는 치우지 않아요. 내일부터 정한 시각에 확인해요. 그 시각에 앱이 닫혀 있었다면 "
                "다음에 열렸을 때 한 번 확인해요.",
                "Nothing is cleaned on the day you turn it on. Checks start tomorrow at the set time. If "
                "the app is closed at that time, it checks once when it is next open.")),
            ConsentSection{copy.text("지금 확인한다면", "If it checked now"),
                           group(forEach(previewLines(asked, copy), lineText),
                                 forEach(detailLines(asked.preview, copy), lineText), sizesNote)},
            ConsentSection{copy.text("자동 비우기의 한계", "Limits of automatic cleanup"),
                           forEach(limitsOf(asked.config.disposal),
                                   [&](MacAutoCleanLimit limit) { return text(limitText(limit, copy)); })});
  return ConsentSheet{.title = copy.text("자동 비우기를 켤까요?", "Turn on automatic cleanup?"),
                      .content = content,
                      .confirmTitle = copy.text("켜기", "Turn on"),
                      .onConfirm = onConfirm,
                      .onCancel = onCancel};
}
