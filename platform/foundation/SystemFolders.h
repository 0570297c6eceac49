#pragma once

#include <vector>

#include "foundation/Path.h"

/// Where the system keeps things of its own, for all users together.
class SystemFolders {
 public:
  /// Those of the system whose root folder this is.
  explicit SystemFolders(Path root = Path("/")) : root_(std::move(root)) {}

  Path caches() const { return root_ / "var/cache"; }
  Path logs() const { return root_ / "var/log"; }
  /// Where people put commands and services of their own that are there for everybody.
  std::vector<Path> addedCommands() const { return {root_ / "usr/local/bin", root_ / "etc/systemd/system"}; }
  /// Of Docker, Podman and libvirt. Often only the administrator may look into them.
  std::vector<Path> containersAndMachines() const {
    return {root_ / "var/lib/docker", root_ / "var/lib/containers", root_ / "var/lib/libvirt/images"};
  }

  /// The files that take what doesn't fit into memory, and all of it while the computer sleeps. Often there
  /// are none: a partition for the same purpose takes no room among files.
  std::vector<Path> swapFiles() const;

 private:
  Path root_;
};
