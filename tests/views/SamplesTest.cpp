#include <gtest/gtest.h>

#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

const Color ink = Color::hex(0x4A3629);
const Color secondary = Color::hex(0x7C6B5E);
const Color grouped = Color::hex(0xFFFFFF);
const Color ground = Color::hex(0xFBF4E8);
const Color separator = Color::hex(0xE6DDD1);

struct BorderedStyle {
  View body(ViewContext& context, const ButtonLook& look) const {
    return look.label | font({14, Weight::medium}) | foreground(ink) | padding({.horizontal = 16})
           | frame({.minHeight = 36}) | overlay(roundedRectangle(12).border(Color::hex(0x8A7B6F), 1))
           | opacity(!context[Environment::isEnabled] ? 0.4
                     : look.isPressed                 ? 0.7
                                                      : 1);
  }
  bool operator==(const BorderedStyle&) const = default;
};

struct RowText {
  std::string title;
  std::optional<std::string> detail;

  View body(ViewContext&) const {
    return vstack({.alignment = Alignment::leading, .spacing = 2},
                  text(title) | font({16, Weight::medium}) | foreground(ink),
                  when(detail, [](auto& line) { return text(line) | font({14}) | foreground(secondary); }))
           | fillWidth(Alignment::leading);
  }
};

struct SettingsRow {
  std::string title;
  std::optional<std::string> detail;
  View trailing;

  View body(ViewContext&) const {
    const View words = RowText{title, detail};
    return firstThatFits(
               Axis::horizontal,
               hstack({.spacing = 12}, words | frame({.minWidth = 220, .maxWidth = unlimited}), trailing),
               hstack({.spacing = 12}, words, trailing),
               vstack({.alignment = Alignment::leading, .spacing = 8}, words, trailing))
           | padding({.horizontal = 18, .vertical = 10})
           | frame({.maxWidth = unlimited, .minHeight = 50, .alignment = Alignment::leading});
  }
};

struct SettingsPage {
  View body(ViewContext&) const {
    const auto row = [](std::string title, std::optional<std::string> detail, std::string button) {
      return SettingsRow{std::move(title), std::move(detail),
                         ::button(std::move(button), [] {}) | buttonStyle(BorderedStyle{})};
    };
    return scroll(
               vstack({.alignment = Alignment::leading, .spacing = 8},
                      text("Storage") | font({12, Weight::medium}) | foreground(secondary)
                          | padding({.horizontal = 18}) | accessibility({.isHeader = true}),
                      vstack({.spacing = 1, .behindEach = grouped},
                             row("Check every day", "Looks for caches and old logs. Nothing is deleted.",
                                 "Change…"),
                             row("Main animal", std::nullopt, "Choose"), View(),
                             row("저장 공간 확인", "앱이 다시 만드는 캐시와 지난 로그예요.", "바꾸기"),
                             row("ストレージの確認", "アプリが再作成するキャッシュと古いログです。", "変更"))
                          | background(separator) | clipped(roundedRectangle(18)))
               | padding(24))
           | background(ground);
  }
};

TEST(Samples, ASettingsRowPutsItsButtonBelowWhenThereIsNoRoomBeside) {
  ViewDriver driver(SettingsPage{}, {560, 420});
  EXPECT_LT(driver.find("Change…").bounds.y,
            driver.find("Looks for caches and old logs. Nothing is deleted.").bounds.y);
  driver.resize({330, 620});
  EXPECT_GT(driver.find("Change…").bounds.y,
            driver.find("Looks for caches and old logs. Nothing is deleted.").bounds.bottom());
}

/// Capsules side by side that share the width as `fractions` say, 4 points apart.
struct UsageBar {
  std::vector<double> fractions;

  View body(ViewContext&) const {
    return withSize([fractions = fractions](Size size) {
             const double available = size.width - 4.0 * static_cast<double>(fractions.size() - 1);
             int number = 0;
             return hstack({.spacing = 4}, forEach(fractions, [&](double fraction) {
                             return capsule().filled(ink) | frame({.width = fraction * available})
                                    | accessibility({.label = "piece " + std::to_string(++number)});
                           }));
           })
           | frame({.height = 18});
  }
};

TEST(Samples, AUsageBarFillsTheWidthItIsGiven) {
  ViewDriver driver(UsageBar{{0.5, 0.25, 0.25}}, {208, 40});
  EXPECT_EQ(driver.find("piece 1").bounds, (Rect{0, 11, 100, 18}));
  EXPECT_EQ(driver.find("piece 3").bounds, (Rect{158, 11, 50, 18}));
  driver.resize({408, 40});
  EXPECT_EQ(driver.find("piece 3").bounds, (Rect{308, 11, 100, 18}));
}

struct FolderPage {
  struct Local {
    std::string name = "Downloads";
    std::string typed;
    bool isRenaming = false;
  };

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    const auto open = [=] { local.set({local->name, local->name, true}); };
    const auto save = [=] { local.set({local->typed, "", false}); };
    const auto renaming = [&] {
      return vstack(
                 {},
                 textField({.label = "Name", .text = local.binding(&Local::typed)}) | frame({.width = 200}),
                 hstack({},
                        button("Cancel", [=] { local.set(&Local::isRenaming, false); })
                            | shortcut(Shortcut::cancelAction()),
                        button("Save", save) | shortcut(Shortcut::defaultAction())
                            | disabled(local->typed.empty())))
             | padding(20);
    };
    return vstack({}, text(local->name), button("Rename", open)) | fill()
           | sheet(when(local->isRenaming, renaming));
  }
};

TEST(Samples, ASheetWithATextFieldIsUsedWithoutTheMouse) {
  ViewDriver driver(FolderPage{}, {400, 300});
  driver.press("Rename");
  EXPECT_EQ(driver.focused(), "Name");
  driver.type("Name", "");
  driver.key("Return");
  EXPECT_TRUE(driver.has("Save")) << "an empty name can't be saved";
  driver.type("Name", "Old things");
  driver.key("Return");
  EXPECT_FALSE(driver.has("Save"));
  EXPECT_TRUE(driver.has("Old things"));
}

}  // namespace
