#include "CleanerCore/Insights/InsightFileLists.h"

#include <algorithm>
#include <unordered_set>

#include "foundation/Ascii.h"

namespace {

bool isInstaller(const FileInsight& file) {
  const std::string extension = asciiLowercased(file.url.extension());
  return extension == "dmg" || extension == "pkg";
}

}  // namespace

InsightFileLists InsightFileLists::of(const MacStorageInsightReport& report) {
  std::unordered_set<Path> listed;
  const auto unlisted = [&](const std::vector<FileInsight>& files, const auto& belongs) {
    std::vector<FileInsight> kept;
    std::ranges::copy_if(files, std::back_inserter(kept), [&](const FileInsight& file) {
      return belongs(file) && listed.insert(file.url.standardized()).second;
    });
    return kept;
  };
  const auto any = [](const FileInsight&) { return true; };

  InsightFileLists lists;
  lists.installers = unlisted(report.securityFindings, isInstaller);
  lists.downloads = unlisted(report.downloadFiles, any);
  lists.largeFiles = unlisted(report.largeFiles, any);
  return lists;
}
