#pragma once

#include <optional>
#include <tuple>

/// What is worked out from some values, and kept until one of them is another:
///
///     return findings_.of(makeFindings, *cleaner.report, *insights.report);
template <class Result, class... Values>
class Remembered {
 public:
  template <class Make>
  const Result& of(Make make, const Values&... values) {
    if (!result_ || *values_ != std::tie(values...)) {
      result_ = make(values...);
      values_ = std::tie(values...);
    }
    return *result_;
  }

 private:
  std::optional<std::tuple<Values...>> values_;
  std::optional<Result> result_;
};
