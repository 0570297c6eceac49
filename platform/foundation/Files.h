#pragma once

#include <cstdint>
#include <expected>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <sys/types.h>

#include "foundation/Descriptor.h"

struct FileStatus;
class HeldItem;
class HeldPlace;

/// Whole files: reading, writing, moving.
///
/// What lies at a path may have been put there by anyone. So nothing here follows a link at the end of
/// a path unless it says so, nothing waits for a named pipe or a device, and nothing replaces what the
/// caller did not mean to replace.
namespace files {

/// Why a file could not be read.
struct ReadError {
  enum class Kind {
    missing,         ///< Nothing has this name. (A path that runs through a file is `failed`.)
    notRegularFile,  ///< A link, a folder, a pipe, a socket or a device.
    tooLarge,        ///< More bytes than the caller takes.
    failed,          ///< Anything else, such as no permission.
  };
  Kind kind;
  FileError cause;

  std::string message() const { return cause.message(); }
  bool operator==(const ReadError&) const = default;
};

inline constexpr std::uint64_t anySize = std::numeric_limits<std::uint64_t>::max();
/// What the program keeps for itself is far smaller, and so is what it reads whole of others. A larger file
/// is damaged or was made to do harm: reading it would hold everybody up and fill the memory.
inline constexpr std::uint64_t largestOwnFile = 16 << 20;

/// The content of the regular file at `path`.
std::expected<std::string, ReadError> read(const Path& path, std::uint64_t maximumSize = largestOwnFile);

/// `read` in two steps, for callers who look at the open file in between or want it in pieces.
std::expected<Descriptor, ReadError> openToRead(const Path& path);
/// Opens a regular file that was seen a moment ago. The error is ESTALE when it has changed since, or when
/// something else lies at `path` by now. Reading it leaves no trace: the date at which one's own file was
/// last read stays as it is.
std::expected<Descriptor, FileError> openUnchanged(const Path& path, const FileStatus& seen);
std::expected<std::string, ReadError> readToEnd(const Descriptor& file, std::uint64_t maximumSize);
/// Fills `bytes` with what the file holds from `offset` on, and says how many there were: fewer only at its
/// end.
std::expected<size_t, FileError> readAt(const Descriptor& file, std::uint64_t offset, std::span<char> bytes);
/// The same for a file that was seen a moment ago, opened as `openUnchanged` does.
std::expected<std::string, FileError> readPart(const Path& path, const FileStatus& seen, std::uint64_t offset,
                                               size_t length);
/// Whether the byte at `offset` can be read without asking the disk.
bool isInMemory(const Descriptor& file, std::uint64_t offset);

/// Permission bits of a file that only its owner reads and writes.
inline constexpr mode_t ownerOnly = 0600;

/// Puts a file with this content at `path`, in place of the regular file that may be there. The folder must
/// exist.
///
/// At every moment, also after a crash or a power cut, `path` holds the old content or the new one,
/// whole. Has exactly the given permissions from its first byte on.
std::expected<void, FileError> write(const Path& path, std::string_view content,
                                     mode_t permissions = ownerOnly);

/// The same for its owner alone and without waiting for the disk. Other programs still find the old content
/// or the new one, whole; only a power cut in the next moments can cost the change, and where a file system
/// keeps no order both.
std::expected<void, FileError> writeUnsynced(const Path& path, std::string_view content);
/// The same for a file called `name` in an open folder, in place of whatever else but a folder is called so.
/// There may be thousands to write there: whoever does so calls `removeLeftovers` once.
std::expected<void, FileError> writeUnsynced(const char* name, int folder, std::string_view content);

/// Whether that much can still be written in the folder, be it in one file or in many small ones. It's tried:
/// what a disk has free says nothing of a limit for this user.
bool hasRoom(const Path& folder, std::int64_t bytes);

/// What no disk can keep in less space, for room that is to be given up later.
std::string incompressible(std::int64_t size);

/// `write` for a file that other programs change, too: only while it holds `expected`, or while there is
/// none. Otherwise the error is ESTALE, and what they wrote stays, even when they did so in the very last
/// instant. A replaced file hands on its permissions, group and extended attributes.
std::expected<void, FileError> writeUnlessChanged(const Path& path,
                                                  const std::optional<std::string>& expected,
                                                  std::string_view content);

/// The same as `write`, but keeps what lies at `path`, of whatever kind, at `aside`, which must be free.
/// After a failure it lies where it was.
std::expected<void, FileError> writeSettingAside(const Path& path, std::string_view content,
                                                 const Path& aside);

/// Makes a file that must not exist yet, for its owner alone. If writing fails, what was written stays.
/// The content is on its way to the disk when this returns; a power cut at that moment can lose it.
std::expected<void, FileError> writeNew(const Path& path, std::string_view content);
/// The same for a file called `name` in an open folder.
std::expected<void, FileError> writeNew(const char* name, int folder, std::string_view content);

/// Makes one folder, for its owner alone. A folder or a link to one that is already there stays as it is.
std::expected<void, FileError> makeFolder(const Path& path);
/// The same with every missing folder above it.
std::expected<void, FileError> makeFolders(const Path& path);

/// Moves anything to `to`, which must be free: nothing is ever replaced, a dangling link neither.
///
/// Between volumes it copies everything (content, permissions, dates, links as links, extended
/// attributes), puts the copy in place in one step and removes the original then. After a failure the
/// item is where it was, whole, and nothing lies at `to`. An item that changes meanwhile, or that holds
/// a mounted volume, is not moved between volumes.
std::expected<void, FileError> move(const Path& from, const Path& to);

/// Moves the item that is held, wherever the paths lead by now. When another one has its name, that one
/// stays where it is or is put back, and the error is ESTALE.
std::expected<void, FileError> move(const HeldItem& item, const HeldPlace& to);

/// Removes the held file, link or empty folder for good, and never another item that got its name.
std::expected<void, FileError> remove(const HeldItem& item);

/// Gives what is called `name` in an open folder another name there, which must be free.
std::expected<void, FileError> renameEntry(const char* name, int folder, const char* newName);

/// Removes what is called `name` in an open folder, for good: anything but a folder.
std::expected<void, FileError> removeFile(const char* name, int folder);
/// The same for a folder in which nothing is left.
std::expected<void, FileError> removeEmptyFolder(const char* name, int folder);

/// A hidden name beside `path` that nothing else has, for work that isn't ready to be seen.
Path temporaryBeside(const Path& path);

/// Removes what killed programs left in `folder`: drafts that nobody has written to for a day, and what
/// `remove` had already taken out of sight. Writing a file does it, too.
void removeLeftovers(const Path& folder);
void removeLeftovers(const Descriptor& folder);

/// The place that `path` leads to, all links followed. It must exist.
std::expected<Path, FileError> realPath(const Path& path);
/// The same for a path that need not exist: follows the links of what is there and keeps the rest,
/// a dangling link included, as written.
Path resolvingLinks(const Path& path);

/// The extended attribute of what `path` leads to, such as "com.apple.quarantine" (which this system
/// keeps as "user.com.apple.quarantine"). Nothing when it's absent, empty, longer than 64 KiB or
/// unreadable.
std::optional<std::string> extendedAttribute(const Path& path, std::string_view name);

}  // namespace files
