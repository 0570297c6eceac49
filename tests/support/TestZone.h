#pragma once

#include <cstdlib>

/// Puts the test program into another time zone for as long as this object lives:
///
///     TestZone zone("Europe/Berlin");
class TestZone {
 public:
  explicit TestZone(const char* name) { moveTo(name); }
  ~TestZone() { moveTo("UTC"); }
  TestZone(const TestZone&) = delete;
  TestZone& operator=(const TestZone&) = delete;

  void moveTo(const char* name) { setenv("TZ", name, 1); }
};
