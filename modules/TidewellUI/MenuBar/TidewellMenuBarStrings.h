#pragma once

#include "TidewellUI/MenuBar/TidewellMenuBarReminder.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// The words of the card that shows how much room is left.
struct TidewellMenuBarFreeSpaceCard {
  std::string label = {};
  std::optional<std::string> value = {};  ///< Absent, like the fraction, when the disk doesn't say.
  std::string detail = {};
  std::optional<double> usedFraction = {};
  std::string accessibilityLabel = {};

  bool operator==(const TidewellMenuBarFreeSpaceCard&) const = default;
};

/// What the user has asked for that goes on while no window is open.
struct WorkWithoutWindow {
  bool hasReminders = false;
  bool hasAutomaticCleanup = false;

  bool isAny() const { return hasReminders || hasAutomaticCleanup; }
};

/// What the status icon's popover and the reminders say of a moment. What the machine didn't tell is left
/// out.
struct TidewellMenuBarStrings {
  TidewellCopy copy;

  TidewellMenuBarFreeSpaceCard freeSpaceCard(const TidewellMenuBarStatusSnapshot& snapshot) const;
  std::optional<std::string> cpuText(const TidewellMenuBarStatusSnapshot& snapshot) const;
  std::optional<std::string> memoryText(const TidewellMenuBarStatusSnapshot& snapshot) const;

  std::string reminderTitle() const;
  std::string reminderBody(const std::vector<TidewellMenuBarReminder>& reminders,
                           const TidewellMenuBarStatusSnapshot& snapshot) const;

  /// The command that brings the window back, wherever it stands.
  std::string openTitle() const;
  std::string quitTitle() const;

  // Said once, when the last window goes and the program doesn't.
  std::string keepsRunningTitle() const;
  std::string keepsRunningBody(WorkWithoutWindow work) const;

  /// "12%"; "—" for what is no number.
  static std::string percentText(double fraction);

 private:
  std::string lowDiskSpaceLine(const TidewellMenuBarStatusSnapshot& snapshot) const;
};
