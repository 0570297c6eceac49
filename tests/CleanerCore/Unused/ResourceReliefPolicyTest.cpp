/*
 * Checks the policy that says which processes may be acted on, and why others may not. eligibility
 * gives one snapshot's reason, candidates turns a list of snapshots into a sorted list, and
 * matches tells whether a candidate still stands for the process in a later snapshot. The last
 * test covers the range of the usage shares.
 */
#include <gmock/gmock.h>

#include "CleanerCore/Unused/ResourceReliefActionResult.h"
#include "CleanerCore/Unused/ResourceReliefPolicy.h"

using enum ResourceReliefProtectionReason;
using testing::ElementsAre;

namespace {

// Process 1 and this bundle identifier stand for the application itself, so a snapshot with either
// is protected as currentApplication.
const ResourceReliefPolicy policy(1, "com.example.app", ResourceReliefCapability::supported());

}  // namespace

TEST(ResourceReliefPolicy, GivesTheFirstReasonThatApplies) {
  // Several snapshots have more than one reason against them, which fixes the order: process 1 is
  // also terminated, yet it is reported as the current application, and the dock counts as a
  // protected system application only once it is visible and running. Identifiers are compared
  // without outer white space and without regard to case. A name of mere spaces is no name.
  struct {
    ResourceReliefProcessSnapshot snapshot;
    std::optional<ResourceReliefProtectionReason> reason;
  } const cases[] = {
      {{.processIdentifier = 1, .isTerminated = true}, currentApplication},
      {{.bundleIdentifier = " COM.Example.App ", .processIdentifier = 2}, currentApplication},
      {{.bundleIdentifier = "com.apple.dock", .isTerminated = true}, alreadyTerminated},
      {{.bundleIdentifier = "com.apple.dock"}, notUserVisible},
      {{.displayName = " ", .isUserVisible = true}, missingUserFacingIdentity},
      {{.bundleIdentifier = " COM.APPLE.DOCK\n", .isUserVisible = true}, protectedSystemApplication},
      {{.bundleIdentifier = "org.gnome.Shell", .isUserVisible = true}, protectedSystemApplication},
      {{.displayName = "Notes", .isUserVisible = true}, {}},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(policy.eligibility(each.snapshot).reason, each.reason);
    EXPECT_EQ(policy.eligibility(each.snapshot).isActionable, !each.reason);
  }
  const ResourceReliefPolicy inSandbox(1, {}, ResourceReliefCapability::appSandbox());
  // The policy above finds no reason against this snapshot, so the refusal comes from the sandbox
  // alone. The numbers 7 and 5 are places in the table and shift when a row is put in before them.
  const auto eligibility = inSandbox.eligibility(cases[7].snapshot);
  EXPECT_EQ(eligibility.reason, sandboxUnavailable);
  EXPECT_EQ(statusFor(eligibility), ResourceReliefActionStatus::unavailableInSandbox);
  EXPECT_EQ(rawValue(statusFor(policy.eligibility(cases[5].snapshot))), "protected");
}

TEST(ResourceReliefPolicy, ListsTheFrontmostFirstThenByName) {
  // None of these is marked as visible, so being listed doesn't mean being actionable. Process 3
  // has neither name nor bundle identifier and is dropped. "beta" and "Beta" count as the same
  // name, so the lower process number, 4, goes first.
  const auto candidates =
      policy.candidates({{.displayName = "beta", .processIdentifier = 5},
                         {.displayName = "Beta", .processIdentifier = 4},
                         {.processIdentifier = 3},
                         {.displayName = "alpha", .processIdentifier = 6},
                         {.displayName = "zeta", .processIdentifier = 7, .isFrontmost = true}});
  std::vector<int> order;
  for (const auto& each : candidates) order.push_back(each.processIdentifier);
  EXPECT_THAT(order, ElementsAre(7, 6, 4, 5));
  EXPECT_EQ(fromJson<ResourceReliefCandidate>(toJson(candidates.front())), candidates.front());
}

TEST(ResourceReliefPolicy, DoesNotTakeAnotherProcessForTheSame) {
  const ResourceReliefProcessSnapshot notes = {.displayName = " Notes ", .processIdentifier = 5};
  const auto candidate = policy.candidate(notes);
  // Without a bundle identifier the ID consists of the process number alone.
  EXPECT_EQ(candidate->id.rawValue, "pid:5");
  EXPECT_TRUE(ResourceReliefPolicy::matches(notes, *candidate));
  auto restarted = notes;
  // The number and the name are still the same; the launch date is what tells a new process from
  // the one that was listed.
  restarted.launchDate = Date{3};
  EXPECT_FALSE(ResourceReliefPolicy::matches(restarted, *candidate));
  // The name is put in lower case and loses its space and punctuation.
  EXPECT_EQ(ResourceReliefCandidateID::of(7, "My App!").rawValue, "myapp:7");
}

TEST(ResourceReliefUsageMetrics, HoldsOnlySharesThatCanBe) {
  // Shares outside 0 to 1 are moved to the nearer end.
  const auto metrics = ResourceReliefUsageMetrics::make(
      {.cpuFractionOfTotalCapacity = 1.7, .memoryFractionOfPhysicalMemory = -0.2});
  EXPECT_EQ(metrics.cpuFractionOfTotalCapacity, 1);
  EXPECT_EQ(metrics.memoryFractionOfPhysicalMemory, 0);
  // The division gives infinity, which is dropped as no measurement and not cut down to 1.
  EXPECT_EQ(ResourceReliefUsageMetrics::make({.cpuFractionOfTotalCapacity = 1.0 / 0.0}),
            ResourceReliefUsageMetrics());
}
