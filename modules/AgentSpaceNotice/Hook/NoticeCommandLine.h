#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "AgentSpaceNotice/Hook/AgentAdapter.h"

/// The command line of the notice tool, which coding agents start as a hook and people to see how things
/// stand.
///
/// A hook's trouble is not the agent's: whatever goes wrong in a hook run, it ends with status 0 and prints
/// nothing.
namespace NoticeCommandLine {

/// What the program prints and how it ends.
struct Result {
  std::string output = {};
  std::string errors = {};
  int status = 0;

  bool operator==(const Result&) const = default;
};

/// `arguments` come without the program's name. `input` counts for a hook only.
Result run(std::span<const std::string> arguments, std::string_view input,
           const EnvironmentVariables& environment);

/// The whole program: gives the status to end with.
int main(std::span<const char* const> arguments);

}  // namespace NoticeCommandLine
