#include "TidewellUI/Covers/MacOnboardingCoverAnimation.h"

#include <algorithm>
#include <cmath>
#include <fmt/ranges.h>
#include <set>

#include "foundation/Files.h"
#include "foundation/Json.h"

namespace {

using Animation = MacOnboardingCoverAnimation;
using Error = MacOnboardingCoverAnimationError;
using Point = Animation::Point;

constexpr std::int64_t maximumFileSize = 299'999;
constexpr size_t maximumLayerCount = 64;
constexpr std::string_view sizeProblem = "file: over the size limit";

struct Range {
  std::int64_t least, most;
};
constexpr Range coordinates = {-4096, 4096};

/// Leaves the reading of a file at the first rule that it breaks.
struct BrokenRule {
  std::string message;
};
[[noreturn]] void fail(std::string_view path, std::string_view problem) {
  throw BrokenRule{fmt::format("{}: {}", path, problem)};
}

/// A value of the file, with the place that a problem is told of.
struct Value {
  const Json& json;
  std::string path;

  Value at(std::string_view member, std::string_view pathEnd) const {
    return {*json.object()->find(member), path + std::string(pathEnd)};
  }
  Value at(std::string_view member) const { return at(member, fmt::format(".{}", member)); }
  /// The member, whose problems are told of this value.
  Value here(std::string_view member) const { return at(member, ""); }

  const Value& object(const std::set<std::string>& keys) const {
    if (!json.object()) fail(path, "expected an object");
    std::set<std::string> found, wrong;
    for (const JsonMember& member : *json.object()) found.insert(member.key);
    std::ranges::set_symmetric_difference(found, keys, std::inserter(wrong, wrong.end()));
    if (!wrong.empty())
      fail(path, fmt::format("unexpected or missing fields [\"{}\"]", fmt::join(wrong, "\", \"")));
    return *this;
  }
  const Json::Array& array() const {
    if (!json.array()) fail(path, "expected an array");
    return *json.array();
  }
  const std::string& text() const {
    if (!json.text()) fail(path, "expected a string");
    return *json.text();
  }
  double number() const {
    const auto number = json.number();
    if (!number) fail(path, "expected a number");
    return *number;
  }
  int integer(Range range) const {
    number();
    const auto whole = json.kind() == Json::Kind::integer ? json.integer<std::int64_t>() : std::nullopt;
    if (!whole || *whole < range.least || *whole > range.most)
      fail(path, fmt::format("expected an integer in {}...{}", range.least, range.most));
    return static_cast<int>(*whole);
  }
  std::vector<int> integers(size_t count, Range range) const {
    if (array().size() != count) fail(path, fmt::format("expected {} integers", count));
    std::vector<int> numbers;
    for (const Json& element : array()) numbers.push_back(Value{element, path}.integer(range));
    return numbers;
  }

  // A property that doesn't move
  Value constant() const {
    object({"a", "k"}).at("a").integer({0, 0});
    return here("k");
  }
  void mustBe(const std::vector<int>& expected) const {
    if (constant().integers(expected.size(), coordinates) != expected)
      fail(path, fmt::format("expected [{}]", fmt::join(expected, ", ")));
  }
  void mustBe(int expected) const {
    if (constant().integer(coordinates) != expected) fail(path, fmt::format("expected {}", expected));
  }
};

Point point(const Value& value) {
  const std::vector<int> numbers = value.integers(3, coordinates);
  if (numbers[2] != 0) fail(value.path, "expected a 2D position with zero Z");
  return {numbers[0], numbers[1]};
}

bool isOpaque(const Value& value, int opacity) {
  if (opacity != 0 && opacity != 100) fail(value.path, "opacity must be 0 or 100");
  return opacity == 100;
}

/// `still` reads the value of a track without keyframes, `moving` that of one keyframe.
template <class T, class Still, class Moving>
Animation::Track<T> track(const Value& value, int frameCount, Still still, Moving moving) {
  value.object({"a", "k"});
  if (value.at("a").integer({0, 1}) == 0) return {{{0, still(value.here("k"))}}};
  Animation::Track<T> track;
  const Json::Array& keyframes = value.at("k").array();
  if (keyframes.empty()) fail(value.path, "empty keyframe track");
  for (const Json& each : keyframes) {
    const Value keyframe = {each, value.path};
    Value{each, value.path + ".k"}.object({"t", "s", "h"});
    keyframe.at("h").integer({1, 1});
    const int frame = keyframe.at("t").integer({0, frameCount - 1});
    if (track.keys.empty() ? frame != 0 : frame <= track.keys.back().frame)
      fail(value.path, "keyframes must start on frame 0 and increase");
    track.keys.push_back({frame, moving(keyframe.here("s"))});
  }
  return track;
}

void checkGroupTransform(const Value& value) {
  value.object({"ty", "p", "a", "s", "o", "r"});
  if (value.here("ty").text() != "tr") fail(value.path, "missing group transform");
  value.at("p").mustBe({0, 0});
  value.at("a").mustBe({0, 0});
  value.at("s").mustBe({100, 100});
  value.at("o").mustBe(100);
  value.at("r").mustBe(0);
}

std::uint32_t colour(const Value& value) {
  value.object({"ty", "c", "o"});
  if (value.here("ty").text() != "fl") fail(value.path, "expected a solid fill");
  value.at("o").mustBe(100);
  const Value parts = value.at("c").constant();
  if (parts.array().size() != 4) fail(value.path, "expected RGBA");
  std::uint32_t hex = 0;
  for (size_t index = 0; index < 4; ++index) {
    const double part = Value{parts.array()[index], parts.path}.number();
    if (part < 0 || part > 1 || (index == 3 && part != 1)) fail(value.path, "invalid RGBA fill");
    if (index < 3) hex = hex << 8 | static_cast<std::uint32_t>(std::lround(part * 255));
  }
  return hex;
}

Animation::Rect rectangle(const Value& value, const Animation& canvas) {
  value.object({"ty", "p", "s", "r"});
  if (value.here("ty").text() != "rc") fail(value.path, "expected a rectangle");
  value.at("r").mustBe(0);
  const auto size = value.at("s").constant().integers(2, {1, std::max(canvas.width, canvas.height)});
  const Value centre = value.at("p").constant();
  if (centre.array().size() != 2) fail(value.path, "invalid rectangle centre");
  const double left = Value{centre.array()[0], centre.path}.number() - size[0] / 2.0;
  const double top = Value{centre.array()[1], centre.path}.number() - size[1] / 2.0;
  if (left < 0 || top < 0 || left + size[0] > canvas.width || top + size[1] > canvas.height)
    fail(value.path, "rectangle outside the composition");
  if (left != std::floor(left) || top != std::floor(top))
    fail(value.path, "rectangle edges must land on integer coordinates");
  return {static_cast<int>(left), static_cast<int>(top), size[0], size[1]};
}

bool overlap(const Animation::Rect& a, const Animation::Rect& b) {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

std::vector<Animation::Fill> fills(const Value& shapes, const Animation& canvas) {
  if (shapes.array().empty()) fail(shapes.path, "missing shape groups");
  std::vector<Animation::Fill> fills;
  for (const Json& each : shapes.array()) {
    const Value group = {each, shapes.path};
    group.object({"ty", "it"});
    if (group.at("ty").text() != "gr") fail(group.path, "expected a group");
    const Json::Array& items = group.at("it").array();
    if (items.size() < 3) fail(group.path, "expected rectangles, one fill and one transform");
    checkGroupTransform({items.back(), group.path + ".tr"});
    const std::uint32_t hex = colour({items[items.size() - 2], group.path + ".fl"});
    for (size_t index = 0; index + 2 < items.size(); ++index) {
      const Animation::Rect rect = rectangle({items[index], group.path + ".rc"}, canvas);
      if (std::ranges::any_of(fills, [&](const Animation::Fill& fill) { return overlap(fill.rect, rect); }))
        fail(group.path, "overlapping rectangles within a layer");
      fills.push_back({rect, hex});
    }
  }
  return fills;
}

void checkBounds(const Animation::Layer& layer, const Animation& canvas, std::string_view path) {
  for (const auto& [frame, offset] : layer.position.keys) {
    for (const auto& [rect, hex] : layer.fills) {
      const int x = rect.x + offset.x, y = rect.y + offset.y;
      if (x < 0 || y < 0 || x + rect.width > canvas.width || y + rect.height > canvas.height)
        fail(path, "layer extends past the composition");
    }
  }
}

Animation::Layer layer(const Value& value, int number, const Animation& canvas) {
  value.object({"ty", "ind", "nm", "ip", "op", "st", "ks", "shapes"});
  value.at("ty").integer({4, 4});
  value.at("ind").integer({number, number});
  Animation::Layer layer = {.name = value.at("nm").text()};
  value.at("ip").integer({0, 0});
  value.at("op").integer({canvas.frameCount, canvas.frameCount});
  value.at("st").integer({0, 0});
  const Value transform = value.at("ks");
  transform.object({"p", "a", "s", "o", "r"});
  transform.at("a").mustBe({0, 0, 0});
  transform.at("s").mustBe({100, 100, 100});
  transform.at("r").mustBe(0);
  layer.position = track<Point>(transform.at("p"), canvas.frameCount, point, point);
  layer.visibility = track<bool>(
      transform.at("o"), canvas.frameCount,
      [](const Value& still) { return isOpaque(still, still.integer({0, 100})); },
      [](const Value& moving) { return isOpaque(moving, moving.integers(1, {0, 100})[0]); });
  layer.fills = fills(value.at("shapes"), canvas);
  checkBounds(layer, canvas, value.path);
  return layer;
}

Animation animation(const Json& json) {
  const Value root = {json, "root"};
  root.object({"v", "nm", "w", "h", "fr", "ip", "op", "assets", "layers"});
  const auto member = [&](std::string_view key) {
    return Value{*json.object()->find(key), std::string(key)};
  };
  member("v").text();
  member("nm").text();
  Animation animation = {.width = member("w").integer({1, 256}), .height = member("h").integer({1, 256})};
  animation.framesPerSecond = member("fr").integer({1, 60});
  member("ip").integer({0, 0});
  animation.frameCount = member("op").integer({1, 3600});
  if (!member("assets").array().empty()) fail("assets", "external or precomposed assets");
  const Json::Array& layers = member("layers").array();
  if (layers.empty()) fail("layers", "empty");
  if (layers.size() > maximumLayerCount) fail("layers", fmt::format("more than {}", maximumLayerCount));
  for (const Json& each : layers) {
    const int number = static_cast<int>(animation.layers.size()) + 1;
    animation.layers.push_back(layer({each, fmt::format("layers[{}]", number)}, number, animation));
  }
  return animation;
}

}  // namespace

std::string MacOnboardingCoverAnimation::resourceName(MacOnboardingCoverScene scene, bool isDark) {
  return fmt::format("onboarding-{}.{}", rawValue(scene), isDark ? "dark" : "light");
}

std::expected<MacOnboardingCoverAnimation, MacOnboardingCoverAnimationError>
MacOnboardingCoverAnimation::load(MacOnboardingCoverScene scene, bool isDark, const Bundle& bundle) {
  const Path file = bundle.path() / (resourceName(scene, isDark) + ".json");
  const auto content = files::read(file, maximumFileSize);
  if (!content) {
    using ReadError = files::ReadError::Kind;
    if (content.error().kind == ReadError::missing) return std::unexpected(Error{Error::missingResource});
    if (content.error().kind == ReadError::tooLarge)
      return std::unexpected(Error{Error::profile, std::string(sizeProblem)});
    return std::unexpected(Error{Error::unreadable});
  }
  return parse(*content);
}

std::expected<MacOnboardingCoverAnimation, MacOnboardingCoverAnimationError>
MacOnboardingCoverAnimation::parse(std::string_view text) {
  if (std::ssize(text) > maximumFileSize)
    return std::unexpected(Error{Error::profile, std::string(sizeProblem)});
  const auto json = Json::parse(text);
  if (!json || (!json->object() && !json->array())) return std::unexpected(Error{Error::unreadable});
  try {
    return animation(*json);
  } catch (const BrokenRule& broken) {
    return std::unexpected(Error{Error::profile, broken.message});
  }
}

std::vector<MacOnboardingCoverAnimation::Fill> MacOnboardingCoverAnimation::fills(int frame) const {
  const int shown = (frame % frameCount + frameCount) % frameCount;
  std::vector<Fill> painted;
  for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
    if (!layer->visibility.at(shown)) continue;
    const Point offset = layer->position.at(shown);
    for (Fill fill : layer->fills) {
      fill.rect.x += offset.x;
      fill.rect.y += offset.y;
      painted.push_back(fill);
    }
  }
  return painted;
}

int onboardingCoverFrameIndex(int framesPerSecond, int frameCount, double elapsed) {
  const double frames = std::round((elapsed > 0 ? elapsed : 0) * framesPerSecond);
  if (!std::isfinite(frames) || frames >= 0x1p62) return 0;
  return static_cast<int>(static_cast<std::int64_t>(frames) % frameCount);
}

int onboardingCoverPixelScale(int width, int height, double availableWidth, double availableHeight) {
  if (width <= 0 || height <= 0) return 1;
  const double most = std::min(availableWidth / width, availableHeight / height);
  if (!std::isfinite(most) || most < 1) return 1;
  return static_cast<int>(std::min(most, 64.0));
}
