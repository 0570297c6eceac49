#pragma once

#include <functional>
#include <string>

/// Makes this process the one that goes by `identifier` in the user's session. When another one wants to
/// be it, `reopen` is called; false says that this one is about to end.
///
/// When there is such a process already, that one is told and this one ends; a login item just ends, since
/// nobody wants to see anything. One that is about to end is waited for. Without a bus in the session, every
/// process is the only one.
void becomeTheOnlyOne(const std::string& identifier, std::function<bool()> reopen);
