#pragma once

#include <functional>
#include <string>

/// Makes this process the one that goes by `identifier` in the user's session. `reopen` is called when
/// another one wants to be it.
///
/// False when there is such a process already; it has been told then. One that is about to end is
/// waited for. Without a bus in the session, every process is the only one.
bool becomeTheOnlyOne(const std::string& identifier, std::function<void()> reopen);
