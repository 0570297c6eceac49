#pragma once

#include <compare>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A file path as the raw bytes that the system calls use.
///
/// Names need not be valid text: a path read from a folder can be stored with `fileUrl` and
/// renamed later, whatever its bytes are. Two paths are equal when their bytes are. Nothing here
/// touches the disk.
class Path {
 public:
  Path() = default;
  explicit Path(std::string bytes) : bytes_(std::move(bytes)) {}

  const std::string& bytes() const { return bytes_; }
  const char* c_str() const { return bytes_.c_str(); }
  bool isEmpty() const { return bytes_.empty(); }
  bool isAbsolute() const { return bytes_.starts_with('/'); }

  /// The same place without ".", "..", doubled and trailing separators, worked out on the text
  /// alone: links are not followed, and ".." above "/" stays "/".
  Path standardized() const;

  /// The names between the separators; an absolute path has "/" as its first. The views live as
  /// long as this path.
  std::vector<std::string_view> components() const;

  /// The last component: "c.txt" of "/a/c.txt" and of "/a/c.txt/", "/" of "/", "" of "".
  std::string_view name() const;
  /// What follows the last "." of the name, without it: "gz" of "a.tar.gz", "" of ".profile".
  std::string_view extension() const;
  /// The path without its last component; "/" has itself as parent.
  Path parent() const;

  /// The path of `name` inside this folder.
  Path operator/(std::string_view name) const;

  /// True when `other` is this place or lies below it: "/a/b" holds "/a/b/c" but not "/a/bc".
  /// "/" holds every absolute path. Both should be standardized.
  bool holds(const Path& other) const;
  /// As `holds`, but false for this place itself.
  bool strictlyHolds(const Path& other) const;
  /// What `other` is called from here ("c/d"), when it lies strictly below.
  std::optional<std::string_view> relativeName(const Path& other) const;

  /// The path as valid text for people; bytes that are no text show as U+FFFD.
  std::string display() const;

  /// "file:///…" with every byte outside the usual URL characters percent-encoded. That of a relative path
  /// means nothing to anyone, `fromFileUrl` included.
  std::string fileUrl() const;
  /// The path of a "file:" URL without host or of host "localhost"; a trailing "/" is dropped.
  static std::optional<Path> fromFileUrl(std::string_view url);

  /// Byte order.
  auto operator<=>(const Path&) const = default;
  bool operator==(const Path&) const = default;

 private:
  std::string bytes_;
};

template <>
struct std::hash<Path> {
  size_t operator()(const Path& path) const noexcept { return std::hash<std::string>{}(path.bytes()); }
};
