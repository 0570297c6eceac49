#include <gtest/gtest.h>

#include "AgentSpaceNotice/Notice/NoticePolicy.h"

namespace {

constexpr Date now = {800'000'000};

/// A session that heard of `level` some seconds ago, when so much was free.
SessionTrace notified(SpaceLevel level, double secondsAgo,
                      std::optional<std::int64_t> freeBytes = 20'000'000'000) {
  return {.lastNotifiedLevel = level, .lastNotifiedAt = now - secondsAgo, .lastNotifiedFreeBytes = freeBytes};
}

}  // namespace

TEST(NoticePolicy, SpeaksOnlyWhenItGotWorse) {
  using enum SpaceLevel;
  using enum NoticeNeed;
  constexpr std::int64_t muchLess = 18'999'999'999, barelyLess = 19'000'000'000;
  const struct {
    SpaceLevel level;
    std::optional<std::int64_t> freeBytes;
    std::optional<SessionTrace> trace;
    NoticeNeed expected;
  } cases[] = {
      {roomy, muchLess, {}, none},
      {caution, muchLess, {}, notify},
      {caution, muchLess, SessionTrace(), notify},
      {caution, muchLess, notified(caution, 5000), none},
      {caution, muchLess, notified(low, 5000), none},
      {low, muchLess, notified(caution, 1), notify},
      {low, muchLess, notified(low, 900), notifyIfCandidates},
      {low, muchLess, notified(low, 899), none},
      {low, muchLess, notified(low, -1), none},
      {low, barelyLess, notified(low, 900), none},
      {low, {}, notified(low, 5000), none},
      {low, muchLess, notified(low, 5000, {}), none},
      {low, muchLess, notified(low, 5000, std::numeric_limits<std::int64_t>::min()), none},
  };
  int number = 0;
  for (const auto& [level, freeBytes, trace, expected] : cases)
    EXPECT_EQ(NoticePolicy::need(level, freeBytes, trace ? &*trace : nullptr, now), expected)
        << "case " << number++;
}

TEST(NoticePolicy, WaitsAfterAVainSearch) {
  const auto maySearch = [](std::optional<double> emptyAgo, std::optional<double> unfinishedAgo) {
    SessionTrace trace;
    if (emptyAgo) trace.lastEmptySearchAt = now - *emptyAgo;
    if (unfinishedAgo) trace.lastInconclusiveSearchAt = now - *unfinishedAgo;
    return NoticePolicy::maySearch(&trace, now);
  };
  EXPECT_TRUE(NoticePolicy::maySearch(nullptr, now));
  EXPECT_TRUE(maySearch({}, {}));
  EXPECT_TRUE(maySearch(900, 900));
  EXPECT_FALSE(maySearch(899, {}));
  EXPECT_FALSE(maySearch(900, 100));
  EXPECT_FALSE(maySearch({}, -1));
}

TEST(NoticePolicy, RefreshesEveryFiveMinutes) {
  const auto seen = [](double secondsAgo) {
    return SessionTrace{.workingFolder = "/a", .lastSeen = now - secondsAgo};
  };
  const SessionTrace recent = seen(299), old = seen(300), future = seen(-500);
  EXPECT_TRUE(NoticePolicy::isRefreshDue(nullptr, now));
  EXPECT_FALSE(NoticePolicy::isRefreshDue(&recent, now));
  EXPECT_TRUE(NoticePolicy::isRefreshDue(&old, now));
  EXPECT_FALSE(NoticePolicy::isRefreshDue(&future, now));
  EXPECT_FALSE(NoticePolicy::seenLongAgoOrElsewhere(&recent, "/a", now));
  EXPECT_TRUE(NoticePolicy::seenLongAgoOrElsewhere(&recent, std::nullopt, now));
}

TEST(NoticePolicy, FindsWhoeverElseUsesTheFolder) {
  const std::vector<SessionTrace> traces = {
      {.agent = AgentKind::codex, .sessionID = "long ago", .workingFolder = "/a", .lastSeen = now - 1801},
      {.agent = AgentKind::codex, .sessionID = "earlier", .workingFolder = "/a", .lastSeen = now - 1800},
      {.agent = AgentKind::codex, .sessionID = "latest", .workingFolder = "/a", .lastSeen = now - 100},
      {.agent = AgentKind::grok, .sessionID = "also latest", .workingFolder = "/a", .lastSeen = now - 100},
      {.sessionID = "elsewhere", .workingFolder = "/a/b", .lastSeen = now},
      {.sessionID = "nowhere", .lastSeen = now},
      {.sessionID = "own", .workingFolder = "/a", .lastSeen = now},
  };
  const SessionTrace* other = NoticePolicy::latestOtherSession(traces, "own", "/a", now);
  ASSERT_TRUE(other);
  EXPECT_EQ(other->sessionID, "latest");
  EXPECT_FALSE(NoticePolicy::latestOtherSession(traces, "elsewhere", "/a/b", now));
}
