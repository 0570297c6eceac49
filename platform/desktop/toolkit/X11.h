#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

class QWidget;

// What the toolkit has no call for. On other displays nothing happens.
namespace x11 {

/// Sets a text that the desktop reads of a window, or takes it away.
void setProperty(QWidget& window, std::string_view property, std::optional<std::string_view> text);

/// For a window that belongs to an icon. It has to be said anew each time before the window shows.
void leaveOutOfTaskbar(QWidget& window);

/// Whether the desktop has done what the last call asked of it, and asks anew. On Wayland, presses come by
/// way of it, and bear the time at which it passed them on. True where it never answers.
bool hasDesktopAnswered();

/// How large the desktop wants texts, in dots per inch, if it says so.
std::optional<double> textDensity();
/// Calls `handler` after each change of that, for as long as the program runs.
void followTextDensity(std::function<void()> handler);

/// Tells the desktop that the start that it calls `startupId` is over. Until then it says "loading", since
/// only a new window shows that by itself.
void endStart(std::string_view startupId);

}  // namespace x11
