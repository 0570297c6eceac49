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

  int get() const { return number_; }
  bool isOpen() const { return number_ >= 0; }
  explicit operator bool() const { return isOpen(); }

  /// Gives the number away; whoever takes it closes it.
  int release() { return std::exchange(number_, -1); }
  void close();

 private:
  int number_ = -1;
};
