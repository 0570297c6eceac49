#include "TidewellUI/Session/ScopedFolderAccess.h"

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Session/MacDistributionRuntime.h"

ScopedFolderAccess::ScopedFolderAccess(const std::vector<ResolvedCustomScanFolder>& customFolders,
                                       const std::optional<ResolvedHomeAccessBookmark>& homeAccess) {
  using namespace StorageScannerSkipReason;
  for (const ResolvedCustomScanFolder& folder : customFolders) open(folder.url, customFolderAccessRefused);
  if (homeAccess) open(homeAccess->grantedURL, homeFolderAccessRefused);
}

ScopedFolderAccess::~ScopedFolderAccess() {
  while (!held_.empty()) held_.pop_back();
}

void ScopedFolderAccess::open(const Path& folder, const FixedReason& reasonWhenRefused) {
  if (auto access = ScopedAccess::start(folder)) {
    held_.push_back(*std::move(access));
  } else if (MacDistributionRuntime::isSandboxed()) {
    refused_.push_back(SkippedItem::make(folder, reasonWhenRefused));
  }
}

FolderRefusals::FolderRefusals(const std::vector<SkippedItem>& refused) {
  for (const SkippedItem& item : refused) reasons_[item.url.standardized()] = {item.cause, item.reason};
}

const ItemReason* FolderRefusals::reason(const Path& item) const {
  if (reasons_.empty()) return nullptr;
  for (Path place = item.standardized();; place = place.parent()) {
    if (const auto found = reasons_.find(place); found != reasons_.end()) return &found->second;
    if (place == place.parent()) return nullptr;
  }
}
