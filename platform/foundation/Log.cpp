#include "foundation/Log.h"

#include <unistd.h>

void Log::write(std::string_view level, std::string_view text) const {
  std::string line = "Tidewell ";
  line.append(category_).append(" ").append(level).append(": ");
  for (const char character : text) {
    const auto byte = static_cast<unsigned char>(character);
    line += byte < ' ' || byte == 0x7F ? '?' : character;
  }
  line += '\n';
  [[maybe_unused]] const auto written = ::write(STDERR_FILENO, line.data(), line.size());
}
