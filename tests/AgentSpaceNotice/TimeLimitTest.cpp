#include <chrono>
#include <future>
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Probes/TimeLimit.h"

TEST(TimeLimit, WaitsForNothingThatDoesNotAnswer) {
  const auto answer = std::make_shared<std::promise<void>>();
  EXPECT_FALSE(endsWithin(0.01, [answer] { answer->get_future().wait(); }));
  answer->set_value();
  EXPECT_TRUE(endsWithin(60, [] {}));
}
