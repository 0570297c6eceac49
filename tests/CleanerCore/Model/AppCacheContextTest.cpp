/*
 * Checks how a cache container's name is turned into a guess at its app, and how that guess is
 * matched against the running applications. The context is made from the container's kind and name
 * first; the enricher then adds the running state and the matched app. App containers and group
 * containers follow different rules throughout, since several apps can share a group.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "CleanerCore/Model/AppCacheContextEnricher.h"

using testing::Optional;
using testing::StrEq;
using Identity = AppCacheRunningApplicationIdentity;
using enum AppCacheContainerKind;

namespace {

CleanupCandidate cacheOf(AppCacheContainerKind kind, std::string_view container) {
  return CleanupCandidate::make(
      {.url = Path("/c"), .appCacheContext = AppCacheContext::ofContainer(kind, container)});
}

// Enriches a single candidate, which must have a context, or value() throws.
AppCacheContext enriched(const CleanupCandidate& candidate, const std::vector<Identity>& running) {
  return AppCacheContextEnricher::enrich({candidate}, running).front().appCacheContext.value();
}

}  // namespace

TEST(AppCacheContext, GuessesNoAppFromNamesThatTellNone) {
  // No guess reads as an empty string here.
  const auto guess = [](AppCacheContainerKind kind, std::string_view name) {
    return AppCacheContext::ofContainer(kind, name).possibleBundleIdentifier.value_or("");
  };
  // Blanks and line ends around the name are cut off.
  EXPECT_EQ(guess(appContainer, " com.example.notes\n"), "com.example.notes");
  EXPECT_EQ(guess(appContainer, "Data"), "Data");
  EXPECT_EQ(guess(appContainer, "  "), "");
  EXPECT_EQ(guess(groupContainer, "group.com.example.shared"), "com.example.shared");
  EXPECT_EQ(guess(groupContainer, "group.com.Example.App-2"), "com.Example.App-2");
  // Each name breaks a rule: too few parts after the prefix, a capital in the first part, an empty
  // part in the middle or at the end, an underscore, a capital in the prefix, or another prefix
  // than group.
  for (const auto* name :
       {"group.com.example", "group.Com.example.app", "group.com..app", "group.com.example.",
        "group.com.example.my_app", "Group.com.example.app", "ABCDE12345.com.example.shared"}) {
    const auto context = AppCacheContext::ofContainer(groupContainer, name);
    EXPECT_EQ(context.possibleBundleIdentifier, std::nullopt) << name;
    EXPECT_EQ(context.identitySource, AppCacheIdentitySource::unknown) << name;
  }
}

TEST(AppCacheContext, TakesTheNameFromTheLastPartThatIsOne) {
  EXPECT_THAT(lastIdentifierComponent("com.example.Notes"), Optional(StrEq("Notes")));
  // The empty part after the last dot is passed over.
  EXPECT_THAT(lastIdentifierComponent("com.example."), Optional(StrEq("example")));
  EXPECT_THAT(lastIdentifierComponent("Notes"), Optional(StrEq("Notes")));
  for (const auto* none : {"...", "com. ", ""})
    EXPECT_EQ(lastIdentifierComponent(none), std::nullopt) << none;
  // The name does yield an identifier, com.example.Notes, but a group gets no app name from it.
  EXPECT_EQ(AppCacheContext::ofContainer(groupContainer, "group.com.example.Notes").possibleAppName(),
            std::nullopt);
}

TEST(AppCacheContextEnricher, FindsTheAppBehindSeveralProcesses) {
  const Identity plain = {"Notes", "com.example.app", 200, false, false, true};
  // Changes a copy, so plain stays as it is for the next row.
  auto with = [&](auto change) {
    Identity identity = plain;
    identity.displayName = "Winner";
    change(identity);
    return identity;
  };
  // The winner of each pair, and what it wins over.
  const std::pair<Identity, Identity> pairs[] = {
      {with([](Identity& it) { it.processIdentifier = 100; }), plain},
      {with([](Identity& it) { it.isFrontmost = true, it.processIdentifier = 300; }), plain},
      {with([](Identity& it) { it.processIdentifier = 300; }), {{}, "com.example.app", 1, true, false, true}},
      {with([](Identity&) {}), {"Helper", "com.example.app", 1, true, false, false}},
      {with([](Identity& it) { it.isUserVisible = false; }), {"Old", "com.example.app", 1, true, true, true}},
  };
  // The rows show what outranks what: a false second flag beats all else the loser has, being
  // visible or having a name beats being in front, and being in front beats a lower process
  // number, which decides last. Each pair runs in both orders, so the place in the list can't
  // decide.
  for (const auto& [winner, loser] : pairs)
    for (const auto& running : {std::vector{winner, loser}, {loser, winner}}) {
      // Letter case doesn't matter for the match, and the identifier reported is spelled as the
      // running app has it.
      const auto context = enriched(cacheOf(appContainer, "COM.example.APP"), running);
      EXPECT_THAT(context.matchedRunningDisplayName, Optional(StrEq("Winner")));
      EXPECT_THAT(context.matchedRunningBundleIdentifier, Optional(StrEq("com.example.app")));
      EXPECT_EQ(context.runningState, AppCacheRunningState::running);
    }
}

TEST(AppCacheContextEnricher, KnowsTheSnapOfAnApp) {
  const std::vector<Identity> apps = {{"Code", "code_url-handler", 1}, {"Notes", "org.example.my_notes", 2}};
  using enum AppCacheRunningState;
  // The part before the underscore is enough here: code matches code_url-handler.
  EXPECT_EQ(enriched(cacheOf(appContainer, "code"), apps).runningState, running);
  EXPECT_EQ(enriched(cacheOf(appContainer, "org.example.my_notes"), apps).runningState, running);
  // Cutting org.example.my_notes at its underscore would give this name, which must not pass for
  // the same app.
  EXPECT_EQ(enriched(cacheOf(appContainer, "org.example.my"), apps).runningState, notRunning);
}

TEST(AppCacheContextEnricher, NeverClaimsThatTheAppsOfASharedContainerDoNotRun) {
  using enum AppCacheRunningState;
  const std::vector<Identity> ended = {{"Notes", "com.example.app", 1, false, true, true}};
  const auto own = cacheOf(appContainer, "com.example.app");
  const auto shared = cacheOf(groupContainer, "group.com.example.app");
  EXPECT_EQ(enriched(own, {}).runningState, notRunning);
  EXPECT_EQ(enriched(shared, {}).runningState, unknown);
  // Without an identifier there is nothing to compare, so the state stays unknown.
  EXPECT_EQ(enriched(cacheOf(appContainer, ""), ended).runningState, unknown);

  const auto before = AppCacheContextEnricher::enrich({own, CleanupCandidate(), shared}, ended);
  // An app with its second flag set loses to others, but still counts as running when it is the
  // only match.
  EXPECT_EQ(before[0].appCacheContext->runningState, running);
  // A candidate without a context comes back unchanged and in its place.
  EXPECT_EQ(before[1], CleanupCandidate());
  EXPECT_EQ(before[2].appCacheContext->runningState, running);
  // A later look forgets what an earlier one found.
  EXPECT_EQ(enriched(before[0], {}), enriched(own, {}));
}
