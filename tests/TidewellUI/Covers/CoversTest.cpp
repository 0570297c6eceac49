/*
 * Checks the covers that introduce pages of the dashboard, from the file to the keyboard.
 * Animation files are parsed against strict rules, and frame and scale are worked out from time
 * and space. The names of covers already seen decide which are still due, a presentation leads
 * through those, and a key guard holds keys back meanwhile. The presentation and the guard carry
 * state, so the order of calls in their tests matters.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "TidewellUI/Covers/MacOnboardingCoverAnimation.h"
#include "TidewellUI/Covers/MacOnboardingCoverKeyGuard.h"
#include "TidewellUI/Covers/MacOnboardingCoverPresentation.h"
#include "TidewellUI/Language/TidewellLocalizer.h"

using enum MacOnboardingCoverScene;

namespace {

// The pieces that the cases below replace must occur in here character for character, spaces
// included.
constexpr std::string_view smallest = R"({"v": "5", "nm": "", "w": 16, "h": 16, "fr": 12, "ip": 0, "op": 24,
"assets": [], "layers": [{"ty": 4, "ind": 1, "nm": "square", "ip": 0, "op": 24, "st": 0,
"ks": {"a": {"a": 0, "k": [0, 0, 0]}, "s": {"a": 0, "k": [100, 100, 100]}, "r": {"a": 0, "k": 0},
"p": {"a": 0, "k": [0, 0, 0]}, "o": {"a": 0, "k": 100}},
"shapes": [{"ty": "gr", "it": [
{"ty": "rc", "p": {"a": 0, "k": [8, 8]}, "s": {"a": 0, "k": [16, 16]}, "r": {"a": 0, "k": 0}},
{"ty": "fl", "c": {"a": 0, "k": [1, 0.5, 0, 1]}, "o": {"a": 0, "k": 100}},
{"ty": "tr", "p": {"a": 0, "k": [0, 0]}, "a": {"a": 0, "k": [0, 0]}, "s": {"a": 0, "k": [100, 100]},
"o": {"a": 0, "k": 100}, "r": {"a": 0, "k": 0}}]}]}]})";

/// What the reader says of the smallest file with a piece of it replaced.
std::string problem(std::string_view piece, std::string_view other) {
  std::string file(smallest);
  file.replace(file.find(piece), piece.size(), other);
  const auto animation = MacOnboardingCoverAnimation::parse(file);
  return animation ? "" : animation.error().message;
}

}  // namespace

TEST(MacOnboardingCoverAnimation, ReadsTheLeastThatAFileCanHold) {
  const auto animation = MacOnboardingCoverAnimation::parse(smallest);
  ASSERT_TRUE(animation) << animation.error().message;
  EXPECT_EQ(animation->frameCount, 24);
  // A frame before the first still gives the picture. The rectangle is stored by its centre, so 8
  // - 16 / 2 puts its edge at 0, and the colour part 0.5 becomes 127.5, rounded up to 0x80.
  EXPECT_EQ(animation->fills(-1),
            (std::vector<MacOnboardingCoverAnimation::Fill>{{{0, 0, 16, 16}, 0xFF8000}}));
}

TEST(MacOnboardingCoverAnimation, SaysWhereAFileBreaksWhichRule) {
  // Each case breaks the valid file in one place. A centre of 8.5 puts the edges at 0.5 and 16.5,
  // which breaks two rules, and the message shows that leaving the composition is noticed first. A
  // width of 15 gives 0.5 and 15.5, inside but between whole coordinates. Moving the layer by 1
  // makes it end at 17 of 16.
  const struct {
    std::string_view piece, other, problem;
  } cases[] = {
      {R"("w": 16)", R"("w": 16.0)", "w: expected an integer in 1...256"},
      {R"("w": 16)", R"("w": true)", "w: expected a number"},
      {R"("assets": [])", R"("ddd": [])", "root: unexpected or missing fields [\"assets\", \"ddd\"]"},
      {R"("ind": 1)", R"("ind": 2)", "layers[1].ind: expected an integer in 1...1"},
      {R"("o": {"a": 0, "k": 100}},)", R"("o": {"a": 0, "k": 50}},)",
       "layers[1].ks.o: opacity must be 0 or 100"},
      {R"("p": {"a": 0, "k": [0, 0, 0]})", R"("p": {"a": 0, "k": [1, 0, 0]})",
       "layers[1]: layer extends past the composition"},
      {R"("p": {"a": 0, "k": [0, 0, 0]})",
       R"("p": {"a": 1, "k": [{"t": 0, "s": [0, 0, 0], "h": 1}, {"t": 0, "s": [0, 0, 0], "h": 1}]})",
       "layers[1].ks.p: keyframes must start on frame 0 and increase"},
      {R"("k": [8, 8])", R"("k": [8.5, 8])", "layers[1].shapes.rc: rectangle outside the composition"},
      {R"("k": [16, 16])", R"("k": [15, 16])",
       "layers[1].shapes.rc: rectangle edges must land on integer coordinates"},
      {R"([1, 0.5, 0, 1])", R"([1, 0.5, 0, 0.999])", "layers[1].shapes.fl: invalid RGBA fill"},
  };
  for (const auto& [piece, other, expected] : cases) EXPECT_EQ(problem(piece, other), expected);
  // Blanks alone would be unreadable as well, so this message shows that the size is checked
  // before the content.
  EXPECT_EQ(MacOnboardingCoverAnimation::parse(std::string(300'000, ' ')).error().message,
            "file: over the size limit");
  EXPECT_EQ(MacOnboardingCoverAnimation::parse("nothing").error().kind,
            MacOnboardingCoverAnimationError::unreadable);
}

TEST(MacOnboardingCoverAnimation, HasAPictureForEachPageAndAppearance) {
  const auto resources = interfaceResources(Bundle::main());
  ASSERT_TRUE(resources);
  for (const auto scene : allCases<MacOnboardingCoverScene>()) {
    for (const bool isDark : {false, true}) {
      const auto animation = MacOnboardingCoverAnimation::load(scene, isDark, *resources);
      // The message is evaluated only when the expectation fails, so error() is never asked of an
      // animation that loaded.
      EXPECT_TRUE(animation) << rawValue(scene) << ": " << animation.error().message;
    }
  }
}

TEST(MacOnboardingCoverAnimation, FindsItsFrameAndItsSizeWhateverItIsGiven) {
  // 2.5 seconds at 12 frames each are frame 30, and after 24 the animation starts over, hence 6.
  // Times that give no usable frame number fall back to 0.
  EXPECT_EQ(onboardingCoverFrameIndex(12, 24, 2.5), 6);
  for (const double odd : {-3.0, std::nan(""), 1e30}) EXPECT_EQ(onboardingCoverFrameIndex(12, 24, odd), 0);
  // The tighter side decides, in whole steps: 200 / 64 allows 3 although the height would allow 6.
  // The scale never falls below 1, even where the picture doesn't fit, and stops at 64.
  EXPECT_EQ(onboardingCoverPixelScale(64, 32, 200, 200), 3);
  EXPECT_EQ(onboardingCoverPixelScale(64, 32, 50, 50), 1);
  EXPECT_EQ(onboardingCoverPixelScale(1, 1, 1000, 1000), 64);
}

TEST(MacOnboardingCoverPresentation, ShowsEachPageOnceAndKeepsNamesOfLaterVersions) {
  // Blanks and empty pieces go, known names are kept once and put first. Unknown ones stay as they
  // are, even twice, and Welcome is unknown because case counts.
  const auto seen = OnboardingCoversSeen::parse(" clean ,,x,clean, welcome,x, Welcome");
  EXPECT_EQ(seen.text(), "welcome,clean,x,x,Welcome");
  const OnboardingCoverOccasions all = {.hasAgents = true, .isAutoCleanOff = true};
  using Scenes = std::vector<MacOnboardingCoverScene>;
  EXPECT_EQ(unseenCovers(MacDashboardSection::dashboard, {}, all), (Scenes{welcome, clean}));
  EXPECT_EQ(unseenCovers(MacDashboardSection::dashboard, seen, all), Scenes());
  EXPECT_EQ(unseenCovers(MacDashboardSection::settings, seen, all), Scenes{settings});
  // The settings cover hasn't been seen here either, but without an occasion it isn't due.
  EXPECT_EQ(unseenCovers(MacDashboardSection::settings, seen, {}), Scenes());

  MacOnboardingCoverPresentation shown;
  shown.merge({welcome, clean});
  shown.advance();
  // By now welcome has been passed and clean is showing, so only history is appended. Two more
  // steps lead past the end, which resets everything to the initial state.
  shown.merge({welcome, history});
  EXPECT_EQ(shown.pages, (Scenes{welcome, clean, history})) << "what was passed doesn't come again";
  shown.advance();
  shown.advance();
  EXPECT_EQ(shown, MacOnboardingCoverPresentation());
}

TEST(MacOnboardingCoverKeyGuard, KeepsAHeldReturnFromWhatComesIntoView) {
  // The guard remembers the held key between calls: the same repeated press is swallowed before
  // the release and let through after it.
  MacOnboardingCoverKeyGuard guard;
  const KeyPress enter = {.key = KeyPress::Key::returnKey, .code = 36};
  KeyPress repeated = enter, released = enter;
  repeated.isRepeat = true;
  released.isRelease = true;
  EXPECT_FALSE(guard.swallows(enter, true)) << "the cover's button hears it";
  EXPECT_TRUE(guard.swallows(repeated, true));
  EXPECT_TRUE(guard.swallows(repeated, false)) << "the cover has gone, the finger hasn't";
  EXPECT_FALSE(guard.swallows(released, false));
  EXPECT_FALSE(guard.swallows(repeated, false));

  KeyPress letter = {.key = KeyPress::Key::character, .code = 1};
  KeyPress down = {.key = KeyPress::Key::down, .code = 2};
  EXPECT_TRUE(guard.swallows(letter, true));
  // Command frees the letter but not the arrow key, which would still move something behind the
  // cover.
  letter.hasCommand = down.hasCommand = true;
  EXPECT_FALSE(guard.swallows(letter, true)) << "commands of the program stay in reach";
  EXPECT_TRUE(guard.swallows(down, true));
}
