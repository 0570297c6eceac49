#pragma once

#include <random>
#include <string>
#include <vector>

/// Damages texts the same way on every machine, to find input that a reader can't stand.
///
///     for (size_t round = 0; round < Mutator::rounds(20'000); ++round)
///       read(Mutator(round).damaged(document));
class Mutator {
 public:
  /// `words` are put in here and there; give it what has a meaning to the reader.
  explicit Mutator(size_t seed, std::vector<std::string> words = {})
      : random_(seed), words_(std::move(words)) {}

  /// How often to try: `usual`, or what the environment variable FUZZ_ROUNDS says, for a longer
  /// search by hand.
  static size_t rounds(size_t usual);

  /// A number below `bound`, which must not be 0.
  size_t below(size_t bound) { return random_() % bound; }

  /// `text` with a few bytes, lines or words changed, lost, doubled or moved.
  std::string damaged(std::string text);

 private:
  void damageOnce(std::string& text);

  std::mt19937_64 random_;
  std::vector<std::string> words_;
};
