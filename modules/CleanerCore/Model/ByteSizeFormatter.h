#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace ByteSizeFormatter {

/// A size as people read it, in steps of 1024: "1.5 GB", in Korean "1.5GB". The number looks the same in
/// every language, with a full stop. Negative sizes are 0.
std::string format(std::int64_t bytes, std::string_view language);

}  // namespace ByteSizeFormatter
