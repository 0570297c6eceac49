#pragma once

#include <expected>
#include <sys/types.h>
#include <utility>

#include "foundation/FileError.h"

/// An open file, folder or pipe, closed together with its owner.
class Descriptor {
 public:
  Descriptor() = default;
  /// Takes over `number`; -1 stands for none.
  explicit Descriptor(int number) : number_(number) {}
  Descriptor(Descriptor&& other) noexcept : number_(other.release()) {}
  Descriptor& operator=(Descriptor&& other) noexcept {
    Descriptor old(std::exchange(number_, other.release()));
    return *this;
  }
  ~Descriptor() { close(); }

  /// Opens `path`, never to be inherited by child processes. `mode` counts when O_CREAT makes the file.
  static std::expected<Descriptor, FileError> open(const Path& path, int flags, mode_t mode = 0);
  /// The same for what is called `name` in an open folder.
  static std::expected<Descriptor, FileError> openEntry(const char* name, int folder, int flags,
                                                        mode_t mode = 0);
  /// Opens a folder to read what it holds. A link to a folder is none.
  static std::expected<Descriptor, FileError> openFolder(const Path& path);
  /// The same for the folder called `name` in an open one.
  static std::expected<Descriptor, FileError> openFolder(const char* name, int folder);
  /// Opens what `path` leads to for reading, be it a file or a folder, and never waits for it.
  static std::expected<Descriptor, FileError> openToRead(const Path& path);

  /// Holds on to the item at `path` itself, be it a link, a pipe or a file that may not be read. Good
  /// for asking about it, whatever happens to its name meanwhile; not for reading.
  static std::expected<Descriptor, FileError> holding(const Path& path);
  /// The same for the item called `name` in an open folder.
  static std::expected<Descriptor, FileError> holdingEntry(const char* name, int folder);

  /// Opens what no link leads to, in one go. None for any reason, which `errno` tells, also where the system
  /// can't do it.
  static Descriptor withoutLinks(const Path& path, int flags);

  int get() const { return number_; }
  bool isOpen() const { return number_ >= 0; }
  explicit operator bool() const { return isOpen(); }

  /// Has the disk take what was written, as closing does. Some programs behind a disk store a file only then,
  /// and say no sooner if they can't.
  std::expected<void, FileError> finishWriting() const;

  /// Gives the number away; whoever takes it closes it.
  int release() { return std::exchange(number_, -1); }
  void close();

 private:
  int number_ = -1;
};

/// Where the system sees what is open. What was deleted has " (deleted)" behind its last place.
Path placeOf(int descriptor);
