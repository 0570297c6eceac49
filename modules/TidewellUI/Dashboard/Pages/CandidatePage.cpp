#include "TidewellUI/Dashboard/Pages/CandidatePage.h"

#include "TidewellUI/Check/MacCheckBundleDetailView.h"
#include "TidewellUI/Dashboard/Pages/RevealNotice.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/CustomFolderPanel.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "TidewellUI/Page/FolderAccessPanels.h"
#include "TidewellUI/Page/MacCheckBackButton.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/ProgressViews.h"
#include "TidewellUI/Page/ScanEmptyStates.h"
#include "TidewellUI/Review/CustomFoldersPage.h"
#include "TidewellUI/Session/StoragePermissionAdvisor.h"
#include "views/Views.h"

namespace {

/// What a page is made from, and what it does.
class Page {
 public:
  Page(MacDashboard& dashboard, const MacCheckDetailRoute& route, const TidewellCopy& copy)
      : dashboard_(dashboard), route_(route), copy_(copy) {}

  View content() const {
    using Phase = CleanerViewModel::Phase;
    const auto stop = [cleaner = dashboard_.models.cleanerViewModel] { cleaner->cancel(); };
    switch (*cleaner().phase) {
      case Phase::idle:
        return withWayBack(readyToScan());
      case Phase::scanning:
        return withWayBack(
            ScanProgressView{*cleaner().scanProgress, copy_.scanningDefaultLocationsText(), copy_, stop});
      case Phase::cleaning:
        return withWayBack(OperationProgressView{copy_.movingToTrashText(), copy_, stop});
      case Phase::restoring:
        return withWayBack(OperationProgressView{copy_.restoringFromTrashText(), copy_, stop});
      case Phase::ready:
      case Phase::finished:
        return result();
    }
    return {};
  }

 private:
  CleanerViewModel& cleaner() const { return *dashboard_.models.cleanerViewModel; }
  const ScanReport& report() const { return **cleaner().report; }
  bool isFree() const { return !cleaner().isBusy(); }
  bool canScan() const {
    return isFree()
           && dashboard_.checkFlow->checkAccessRequirement() != MacCheckAccessRequirement::homeFolder;
  }
  std::function<void()> back() const {
    return [coordinator = dashboard_.models.coordinator] { coordinator->closeCheckDetail(); };
  }
  std::function<void()> scan() const {
    return [flow = dashboard_.checkFlow] { flow->startCleanupScan(); };
  }
  /// To the skipped items and their reasons.
  std::function<void()> openRecords() const {
    return [coordinator = dashboard_.models.coordinator] {
      coordinator->select(MacDashboardSection::reviewEvidence);
    };
  }
  /// For what has no back button of its own.
  View withWayBack(View page) const {
    return vstack({.alignment = Alignment::leading, .spacing = 6}, MacCheckBackButton{copy_, back()},
                  std::move(page));
  }

  View readyToScan() const;
  View result() const;
  View nothingFound() const;
  View choices() const;
  View status() const;

  MacCheckCandidates candidates() const;
  MacCheckBundleDetailActions actions() const;

  MacDashboard& dashboard_;
  const MacCheckDetailRoute& route_;
  const TidewellCopy& copy_;
};

View Page::readyToScan() const {
  return EmptyStateCard{
      .glyph = TidewellGlyph::magnifier,
      .title = copy_.text("스캔 준비 완료", "Ready to scan"),
      .message = copy_.text("정리할 항목과 예상 용량, 카테고리별 사용량을 확인하려면 스캔을 시작하세요. 모든 "
                            "항목은 휴지통으로 먼저 "
                            "이동하며, 여유 공간은 사용자가 휴지통을 비운 뒤 반영됩니다.",
                            "Start a scan to see cleanup candidates, reclaimable space, and per-category "
                            "usage. All items move to "
                            "Trash first, and free space is reflected after you empty Trash."),
      .actions = button(copy_.text("스캔 시작", "Scan now"), scan())
                 | buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary}) | disabled(!isFree())};
}

View Page::result() const {
  const std::int64_t blocked =
      std::ssize(StoragePermissionAdvisor::permissionBlockedItems(report().skippedItems));
  if (report().candidates.empty() && blocked > 0)
    return withWayBack(SkippedItemsEmptyState{
        .skippedCount = blocked, .copy = copy_, .onReview = openRecords(), .onScanAgain = scan()});
  if (report().candidates.empty()) return withWayBack(nothingFound());
  return vstack({.spacing = 8},
                when(blocked > 0,
                     [&] {
                       return PermissionSkippedItemsPanel{.skippedCount = blocked,
                                                          .copy = copy_,
                                                          .onReview = openRecords(),
                                                          .onScanAgain = scan(),
                                                          .canScanAgain = canScan()};
                     }),
                choices());
}

View Page::nothingFound() const {
  const auto& folders = dashboard_.models.customFolderStore;
  const auto openScope = [&dashboard = dashboard_] {
    dashboard.openSettings(MacSettingsCategory::scanScope);
  };
  return vstack({},
                NoCandidatesEmptyState{.copy = copy_,
                                       .onAdjustScope = openScope,
                                       .onAddFolder =
                                           [folders, copy = copy_, scan = scan()] {
                                             if (folders->addFolders(chooseCustomScanFolders(copy))) scan();
                                           },
                                       .canAddFolder = isFree()},
                MessageLines{.error = *folders->lastErrorMessage});
}

View Page::choices() const {
  const bool canMove = isFree() && !dashboard_.models.trash->isRunInProgress();
  if (route_ == MacCheckDetailRoute(MacCheckDetailPage::customFolders))
    return CustomFoldersPage{.report = *cleaner().report,
                             .selectedIDs = *cleaner().selectedIDs,
                             .actions = actions(),
                             .copy = copy_,
                             .isSelectionEnabled = isFree(),
                             .isMoveEnabled = canMove,
                             .status = status()};

  using Facts = MacCheckBundleDetailFacts;
  const auto* kind = std::get_if<MacDeviceFileKind>(&route_);
  Facts facts =
      kind
          ? Facts::of(report(), *kind, *cleaner().deviceBackupDescriptions, *cleaner().selectedIDs, copy_)
          : Facts::of(dashboard_.findings(), std::get<MacCheckBundle>(route_), *cleaner().selectedIDs, copy_);
  facts.isSelectionEnabled = isFree();
  facts.isMoveEnabled = canMove;
  return MacCheckBundleDetailView{std::move(facts), actions(), copy_, status()};
}

View Page::status() const {
  return vstack({.alignment = Alignment::leading},
                MessageLines{*cleaner().noticeMessage, *cleaner().errorMessage,
                             dashboard_.models.cleanupRecordNotice(copy_)},
                RevealNotice{dashboard_.state, copy_});
}

MacCheckCandidates Page::candidates() const {
  if (const auto* bundle = std::get_if<MacCheckBundle>(&route_))
    return dashboard_.findings()->candidates(*bundle);
  if (const auto* kind = std::get_if<MacDeviceFileKind>(&route_))
    return deviceFileCandidates(*kind, report());
  return customFolderCandidates(report());
}

MacCheckBundleDetailActions Page::actions() const {
  std::vector<std::string> ids;
  for (const CleanupCandidate* candidate : candidates()) ids.push_back(candidate->id);
  const auto cleaner = dashboard_.models.cleanerViewModel;
  return {.onBack = back(),
          .onToggleAll = [=] { cleaner->toggleSelection(ids); },
          .onMove =
              [=, &moves = dashboard_.moves] {
                moves.requestMoveToTrash(cleaner->selectionSnapshot({ids.begin(), ids.end()}));
              },
          .candidate = {.onToggle =
                            [=](const std::string& id) {
                              cleaner->setSelected(id, !cleaner->selectedIDs->contains(id));
                            },
                        .onReveal =
                            [=, &reveals = dashboard_.reveals](const std::string& id) {
                              if (const CleanupCandidate* candidate = cleaner->candidate(id))
                                reveals.reveal(candidate->url);
                            },
                        .ignoreDurations =
                            [=](const std::string& id) {
                              const CleanupCandidate* candidate = cleaner->candidate(id);
                              return candidate ? ignoreDurationOptions(*candidate)
                                               : std::vector<CleanupIgnoreDuration>();
                            },
                        .onIgnore =
                            [=](const std::string& id, CleanupIgnoreDuration duration) {
                              cleaner->ignoreCandidate(id, duration);
                            }}};
}

}  // namespace

View CandidatePage::body(ViewContext& context) const {
  context.observe(*dashboard->models.cleanerViewModel);
  context.observe(*dashboard->models.trash);
  context.observe(*dashboard->models.customFolderStore);
  context.observe(*dashboard->state);
  return Page(*dashboard, route, copy).content();
}
