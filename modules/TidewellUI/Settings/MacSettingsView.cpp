#include "TidewellUI/Settings/MacSettingsView.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/MacSettingsCategoryRow.h"
#include "TidewellUI/Page/MacSettingsGroup.h"
#include "TidewellUI/Page/MacSettingsOptionalObserver.h"
#include "TidewellUI/Page/MacSettingsRow.h"
#include "TidewellUI/Page/Membership.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/PageScroll.h"
#include "TidewellUI/Settings/DisplaySettings.h"
#include "TidewellUI/Settings/FolderAccessSettings.h"
#include "TidewellUI/Settings/MacSettingsReminderRows.h"
#include "TidewellUI/Settings/ScanOptionsSection.h"
#include "TidewellUI/Settings/ScanScopeSettings.h"
#include "desktop/SystemSettings.h"
#include "views/Views.h"

namespace {

/// What is unfolded. It stays so while the user looks at other categories.
struct Unfolded {
  bool areProtectedPaths = false;
  std::set<MacSettingsInfoKey> infos = {};
};

View heading(const std::string& title, const ViewContext& context) {
  return text(title) | tidewellFont({20, Weight::bold}) | foreground(TidewellDesign::palette(context).ink)
         | idealHeight() | accessibility({.isHeader = true});
}

std::optional<MacSettingsFacts::AutoCleanStatus> autoCleanStatus(const MacAutoCleanSettingsModel* model) {
  using Status = MacSettingsFacts::AutoCleanStatus;
  if (!model) return std::nullopt;
  if (model->hasStopped()) return Status{Status::Kind::unreadable};
  if (!model->config->isEnabled) return Status{Status::Kind::off};
  return Status{Status::Kind::on, model->nextCheckDate()};
}

MacSettingsFacts factsOf(const MacSettingsView& page, const TidewellLook& look) {
  const auto guidance = page.access.accessGuidanceKind();
  const bool isGivenAnyway = guidance == MacAccessPolicy::AccessGuidanceKind::fullDiskAccess
                             && !SystemSettings::has(SystemSettings::Page::fullDiskAccess);
  return {.autoClean = autoCleanStatus(page.autoClean),
          .accessGuidance = isGivenAnyway ? std::nullopt : std::optional(guidance),
          .hasHomeAccessBookmark = page.access.hasHomeAccessBookmark,
          .hasPermissionDiagnostics = page.permissionSkipCount > 0,
          .customFolderCount = std::ssize(*page.customFolders->folders),
          .ignoredItemCount = std::ssize(page.ignoredItems),
          .appearance = look.appearanceMode,
          .textScale = look.textScale,
          .remindersEnabled = page.reminders ? std::optional(page.reminders->areRemindersOn()) : std::nullopt,
          .isUpdateAvailable = page.actions.checkForUpdates != nullptr};
}

/// The page as it stands at one moment.
class Page {
 public:
  Page(const MacSettingsView& its, ViewContext& context)
      : its_(its),
        context_(context),
        copy_(its.copy),
        look_(storedLook(context)),
        unfolded_(context.state<Unfolded>()),
        facts_(factsOf(its, look_)),
        category_(facts_.resolvedCategory(its.selection.get())) {}

  View content() const;

 private:
  View categories() const;
  View header() const;
  View rows(const std::vector<MacSettingsItem>& items) const;
  View row(MacSettingsItem item) const;
  View customFolders() const;
  View ignoredItems() const;
  View updates() const;

  MacSettingsInfo info(MacSettingsInfoKey key) const {
    return {key, membership(unfolded_.binding(&Unfolded::infos), key), copy_};
  }
  double scaled(double length) const { return scaledFontSize(length, context_); }

  const MacSettingsView& its_;
  ViewContext& context_;
  const TidewellCopy copy_;
  const TidewellLook look_;
  const State<Unfolded> unfolded_;
  const MacSettingsFacts facts_;
  const MacSettingsCategory category_;  ///< The one that is open.
};

// The frame: the categories beside the open one, or above it in a narrow window

View Page::content() const {
  const bool isShort = context_[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible;
  const auto scrolling = [&](const View& content) {
    return isShort ? content : pageScrollToEdge(content | fillWidth(Alignment::leading));
  };
  std::vector<MacSettingsItem> items = facts_.items(category_);
  if (isShort) items.resize(1);

  const auto& palette = TidewellDesign::palette(context_);
  const View title =
      heading(copy_.text("설정", "Settings"), context_) | padding({.leading = 10, .bottom = 10});
  const View list = vstack({.alignment = Alignment::leading, .spacing = 4}, categories()) | oneTabStop();
  const View open = vstack({.alignment = Alignment::leading, .spacing = 14}, header(), rows(items));
  const View line = (isShort ? Color::clear() : palette.separator)
                    | frame({.width = 1, .maxHeight = isShort ? std::optional(1.0) : unlimited})
                    | padding({.horizontal = 18}) | accessibilityHidden();
  const double openWidth = scaled(360);
  return firstThatFits(
      Axis::horizontal,
      hstack({.alignment = Alignment::top, .spacing = 0},
             vstack({.alignment = Alignment::leading, .spacing = 4}, title, list)
                 | frame({.width = scaled(181), .alignment = Alignment::leading}),
             line,
             scrolling(open | frame({.maxWidth = scaled(600), .alignment = Alignment::leading}))
                 | id(category_)  // Each begins at its top.
                 | frame({.minWidth = openWidth,
                          .idealWidth = openWidth,
                          .maxWidth = unlimited,
                          .alignment = Alignment::leading})),
      scrolling(vstack({.alignment = Alignment::leading, .spacing = 16}, title,
                       list | padding(8) | fillWidth(Alignment::leading)
                           | background(roundedRectangle(18).filled(palette.groupedBackground)),
                       open | id(category_))));
}

View Page::categories() const {
  return forEach(facts_.visibleCategories(), [&](MacSettingsCategory category) {
    return MacSettingsCategoryRow{categorySymbol(category), categoryTitle(category, copy_),
                                  category == category_,
                                  [selection = its_.selection, category] { selection.set(category); }};
  });
}

View Page::header() const {
  const auto style = [color = TidewellDesign::palette(context_).secondaryText](const std::string& line) {
    return text(line) | tidewellFont({14}) | foreground(color) | idealHeight();
  };
  const auto summary = [page = its_, look = look_, category = category_, style] {
    return when(factsOf(page, look).summary(category, page.copy), style);
  };
  const auto followingReminders = [reminders = its_.reminders, summary] {
    return MacSettingsOptionalObserver{reminders, summary};
  };
  std::optional<std::string> warning;
  if (Settings::standard().hasUnsavedChanges()) warning = copy_.changesNotSavedWarning();
  return vstack({.alignment = Alignment::leading, .spacing = 4},
                heading(categoryTitle(category_, copy_), context_),
                MacSettingsOptionalObserver{its_.autoClean, followingReminders},
                when(warning,
                     [](const std::string& message) {
                       return MacSettingsNote{message, MacSettingsNote::Emphasis::notice, true};
                     }))
         | announced(warning) | padding({.leading = 18});
}

// The open category

View Page::rows(const std::vector<MacSettingsItem>& items) const {
  const View rows = forEach(items, [&](MacSettingsItem item) { return row(item); });
  switch (category_) {
    case MacSettingsCategory::autoClean:
    case MacSettingsCategory::scanScope:
      return vstack({.alignment = Alignment::leading, .spacing = 16}, rows);
    case MacSettingsCategory::folderAccess:
      return vstack({.alignment = Alignment::leading, .spacing = 6}, MacSettingsGroup{.rows = rows},
                    when(wordsOf(*its_.homeAccess->lastErrorMessage, copy_),
                         [](const std::string& message) {
                           return MacSettingsNote{message, MacSettingsNote::Emphasis::notice, true};
                         }))
             | announced(wordsOf(*its_.homeAccess->lastErrorMessage, copy_));
    case MacSettingsCategory::display:
    case MacSettingsCategory::notificationsAndUpdates:
      return MacSettingsGroup{.rows = rows};
  }
  return {};
}

View Page::row(MacSettingsItem item) const {
  switch (item) {
    case MacSettingsItem::autoClean:
      return MacAutoCleanSettingsSection{its_.autoClean, its_.loginItem, copy_};
    case MacSettingsItem::customFolders:
      return customFolders();
    case MacSettingsItem::ignoredItems:
      return ignoredItems();
    case MacSettingsItem::protectedPaths:
      return ProtectedPathsSection{copy_, unfolded_.binding(&Unfolded::areProtectedPaths)};
    case MacSettingsItem::fullDiskAccess:
      return FullDiskAccessRow{its_.access.hasPassedFullDiskAccessProbe(), copy_,
                               its_.actions.openPrivacySettings};
    case MacSettingsItem::homeFolderBookmark:
      return HomeFolderRow{*its_.homeAccess->bookmark, its_.access.obstacle, copy_,
                           its_.actions.grantHomeAccess, its_.actions.revokeHomeAccess};
    case MacSettingsItem::accessDiagnostics:
      return AccessDiagnosticsRow{its_.permissionSkipCount, copy_};
    case MacSettingsItem::language:
      return LanguageRow{copy_};
    case MacSettingsItem::appearance:
      return AppearanceRow{copy_};
    case MacSettingsItem::textScale:
      return TextSizeRow{copy_};
    case MacSettingsItem::mainAnimal:
      return MainAnimalRow{its_.iconSync, info(MacSettingsInfoKey::mainAnimal)};
    case MacSettingsItem::reminders:
      return MacSettingsReminderRows{its_.reminders, copy_};
    case MacSettingsItem::updates:
      return updates();
  }
  return {};
}

View Page::customFolders() const {
  return ScanOptionsSection{.folders = its_.customFolders,
                            .copy = copy_,
                            .info = info(MacSettingsInfoKey::customFolderSafety),
                            .obstacle = its_.access.obstacle,
                            .onScopeChange = its_.actions.scanScopeChanged,
                            .onReveal = its_.actions.revealInFinder};
}

View Page::ignoredItems() const {
  const MacSettingsActions& actions = its_.actions;
  return IgnoredItemsSection{.items = its_.ignoredItems,
                             .copy = copy_,
                             .onShowAgain =
                                 [actions](const std::string& id) {
                                   if (actions.showIgnoredItemAgain(id)) actions.scanScopeChanged();
                                 },
                             .onShowAllAgain =
                                 [actions] {
                                   actions.showAllIgnoredItemsAgain();
                                   actions.scanScopeChanged();
                                 }};
}

View Page::updates() const {
  return MacSettingsRow{
      .title = copy_.text("업데이트", "Updates"),
      .trailing = button(copy_.text("업데이트 확인…", "Check for Updates…"), its_.actions.checkForUpdates)
                  | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
                  | accessibility({.label = copy_.text("업데이트 확인", "Check for Updates")}) | idealSize()};
}

}  // namespace

View MacSettingsView::body(ViewContext& context) const {
  context.observe(*customFolders);
  context.observe(*homeAccess);
  return Page(*this, context).content() | tidewellSurface(TidewellSurfaceLevel::base);
}
