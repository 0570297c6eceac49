#pragma once

#include "foundation/Files.h"
#include "foundation/HomeMoves.h"
#include "foundation/Record.h"

/// The record in a JSON file of which `files::read` gave this, with the places in it as they are now: one
/// with default values when there is no file, and nothing when what lies there can't be read as one. Whoever
/// writes the file next would then destroy what they can't read.
template <class T>
std::optional<T> recordIn(const std::expected<std::string, files::ReadError>& text) {
  if (!text && text.error().kind == files::ReadError::Kind::missing) return T();
  const auto json = text ? parseStored(*text) : std::unexpected(JsonError());
  auto record = json ? fromJson<T>(*json) : std::unexpected(json.error());
  return record ? std::optional(*std::move(record)) : std::nullopt;
}

/// The same, read from the file at `path`.
template <class T>
std::optional<T> loadRecord(const Path& path, std::uint64_t maximumSize = files::largestOwnFile) {
  return recordIn<T>(files::read(path, maximumSize));
}
