#pragma once

#include "TidewellUI/Wording/TidewellCopy.h"

/// What to do when nothing may start Pebblo by itself because of where it lies.
std::string passingPlaceText(const TidewellCopy& copy);
