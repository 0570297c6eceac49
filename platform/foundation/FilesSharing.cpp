#include <cstdio>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "foundation/FileAttributes.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"

// `files::writeUnlessChanged`, for files that belong to several programs, of which none asks for a lock.

namespace files {
namespace {

using Result = std::expected<void, FileError>;
using Content = std::optional<std::string>;  // Nothing for what can't be read.

std::unexpected<FileError> changed(const Path& path) {
  return std::unexpected(FileError{ESTALE, path});
}

Content contentOf(const Path& path) {
  auto content = read(path);
  return content ? Content(*std::move(content)) : std::nullopt;
}

/// Hands on what belongs to the file and not to its content.
Result takeAttributes(const Path& from, const Path& to) {
  const auto old = openToRead(from);
  const auto fresh = Descriptor::open(to, O_RDONLY | O_NOFOLLOW);
  if (!old || !fresh) return changed(from);
  const auto status = FileStatus::ofDescriptor(old->get());
  if (!status) return std::unexpected(status.error());
  // What the file's group may do, another one mustn't.
  const bool keepsGroup = fchown(fresh->get(), static_cast<uid_t>(-1), status->group) == 0;
  if (auto copied = copyExtendedAttributes(*old, *fresh); !copied) return copied;
  const mode_t permissions = status->permissions & (keepsGroup ? 0777 : 0707);
  if (fchmod(fresh->get(), permissions) != 0 && !isOnlyUnsupported(errno))
    return std::unexpected(FileError::last(to));
  return {};
}

Result exchange(const Path& draft, const Path& path) {
  if (renameat2(AT_FDCWD, draft.c_str(), AT_FDCWD, path.c_str(), RENAME_EXCHANGE) == 0) return {};
  if (errno == ENOENT) return changed(path);
  return std::unexpected(FileError::last(path));
}

/// Puts `draft`, which holds `fresh`, in the place of a file that should hold `expected`.
///
/// The two change places, and what came out shows whether somebody was faster. Then it goes back, and what
/// comes out now should be the fresh content. If it isn't, there was a third writer, and so on: whoever wrote
/// last has the place in the end.
Result exchangeUnlessChanged(const Path& draft, const Path& path, Content expected, const Content& fresh) {
  Content coming = fresh;
  for (;;) {
    if (auto exchanged = exchange(draft, path); !exchanged) return exchanged;
    Content found = contentOf(draft);
    if (found == expected) break;
    expected = std::exchange(coming, std::move(found));
  }
  unlink(draft.c_str());
  return coming == fresh ? Result() : changed(path);
}

/// The road for file systems that can't exchange two files. A change in the very last instant is lost there.
Result replaceUnlessChanged(const Path& draft, const Path& path, const Content& expected) {
  if (contentOf(path) != expected) return changed(path);
  if (rename(draft.c_str(), path.c_str()) != 0) return std::unexpected(FileError::last(path));
  return {};
}

Result putInPlace(const Path& draft, const Path& path, const Content& expected, std::string_view content) {
  if (!expected) {
    auto moved = move(draft, path);
    return !moved && moved.error().code == EEXIST ? changed(path) : moved;
  }
  if (auto taken = takeAttributes(path, draft); !taken) return taken;
  auto done = exchangeUnlessChanged(draft, path, expected, std::string(content));
  const bool isUnknown = !done && (done.error().code == EINVAL || done.error().code == ENOSYS);
  return isUnknown ? replaceUnlessChanged(draft, path, expected) : done;
}

}  // namespace

Result writeUnlessChanged(const Path& path, const Content& expected, std::string_view content) {
  const Path draft = temporaryBeside(path);
  auto done = write(draft, content);
  if (done) done = putInPlace(draft, path, expected, content);
  // After an exchange that can't be taken back, the draft is what somebody else wrote.
  if (!done && contentOf(draft) == content) unlink(draft.c_str());
  return done;
}

}  // namespace files
