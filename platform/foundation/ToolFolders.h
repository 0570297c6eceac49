#pragma once

#include <algorithm>
#include <array>
#include <string_view>

// Folders that are called as tools call those that they fill. People use some of these names, too.

/// Whether a build makes the folder anew.
inline bool isBuiltByTools(std::string_view folderName) {
  constexpr std::array<std::string_view, 13> names = {
      ".build", "DerivedData",   "build",       "dist",          "target",      ".next",      ".nuxt",
      ".turbo", ".parcel-cache", "__pycache__", ".pytest_cache", ".mypy_cache", ".ruff_cache"};
  return std::ranges::find(names, folderName) != names.end();
}

/// Whether what a project needs of others is fetched into it.
inline bool isInstalledByTools(std::string_view folderName) {
  constexpr std::array<std::string_view, 10> names = {
      "node_modules",     ".venv",         "venv", "Pods", "Carthage", "vendor",
      "bower_components", "site-packages", ".tox", "_deps"};
  return std::ranges::find(names, folderName) != names.end();
}
