#include "CleanerCore/Insights/FreedBytes.h"

#include "foundation/Numbers.h"

void FreedBytes::add(const FileInsight& file) {
  if (!file.isSingleLinked()) {
    const auto& identity = file.resourceIdentity;
    if (!identity || !identity->systemNumber || !identity->systemFileNumber) return;
    const std::int64_t names = ++names_[{*identity->systemNumber, *identity->systemFileNumber}];
    if (names != file.linkCount) return;
  }
  total_ = saturatingSum(total_, file.sizeBytes);
}
