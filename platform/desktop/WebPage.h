#pragma once

#include <string>
#include <string_view>

/// A page on the web that the program points people to. Only an address that is written in the code can
/// be one, so that nothing read from a disk ever reaches the browser:
///
///     constexpr WebPage swapGuide("https://support.apple.com/…");
class WebPage {
 public:
  consteval explicit WebPage(std::string_view address) : address_(address) {
    if (!address.starts_with("https://")) throw "a web page has an https address";
  }

  std::string address() const { return std::string(address_); }

  /// Has the desktop show it in the user's browser. False when there is no way to ask for that.
  bool open() const;

  bool operator==(const WebPage&) const = default;

 private:
  std::string_view address_;
};
