#pragma once

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "foundation/LatestWork.h"
#include "foundation/Settings.h"

/// How the program's icon in docks and menus, which they show while it's closed, too, came to be as it is.
enum class MacMainAnimalBundleIconStatus { normal, failed, otherIcon };
constexpr auto enumNames(MacMainAnimalBundleIconStatus) {
  return caseNames("normal", "failed", "otherIcon");
}

/// The icon of the main animal in the user's icon theme, where it wins over the installed one, the cat's.
///
/// The file says itself that it comes from here. One that doesn't, or that was changed since, is the user's
/// own and stays.
class MacMainAnimalBundleIcon {
 public:
  explicit MacMainAnimalBundleIcon(Path file) : file_(std::move(file)) {}
  /// Of the program with this identifier.
  static MacMainAnimalBundleIcon of(std::string_view identifier);

  MacMainAnimalBundleIconStatus show(MacNowAnimal animal) const;

 private:
  Path file_;
};

/// Keeps that icon in step with the main animal, off the main thread, and the outcome in the settings.
class MacMainAnimalBundleIconSync {
 public:
  explicit MacMainAnimalBundleIconSync(MacMainAnimalBundleIcon icon,
                                       Settings& settings = Settings::standard())
      : icon_(std::move(icon)), settings_(settings) {}
  /// Of this program; null for a copy that is gone tomorrow, or that only runs for a probe.
  static std::shared_ptr<MacMainAnimalBundleIconSync> live(std::string_view identifier);

  void requestSync(MacNowAnimal animal);

  /// How it went, for the settings.
  std::string caption(const TidewellCopy& copy) const;

 private:
  void store(MacMainAnimalBundleIconStatus status);

  const MacMainAnimalBundleIcon icon_;
  Settings& settings_;
  LatestWork work_{TaskPriority::utility};
};
