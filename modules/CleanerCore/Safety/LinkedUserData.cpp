#include "CleanerCore/Safety/LinkedUserData.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <vector>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/FolderNames.h"
#include "foundation/HostFolders.h"
#include "text/Texts.h"

namespace {

/// Goes only where the rules know places by their names, and follows the links there.
class LinkSearch {
 public:
  std::set<Path> run() && {
    const Path& home = home_.home();
    lookIn(home, home);
    // A variable can lead elsewhere as well as a link.
    for (const char* usual : {".config", ".local/share"})
      if (const Path actual = home_.actualPlace(usual); actual != home / usual)
        lookIn(home / usual, files::resolvingLinks(actual));
    return std::move(found_);
  }

 private:
  void lookIn(const Path& named, const Path& actual) {
    if (!seen_.insert(actual).second) return;
    const auto names = FolderNames::in(actual);
    if (!names) return;
    const ProtectedUserDataTrail trail(named);
    for (const char* name : *names) {
      const auto inner = trail.below(name);
      if (!inner.isProtected() && !inner.leadsToProtected()) continue;
      const auto status = FileStatus::of(actual / name);
      if (!status) continue;
      const Path place = status->isLink() ? files::resolvingLinks(actual / name) : actual / name;
      if (!inner.isProtected()) {
        lookIn(named / name, place);
        continue;
      }
      if (place != named / name) note(place);
      // Snaps have links to the user's folders, also to those of a language that was changed since.
      if (status->isFile() || (home_.home() / "snap").holds(named)) continue;
      // Some have only a profile or one machine elsewhere.
      if (const auto links = FolderNames::ofLinksIn(place))
        for (const char* link : *links) note(files::resolvingLinks(place / link));
    }
  }

  /// All kinds of things lie in the user's folders.
  void note(const Path& place) {
    const auto isIn = [&](UserFolder folder) { return place.holds(home_[folder]); };
    if (!place.holds(home_.home()) && std::ranges::none_of(allCases<UserFolder>(), isIn))
      found_.insert(place);
  }

  const HostFolders home_;
  std::set<Path> seen_;
  std::set<Path> found_;
};

/// All that was ever found: somebody may still go by an earlier search. There is a new one only after people
/// have turned a link.
struct Searches {
  std::mutex mutex;
  std::set<Path> latestPlaces;
  std::vector<std::unique_ptr<const LinkedUserData>> tops;
  std::atomic<const LinkedUserData*> latest;

  Searches() { add({}); }

  void add(std::set<Path> places) {
    latestPlaces = std::move(places);
    tops.push_back(std::make_unique<const LinkedUserData>(latestPlaces));
    latest = tops.back().get();
  }

  static Searches& all() {
    static Searches& all = *new Searches;
    return all;
  }
};

}  // namespace

LinkedUserData::LinkedUserData(const std::set<Path>& places) {
  for (const Path& place : places) {
    LinkedUserData* step = this;
    for (const std::string_view name : place.components()) {
      auto& next = step->inside_[lowercased(name)];
      if (!next) next = std::make_unique<LinkedUserData>();
      step = next.get();
    }
    step->isProtected_ = true;
  }
}

void LinkedUserData::lookUp() {
  std::set<Path> places = LinkSearch().run();
  Searches& searches = Searches::all();
  const std::lock_guard lock(searches.mutex);
  if (places != searches.latestPlaces) searches.add(std::move(places));
}

const LinkedUserData& LinkedUserData::top() {
  return *Searches::all().latest;
}

const LinkedUserData* LinkedUserData::find(std::string_view name) const {
  const auto found = inside_.find(name);
  return found == inside_.end() ? nullptr : found->second.get();
}
