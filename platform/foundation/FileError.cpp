#include "foundation/FileError.h"

#include <cstring>

std::string FileError::message() const {
  // strerror would follow the locale.
  const char* text = strerrordesc_np(code);
  return text ? text : "Unknown error " + std::to_string(code);
}
