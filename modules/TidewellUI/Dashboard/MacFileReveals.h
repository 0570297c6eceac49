#pragma once

#include "TidewellUI/Dashboard/MacDashboardState.h"
#include "foundation/Task.h"

/// Shows things in the file manager, and says so when that wasn't possible as asked.
class MacFileReveals {
 public:
  explicit MacFileReveals(std::shared_ptr<MacDashboardState> state) : state_(std::move(state)) {}

  /// Shows the folder around it when the item itself has gone.
  void reveal(const Path& item);
  /// What of a move lies in the Trash; the first 50, which is as many as anybody looks through.
  void reveal(const MacTrashBatch& batch);
  void openTrash();

 private:
  static Task show(std::shared_ptr<MacDashboardState> state, Path item);
  static Task open(std::shared_ptr<MacDashboardState> state, Path folder);
  static Task showAll(std::shared_ptr<MacDashboardState> state, std::vector<Path> items);

  std::shared_ptr<MacDashboardState> state_;
};
