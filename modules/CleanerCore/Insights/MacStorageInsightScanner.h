#pragma once

#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "CleanerCore/Insights/SearchWatch.h"
#include "CleanerCore/Model/ScanLocation.h"
#include "foundation/HostFolders.h"

/// Looks through a home folder for what takes space and what deserves a look: how large its folders are,
/// large files, old downloads, duplicates, and files that can install or run something.
///
///     const MacStorageInsightReport report = MacStorageInsightScanner(home).scan();
///
/// Nothing is changed, and everything has its limit, so that a scan ends soon in any home.
class MacStorageInsightScanner {
 public:
  /// The limits of a scan. Sizes are in bytes.
  struct Configuration {
    std::int64_t minimumLargeFileBytes = 100 * mebibyte;
    std::int64_t minimumDuplicateFileBytes = 20 * mebibyte;
    /// Seconds. Large files and downloads that changed later than that aren't listed; 0 turns the test off.
    double minimumReviewFileAge = 86'400;
    /// How many items are looked at in each folder, and once more in all packages together.
    std::int64_t maximumVisitedItemsPerRoot = 8000;
    std::int64_t maximumResultCount = 250;               ///< In each list.
    std::int64_t maximumRecentReviewSkippedItems = 250;  ///< How many too recent files are reported.
    std::int64_t maximumDuplicateHashFiles = 500;        ///< How many files are read whole.
    std::int64_t maximumDuplicateFullHashBytesPerFile = 512 * mebibyte;
    std::int64_t maximumDuplicateHashBytes = 1024 * mebibyte;
    std::int64_t maximumDuplicateFingerprintFiles = 2000;  ///< Of how many files samples are read.
    std::int64_t maximumDuplicateFingerprintBytes = 256 * mebibyte;
    /// Seconds for all of it, after which the lists hold what was found until then; 0 turns the limit off.
    double maximumDuration = 0;

    /// For a home as people have it: everything in it counts, and only the time ends the search.
    static Configuration wholeHome();
    /// A configuration with these limits, each brought into its range.
    static Configuration make(Configuration fields);

    bool isOldEnoughForReview(std::optional<Date> lastModified, Date now) const;

    bool operator==(const Configuration&) const = default;

   private:
    static constexpr std::int64_t mebibyte = 1024 * 1024;
  };

  explicit MacStorageInsightScanner(const Path& homeDirectory)
      : MacStorageInsightScanner(homeDirectory, {}) {}
  MacStorageInsightScanner(const Path& homeDirectory, Configuration configuration);

  /// Takes a while. If the surrounding task is cancelled, the report holds what was found until then and says
  /// so.
  MacStorageInsightReport scan(const SearchWatch::PlaceHandler& onPlace = {}) const;

  /// The places whose files may be cleaned up from the lists: the folders in which users keep their own
  /// things.
  static std::vector<ScanLocation> cleanupScanLocations(const Path& homeDirectory);

  /// Whether a file or folder of this name can install or run software, or is called as cracked software is.
  static bool isSecuritySignal(const Path& url);

 private:
  std::vector<Path> userFolderRoots() const;
  std::vector<Path> scanRoots() const;
  std::string displayName(const Path& folder) const;

  HostFolders host_;
  Configuration configuration_;
};
