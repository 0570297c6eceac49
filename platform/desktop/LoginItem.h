#pragma once

#include <expected>
#include <string>

#include "foundation/FileError.h"
#include "foundation/Path.h"

/// Starts a program with the user's session, by an entry in the desktop's autostart folder. Nobody has asked
/// to see it then, so it should open no window. Where the entry is a link, the file to which it leads is
/// changed.
class LoginItem {
 public:
  /// `identifier` names the entry; `name` is what the desktop's own list of them shows.
  LoginItem(std::string identifier, std::string name, Path program);

  /// True when the next session will start this very program: not when the user has switched the entry
  /// off in the desktop's settings, or when it means a program that lies elsewhere.
  bool isOn() const;
  /// Fails with EPERM for a program that lies where it won't stay: see `HostFolders::isPassing`.
  std::expected<void, FileError> turnOn() const;
  std::expected<void, FileError> turnOff() const;
  /// Gives an entry that is on what earlier versions didn't write.
  void renew() const;

  /// What tells a program that it was started in such a way, and not by the user.
  static constexpr std::string_view mark = "--at-login";
  static bool hasStartedThisProgram();

 private:
  std::string command() const;
  std::expected<void, FileError> write(const std::string& state) const;

  std::string name_;
  Path program_;
  Path entry_;
};
