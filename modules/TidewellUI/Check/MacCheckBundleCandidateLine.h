#pragma once

#include <functional>
#include <map>

#include "CleanerCore/Scan/DeviceBackupDescription.h"
#include "TidewellUI/Check/MacCheckFindings.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// What a row says of one candidate.
struct MacCheckBundleCandidateLine {
  std::string id = {};
  std::string title = {};
  /// Such as the date of a backup: it's never cut.
  std::optional<std::string> trailingTitle = {};
  std::optional<std::string> note = {};
  std::string sizeText = {};
  std::string path = {};
  bool isOn = false;

  bool operator==(const MacCheckBundleCandidateLine&) const = default;
};

/// The lines of a page. Of thousands, only those that somebody sees are ever made.
struct MacCheckBundleCandidateLines {
  size_t count = 0;
  std::function<std::string(size_t)> idAt = {};
  std::function<MacCheckBundleCandidateLine(size_t)> lineAt = {};

  /// Those of a group in the result.
  static MacCheckBundleCandidateLines of(std::shared_ptr<const MacCheckFindings> findings,
                                         MacCheckBundle bundle, std::set<std::string> selection,
                                         TidewellCopy copy);
  static MacCheckBundleCandidateLines of(std::vector<MacCheckBundleCandidateLine> lines);
};

/// Device files are called after their devices. `descriptions` has what is known of those, by candidate.
std::vector<MacCheckBundleCandidateLine> deviceFileLines(
    MacDeviceFileKind kind, const ScanReport& report,
    const std::map<std::string, DeviceBackupDescription>& descriptions,
    const std::set<std::string>& selection, const TidewellCopy& copy);
