#include "TidewellUI/Session/TidewellLaunchScanProbe.h"

#include <cstdlib>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Log.h"
#include "foundation/Record.h"

namespace {

std::optional<Path> absolutePath(const char* variable) {
  const char* value = std::getenv(variable);
  return value && *value == '/' ? std::optional(Path(value)) : std::nullopt;
}

bool isFolder(const Path& path) {
  const auto status = FileStatus::followingLinks(path);
  return status && status->isFolder();
}

}  // namespace

std::optional<TidewellLaunchScanProbe::Configuration> TidewellLaunchScanProbe::configuration() {
  const auto root = absolutePath(rootVariable), report = absolutePath(reportVariable);
  if (!root || !report || !isFolder(*root) || !isFolder(report->parent())) return std::nullopt;
  const Configuration found = {root->standardized(), report->standardized()};
  const std::string name(found.reportURL.name());
  const bool isGoodName = name.ends_with(".json") && !name.starts_with('.');
  if (!isGoodName || found.reportURL.parent() != found.root.parent()) return std::nullopt;
  return found;
}

TidewellLaunchScanProbe::Report TidewellLaunchScanProbe::Report::of(const CleanerViewModel& session,
                                                                    const Configuration& configuration) {
  const bool isReady = *session.phase == CleanerViewModel::Phase::ready;
  return {.didCompleteScan = isReady && !*session.lastScanWasCancelled,
          .candidateCount = std::ssize((*session.report)->candidates),
          .scannedRootPath = configuration.root.display(),
          .skippedItemCount = std::ssize((*session.report)->skippedItems),
          .observedPhase = std::string(rawValue(*session.phase)),
          .wasCancelled = *session.lastScanWasCancelled};
}

std::expected<void, FileError> TidewellLaunchScanProbe::Report::write(const Path& file) const {
  return files::writeNew(file, toJson(*this).write({.pretty = true}).value());
}

Task TidewellLaunchScanProbe::run(std::shared_ptr<CleanerViewModel> session, Configuration configuration) {
  co_await Task::sleep(1.5);
  session->startScan(
      {.homeDirectory = configuration.root, .scope = ScanScope::standard, .includesAppCaches = false});
  const Date deadline = Date::now() + 20;
  while (*session->phase != CleanerViewModel::Phase::ready && Date::now() < deadline)
    co_await Task::sleep(0.05);
  if (const auto written = Report::of(*session, configuration).write(configuration.reportURL); !written) {
    Log("LaunchScanProbe")
        .error("launch scan probe report not written (needs a new file name in an existing folder): "
               + written.error().message());
  }
}
