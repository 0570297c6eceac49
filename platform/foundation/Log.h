#pragma once

#include <string>
#include <string_view>

/// Lines for whoever looks into a problem later, on standard error, where the journal finds them:
///
///     Tidewell AutoCleanScheduler error: no store for the history
///
/// `Log("AutoCleanScheduler").error("no store for the history");`
///
/// One call writes one line, whole even when several threads log. Line breaks and other control
/// characters in the text show as "?".
class Log {
 public:
  /// `category` names the part of the system that speaks; it must outlive the log.
  constexpr explicit Log(std::string_view category) : category_(category) {}

  void error(std::string_view text) const { write("error", text); }
  void info(std::string_view text) const { write("info", text); }

 private:
  void write(std::string_view level, std::string_view text) const;
  std::string_view category_;
};
