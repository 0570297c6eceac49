#pragma once

#include <cstdint>

/// Colours of pixel art, which knows only its own.
namespace TidewellSceneDesign {

/// Both as 0xRRGGBB.
struct SceneColor {
  std::uint32_t lightHex = 0;
  std::uint32_t darkHex = 0;
  bool operator==(const SceneColor&) const = default;
};

}  // namespace TidewellSceneDesign
