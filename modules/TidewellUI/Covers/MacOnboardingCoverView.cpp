/*
 * Draws the page that covers the dashboard: a picture of squares, a title, a sentence, dots for
 * the pages and a button. The cover's body takes the current scene from the presentation and hands
 * it to the scene view, which loads the picture for the light or dark theme, picks a frame by the
 * time passed and paints it on a canvas. The button and Escape both call onAdvance, and the owner
 * is expected to pass in a changed presentation. A picture that can't be read leaves its place
 * empty, and the words and button work without it.
 */
#include "TidewellUI/Covers/MacOnboardingCoverView.h"

#include <cmath>
#include <map>

#include "TidewellUI/Covers/MacOnboardingCoverAnimation.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellHeroButtonStyle.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Design/TidewellTheme.h"
#include "TidewellUI/Language/TidewellLocalizer.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/PageScroll.h"
#include "foundation/Clock.h"
#include "foundation/Log.h"
#include "views/Views.h"

namespace {

using Animation = MacOnboardingCoverAnimation;
using enum MacOnboardingCoverScene;

// Missing resources are turned into the same kind of error that load returns, so both end in one
// log entry and an empty result.
std::optional<Animation> loadAnimation(MacOnboardingCoverScene scene, bool isDark) {
  const auto resources = interfaceResources(Bundle::main());
  auto animation = resources ? Animation::load(scene, isDark, *resources)
                             : std::unexpected(MacOnboardingCoverAnimationError{
                                   MacOnboardingCoverAnimationError::missingResource});
  if (animation) return *std::move(animation);
  Log("OnboardingCover")
      .error("온보딩 덮개 그림을 읽지 못해 그림 없이 보인다: " + Animation::resourceName(scene, isDark) + " "
             + animation.error().message);
  return std::nullopt;
}

/// Each is read once, and so is the failure to read it.
const std::optional<Animation>& cachedAnimation(MacOnboardingCoverScene scene, bool isDark) {
  // Entries of a std::map don't move when others are added. The reference returned here therefore
  // stays valid, which the drawing closure in the scene view's body relies on.
  static std::map<std::pair<MacOnboardingCoverScene, bool>, std::optional<Animation>> cache;
  const auto [entry, isNew] = cache.try_emplace({scene, isDark});
  if (isNew) entry->second = loadAnimation(scene, isDark);
  return entry->second;
}

/// The picture that says most.
int stillFrame(MacOnboardingCoverScene scene) {
  return scene == welcome ? 24 : scene == history ? 30 : 42;
}

/// Where a picture begins that is `drawn` long in `extent`: in the middle, and on a whole point of the
/// window.
double canvasOffset(double extent, double drawn, double origin) {
  // Rounds in window coordinates, not in those of the canvas, so that squares have sharp edges.
  // With extent 100, drawn 97 and origin 0.25, slack is 3 and floor(1.75) - 0.25 gives 0.75, which
  // is 1 in the window.
  const double slack = extent - drawn;
  if (slack <= 0) return 0;
  double offset = std::floor(slack / 2 + origin) - origin;
  // Rounding down can land before the canvas begins; the next whole point is then the nearest one
  // inside. If even that needs more than the slack, the picture starts at 0 and gives up the whole
  // point.
  if (offset < 0) offset += 1;
  return offset > slack ? 0 : offset;
}

void drawFrame(const Animation& animation, int frame, Canvas& canvas, Size size) {
  // One point is held back in each direction, because canvasOffset can only be sure to find a
  // whole point when the slack is at least 1.
  const int scale =
      onboardingCoverPixelScale(animation.width, animation.height, size.width - 1, size.height - 1);
  const Point place = canvas.placeInWindow();
  const double left = canvasOffset(size.width, animation.width * scale, place.x);
  const double top = canvasOffset(size.height, animation.height * scale, place.y);
  for (const auto& [rect, hex] : animation.fills(frame))
    canvas.fill(Rect{left + rect.x * scale, top + rect.y * scale, double(rect.width * scale),
                     double(rect.height * scale)},
                Color::hex(hex));
}

std::string coverTitle(MacOnboardingCoverScene scene, const TidewellCopy& copy) {
  switch (scene) {
    case welcome:
      return copy.text("무엇이 공간을 쓸까요?", "What's using your space?");
    case clean:
      return copy.text("고른 것만 휴지통으로", "Only what you pick goes to the Trash");
    case agents:
      return copy.text("모자라면 에이전트에게 알려요", "Tells your agents when space runs low");
    case history:
      return copy.text("옮긴 내역을 날짜별로", "What was moved, by date");
    case settings:
      return copy.text("직접 켜야 작동해요", "Off until you turn it on");
  }
  // Only a value outside the enumeration gets here. Without a default case, compilers can warn
  // when a new scene has no title.
  return {};
}

std::string coverBody(MacOnboardingCoverScene scene, const TidewellCopy& copy) {
  switch (scene) {
    case welcome:
      return copy.text("무엇이 자리를 차지하는지 먼저 살펴봐요.", "First, see what takes up space.");
    case clean:
      return copy.text("비우기에서는 고르고 확인한 항목만 휴지통으로 옮겨요.",
                       "In Clean, only the items you pick and confirm move to the Trash.");
    case agents:
      return copy.text(
          "남은 공간이 적어지면, 연결한 코딩 에이전트에게 쌓인 것을 알려요.",
          "When free space runs low, it tells the coding agents you connected what has piled up.");
    case history:
      return copy.text("옮기거나 지운 것을 날짜별로 다시 볼 수 있어요.",
                       "Look back at what was moved or deleted, day by day.");
    case settings:
      return copy.text("함께할 동물을 고를 수 있고, 자동 비우기는 직접 켜기 전까지 꺼져 있어요.",
                       "Pick your animal here. Automatic cleanup stays off until you turn it on.");
  }
  return {};
}

std::string buttonTitle(const MacOnboardingCoverPresentation& presentation, const TidewellCopy& copy) {
  if (presentation.hasNext()) return copy.text("다음", "Next");
  // Looks through the whole run, passed pages included. After welcome and clean the last button
  // still says "Get started", while a run of clean alone ends with "Got it".
  if (std::ranges::find(presentation.pages, welcome) != presentation.pages.end())
    return copy.text("시작하기", "Get started");
  return copy.text("알겠어요", "Got it");
}

/// One square for each page, the current one in ink.
View pageDots(const MacOnboardingCoverPresentation& presentation, const TidewellDesign::Palette& palette) {
  // A single page needs no dots, and an empty view stands in for them.
  if (presentation.pages.size() < 2) return {};
  std::vector<View> dots;
  for (size_t page = 0; page < presentation.pages.size(); ++page)
    dots.push_back(rectangle().filled(page == presentation.pageIndex ? palette.ink : palette.controlBorder)
                   | frame({.width = 8, .height = 8}));
  return hstack({.spacing = 8}, dots) | accessibilityHidden();
}

}  // namespace

View MacOnboardingCoverSceneView::body(ViewContext& context) const {
  struct Start {
    std::uint64_t uptime = Clock::uptime();
  };
  // The start time is kept in the view's state. Were it read anew in each call, the elapsed time
  // would stay near zero and the picture would never move on.
  const auto start = context.state<Start>();
  const auto& animation = cachedAnimation(scene, tidewellTheme(context) == TidewellTheme::dark);
  if (!animation) return canvas([](Canvas&, Size) {});
  int frame = stillFrame(scene);
  // With reduced motion no redraw is asked for either, so the still frame stays.
  if (!context[Environment::reducesMotion]) {
    // Uptime counts in nanoseconds: a difference of 2,500,000,000 is 2.5 seconds.
    const double elapsed = static_cast<double>(Clock::uptime() - start->uptime) / 1e9;
    frame = onboardingCoverFrameIndex(animation->framesPerSecond, animation->frameCount, elapsed);
    // Asks for one redraw only, a frame's length from now; each redraw asks for the next.
    context.redrawAfter(1.0 / animation->framesPerSecond);
  }
  return canvas([&animation, frame](Canvas& paper, Size size) { drawFrame(*animation, frame, paper, size); })
         | ignoresClicks();
}

View MacOnboardingCoverView::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const MacOnboardingCoverScene* scene = presentation.current();
  // Without a current page there is nothing to say, so only the background is drawn.
  if (!scene) return rectangle().filled(palette.background);
  const std::string title = coverTitle(*scene, copy), explanation = coverBody(*scene, copy);
  // The column may be wider when the text is larger, as its limit of 560 is scaled with the font.
  // The title takes the accessibility focus, so a screen reader starts there.
  const View words = vstack({.spacing = 12},
                            text(title) | tidewellFont({28, Weight::bold}) | foreground(palette.ink)
                                | textAlignment(Alignment::center) | idealHeight()
                                | accessibility({.isHeader = true}) | accessibilityFocus(true),
                            text(explanation) | tidewellFont({16}) | foreground(palette.secondaryText)
                                | textAlignment(Alignment::center) | idealHeight())
                     | frame({.maxWidth = scaledFontSize(560, context)}) | layoutPriority(1);
  // Each page has its own, or a double click would skip the next one.
  const View advance = button(text(buttonTitle(presentation, copy)) | tidewellFont({16, Weight::bold})
                                  | lineLimit(1) | shrinkingTo(0.75),
                              onAdvance)
                       | buttonStyle(TidewellHeroButtonStyle()) | shortcut(Shortcut::defaultAction())
                       | layoutPriority(1) | id(presentation.pageIndex);
  // Escape does what the button does.
  const View escape = button(View(), onAdvance) | buttonStyle(PlainButtonStyle())
                      | shortcut(Shortcut::cancelAction()) | notFocusable() | accessibilityHidden()
                      | id(presentation.pageIndex);
  // The picture is the part that gives way in a low window: it may shrink from 379 to 64 points,
  // while the words and the button have a higher layout priority.
  const View page =
      vstack({.spacing = 24},
             MacOnboardingCoverSceneView{*scene} | id(*scene) | frame({.minHeight = 64, .maxHeight = 379}),
             words, pageDots(presentation, palette), advance)
      | padding(40);
  // The largest texts may need more than a small window has.
  return centredOrScrolled(page) | background(escape) | background(rectangle().filled(palette.background))
         | blocksClicks() | modal() | announced(title + "\n" + explanation);
}
