#pragma once

#include "foundation/Path.h"

/// The place in lower case. Rules that go by the names of folders look at its `components()`.
Path standardizedLowercasedPath(const Path& path);

/// Whether the place is or lies in something that is never looked into, offered or removed: keychains,
/// mail, messages, cloud storage, the containers of the system's own apps, media libraries, backups and
/// the disks of virtual machines. Goes by the names alone, in any letter case.
bool isProtectedUserDataPath(const Path& path);
