#pragma once

#include <memory>
#include <string>

#include "views/Geometry.h"
#include "views/View.h"

class Image;

/// The program's place among the status icons of the desktop. A click shows a popover beside it, another
/// one or a click elsewhere closes it; the menu holds the commands of `ApplicationMenu`.
class StatusItem {
 public:
  /// `name` is the tooltip, and what a screen reader says.
  StatusItem(const std::string& name, Size popoverSize, View popover);
  ~StatusItem();
  StatusItem(const StatusItem&) = delete;
  StatusItem& operator=(const StatusItem&) = delete;

  /// It has to stand out on light and on dark bars: desktops don't say which they have.
  void setImage(const Image& image);

  /// False while the desktop has no place for status icons. The program then has to be reached in other
  /// ways; the item shows up as soon as there is a place.
  bool isShown() const;

  bool isPopoverShown() const;
  void closePopover();
  /// What a click does.
  void press();

 private:
  class Icon;
  std::unique_ptr<Icon> icon_;
};
