#pragma once

#include "foundation/Settings.h"

/// When the last check was completed, and how full the disk was then. Kept in the settings.
struct MacCheckHistory {
  std::optional<std::int64_t> usedBytes = {};
  /// Which disk that was: people copy their settings to a new one, and share them between computers.
  std::optional<std::string> volumeIdentifier = {};
  std::optional<Date> date = {};

  static MacCheckHistory load(const Settings& settings = Settings::standard());
  void save(Settings& settings = Settings::standard()) const;

  bool operator==(const MacCheckHistory&) const = default;
};
