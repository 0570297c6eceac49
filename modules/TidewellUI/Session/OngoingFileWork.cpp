#include "TidewellUI/Session/OngoingFileWork.h"

OngoingFileWork::Token OngoingFileWork::begin(FileWork work) {
  ++counts_.edit()[work];
  return {nullptr, [self = shared_from_this(), work](const void*) {
            auto& counts = self->counts_.edit();
            if (--counts[work] == 0) counts.erase(work);
          }};
}

std::optional<FileWork> OngoingFileWork::obstacle(FileWork wanted) const {
  for (const auto& [running, count] : *counts_)
    if (!mayBeginBeside(wanted, running)) return running;
  return std::nullopt;
}

std::optional<std::string> OngoingFileWork::obstacleText(FileWork wanted, const TidewellCopy& copy) const {
  return obstacle(wanted).transform([&](FileWork running) { return fileWorkText(running, copy); });
}
