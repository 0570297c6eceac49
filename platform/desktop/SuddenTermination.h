#pragma once

/// Whether the computer may be shut down without waiting for this program. It may at first; each
/// `disable` needs an `enable` before it may again. From any thread.
///
/// While it's disabled, a shutdown gives the program a few seconds to bring its work to a good end. A
/// quit by the user or the end of the session always asks the program, whatever this says.
class SuddenTermination {
 public:
  static void disable();
  static void enable();
};
