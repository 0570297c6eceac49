/*
 * Counts the running work by kind, and each token stands for one count. When the last copy of a
 * token goes, its deleter calls `end`; the questions about obstacles read the same counts.
 */
#include "TidewellUI/Session/OngoingFileWork.h"

#include <algorithm>

#include "foundation/MainQueue.h"

namespace {

/// Whether it takes things out of the Trash that pages offer.
bool isFollowedByLooks(FileWork work) {
  return work == FileWork::restore || work == FileWork::purge;
}

}  // namespace

OngoingFileWork::Token OngoingFileWork::begin(FileWork work) {
  ++counts_.edit()[work];
  // The captured pointer keeps this object alive as long as the token. The object must itself be
  // owned by a `shared_ptr`.
  const auto end = [self = shared_from_this(), work] { self->end(work); };
  if (!isFollowedByLooks(work)) return {nullptr, [end](const void*) { end(); }};
  // Whoever looks at the Trash then hears of it in a later turn.
  return {nullptr, [end](const void*) { MainQueue::post(end); }};
}

OngoingFileWork::Token OngoingFileWork::beginLook() {
  for (const auto& [running, count] : *counts_)
    if (isFollowedByLooks(running)) return begin(running);
  return nullptr;
}

void OngoingFileWork::end(FileWork work) {
  auto& counts = counts_.edit();
  // A count of 0 must go, because a mere entry counts as running work.
  if (--counts[work] == 0) counts.erase(work);
}

bool OngoingFileWork::isChangingFiles() const {
  return std::ranges::any_of(*counts_, [](const auto& each) { return each.first != FileWork::check; });
}

std::optional<FileWork> OngoingFileWork::obstacle(FileWork wanted) const {
  for (const auto& [running, count] : *counts_)
    if (!mayBeginBeside(wanted, running)) return running;
  return std::nullopt;
}

std::optional<std::string> OngoingFileWork::obstacleText(FileWork wanted, const TidewellCopy& copy) const {
  return obstacle(wanted).transform([&](FileWork running) { return fileWorkText(running, copy); });
}
