#pragma once

#include "foundation/Json.h"
#include "foundation/Path.h"

// Our files name places by their paths. With a new login name, or on a new disk, the home folder may have
// another path, and what people said of the places in it counts there.

/// Notes where the home folder is, for whoever reads our files once it's elsewhere. Each start does so.
void noteHome();

/// Where the place is now that a file of ours names.
Path placeNow(const Path& stored);
/// What a file of ours holds, with all such places as they are now: paths, URLs, and paths after a word and a
/// colon.
std::expected<Json, JsonError> parseStored(std::string_view text);
