#pragma once

#include <cstddef>
#include <expected>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Descriptor.h"
#include "foundation/Path.h"

/// Another program, run to its end without a shell:
///
///     const auto git = ChildProcess{.program = Path("/usr/bin/git"),
///                                   .arguments = {"-C", folder.bytes(), "rev-parse", "--show-toplevel"},
///                                   .timeout = 1.0}.run();
///     if (!git || git->status != 0) return std::nullopt;
///
/// It gets nothing of ours but what stands here: no open files, no blocked or ignored signals.
struct ChildProcess {
  Path program;
  std::vector<std::string> arguments = {};  ///< Without the program's own name.
  /// "NAME=value" each; without it, the environment of this process.
  std::optional<std::vector<std::string>> environment = std::nullopt;
  /// The folder it starts in, if not ours.
  std::optional<Path> folder = std::nullopt;
  /// What it reads from standard input; without it, that is empty.
  std::optional<std::string> input = std::nullopt;
  /// Standard error is dropped unless it's asked for.
  bool keepsErrors = false;

  /// Seconds for everything together: the program's own end, its output and its input.
  double timeout = 10;
  /// The most that it may write, errors included.
  std::size_t outputLimit = 64 << 20;

  struct Result {
    int status;  ///< What it ended with; 128 and the signal's number when a signal ended it.
    std::string output;
    std::string errors;
  };
  enum class Failure {
    notStarted,  ///< No such program, no such folder, no right to run it, or no memory.
    timedOut,    ///< Something was still open at the end of the time.
    tooMuchOutput,
    inputNotTaken,  ///< It closed its input before it had all of it.
  };

  /// Blocks until the program has ended and closed its output. After a failure neither it nor what
  /// it has started goes on: they are asked to end, and killed a tenth of a second later.
  std::expected<Result, Failure> run() const;

  /// A program that goes on by itself, whether or not somebody waits for it.
  struct Started {
    int id;
    Descriptor output;  ///< What it writes comes here, and an end once it has ended.

    /// Waits for its end, so call it after that of its output. Otherwise its entry in the system's list
    /// stays.
    void reap() const;
    /// Ends it, wherever the system lets it.
    void kill() const;
  };
  /// Starts it and returns at once. Nothing when that fails. It gets no input, and has all the time it wants.
  std::optional<Started> start() const;
};

/// The environment of this process as `ChildProcess` takes it, byte for byte.
std::vector<std::string> currentEnvironment();
