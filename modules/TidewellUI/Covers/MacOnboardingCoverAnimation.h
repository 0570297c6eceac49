#pragma once

#include <cstdint>
#include <expected>
#include <string>
#include <string_view>
#include <vector>

#include "TidewellUI/Covers/MacOnboardingCoverScene.h"
#include "propertylist/Bundle.h"

/// Why an animation can't be shown.
struct MacOnboardingCoverAnimationError {
  enum class Kind {
    profile,  ///< The file breaks a rule; `message` says where and which.
    missingResource,
    unreadable,  ///< Not to be read, or no JSON.
  };
  using enum Kind;

  Kind kind;
  std::string message = {};

  bool operator==(const MacOnboardingCoverAnimationError&) const = default;
};

/// A small picture of squares that moves in steps, over and over.
///
/// Its files are Lottie, of which they use only a little: filled rectangles in layers that stand, jump, show
/// and hide. A file that holds anything else is refused whole.
struct MacOnboardingCoverAnimation {
  struct Point {
    int x = 0, y = 0;
    bool operator==(const Point&) const = default;
  };
  struct Rect {
    int x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;
  };
  struct Fill {
    Rect rect = {};
    std::uint32_t hex = 0;  ///< 0xRRGGBB
    bool operator==(const Fill&) const = default;
  };
  /// A value that holds from one frame to the next key. The first key is on frame 0.
  template <class Value>
  struct Track {
    struct Key {
      int frame = 0;
      Value value = {};
      bool operator==(const Key&) const = default;
    };
    std::vector<Key> keys = {};

    const Value& at(int frame) const {
      auto key = keys.end() - 1;
      while (key != keys.begin() && key->frame > frame) --key;
      return key->value;
    }
    bool operator==(const Track&) const = default;
  };
  struct Layer {
    std::string name = {};
    Track<Point> position = {};
    Track<bool> visibility = {};
    std::vector<Fill> fills = {};
    bool operator==(const Layer&) const = default;
  };

  int width = 0, height = 0;
  int framesPerSecond = 0;
  int frameCount = 0;
  std::vector<Layer> layers = {};  ///< The first one lies on top.

  static std::string resourceName(MacOnboardingCoverScene scene, bool isDark);
  static std::expected<MacOnboardingCoverAnimation, MacOnboardingCoverAnimationError> load(
      MacOnboardingCoverScene scene, bool isDark, const Bundle& bundle);
  static std::expected<MacOnboardingCoverAnimation, MacOnboardingCoverAnimationError> parse(
      std::string_view json);

  /// What to paint, in this order. Frames go round, backwards as well.
  std::vector<Fill> fills(int frame) const;

  bool operator==(const MacOnboardingCoverAnimation&) const = default;
};

/// The frame to show so many seconds after the start.
int onboardingCoverFrameIndex(int framesPerSecond, int frameCount, double elapsed);

/// How many points wide a square of the picture is, so that all of it fits.
int onboardingCoverPixelScale(int width, int height, double availableWidth, double availableHeight);
