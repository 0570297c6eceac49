#include <gtest/gtest.h>

#include "foundation/MainQueue.h"
#include "foundation/Observable.h"
#include "foundation/Task.h"

namespace {

struct Model : Observable {
  Published<int> count{this, 1};
  Published<std::string> name{this};
};

}  // namespace

TEST(Observable, TellsOfAllChangesOfATurnTogetherAndLater) {
  Model model;
  std::string heard;
  const Observation whole = model.observe([&] { heard += "model "; });
  const Observation one = model.count.observe(
      [&](int before, int after) { heard += std::to_string(before) + ">" + std::to_string(after) + " "; });
  model.count = 2;
  model.name = "a";
  model.count.edit() += 3;
  EXPECT_EQ(heard, "");
  MainQueue::run();
  EXPECT_EQ(heard, "model 1>5 ");
  model.name.edit() += "b";
  MainQueue::run();
  EXPECT_EQ(heard, "model 1>5 model ");
}

TEST(Observable, CallsNobodyWhoIsGone) {
  auto model = std::make_unique<Model>();
  int calls = 0;
  Observation second;
  const Observation first = model->observe([&] {
    ++calls;
    second = Observation();
  });
  second = model->observe([&] { ADD_FAILURE() << "called after its end"; });
  model->changed();
  MainQueue::run();
  EXPECT_EQ(calls, 1);

  model->changed();
  model.reset();
  MainQueue::run();
  EXPECT_EQ(calls, 1);
}

TEST(Observable, GivesTheValuesOfAPropertyToATaskUntilItGoes) {
  auto model = std::make_unique<Model>();
  std::string all;
  const auto follow = [](PublishedValues<int> values, std::string* text) -> Task {
    while (const auto value = co_await values.next()) *text += std::to_string(*value) + " ";
    *text += "end";
  };
  follow(model->count.values(), &all);
  for (const int value : {2, 3}) {
    MainQueue::run();
    model->count = 0;
    model->count = value;
  }
  MainQueue::run();
  model.reset();
  MainQueue::run();
  EXPECT_EQ(all, "1 2 3 end");
}
