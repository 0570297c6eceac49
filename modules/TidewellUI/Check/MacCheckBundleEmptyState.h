#pragma once

#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// Why there is nothing to choose from.
enum class MacCheckBundleEmptyState { nothingFound, nothingInReadScope, notLooked, looking, couldNotRead };
constexpr auto enumNames(MacCheckBundleEmptyState) {
  return caseNames("nothingFound", "nothingInReadScope", "notLooked", "looking", "couldNotRead");
}

/// For a group without candidates; `row` is what the result says of it, if anything.
MacCheckBundleEmptyState emptyState(const std::optional<MacCheckBundleRow>& row);

std::string emptyStateText(MacCheckBundleEmptyState state, const TidewellCopy& copy);
