#pragma once

#include <memory>
#include <set>
#include <string>

#include "TidewellUI/Check/MacCheckBundleProjection.h"

struct MacStorageInsightReport;

/// The reports of a check, sorted into what people see. That takes its time and holds for as long as the
/// reports do; a tick then only adds up sizes.
class MacCheckFindings {
 public:
  /// `insights` only counts while this is made.
  MacCheckFindings(std::shared_ptr<const ScanReport> report, const MacStorageInsightReport* insights,
                   MacAppCacheLookState appCacheLookState);

  MacCheckBundleProjection projection(const std::set<std::string>& selection) const;

  /// Those of a group, in the order of its page. The caches of other apps are none before anybody has looked.
  const MacCheckCandidates& candidates(MacCheckBundle bundle) const;
  /// Those of all groups: what can be moved from the result itself.
  MacCheckCandidates candidates() const;

  /// What the result says of a group, with nothing chosen.
  std::optional<MacCheckBundleRow> row(MacCheckBundle bundle) const;

  const ScanReport& report() const { return *report_; }

 private:
  std::optional<MacCheckBundleRow> uncheckedRow(MacCheckBundle bundle) const;
  bool isFoundBytesLowerBound() const;

  std::shared_ptr<const ScanReport> report_;
  MacAppCacheLookState appCacheLookState_;
  std::vector<MacCheckCandidates> candidates_;  ///< Of each group, in their order.
  MacCheckBundleProjection unchecked_;          ///< With nothing chosen.
};
