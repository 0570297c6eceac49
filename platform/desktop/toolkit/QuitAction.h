#pragma once

#include <functional>
#include <string>

class QWidget;

/// Offers "quit" on the session's bus at `path`, in the way of GNOME's own programs, for the windows below.
void offerQuit(const std::string& path, std::function<void()> quit);

/// Lets "Quit" in GNOME's dash end the program. Otherwise that only closes its windows. To be called before
/// the window shows; nothing happens without an `offerQuit`.
void showQuitOffer(QWidget& window);
