#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "views/Environment.h"
#include "views/Geometry.h"
#include "views/View.h"

/// A window that shows a view.
///
/// Closing it only hides it: the view keeps its state, and `reveal` brings the same window back. It
/// goes with this object.
class Window {
 public:
  struct Options {
    std::string title = {};
    Size size;
    Size minimumSize = {};
    /// Under this name it opens where and as large as it was last; without one, in the middle of the screen.
    std::string identifier = {};
    /// The user has closed it.
    std::function<void()> onClose = {};
  };

  Window(Options options, View content);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  /// Brings the window to the user, wherever it was: hidden, minimized or behind others.
  void reveal();
  /// Hides the window as closing does, without `onClose`.
  void orderOut();
  /// Colours the title that the desktop adds, where it lets windows choose. Nothing follows the desktop.
  void setTitleScheme(std::optional<ColorScheme> scheme);

  bool isVisible() const;
  /// A sheet or dialog covers what the window shows.
  bool hasSheet() const;

  /// All windows of the program, in the order in which they were made.
  static const std::vector<Window*>& all();
  /// The one that takes the keys now; null while another program does.
  static Window* key();

 private:
  friend class Alert;
  class Frame;
  std::unique_ptr<Frame> frame_;
};
