#pragma once

#include <optional>
#include <string>

#include "CleanerCore/SystemData/SystemDataPiece.h"
#include "TidewellUI/Wording/MacSystemDataReducer.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// What is said of a piece of System Data, whatever its size.
struct SystemDataPieceText {
  std::string title;
  std::string summary;                      ///< What it is, in a sentence or two.
  std::optional<std::string> howTo = {};    ///< How people can make it smaller themselves.
  std::optional<std::string> warning = {};  ///< What can't be had again then.
  std::optional<std::string> caution = {};

  static SystemDataPieceText of(SystemDataPieceKind kind, const TidewellCopy& copy);
};

/// What a check does about a piece.
struct MacSystemDataCheckCoverage {
  enum class Extent { none, partial, full };

  Extent extent = Extent::none;
  std::optional<std::string> note = {};  ///< Which part of it, for those who wonder.

  static MacSystemDataCheckCoverage of(SystemDataPieceKind kind, bool checkAlsoLooksAtDeveloperTools,
                                       const TidewellCopy& copy);
};

std::string actionText(SystemDataAction action, const TidewellCopy& copy);
std::string reducerTitle(MacSystemDataReducer reducer, const TidewellCopy& copy);

/// "2 GB", "At least 2 GB", or a word in its place.
std::string measurementText(const SystemDataMeasurement& measurement, const TidewellCopy& copy);

/// What is left out of all measurements.
std::string notLookedIntoText(const TidewellCopy& copy);
/// While measuring, and after it has ended early.
std::string measuringProgressText(std::int64_t completed, std::int64_t total, const TidewellCopy& copy);
std::string measuringStoppedText(const TidewellCopy& copy);

// About the disk as a whole. Sizes come as finished texts.

std::string usedSpacePhrase(const std::string& size, const TidewellCopy& copy);
std::string usedSpaceLine(const std::string& size, const TidewellCopy& copy);
std::string purgeableSpaceLine(const std::string& size, const TidewellCopy& copy);
std::string unreadablePlacesLine(std::int64_t count, bool showsFullDiskAccessGuidance,
                                 const TidewellCopy& copy);
