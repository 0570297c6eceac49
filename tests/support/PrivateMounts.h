#pragma once

#include <functional>

#include "foundation/Path.h"
#include "testsupport/TestFolder.h"

/// From here on nobody else sees what the running process mounts, and it's gone with the process. To be
/// called in a `Fork`.
void startPrivateMounts();

/// Whether this machine lets tests mount anything; those that need it are skipped elsewhere.
bool canMountPrivately();

/// Calls `body` in a process that sees none but itself and its own, where the machine lets tests do so. For
/// what looks at all processes again and again. To be called in a `Fork`.
void runWithoutOtherProcesses(const std::function<void()>& body);

/// Mounts something at `place` that never answers, as a folder of a machine that is off. What waits for it
/// can't even be killed before the running process has ended. False where the system has no such mounts. To
/// be called after `startPrivateMounts`.
bool mountSilentFolder(const Path& place);
/// The same for what a program shows that has stopped: it never heard of the question, so whoever waits can
/// be killed.
bool mountStoppedFolder(const Path& place);

/// The same for what a program showed that has crashed: all that is asked there fails at once. `disk` is the
/// device that it read, if any.
bool mountCrashedFolder(const Path& place, const std::string& disk = "");

/// Mounts a drive at `place` that holds "item/file" and gives the folder another number each time somebody
/// has looked into it, as cloud drives do.
bool mountRenumberedFolder(const Path& place);

/// Mounts a drive at `place` with "folder" and a Trash that holds "film". The server moves that once, but the
/// answer is lost, and the drive goes on showing it in the Trash. Asked for the same again, it first deletes
/// what lies in the new place, which is the film: then it shows "lost", too. The third time that it's to move
/// something, it notices that the film has left the Trash, and not yet where it is.
bool mountForgetfulDrive(const Path& place);

/// A disk with nothing on it.
class BareDisk {
 public:
  BareDisk();
  ~BareDisk();
  std::string name;  ///< "/dev/loop0".

 private:
  const TestFolder folder_;
};
/// Mounts it as root does with one of Windows, of which all belongs to root then: "folder", too, but not
/// "own".
bool mountDiskOfAdministrator(const Path& place, const std::string& disk, unsigned user);

/// Mounts a new disk at `place`, formatted as people's disks are: some of it is kept back for the system.
/// To be called after `startPrivateMounts`. Without a journal it stores each folder on its own, as sticks do.
void mountDisk(const Path& place, int megabytes, bool hasJournal = true);
/// What becomes of such a disk when somebody pulls it out: it forgets what it hadn't stored yet, and goes on
/// showing it until it's unmounted.
void pullOut(const Path& place);
/// Mounts it again, as it is now.
void plugInAgain(const Path& place);
/// As `canMountPrivately`, for disks.
bool canMountDisks();
