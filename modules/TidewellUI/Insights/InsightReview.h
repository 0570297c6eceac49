#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "TidewellUI/Wording/MacInsightFileSection.h"

/// Why a file can be looked at, but not chosen.
struct ReviewOnly {
  enum class Reason { keptCopy, changedLately, installer, place };
  Reason reason;
  /// Of a copy that is to be kept: one that may go.
  const FileInsight* otherCopy = nullptr;
};

/// An insight report as people go through it: which file stands on which page, and which may be chosen.
///
/// It's made once for each report, off the main thread. Ids and pointers hold for as long as it lives.
class InsightReview {
 public:
  using Files = std::vector<const FileInsight*>;

  /// `eligiblePaths` picks out those whose place allows a cleanup.
  InsightReview(std::shared_ptr<const MacStorageInsightReport> report,
                const MacStorageInsightScanner::Configuration& limits,
                const std::function<std::set<Path>(const std::vector<Path>&)>& eligiblePaths);
  InsightReview(const InsightReview&) = delete;

  const MacStorageInsightReport& report() const { return *report_; }

  /// What a page lists, in its order; duplicates are in that of the report. No file stands on two pages, but
  /// for duplicates, which stand on theirs as well.
  const Files& files(MacInsightFileSection section) const { return filesBySection_.at(section); }
  const FileInsight* file(std::string_view id) const;

  /// Null for what may be chosen.
  const ReviewOnly* reviewOnly(const FileInsight& file) const;
  bool canSelect(const FileInsight& file) const { return !reviewOnly(file); }
  /// The same for the ids of files that may have gone.
  bool canSelect(const std::string& id) const;
  /// What one press chooses on a page: all that may be chosen, but of duplicates only copies with a clear
  /// original.
  const Files& forAll(MacInsightFileSection section) const { return forAll_.at(section); }
  /// In the order of their page. Those with a clear original come first, so that people see what that press
  /// did.
  const std::vector<const DuplicateFileGroup*>& duplicateGroups() const { return duplicateGroups_; }
  size_t clearGroupCount() const { return clearGroupCount_; }
  /// Null for what is no duplicate.
  const DuplicateFileGroup* group(const FileInsight& file) const;
  /// What the check skipped, as far as it concerns a page: of files that are too new, those that it will list
  /// once they are older. Duplicates and installers are listed however new they are.
  std::vector<SkippedItem> leftOut(MacInsightFileSection section) const;
  /// Whether other devices may lose it, too.
  bool isSynced(const FileInsight& file) const;

 private:
  void sortDuplicates();

  const std::shared_ptr<const MacStorageInsightReport> report_;
  const Path downloadsFolder_;
  std::map<MacInsightFileSection, Files> filesBySection_;
  std::unordered_map<std::string_view, const FileInsight*> fileByID_;
  std::unordered_map<const FileInsight*, ReviewOnly> reviewOnly_;
  std::map<MacInsightFileSection, Files> forAll_;
  std::vector<const DuplicateFileGroup*> duplicateGroups_;
  size_t clearGroupCount_ = 0;
  std::unordered_map<const FileInsight*, const DuplicateFileGroup*> groupByFile_;
};

/// What is chosen on one page.
struct InsightChoice {
  std::int64_t count = 0;
  std::int64_t bytes = 0;  ///< What deleting it frees.
  MacCheckRowSelection selection = {};
  std::optional<FileInsight> onlyFile = {};  ///< Where it's a single one.
  bool holdsSynced = false;
  bool leavesOnlyPassing = false;         ///< Of some duplicates, each copy that stays may go by itself.
  std::set<std::string> otherDisks = {};  ///< Those that get the room, but for the one with the home.

  /// Takes no longer for the files that aren't chosen.
  static InsightChoice of(const InsightReview& review, MacInsightFileSection section,
                          const std::set<std::string>& selectedIDs);
  bool operator==(const InsightChoice&) const = default;
};
