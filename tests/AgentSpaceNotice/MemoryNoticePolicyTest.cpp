#include <gtest/gtest.h>

#include "AgentSpaceNotice/Notice/MemoryNoticePolicy.h"

namespace {

using enum MemoryPressureLevel;

constexpr Date now = {800'000'000};
constexpr std::int64_t gigabyte = 1'000'000'000;

}  // namespace

TEST(MemoryNoticePolicy, SpeaksWhenItGotWorseCameBackOrCanSayMore) {
  using enum MemoryNoticeNeed;
  const auto notified = [](MemoryPressureLevel level, double secondsAgo, std::optional<double> normalAgo,
                           std::optional<bool> wasListed) {
    SessionTrace trace = {.lastMemoryNotifiedLevel = level,
                          .lastMemoryNotifiedAt = now - secondsAgo,
                          .lastMemoryNoticeWasListed = wasListed};
    if (normalAgo) trace.lastMemoryNormalSeenAt = now - *normalAgo;
    return trace;
  };
  const struct {
    std::optional<MemoryPressureLevel> level;
    std::optional<SessionTrace> trace;
    MemoryNoticeNeed expected;
  } cases[] = {
      {{}, {}, none},
      {normal, {}, none},
      {warning, {}, notify},
      {warning, SessionTrace(), notify},
      {critical, notified(warning, 1, {}, true), notify},
      {warning, notified(critical, 9000, {}, true), none},
      {critical, notified(critical, 9000, {}, false), notifyIfListed},
      {warning, notified(warning, 9000, {}, {}), notifyIfListed},
      {critical, notified(critical, 1800, 1000, true), notify},
      {critical, notified(critical, 1800, 1800, true), notify},
      {critical, notified(critical, 1799, 1000, true), none},
      {critical, notified(critical, 1800, 1801, true), none},
      {critical, notified(critical, -5, -6, true), none},
  };
  int number = 0;
  for (const auto& [level, trace, expected] : cases)
    EXPECT_EQ(MemoryNoticePolicy::need(level, trace ? &*trace : nullptr, now), expected)
        << "case " << number++;
}

TEST(MemoryNoticePolicy, ListsProcessesThatMatter) {
  const auto isListed = [](std::int64_t bytes, std::optional<std::int64_t> physical) {
    return MemoryNoticePolicy::isListed(SessionProcessSurvey{{{1, "x", bytes}}}, {.physicalBytes = physical});
  };
  EXPECT_TRUE(isListed(5 * gigabyte, 100 * gigabyte));
  EXPECT_FALSE(isListed(5 * gigabyte - 1, 100 * gigabyte));
  EXPECT_TRUE(isListed(std::numeric_limits<std::int64_t>::max(), 100 * gigabyte));
  EXPECT_FALSE(isListed(gigabyte, {}));
  EXPECT_FALSE(isListed(gigabyte, 0));
  EXPECT_FALSE(MemoryNoticePolicy::isListed({}, {.physicalBytes = gigabyte}));
}

TEST(MemoryNoticePolicy, SeesWhoSharesTheAgentsProcess) {
  const auto shares = [](SessionTrace other) {
    other.sessionID = "other";
    return MemoryNoticePolicy::otherSessionSharesAgentProcess(
        {{.sessionID = "own", .lastSeen = now, .agentProcessID = 7}, other}, "own", 7, now);
  };
  EXPECT_TRUE(shares({.lastSeen = now - 1800, .agentProcessID = 7}));
  EXPECT_TRUE(shares({.lastSeen = now + 5, .agentProcessID = 7}));
  EXPECT_FALSE(shares({.lastSeen = now - 1801, .agentProcessID = 7}));
  EXPECT_FALSE(shares({.lastSeen = now, .agentProcessID = 8}));
  EXPECT_FALSE(shares({.lastSeen = now}));
}
