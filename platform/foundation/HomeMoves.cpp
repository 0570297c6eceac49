/*
 * Keeps a list of the home folders there have been and turns stored paths in them into paths in
 * the present one. `noteHome` adds the present home to the list. `HomeMoves` reads the list once
 * when it's made and derives its moves, which `placeNow` applies to one path and `follow` to all
 * text values of a JSON document, in place.
 */
#include "foundation/HomeMoves.h"

#include <algorithm>
#include <vector>

#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/Parts.h"

namespace {

/// The homes that were noted, a line for each. The user database has no room for a line break either. Nothing
/// when the note is there, but can't be read.
std::optional<std::string> readNote(const HostFolders& folders) {
  const auto ownData = folders.ownData();
  if (!ownData) return std::nullopt;
  auto note = files::read(*ownData / "homes");
  if (!note && note.error().kind == files::ReadError::Kind::missing) return "";
  return note ? std::optional(*std::move(note)) : std::nullopt;
}

class HomeMoves {
 public:
  explicit HomeMoves(const HostFolders& folders = HostFolders()) : home_(folders.home()) {
    const std::string note = readNote(folders).value_or("");
    for (const std::string_view line : partsOf(note, "\n")) {
      const Path earlier{std::string(line)};
      // With "/home/old" noted and "/home/new" as the home, "/media/old" also becomes
      // "/media/new", and "/run/media/old" likewise.
      moves_.push_back({earlier, home_});
      // Disks are mounted in a folder that is called after the user.
      for (const char* disks : {"/media", "/run/media"})
        moves_.push_back({Path(disks) / earlier.name(), Path(disks) / home_.name()});
    }
  }

  Path placeNow(const Path& stored) const {
    // Comes first because the home may lie in an earlier one: after a move from "/data" to
    // "/data/me", "/data/me/x" would else become "/data/me/me/x".
    if (home_.holds(stored)) return stored;
    for (const Move& move : moves_)
      if (move.before.holds(stored)) return move.of(stored);
    return stored;
  }

  void follow(Json& value) const {
    if (Json::Array* const elements = value.array()) {
      for (Json& element : *elements) follow(element);
    } else if (JsonObject* const object = value.object()) {
      for (const JsonMember& member : *object) follow(*object->find(member.key));
    } else if (const std::string* const text = value.text()) {
      if (auto now = textNow(*text); now != *text) value = std::move(now);
    }
  }

 private:
  struct Move {
    Path before, now;

    Path of(const Path& place) const {
      const auto way = before.relativeName(place);
      return way ? now / *way : now;
    }
  };

  std::string textNow(const std::string& text) const {
    if (text.starts_with("file:")) {
      const auto place = Path::fromFileUrl(text);
      return place ? placeNow(*place).fileUrl() : text;
    }
    // Only the first slash counts: "word:/home/old/x" keeps "word:" and has the rest moved, while
    // "a/b" stays as it is.
    const size_t start = text.find('/');
    const bool isPlace = start == 0 || (start != std::string::npos && text[start - 1] == ':');
    return isPlace ? text.substr(0, start) + placeNow(Path(text.substr(start))).bytes() : text;
  }

  const Path home_;
  std::vector<Move> moves_;
};

}  // namespace

void noteHome() {
  const HostFolders folders;
  const auto note = readNote(folders);
  // The file is written as a whole below, so going on without its text would lose the earlier
  // homes.
  if (!note) return;
  const auto noted = partsOf(*note, "\n");
  if (std::ranges::find(noted, folders.home().bytes()) != noted.end()) return;
  const Path ownData = *folders.ownData();
  // A failure is passed over; the line is then still missing, and the next call tries again.
  if (files::makeFolders(ownData))
    static_cast<void>(files::write(ownData / "homes", *note + folders.home().bytes() + "\n"));
}

Path placeNow(const Path& stored) {
  return HomeMoves().placeNow(stored);
}

std::expected<Json, JsonError> parseStored(std::string_view text) {
  auto document = Json::parse(text);
  if (document) HomeMoves().follow(*document);
  return document;
}
