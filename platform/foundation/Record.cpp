/*
 * Builds the error that record readers return for a mistyped value.
 */
#include "foundation/Record.h"

namespace record {

std::unexpected<JsonError> expected(std::string_view what) {
  return std::unexpected(JsonError{"expected " + std::string(what)});
}

}  // namespace record
