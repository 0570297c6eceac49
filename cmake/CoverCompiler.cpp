// Draws a scene of resources/covers as Lottie files: compile-covers SCENE LIGHT.json DARK.json
// The README beside the scenes says how they are written.

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>
#include <string>
#include <vector>

#include "TidewellUI/Animals/MacNowSprites.h"
#include "foundation/Json.h"

namespace {

struct Fault {
  int line;
  std::string problem;
};

// The state of a layer from this frame until its next key. The place is counted in the scene's own
// coordinates, not from the layer's start.
struct Key {
  int frame;
  int x, y;
  bool isShown;
};
struct Layer {
  std::string name;
  TidewellPixelSprite drawing;
  // Never empty and in rising order of frames, with the first key at frame 0: readLayer makes that
  // one and readKey keeps the order. lottie() and track() rely on it when they take the first key.
  std::vector<Key> keys;
};
struct Scene {
  int width = 0, height = 0, framesPerSecond = 0, frameCount = 0;
  TidewellPixelSprite::Palette palette;
  std::map<std::string, TidewellPixelSprite> drawings;
  std::vector<Layer> layers;  ///< From the back to the front.
};

/// Reads a scene line by line.
class SceneReader {
 public:
  explicit SceneReader(std::istream& input) : input_(input) {}

  // Carries out one instruction per line, so order matters: a colour must stand before the
  // drawings that use it, a drawing before the layer that shows it, and "frames" before the first
  // key, because frameCount is 0 until then and readKey refuses every frame. A line that starts
  // with a digit is a key of the layer shown last.
  Scene read() {
    while (nextLine()) {
      std::istringstream words(line_);
      std::string word;
      if (!(words >> word) || word.starts_with('#')) continue;
      if (word == "size") {
        words >> scene_.width >> scene_.height;
      } else if (word == "speed") {
        words >> scene_.framesPerSecond;
      } else if (word == "frames") {
        words >> scene_.frameCount;
      } else if (word == "colour") {
        readColour(words);
      } else if (word == "drawing") {
        readDrawing(words);
      } else if (word == "show") {
        readLayer(words);
      } else if (std::isdigit(word[0]) && !scene_.layers.empty()) {
        readKey(std::stoi(word), words);
      } else {
        fail("\"" + word + "\" is no instruction");
      }
      if (words.fail() && !words.eof()) fail("a number is missing");
    }
    // A member is not moved out by a plain return, hence the explicit move. The reader is spent
    // afterwards.
    return std::move(scene_);
  }

 private:
  bool nextLine() {
    // Counted before reading, so that the first line is 1 and fail() names the line that is being
    // read.
    ++number_;
    return static_cast<bool>(std::getline(input_, line_));
  }
  [[noreturn]] void fail(const std::string& problem) const { throw Fault{number_, problem}; }

  void readColour(std::istream& words) {
    std::string letter;
    std::uint32_t light = 0, dark = 0;
    // Both forms are hexadecimal, as in "b 4A3629 E6DDD1". Drawings look colours up by single
    // characters, so a longer name could not be used in one.
    if (!(words >> letter >> std::hex >> light >> dark))
      fail("a colour is a letter with a light and a dark form");
    scene_.palette[letter] = {light, dark};
  }

  void readDrawing(std::istream& words) {
    std::string name;
    words >> name;
    std::vector<std::string> rows;
    // The rows follow on lines of their own until an empty line or the end of the file. Within
    // them "#" is no comment but a colour like any other letter, and "." leaves a cell free.
    while (nextLine() && !line_.empty()) {
      // Checked row by row as they are read, so that a fault names the row's own line and not that
      // of the "drawing" instruction.
      for (const char letter : line_)
        if (letter != '.' && !scene_.palette.contains(std::string(1, letter)))
          fail(std::string("no colour is called \"") + letter + "\"");
      rows.push_back(line_);
    }
    scene_.drawings[name] = TidewellPixelSprite(std::move(rows), scene_.palette);
  }

  void readLayer(std::istream& words) {
    std::string name;
    Key key = {.frame = 0, .x = 0, .y = 0, .isShown = true};
    if (!(words >> name >> key.x >> key.y)) fail("a layer needs a drawing and a place");
    // The drawing is looked up right here, so an unknown name is reported at the line that uses
    // it. A layer without further keys stays visible in its place throughout.
    scene_.layers.push_back({name, drawing(name), {key}});
  }

  /// One of the scene's own, or an animal in one of its moods, such as "cat.idle".
  TidewellPixelSprite drawing(const std::string& name) const {
    // The scene's own drawings come first, so one of them may take the name of an animal's sprite.
    if (const auto found = scene_.drawings.find(name); found != scene_.drawings.end()) return found->second;
    // "cat.idle" is split at 3 into "cat" and "idle". Without a point, find gives npos and the
    // last index is taken instead: "tree" becomes "tre" and an empty mood, and substr(point + 1)
    // still starts within its allowed range.
    const size_t point = std::min(name.find('.'), name.size() - 1);
    const auto animal = fromRawValue<MacNowAnimal>(name.substr(0, point));
    const auto mood = fromRawValue<MacNowSprites::Mood>(name.substr(point + 1));
    if (!animal || !mood) fail("nothing is called \"" + name + "\"");
    return MacNowSprites::sprite(*animal, *mood);
  }

  void readKey(int frame, std::istringstream& words) {
    std::vector<Key>& keys = scene_.layers.back().keys;
    // Starts from the key before, so a line names just what changes: "12 gone" hides the layer and
    // keeps its place, "20 40 8 back" moves it to 40, 8 and shows it again.
    Key key = keys.back();
    key.frame = frame;
    std::string word;
    while (words >> word) {
      if (word == "gone" || word == "back") {
        key.isShown = word == "back";
      } else {
        key.x = std::stoi(word);
        if (!(words >> key.y)) fail("a place has two numbers");
      }
    }
    // With 60 frames the last one allowed is 59. The frame of the key before is allowed too and
    // handled next.
    if (frame < keys.back().frame || frame >= scene_.frameCount)
      fail("this frame comes too early or too late");
    // A second key for the same frame takes the place of the first. So "0 gone" right below "show"
    // makes a layer that starts hidden.
    if (frame == keys.back().frame) keys.pop_back();
    keys.push_back(key);
  }

  std::istream& input_;
  std::string line_;
  int number_ = 0;
  Scene scene_;
};

struct Rectangle {
  int x, y, width, height;
};

/// Few large rectangles instead of many squares.
std::map<std::uint32_t, std::vector<Rectangle>> rectangles(const TidewellPixelSprite& drawing, bool isDark) {
  // Sorted by row and then by column, so the first entry is the leftmost square of the topmost row
  // left, and a rectangle needs to grow only to the right and downwards.
  std::map<std::pair<int, int>, std::uint32_t> squares;
  for (const auto& cell : drawing.cells())
    squares[{cell.row, cell.column}] = isDark ? cell.color.darkHex : cell.color.lightHex;
  std::map<std::uint32_t, std::vector<Rectangle>> found;
  while (!squares.empty()) {
    // Copies, not references: the squares erased below include this very one.
    const auto [place, hex] = *squares.begin();
    const auto [y, x] = place;
    const auto has = [&](int row, int column) {
      const auto square = squares.find({row, column});
      return square != squares.end() && square->second == hex;
    };
    // Width is settled before height. Three squares above two of the same colour become one
    // rectangle of 3 by 1 and one of 2 by 1. Each round erases at least the square it began with,
    // so the loop ends.
    int width = 1, height = 1;
    while (has(y, x + width)) ++width;
    const auto hasRow = [&](int row) {
      for (int column = x; column < x + width; ++column)
        if (!has(row, column)) return false;
      return true;
    };
    while (hasRow(y + height)) ++height;
    for (int row = y; row < y + height; ++row)
      for (int column = x; column < x + width; ++column) squares.erase({row, column});
    found[hex].push_back({x, y, width, height});
  }
  return found;
}

// A Lottie property that isn't animated: "a" is 0 and "k" holds the value itself.
Json constant(Json value) {
  return JsonObject{{"a", 0}, {"k", std::move(value)}};
}
Json numbers(std::initializer_list<double> values) {
  Json::Array array;
  for (const double value : values) {
    // Whole numbers are stored as integers and others, such as 13.5, as they are. The values must
    // lie within the range of int for the cast to be valid.
    if (value == static_cast<int>(value)) {
      array.push_back(static_cast<int>(value));
    } else {
      array.push_back(value);
    }
  }
  return array;
}

Json groups(const TidewellPixelSprite& drawing, Key at, bool isDark) {
  Json::Array groups;
  for (const auto& [hex, parts] : rectangles(drawing, isDark)) {
    Json::Array items;
    // Lottie places a rectangle by its centre: a layer at 10 with a part at column 2 that is 3
    // wide gives 10 + 2 + 1.5 = 13.5. The start of the layer is thus part of the shapes, and
    // lottie() must leave it out of the movement.
    for (const auto& [x, y, width, height] : parts)
      items.push_back(JsonObject{{"ty", "rc"},
                                 {"p", constant(numbers({at.x + x + width / 2.0, at.y + y + height / 2.0}))},
                                 {"s", constant(numbers({double(width), double(height)}))},
                                 {"r", constant(0)}});
    // Lottie wants each colour channel between 0 and 1: of 0x4A3629, shift 16 takes 0x4A, and 74 /
    // 255 is about 0.29.
    const auto part = [hex](int shift) { return ((hex >> shift) & 0xFF) / 255.0; };
    items.push_back(JsonObject{
        {"ty", "fl"}, {"c", constant(numbers({part(16), part(8), part(0), 1}))}, {"o", constant(100)}});
    // The group's transform, which changes nothing here and has to be its last item.
    items.push_back(JsonObject{{"ty", "tr"},
                               {"p", constant(numbers({0, 0}))},
                               {"a", constant(numbers({0, 0}))},
                               {"s", constant(numbers({100, 100}))},
                               {"o", constant(100)},
                               {"r", constant(0)}});
    groups.push_back(JsonObject{{"ty", "gr"}, {"it", std::move(items)}});
  }
  return groups;
}

/// `value` gives what a track holds in a keyframe; a track that never changes has none.
template <class Value>
Json track(const std::vector<Key>& keys, Value value, bool isArray) {
  // A key that leaves this value as it was adds no frame: opacities 100, 100, 0 at frames 0, 10,
  // 20 give frames at 0 and 20. "h" makes the value jump at its frame instead of gliding there.
  Json::Array frames;
  for (const Key& key : keys)
    if (frames.empty() || !(value(key) == *frames.back().member("s")))
      frames.push_back(JsonObject{{"t", key.frame}, {"s", value(key)}, {"h", 1}});
  if (frames.size() > 1) return JsonObject{{"a", 1}, {"k", std::move(frames)}};
  const Json& only = *frames[0].member("s");
  // `value` returns an array in any case, since keyframes hold arrays. A constant opacity, though,
  // is a bare number, so [100] becomes 100.
  return constant(isArray ? only : (*only.array())[0]);
}

std::string lottie(const Scene& scene, const std::string& name, bool isDark) {
  Json::Array layers;
  // Lottie lists the topmost layer first, while the scene goes from back to front.
  for (auto layer = scene.layers.rbegin(); layer != scene.layers.rend(); ++layer) {
    const Key start = layer->keys.front();
    const auto place = [&](const Key& key) {
      // Counted from the first key, whose place is already in the shapes: a start at 10, 20 and a
      // key at 14, 20 give a shift of 4, 0.
      return numbers({double(key.x - start.x), double(key.y - start.y), 0});
    };
    const auto opacity = [](const Key& key) { return numbers({key.isShown ? 100.0 : 0.0}); };
    layers.push_back(JsonObject{{"ty", 4},
                                {"ind", layers.size() + 1},
                                {"nm", layer->name},
                                {"ip", 0},
                                {"op", scene.frameCount},
                                {"st", 0},
                                {"ks", JsonObject{{"p", track(layer->keys, place, true)},
                                                  {"a", constant(numbers({0, 0, 0}))},
                                                  {"s", constant(numbers({100, 100, 100}))},
                                                  {"o", track(layer->keys, opacity, false)},
                                                  {"r", constant(0)}}},
                                {"shapes", groups(layer->drawing, start, isDark)}});
  }
  return Json(JsonObject{{"v", "5.7.0"},
                         {"nm", name},
                         {"w", scene.width},
                         {"h", scene.height},
                         {"fr", scene.framesPerSecond},
                         {"ip", 0},
                         {"op", scene.frameCount},
                         {"assets", Json::Array()},
                         {"layers", std::move(layers)}})
      .write()
      .value();
}

}  // namespace

int main(int count, char** values) {
  if (count != 4) {
    std::fputs("Usage: compile-covers SCENE LIGHT.json DARK.json\n", stderr);
    return 2;
  }
  std::ifstream input(values[1]);
  try {
    const Scene scene = SceneReader(input).read();
    for (const bool isDark : {false, true}) {
      std::ofstream output(values[isDark ? 3 : 2]);
      output << lottie(scene, std::string(Path(values[1]).name()), isDark);
      // A stream that couldn't be opened or written stays in its failed state, so this one check
      // after the flush covers both.
      if (!output.flush()) throw Fault{0, std::string("can't write ") + values[isDark ? 3 : 2]};
    }
  } catch (const Fault& fault) {
    std::fprintf(stderr, "%s:%d: error: %s\n", values[1], fault.line, fault.problem.c_str());
    return 1;
  }
}
