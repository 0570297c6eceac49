#pragma once

/// Whether the computer may be shut down without waiting for this program. It may at first.
///
/// While it may not, a shutdown gives the program a few seconds to bring its work to a good end. A quit
/// by the user or the end of the session always asks the program, whatever this says.
class SuddenTermination {
 public:
  /// Each `false` needs a `true` of its own before it is allowed again. From any thread.
  static void setAllowed(bool isAllowed);
};
