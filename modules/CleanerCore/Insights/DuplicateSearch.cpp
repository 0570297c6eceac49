#include "CleanerCore/Insights/DuplicateSearch.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <set>
#include <thread>
#include <unordered_map>

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Parallel.h"
#include "foundation/Task.h"
#include "foundation/Volume.h"
#include "hashing/Sha256.h"

using namespace StorageScannerSkipReason;

namespace {

constexpr std::int64_t sampleSize = 64 * 1024;
constexpr std::int64_t pieceSize = 1024 * 1024;

/// How many files are read side by side before the results are looked at. The first round is small: when the
/// largest files end the search, not much was read for nothing.
constexpr size_t filesInFirstRound = 64;
constexpr size_t filesInLargestRound = 16 * 1024;

/// Larger files are left for the end, and the smallest of them come first.
constexpr std::int64_t largestAtOnce = 512 * pieceSize;

/// More than the clocks of file systems take, which go by that of the kernel.
constexpr double secondsOfTick = 0.02;

/// The 32 bytes of a digest, or why there is none; an empty reason when the task was cancelled.
using Digest = std::expected<std::string, ItemReason>;

std::unexpected<ItemReason> reason(ItemReason why) {
  return std::unexpected(std::move(why));
}

std::unexpected<ItemReason> reason(const FileError& error) {
  return reason(error.code == ESTALE ? recentlyModified : ItemReason::of(error));
}

/// What an open file holds there. Good until this thread reads again.
std::expected<std::string_view, ItemReason> read(const Descriptor& file, std::int64_t offset,
                                                 std::int64_t length) {
  thread_local std::vector<char> buffer;
  buffer.resize(std::max(buffer.size(), static_cast<size_t>(length)));
  const auto piece = std::span(buffer).first(static_cast<size_t>(length));
  const auto count = files::readAt(file, static_cast<std::uint64_t>(offset), piece);
  if (!count) return reason(count.error());
  return std::string_view(piece.data(), *count);
}

/// The file is its only sample, so that it need not be read twice.
bool isSmall(const FileRecord& file) {
  return file.status.size <= sampleSize;
}

/// Samples are taken at the start and in the middle.
std::set<std::int64_t> sampleOffsets(const FileRecord& file) {
  return {0, std::max<std::int64_t>(file.status.size - sampleSize, 0) / 2};
}

std::int64_t bytesOfSamples(const FileRecord& file) {
  return isSmall(file) ? file.status.size : sampleSize * std::ssize(sampleOffsets(file));
}

Digest digestOfSmall(const FileRecord& file) {
  thread_local Sha256 hash;  // Making one takes longer than a small file.
  if (Task::isCancelled()) return reason(ItemReason());
  const auto opened = files::openUnchanged(file.url, file.status);
  if (!opened) return reason(opened.error());
  const auto bytes = read(*opened, 0, file.status.size);
  if (!bytes) return reason(bytes.error());
  hash.add(*bytes);
  return hash.finish().bytes;
}

/// The same for all files that may be the same.
Digest fingerprintOf(const FileRecord& file) {
  if (isSmall(file)) return digestOfSmall(file);
  if (Task::isCancelled()) return reason(ItemReason());
  const auto opened = files::openUnchanged(file.url, file.status);
  if (!opened) return reason(opened.error());
  Sha256 hash;
  for (const std::int64_t offset : sampleOffsets(file)) {
    if (Task::isCancelled()) return reason(ItemReason());
    const auto bytes = read(*opened, offset, sampleSize);
    if (!bytes) return reason(bytes.error());
    hash.add(*bytes);
  }
  return hash.finish().bytes;
}

/// Several large files at once would have a disk that turns go to and fro between them. What is in memory
/// needs no disk.
std::unique_lock<std::mutex> turnAtDisk(const Descriptor& opened, const FileRecord& file) {
  static std::mutex& turn = *new std::mutex;
  const auto volume = Volume::holdingDescriptor(opened.get(), file.status);
  const bool mustWait = volume && volume->isTurning
                        && !files::isInMemory(opened, static_cast<std::uint64_t>(file.status.size - 1));
  return mustWait ? std::unique_lock(turn) : std::unique_lock<std::mutex>();
}

Digest digestOfLarge(const FileRecord& file, const SearchWatch& watch) {
  if (Task::isCancelled()) return reason(ItemReason());
  const auto opened = files::openUnchanged(file.url, file.status);
  if (!opened) return reason(opened.error());
  const auto turn = turnAtDisk(*opened, file);
  watch.isAt(file.url);
  Sha256 hash;
  for (std::int64_t offset = 0;; offset += pieceSize) {
    const auto bytes = read(*opened, offset, pieceSize);
    if (!bytes) return reason(bytes.error());
    if (Task::isCancelled()) return reason(ItemReason());
    if (watch.isTimeOver()) return reason(duplicateHashBudgetExceeded);
    hash.add(*bytes);
    if (std::ssize(*bytes) < pieceSize) break;
  }
  // That took a while.
  const auto now = FileStatus::ofDescriptor(opened->get());
  if (!now || !now->isUnchangedSince(file.status)) return reason(recentlyModified);
  return hash.finish().bytes;
}

/// A file that isn't the only one of its size, and what is known of it.
struct Suspect {
  const FileRecord* file = nullptr;
  const SearchWatch* watch = nullptr;
  Digest fingerprint = reason(ItemReason());
  bool isToBeHashed = false;
  Digest digest = reason(ItemReason());  ///< Of the whole content.

  void takeFingerprint() {
    if (!watch->isTimeOver()) {
      fingerprint = fingerprintOf(*file);
    } else {
      fingerprint =
          reason(file->status.size > largestAtOnce ? duplicateHashBudgetExceeded : searchTimeExceeded);
    }
  }
  void takeDigest() {
    if (isToBeHashed) digest = isSmall(*file) ? fingerprint : digestOfLarge(*file, *watch);
  }
};

/// The volumes that files lie on, each looked up once.
class Volumes {
 public:
  /// Null when it can't be asked.
  const Volume* find(const FileRecord& file) {
    auto& volume = volumes_[keyOf(file)];
    if (!volume)
      if (auto found = Volume::holding(file.url)) volume = *std::move(found);
    return volume ? &*volume : nullptr;
  }
  /// That of a file for which it was found.
  const Volume& of(const FileRecord& file) const { return *volumes_.at(keyOf(file)); }

  /// What others show may lie on a disk, too, or be shown elsewhere. So it's compared within its mount alone:
  /// this number, which is 0 for all disks together.
  std::uint64_t mountOfOthers(const FileRecord& file) const {
    if (of(file).isDisk) return 0;
    return file.status.mount ? file.status.mount : file.status.device;
  }

 private:
  using Key = std::pair<std::uint64_t, std::uint64_t>;
  static Key keyOf(const FileRecord& file) { return {file.status.device, file.status.mount}; }

  std::map<Key, std::optional<Volume>> volumes_;
};

using Copies = std::vector<Suspect*>;

/// Files of one size that are compared, as far as the limits allow.
struct SizeSet {
  std::vector<Suspect> suspects = {};
  const FileRecord* firstBeyondBudget = nullptr;
  std::vector<Copies> copies = {};  ///< Those with the same content.

  /// In the order of the digests.
  void findCopies() {
    std::map<std::string_view, Copies> byDigest;
    for (Suspect& suspect : suspects)
      if (suspect.digest) byDigest[*suspect.digest].push_back(&suspect);
    for (auto& [digest, files] : byDigest)
      if (files.size() > 1) copies.push_back(std::move(files));
  }
};

/// Leaves one name of each file. A folder that is mounted at two places shows the same files in both, and
/// their identities differ.
void removeSameFiles(std::vector<FileInsight>& files, const Copies& copies) {
  std::unordered_map<std::string_view, const FileStatus*> statuses;
  for (const Suspect* suspect : copies) statuses[suspect->file->url.bytes()] = &suspect->file->status;
  std::set<std::pair<std::uint64_t, std::uint64_t>> seen;
  std::erase_if(files, [&](const FileInsight& file) {
    const FileStatus& status = *statuses.at(file.url.bytes());
    return !seen.emplace(status.device, status.inode).second;
  });
}

DuplicateFileGroup groupOf(const Copies& copies, const Volumes& volumes,
                           const std::vector<Path>& syncedFolders) {
  // What others show may have a group with the same content on each mount.
  const std::uint64_t others = volumes.mountOfOthers(*copies.front()->file);
  DuplicateFileGroup group = {
      .id = Data{*copies.front()->digest}.hex() + (others ? "-" + std::to_string(others) : ""),
      .sizeBytes = copies.front()->file->status.size};
  // Their identities are those from before the content was read, so that they show every later change.
  for (const Suspect* suspect : copies) {
    group.files.push_back(
        suspect->file->insight(FileInsightKind::duplicate, "", CleanupSafety::caution,
                               FileResourceIdentity::of(suspect->file->status, volumes.of(*suspect->file))));
    group.files.back().mayVanish = std::ranges::any_of(
        syncedFolders, [&](const Path& folder) { return folder.holds(suspect->file->url); });
  }
  group = DuplicateFileGroup::make(std::move(group));
  removeSameFiles(group.files, copies);
  group.countInDetails();
  return group;
}

template <class T>
void forEachInParallel(const std::vector<T*>& items, void (T::*work)()) {
  inParallel(items.size(), [&](size_t index) { (items[index]->*work)(); });
}

using Files = std::vector<std::shared_ptr<const FileRecord>>;

class DuplicateSearch {
 public:
  DuplicateSearch(const Files& files, const std::vector<Path>& syncedFolders,
                  const MacStorageInsightScanner::Configuration& limits, const SearchWatch& watch)
      : syncedFolders_(syncedFolders), limits_(limits), watch_(watch) {
    for (const auto& file : files)
      if (const Volume* volume = volumes_.find(*file); volume && volume->tellsFilesApart)
        candidates_.push_back(file.get());
    std::ranges::stable_sort(candidates_, {}, [this](const FileRecord* file) { return turnOf(*file); });
  }

  DuplicateSearchResult run() {
    size_t files = filesInFirstRound;
    while (!isOver_ && !Task::isCancelled()) {
      std::vector<SizeSet> sets = nextSets(files);
      if (sets.empty()) break;
      examine(sets);
      files = std::min(2 * files, filesInLargestRound);
    }
    result_.isTruncated |= isOver_ || watch_.isTimeOver();
    if (!unsearched_.isEmpty())
      result_.skippedItems.push_back(SkippedItem::make(unsearched_, searchTimeExceeded));
    const auto frees = [](const DuplicateFileGroup& group) { return group.reclaimableExtraBytes(); };
    std::ranges::stable_sort(result_.groups, std::greater(), frees);
    if (std::ssize(result_.groups) > limits_.maximumResultCount) {
      result_.groups.resize(static_cast<size_t>(limits_.maximumResultCount));
      result_.isTruncated = result_.isTrimmed = true;
    }
    return std::move(result_);
  }

 private:
  /// When a file is examined. It's compared with those that have the same turn.
  std::pair<std::int64_t, std::uint64_t> turnOf(const FileRecord& file) const {
    const std::int64_t size = file.status.size;
    return {size > largestAtOnce ? size : -size, volumes_.mountOfOthers(file)};
  }

  /// The next sizes that several files have, until these are `files` or a limit is met.
  std::vector<SizeSet> nextSets(size_t files) {
    std::vector<SizeSet> sets;
    for (size_t count = 0; next_ < candidates_.size() && count < files;) {
      const auto start = candidates_.begin() + static_cast<std::ptrdiff_t>(next_);
      const auto end = std::find_if(start, candidates_.end(),
                                    [&](const FileRecord* file) { return turnOf(*file) != turnOf(**start); });
      next_ += static_cast<size_t>(end - start);
      if (end - start < 2) continue;
      sets.push_back(setOf({start, end}));
      if (isOver_) break;
      count += sets.back().suspects.size();
    }
    return sets;
  }

  SizeSet setOf(std::vector<const FileRecord*> files) {
    SizeSet set;
    std::ranges::stable_sort(files, RecordPrecedes());
    if (std::ssize(files) > limits_.maximumResultCount) {
      files.resize(static_cast<size_t>(limits_.maximumResultCount));
      isOver_ = true;
    }
    set.suspects.reserve(files.size());
    for (const FileRecord* file : files) {
      const std::int64_t bytes = bytesOfSamples(*file);
      if (fingerprintedFiles_ >= limits_.maximumDuplicateFingerprintFiles
          || bytes > limits_.maximumDuplicateFingerprintBytes - fingerprintedBytes_) {
        set.firstBeyondBudget = file;
        isOver_ = true;
        break;
      }
      ++fingerprintedFiles_;
      fingerprintedBytes_ += bytes;
      set.suspects.push_back({.file = file, .watch = &watch_});
    }
    return set;
  }

  void examine(std::vector<SizeSet>& sets) {
    forEachInParallel(suspectsOf(sets), &Suspect::takeFingerprint);
    for (SizeSet& set : sets) chooseForHashing(set);
    forEachInParallel(suspectsOf(sets), &Suspect::takeDigest);

    std::vector<const Copies*> copies;
    for (SizeSet& set : sets) {
      report(set);
      set.findCopies();
      for (const Copies& each : set.copies) copies.push_back(&each);
    }
    std::vector<DuplicateFileGroup> groups(copies.size());
    inParallel(copies.size(),
               [&](size_t index) { groups[index] = groupOf(*copies[index], volumes_, syncedFolders_); });
    std::ranges::copy_if(std::move_iterator(groups.begin()), std::move_iterator(groups.end()),
                         std::back_inserter(result_.groups), &DuplicateFileGroup::hasDuplicates);
  }

  static Copies suspectsOf(std::vector<SizeSet>& sets) {
    Copies all;
    for (SizeSet& set : sets)
      for (Suspect& suspect : set.suspects) all.push_back(&suspect);
    return all;
  }

  /// Marks the files that look like another one, and not just like another name of theirs, as far as the
  /// limits allow. What would have to be read for nothing, as there isn't room for all of its copies, is
  /// passed over.
  void chooseForHashing(SizeSet& set) {
    std::map<std::string_view, Copies> alike;
    for (Suspect& suspect : set.suspects)
      if (suspect.fingerprint) alike[*suspect.fingerprint].push_back(&suspect);
    for (const auto& [fingerprint, files] : alike) {
      const FileStatus& first = files.front()->file->status;
      const auto isFirst = [&](const Suspect* each) { return each->file->status.isSameItemAs(first); };
      if (std::ranges::all_of(files, isFirst)) continue;
      const std::int64_t count = std::ssize(files), bytes = first.size;
      const bool fits = bytes <= limits_.maximumDuplicateFullHashBytesPerFile
                        && count <= limits_.maximumDuplicateHashFiles - hashedFiles_
                        && bytes <= (limits_.maximumDuplicateHashBytes - hashedBytes_) / count;
      for (Suspect* suspect : files) {
        suspect->isToBeHashed = fits;
        if (!fits) suspect->digest = reason(duplicateHashBudgetExceeded);
      }
      result_.isTruncated |= !fits;
      if (!fits) continue;
      hashedFiles_ += count;
      hashedBytes_ += count * bytes;
    }
  }

  /// Takes over what kept files of one size out of the search.
  void report(const SizeSet& set) {
    const auto skip = [this](const FileRecord& file, const ItemReason& reason) {
      if (reason.cause == ItemCause::noTime) return noteUnsearched(file);
      if (!reason.text.empty()) result_.skippedItems.push_back(SkippedItem::make(file.url, reason));
    };
    for (const Suspect& suspect : set.suspects)
      if (!suspect.fingerprint) skip(*suspect.file, suspect.fingerprint.error());
    if (set.firstBeyondBudget) skip(*set.firstBeyondBudget, duplicateFingerprintBudgetExceeded);
    for (const Suspect& suspect : set.suspects)
      if (suspect.fingerprint && !suspect.digest) skip(*suspect.file, suspect.digest.error());
  }

  /// There can be many thousands of them, so the folder around them stands for all.
  void noteUnsearched(const FileRecord& file) {
    if (unsearched_.isEmpty()) unsearched_ = file.url.parent();
    while (!unsearched_.holds(file.url)) unsearched_ = unsearched_.parent();
  }

  const std::vector<Path>& syncedFolders_;
  const MacStorageInsightScanner::Configuration& limits_;
  const SearchWatch& watch_;
  bool isOver_ = false;                        ///< A limit for all files together was met.
  std::vector<const FileRecord*> candidates_;  ///< In the order in which they are examined.
  size_t next_ = 0;
  Volumes volumes_;
  std::int64_t fingerprintedFiles_ = 0;
  std::int64_t fingerprintedBytes_ = 0;
  std::int64_t hashedFiles_ = 0;
  std::int64_t hashedBytes_ = 0;
  Path unsearched_;  ///< Holds all files for which there was no time.
  DuplicateSearchResult result_;
};

}  // namespace

std::optional<std::string> contentDigest(const Path& file, const FileStatus& status,
                                         const SearchWatch& watch) {
  const Digest digest = digestOfLarge({file, status}, watch);
  const auto now = FileStatus::of(file);
  return digest && now && now->changed == status.changed ? std::optional(Data{*digest}.hex()) : std::nullopt;
}

DuplicateSearchResult findDuplicates(const Files& files, const std::vector<Path>& syncedFolders,
                                     const MacStorageInsightScanner::Configuration& limits,
                                     const SearchWatch& watch) {
  // A file can be written to twice within one tick of the clock that dates it. Once the tick is over, every
  // further change shows.
  const Date lastTick = Date::now() - secondsOfTick;
  if (std::ranges::any_of(files, [&](const auto& file) { return file->status.changed > lastTick; }))
    std::this_thread::sleep_for(std::chrono::duration<double>(secondsOfTick));
  return DuplicateSearch(files, syncedFolders, limits, watch).run();
}
