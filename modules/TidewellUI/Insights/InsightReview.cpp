#include "TidewellUI/Insights/InsightReview.h"

#include <algorithm>

#include "CleanerCore/Insights/FreedBytes.h"
#include "CleanerCore/Insights/InsightFileLists.h"
#include "foundation/HostFolders.h"
#include "foundation/Volume.h"

namespace {

/// What isn't offered on any page, wherever else the file is listed.
std::unordered_map<Path, ReviewOnly> withheldPaths(const MacStorageInsightReport& report,
                                                   const MacStorageInsightScanner::Configuration& limits) {
  using enum ReviewOnly::Reason;
  std::unordered_map<Path, ReviewOnly> withheld;
  const auto withholdIfNeeded = [&](const FileInsight& file) {
    if (MacStorageInsightScanner::isSecuritySignal(file.url)) {
      withheld.try_emplace(file.url, ReviewOnly{installer});
    } else if (!limits.isOldEnoughForReview(file.lastModified, report.scannedAt)) {
      withheld.try_emplace(file.url, ReviewOnly{changedLately});
    }
  };
  for (const FileInsight& file : report.securityFindings)
    withheld.try_emplace(file.url, ReviewOnly{installer});
  for (const DuplicateFileGroup& group : report.duplicateGroups) {
    if (group.hasDuplicates())
      withheld.try_emplace(group.keeper()->url, ReviewOnly{keptCopy, &group.extraFiles().front()});
    std::ranges::for_each(group.files, withholdIfNeeded);
  }
  std::ranges::for_each(report.largeFiles, withholdIfNeeded);
  std::ranges::for_each(report.downloadFiles, withholdIfNeeded);
  return withheld;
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
    : report_(std::move(report)), downloadsFolder_(HostFolders()[UserFolder::downloads]) {
  InsightFileLists lists = InsightFileLists::of(*report_);
  filesBySection_[MacInsightFileSection::largeFiles] = std::move(lists.largeFiles);
  filesBySection_[MacInsightFileSection::downloads] = std::move(lists.downloads);
  filesBySection_[MacInsightFileSection::security] = std::move(lists.installers);
  Files& duplicates = filesBySection_[MacInsightFileSection::duplicates];
  for (const DuplicateFileGroup& group : report_->duplicateGroups)
    for (const FileInsight& file : group.files) {
      duplicates.push_back(&file);
      groupByFile_.emplace(&file, &group);
    }

  std::vector<Path> paths;
  for (const auto& [section, files] : filesBySection_)
    for (const FileInsight* file : files) paths.push_back(file->url);
  const std::unordered_map<Path, ReviewOnly> withheld = withheldPaths(*report_, limits);
  const std::set<Path> eligible = eligiblePaths(paths);
  for (const auto& [section, files] : filesBySection_) {
    Files& forAll = forAll_[section];
    for (const FileInsight* file : files) {
      fileByID_.emplace(file->id, file);
      const auto known = withheld.find(file->url);
      if (known != withheld.end()) {
        reviewOnly_.emplace(file, known->second);
      } else if (!eligible.contains(file->url)) {
        reviewOnly_.emplace(file, ReviewOnly{ReviewOnly::Reason::place});
      } else if (section != MacInsightFileSection::duplicates) {
        forAll.push_back(file);
      }
    }
  }
  sortDuplicates();
}

void InsightReview::sortDuplicates() {
  // What is synced would go from other devices, too, or one of them may delete the copy that stays.
  const auto isShared = [&](const FileInsight& file) { return isSynced(file); };
  std::vector<const DuplicateFileGroup*> others;
  for (const DuplicateFileGroup& group : report_->duplicateGroups) {
    if (!group.hasClearOriginal() || std::ranges::any_of(group.files, isShared)) {
      others.push_back(&group);
      continue;
    }
    duplicateGroups_.push_back(&group);
    for (const FileInsight& extra : group.extraFiles())
      if (canSelect(extra)) forAll_[MacInsightFileSection::duplicates].push_back(&extra);
  }
  clearGroupCount_ = duplicateGroups_.size();
  std::ranges::copy(others, std::back_inserter(duplicateGroups_));
}

const FileInsight* InsightReview::file(std::string_view id) const {
  const auto found = fileByID_.find(id);
  return found == fileByID_.end() ? nullptr : found->second;
}

const ReviewOnly* InsightReview::reviewOnly(const FileInsight& file) const {
  const auto found = reviewOnly_.find(&file);
  return found == reviewOnly_.end() ? nullptr : &found->second;
}

const DuplicateFileGroup* InsightReview::group(const FileInsight& file) const {
  const auto found = groupByFile_.find(&file);
  return found == groupByFile_.end() ? nullptr : found->second;
}

bool InsightReview::canSelect(const std::string& id) const {
  const FileInsight* found = file(id);
  return found && canSelect(*found);
}

std::vector<SkippedItem> InsightReview::leftOut(MacInsightFileSection section) const {
  using enum MacInsightFileSection;
  std::vector<SkippedItem> items = report_->skippedItems;
  std::erase_if(items, [&](const SkippedItem& item) {
    return item.cause == ItemCause::recentlyModified
           && section != (downloadsFolder_.holds(item.url) ? downloads : largeFiles);
  });
  return items;
}

bool InsightReview::isSynced(const FileInsight& file) const {
  return std::ranges::any_of(report_->syncedFolders,
                             [&](const Path& folder) { return folder.holds(file.url); });
}

InsightChoice InsightChoice::of(const InsightReview& review, MacInsightFileSection section,
                                const std::set<std::string>& selectedIDs) {
  InsightChoice choice;
  FreedBytes freed;
  std::set<Path> folders;
  std::set<const DuplicateFileGroup*> groups;
  const FileInsight* last = nullptr;
  for (const std::string& id : selectedIDs) {
    const FileInsight* file = review.file(id);
    if (!file || sectionOf(*file) != section) continue;
    ++choice.count;
    freed.add(*file);
    if (const DuplicateFileGroup* group = review.group(*file)) groups.insert(group);
    choice.holdsSynced = choice.holdsSynced || review.isSynced(*file);
    folders.insert(file->url.parent());
    last = file;
  }
  if (choice.count == 1) choice.onlyFile = *last;
  choice.bytes = freed.total();
  choice.leavesOnlyPassing = std::ranges::any_of(groups, [&](const DuplicateFileGroup* group) {
    return std::ranges::all_of(group->files, [&](const FileInsight& copy) {
      return selectedIDs.contains(copy.id) || review.isSynced(copy)
             || DuplicateFileGroup::mayGoByItself(copy);
    });
  });
  choice.otherDisks = otherDisksHolding(folders, HostFolders().home());
  const auto isSelected = [&](const FileInsight* file) { return selectedIDs.contains(file->id); };
  const InsightReview::Files& forAll = review.forAll(section);
  if (choice.count > 0) choice.selection = MacCheckRowSelection::some;
  if (!forAll.empty() && choice.count >= std::ssize(forAll) && std::ranges::all_of(forAll, isSelected))
    choice.selection = MacCheckRowSelection::all;
  return choice;
}
