#include "foundation/Record.h"

namespace record {

JsonError in(std::string_view member, JsonError error) {
  const bool needsDot = !error.place.empty() && !error.place.starts_with('[');
  error.place = std::string(member) + (needsDot ? "." : "") + error.place;
  return error;
}

std::unexpected<JsonError> expected(std::string_view what) {
  return std::unexpected(JsonError{"expected " + std::string(what)});
}

}  // namespace record
