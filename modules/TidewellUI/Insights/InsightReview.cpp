#include "TidewellUI/Insights/InsightReview.h"

#include <algorithm>

#include "CleanerCore/Insights/FreedBytes.h"
#include "CleanerCore/Insights/InsightFileLists.h"

namespace {

/// What isn't offered on any page, wherever else the file is listed.
std::unordered_set<Path> withheldPaths(const MacStorageInsightReport& report,
                                       const MacStorageInsightScanner::Configuration& limits) {
  std::unordered_set<Path> paths;
  const auto withholdIfNeeded = [&](const FileInsight& file) {
    if (!limits.isOldEnoughForReview(file.lastModified, report.scannedAt)
        || MacStorageInsightScanner::isSecuritySignal(file.url))
      paths.insert(file.url);
  };
  for (const FileInsight& file : report.securityFindings) paths.insert(file.url);
  std::ranges::for_each(report.largeFiles, withholdIfNeeded);
  std::ranges::for_each(report.downloadFiles, withholdIfNeeded);
  for (const DuplicateFileGroup& group : report.duplicateGroups) {
    if (const FileInsight* keeper = group.keeper()) paths.insert(keeper->url);
    std::ranges::for_each(group.files, withholdIfNeeded);
  }
  return paths;
}

/// Each page lists files of one kind.
MacInsightFileSection sectionOf(const FileInsight& file) {
  switch (file.kind) {
    case FileInsightKind::largeFile:
      return MacInsightFileSection::largeFiles;
    case FileInsightKind::download:
      return MacInsightFileSection::downloads;
    case FileInsightKind::duplicate:
      return MacInsightFileSection::duplicates;
    case FileInsightKind::securitySignal:
      return MacInsightFileSection::security;
  }
  return {};
}

}  // namespace

InsightReview::InsightReview(std::shared_ptr<const MacStorageInsightReport> report,
                             const MacStorageInsightScanner::Configuration& limits,
                             const std::function<std::set<Path>(const std::vector<Path>&)>& eligiblePaths)
    : report_(std::move(report)) {
  InsightFileLists lists = InsightFileLists::of(*report_);
  filesBySection_[MacInsightFileSection::largeFiles] = std::move(lists.largeFiles);
  filesBySection_[MacInsightFileSection::downloads] = std::move(lists.downloads);
  filesBySection_[MacInsightFileSection::security] = std::move(lists.installers);
  Files& duplicates = filesBySection_[MacInsightFileSection::duplicates];
  for (const DuplicateFileGroup& group : report_->duplicateGroups)
    for (const FileInsight& file : group.files) duplicates.push_back(&file);

  std::vector<Path> paths;
  for (const auto& [section, files] : filesBySection_)
    for (const FileInsight* file : files) paths.push_back(file->url);
  const std::unordered_set<Path> withheld = withheldPaths(*report_, limits);
  const std::set<Path> eligible = eligiblePaths(paths);
  for (const auto& [section, files] : filesBySection_)
    for (const FileInsight* file : files) {
      fileByID_.emplace(file->id, file);
      if (!withheld.contains(file->url) && eligible.contains(file->url)) selectable_.insert(file);
    }
}

const FileInsight* InsightReview::file(std::string_view id) const {
  const auto found = fileByID_.find(id);
  return found == fileByID_.end() ? nullptr : found->second;
}

bool InsightReview::canSelect(const std::string& id) const {
  const FileInsight* found = file(id);
  return found && canSelect(*found);
}

std::int64_t InsightReview::selectableCount(MacInsightFileSection section) const {
  return std::ranges::count_if(selectable_,
                               [&](const FileInsight* file) { return sectionOf(*file) == section; });
}

InsightChoice InsightChoice::of(const InsightReview& review, MacInsightFileSection section,
                                const std::set<std::string>& selectedIDs) {
  InsightChoice choice;
  FreedBytes freed;
  for (const std::string& id : selectedIDs) {
    const FileInsight* file = review.file(id);
    if (!file || sectionOf(*file) != section) continue;
    ++choice.count;
    freed.add(*file);
  }
  choice.bytes = freed.total();
  choice.selection = choice.count == 0                                 ? MacCheckRowSelection::none
                     : choice.count == review.selectableCount(section) ? MacCheckRowSelection::all
                                                                       : MacCheckRowSelection::some;
  return choice;
}
