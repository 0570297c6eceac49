#pragma once

#include <vector>

#include "foundation/Path.h"

/// Whether the system lets the program read all of the user's files.
enum class MacFullDiskAccessStatus { unknown, needsReview, probePassed };

/// Finds that out by trying, since no system tells. Nothing is read but names.
namespace MacFullDiskAccessProbe {

enum class TargetKind { directory, file };
struct Target {
  Path url;
  TargetKind kind;

  bool operator==(const Target&) const = default;
};
struct TargetResult {
  bool exists = false;
  bool readSucceeded = false;

  bool operator==(const TargetResult&) const = default;
};

/// What only a program with access to everything can open. This system keeps a home folder either open to a
/// program or closed, so that is the home itself.
std::vector<Target> targets(const Path& homeDirectory);

TargetResult check(const Target& target);

/// Passed when any of the targets could be opened; unknown when none of them exists.
MacFullDiskAccessStatus status(const std::vector<Target>& targets);

}  // namespace MacFullDiskAccessProbe
