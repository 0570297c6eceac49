#include "CleanerCore/Insights/InsightFileLists.h"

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
    std::vector<const FileInsight*> kept;
    for (const FileInsight& file : files)
      if (belongs(file) && listed.insert(file.url.standardized()).second) kept.push_back(&file);
    return kept;
  };
  const auto any = [](const FileInsight&) { return true; };

  InsightFileLists lists;
  lists.installers = unlisted(report.securityFindings, isInstaller);
  lists.downloads = unlisted(report.downloadFiles, any);
  lists.largeFiles = unlisted(report.largeFiles, any);
  return lists;
}
