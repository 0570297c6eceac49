/*
 * Feeds the popover's content from the observed model and the stored look and animal, and ties the
 * model's faster polling to the time the popover is on screen. The model counts viewers, so each
 * appearance needs its disappearance.
 */
#include "TidewellUI/MenuBar/TidewellMenuBarStatusView.h"

#include "TidewellUI/Design/StoredChoice.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusContent.h"
#include "views/Views.h"

View TidewellMenuBarStatusView::body(ViewContext& context) const {
  context.observe(*model);
  const TidewellLook look = storedLook(context);
  // The handlers copy the model's pointer and don't refer to this view, which may be gone when
  // they run.
  return scroll(TidewellMenuBarStatusContent{
             .snapshot = *model->snapshot,
             .strings = {look.language},
             .mainAnimal = storedChoice(context, mainAnimalStorageKey, MacNowAnimal::cat).get(),
             .onOpenDashboard = onOpenDashboard,
             .onQuit = onQuit})
         | fill() | tidewellSurface(TidewellSurfaceLevel::base)
         | onAppear([model = model] { model->beginVisiblePolling(); })
         | onDisappear([model = model] { model->endVisiblePolling(); }) | tidewellLook(look);
}
