#include "TidewellUI/Dashboard/Pages/WarningsSeen.h"

#include "views/Views.h"

Modifier notesWarningSeen(std::shared_ptr<ManualCleanupModel> model,
                          const std::optional<std::string>& shown) {
  using Words = std::optional<std::string>;
  const auto note = [model = std::move(model)](const Words& words) {
    if (words) model->noteErrorWasSeen();
  };
  return onAppear([=] { note(shown); })
         | onChange<Words>(shown, [=](const Words&, const Words& now) { note(now); });
}
