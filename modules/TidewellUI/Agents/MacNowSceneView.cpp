#include "TidewellUI/Agents/MacNowSceneView.h"

#include <algorithm>

#include "foundation/Task.h"
#include "views/Views.h"

namespace {

constexpr double hopSeconds = 0.12, speakingSeconds = 4;

struct Local {
  int taps = 0;
  double hop = 0;  ///< How far above the ground it is.
};

/// Brings the animal back to the ground, and ends what it says.
Task calmDown(State<Local> local, Binding<bool> isShowingTapLine) {
  if (!co_await Task::sleep(hopSeconds)) co_return;
  withAnimation(Animation::easeIn(hopSeconds), [&] { local.set(&Local::hop, 0); });
  if (co_await Task::sleep(speakingSeconds - hopSeconds)) isShowingTapLine.set(false);
}

}  // namespace

View MacNowSceneView::body(ViewContext& context) const {
  using MacNowSprites::Mood;
  const auto local = context.state<Local>();
  const double pixelSize = scaledPixelLength(4, context);
  const auto& sprite = MacNowSprites::sprite(scene.animal, scene.mood);
  // An animal that sleeps gets up to speak.
  const auto& speaking =
      MacNowSprites::sprite(scene.animal, scene.mood == Mood::disconnected ? Mood::idle : scene.mood);

  const double hop = context[Environment::reducesMotion] ? 0 : 3 * pixelSize;
  const auto speak = [=, isShowingTapLine = isShowingTapLine, line = scene.tapLine] {
    isShowingTapLine.set(true);
    announce(line);
    withAnimation(Animation::easeOut(hopSeconds), [&] { local.set(&Local::hop, hop); });
    local.set(&Local::taps, local->taps + 1);
  };
  const auto sitDown = [=, isShowingTapLine = isShowingTapLine] {
    isShowingTapLine.set(false);
    local.set({});
  };
  return button(TidewellPixelSpriteView{isShowingTapLine.get() ? speaking : sprite, pixelSize}
                    | offset(0, -local->hop)
                    | frame({.width = 16 * pixelSize,
                             .height = std::max(sprite.height(), speaking.height()) * pixelSize,
                             .alignment = Alignment::bottom}),
                speak)
         | accessibility({.label = scene.animalAccessibilityLabel}) | onDisappear(sitDown)
         | task(local->taps, [=, isShowingTapLine = isShowingTapLine] {
             return local->taps > 0 ? calmDown(local, isShowingTapLine) : Task();
           });
}
