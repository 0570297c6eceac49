#pragma once

#include <expected>
#include <functional>
#include <optional>
#include <vector>

#include "foundation/FileError.h"
#include "foundation/Path.h"

// A folder of a machine that is off, or of a program that hangs, keeps everybody waiting who asks the system
// for it, maybe for ever. So all in this folder that takes a path (`FileStatus`, `Descriptor`, `HeldPlace`,
// `Volume`, `files`) asks here first, and fails with EHOSTDOWN. Whoever works with the path of a disk that
// may be silent has nothing to remember but that such an error says nothing about what lies there.
//
// The disks that hold the home and the settings and data of programs in it are never asked for. Without them
// nothing goes on anyway, and a program that didn't wait for them would lose what it has to write down.

/// Whether anything can be said of `path`, be it that there is nothing. Waits that many seconds for an
/// answer, else 4, or 10 where people read what they wait for; but no second time for the same disk, and less
/// while another one is silent. A window that waits for the caller is held for a moment only: what takes
/// longer belongs off the main thread.
bool doesAnswer(const Path& path, std::optional<double> patience = {});
/// Those that somebody has waited for, and that haven't answered since, by the names that they were asked for
/// with.
std::vector<Path> silentFolders();
/// For the end of a program. Nobody else ends those who wait for an answer; where a program on this machine
/// has taken the question, as `sshfs` does, the system keeps them until it comes.
void stopAsking();

/// For as long as it lives, `tell` hears of each folder that this thread has to wait for, by the name that it
/// was asked for with, and of nothing when the wait is over:
///
///     const WaitingNews news([&](const std::optional<Path>& place) { show(place); });
class WaitingNews {
 public:
  using Listener = std::function<void(const std::optional<Path>&)>;
  explicit WaitingNews(Listener tell);
  ~WaitingNews();
  WaitingNews(const WaitingNews&) = delete;
  WaitingNews& operator=(const WaitingNews&) = delete;

 private:
  const Listener tell_;
};

/// Whether a link at the end of a path is followed.
enum class LastLink { followed, itself };
/// For those that hand a path to the system.
std::expected<void, FileError> expectAnswer(const Path& path, LastLink link);
