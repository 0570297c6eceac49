/*
 * Builds two note boxes about places that a scan couldn't read: a short one with buttons to review
 * them and to scan again, and a longer one that leads through numbered steps. The longer one turns
 * each entry of `steps` into a `Step` card, which adds a fold of `SamplePaths` when the entry has
 * some. The button for the privacy settings stands in a step that grants system access or, when
 * there are no steps, at the foot of the panel. An empty `onReview` or `onOpenPrivacySettings`
 * leaves its button out.
 */
#include "TidewellUI/Page/FolderAccessPanels.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/MacCheckWhyHereFold.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "desktop/Pasteboard.h"
#include "views/Views.h"

namespace {

/// Wraps, and takes the line of its own that it needs.
View paragraph(const std::string& words, const TidewellDesign::Palette& palette) {
  return text(words) | tidewellFont({14}) | foreground(palette.secondaryText) | idealHeight();
}

// The callers make sure that `action` isn't empty. They choose the kind too: quiet within a step,
// bordered where the button stands at the foot of the panel.
View privacySettingsButton(const TidewellCopy& copy, TidewellButtonKind kind, std::function<void()> action) {
  return button(copy.text("개인정보 보호 설정 열기", "Open Privacy Settings"), std::move(action))
         | buttonStyle(TidewellButtonStyle{kind});
}

/// Some of the places that a step is about, to look at and to copy.
struct SamplePaths {
  std::vector<std::string> paths;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const Color color = TidewellDesign::palette(context).secondaryText;
    const View lines = forEach(paths, [&](const std::string& path) {
      return text(path) | tidewellFont({11, Weight::regular, FontDesign::monospaced}) | foreground(color)
             | selectable();
    });
    // The words are put together while the body is built and held by the press itself. They come
    // from the same `paths` as the lines above, so what is copied is the form that is shown.
    const View copyButton = button(copy.copyPathsTitle(),
                                   [words = copy.pathsClipboardText(paths)] { Pasteboard::setText(words); })
                            | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet});
    return MacCheckWhyHereFold{
        .title = copy.samplePathsText(static_cast<std::int64_t>(paths.size())),
        .content = vstack({.alignment = Alignment::leading, .spacing = 6}, lines, copyButton),
        .font = {14, Weight::semibold},
        .gap = 4};
  }
};

// One card of the guidance. `number` counts from 1 up to `total`, and both are used only in the
// heading.
struct Step {
  StoragePermissionWizardStep step;
  int number;
  int total;
  TidewellCopy copy;
  std::function<void()> onOpenPrivacySettings;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const View heading = hstack({.alignment = Alignment::firstTextBaseline},
                                text(copy.wizardStepTitle(number, total))
                                    | tidewellFont({11, Weight::medium, FontDesign::monospaced})
                                    | foreground(palette.secondaryText) | idealWidth(),
                                text(copy.permissionWizardActionTitle(step))
                                    | tidewellFont({14, Weight::semibold}) | foreground(palette.ink));
    // Shortened once, before `SamplePaths` gets them, so that its lines and its copy button work
    // on the same strings.
    std::vector<std::string> paths;
    for (const std::string& path : step.samplePaths) paths.push_back(tildeAbbreviatedPath(Path(path)));
    // Heading and guidance are read out as one. The fold and the settings button stay outside that
    // inner stack, so that they can still be reached by themselves.
    return vstack(
               {.alignment = Alignment::leading, .spacing = 5},
               vstack({.alignment = Alignment::leading, .spacing = 5}, heading,
                      paragraph(copy.permissionWizardGuidance(step), palette))
                   | accessibility({.children = Accessibility::Children::combined}),
               when(!paths.empty(), [&] { return SamplePaths{paths, copy}; }),
               when(step.role == StoragePermissionWizardStepRole::grantSystemAccess && onOpenPrivacySettings,
                    [&] {
                      return privacySettingsButton(copy, TidewellButtonKind::quiet, onOpenPrivacySettings);
                    }))
           | padding(9) | fillWidth(Alignment::leading) | tidewellSurface(TidewellSurfaceLevel::base, 8);
  }
};

}  // namespace

View PermissionSkippedItemsPanel::body(ViewContext& context) const {
  const Color ink = TidewellDesign::palette(context).ink;
  const View words =
      hstack({.alignment = Alignment::top, .spacing = 10}, TidewellGlyphView{TidewellGlyph::warning, 16},
             text(skippedForPermissionText(skippedCount, copy)) | tidewellFont({14}) | idealHeight()
                 | fillWidth(Alignment::leading))
      | foreground(ink);
  // A group and not a stack, so that the same buttons can be tried in a row first and then in a
  // column. The obstacle concerns only the scan button; reviewing stays possible meanwhile.
  const View buttons =
      group(when(onReview != nullptr, [&] { return button(copy.reviewSkippedItemsTitle(), onReview); }),
            button(copy.scanAgainTitle(), onScanAgain) | offBecause(obstacle))
      | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered});
  return besideOrBelow({.beside = 10,
                        .below = 10,
                        .alignment = Alignment::top,
                        .textWidth = scaledFontSize(260, context)},
                       words,
                       firstThatFits(Axis::horizontal, hstack({.spacing = 10}, buttons),
                                     vstack({.alignment = Alignment::leading}, buttons)))
         | noteBox({.horizontal = 16, .vertical = 10});
}

View FolderAccessGuidancePanel::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const int total = static_cast<int>(steps.size());
  int number = 0;
  // Counts up each time it's called, so the first of three steps becomes 1 of 3. The numbers
  // follow the order of the calls, and a second pass over the steps within the same body would go
  // on at 4.
  const auto step = [&](const StoragePermissionWizardStep& one) {
    return Step{one, ++number, total, copy, onOpenPrivacySettings};
  };
  const auto wizard = [&] {
    return vstack(
        {.alignment = Alignment::leading, .spacing = 8},
        text(copy.accessGuidanceTitle()) | tidewellFont({14, Weight::semibold}) | foreground(palette.ink),
        paragraph(copy.accessGuidanceMessage(), palette), forEach(steps, step));
  };
  // `skippedCount` and `hasCustomFolders` only go into the usual guidance, so they change nothing
  // when `guidance` is given. The last two conditions exclude each other: the panel shows either
  // the steps or a settings button of its own.
  return vstack({.alignment = Alignment::leading, .spacing = 10},
                text(title.value_or(copy.text("접근 권한 안내", "Folder Access Guidance")))
                    | tidewellFont({16, Weight::semibold}) | foreground(palette.ink)
                    | accessibility({.isHeader = true}),
                paragraph(guidance.value_or(permissionSkipGuidance(skippedCount, hasCustomFolders, copy)),
                          palette),
                when(!steps.empty(), wizard),
                when(steps.empty() && onOpenPrivacySettings,
                     [&] {
                       return privacySettingsButton(copy, TidewellButtonKind::bordered,
                                                    onOpenPrivacySettings);
                     }))
         | noteBox({.horizontal = 16, .vertical = 16});
}
