#include "CleanerCore/Safety/DesktopUserData.h"

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "CleanerCore/Safety/KeyNames.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "foundation/HostFolders.h"
#include "text/Texts.h"

namespace {

// In the names of all these places "*" stands for any text, and letter case doesn't count. To add one, put it
// into the table of its kind and say what it is. A folder's whole name comes before a pattern and hides it:
// with a "vim/…" beside them, the "*vim/…" would no longer hold for Vim.

/// Wherever they lie.
constexpr std::string_view protectedPlaces[] = {
    // Keys and passwords.
    ".ssh", ".gnupg", ".pki", ".password-store", ".local/share/gopass", ".local/share/keyrings",
    ".local/share/kwalletd", ".local/share/plasma-vault", ".config/keepassxc",
    // Mail, with calendars and contacts.
    ".thunderbird", ".local/share/evolution", ".config/evolution", ".local/share/geary", ".config/geary",
    "maildir/cur", "maildir/new", ".local/share/local-mail*", ".local/share/.local-mail*",
    ".local/share/akonadi*",
    // Chats.
    ".config/signal*", ".config/element*", ".local/share/telegramdesktop", ".local/share/dino",
    ".local/share/gajim", ".config/gajim", ".local/share/fractal",
    // Browser profiles: logins, history, bookmarks.
    ".mozilla", ".config/mozilla", ".librewolf", ".config/chromium*", ".config/google-chrome*",
    ".config/bravesoftware", ".config/microsoft-edge*", ".config/vivaldi*", ".config/opera*",
    ".config/qutebrowser", ".local/share/qutebrowser", ".local/share/epiphany", ".config/falkon",
    ".local/share/konqueror",
    // Logins and data of other programs that are built on a browser, such as chats and editors.
    ".config/*/cookies", ".config/*/local storage", ".config/*/indexeddb",
    // What web pages keep to work without a network. Programs built on WebKitGTK have it among their caches.
    "cachestorage/*",
    // What apps on Lomiri were given by others.
    "hubincoming",
    // Virtual machines and containers. Some of their disks can't be told from other files by name.
    "virtualbox vms", ".local/share/gnome-boxes", ".local/share/libvirt", ".config/libvirt",
    ".local/share/docker", ".docker/desktop", ".local/share/containers", ".vagrant.d/boxes",
    // All that a sandboxed app has but its cache, and in there its folder for files that must outlive a
    // restart: some record there.
    ".var/app/*/*", ".var/app/*/cache/tmp"};

/// Only directly in a home folder: elsewhere, as in sources, these names mean something else.
constexpr std::string_view protectedInHomes[] = {
    // Sessions, logins and memories of coding agents.
    ".claude/*", ".claude.json*", ".codex/*", ".gemini/*", ".grok/*",
    // Mail.
    "maildir",
    // All that a sandboxed app has but its cache.
    "snap/*/*", "snap/*/common/*",
    // What Pebblo itself remembers.
    ".local/share/tidewell", ".config/com.veltmark.tidewell.json*", "library/application support/tidewell",
    "library/preferences"};
/// Exceptions: folders in which agents work, and caches.
constexpr std::string_view openInHomes[] = {".claude/worktrees", ".codex/worktrees", "snap/*/common/.cache"};

/// Disks and descriptions of virtual machines.
constexpr NamePatterns virtualMachines = {"*.qcow2", "*.vdi", "*.vmdk", "*.vhdx", "*.vbox"};

constexpr std::string_view cacheFolders[] = {".cache", ".var/app/*/cache"};

/// In each cache folder, though no caches.
constexpr std::string_view protectedInCaches[] = {
    // Chats, logins and keys.
    "lm-studio", "huggingface/token", "huggingface/stored_tokens", "spotify", "onedriver", "nheko",
    "keepassxc", "git/credential",
    // Data and settings of people's own programs and desktops.
    "deno/location_data", "containers/short-name-aliases.conf", "wal", "sessions", "awesome", "qtile",
    "xmonad", "winetricks",
    // Earlier states of people's sources: a list of them, and their texts.
    "jetbrains/*/localhistory", "jetbrains/*/caches", "jetbrains/remotedev-*/*/localhistory",
    "jetbrains/remotedev-*/*/caches", "google/androidstudio*/localhistory", "google/androidstudio*/caches",
    // Recordings and settings of people's robots.
    "huggingface/lerobot",
    // Browser profiles in which agents are logged in.
    "ms-playwright/mcp-*", "ms-playwright/daemon", "ms-playwright-mcp",
    // What tests have found by trying for days.
    "go-build/fuzz",
    // The index of the desktop's search, which has it open all session long and fails without it.
    "tracker3",
    // What was typed, copied and started.
    "ibus", "cliphist", "greenclip.history", "xfce4/clipman", "clipboard-indicator@*", "clipboard-history@*",
    "zsh/history", "*vim/viminfo*", "deno/deno_history.txt", "rofi*", "wofi-*", "fuzzel",
    // Reading positions and bookmarks, playlists, covers and texts of songs chosen by hand, ratings that were
    // set aside, what was heard and not reported yet, the index of mail with the own addresses.
    "calibre/srv-last-read.sqlite", "emacs/bookmarks*", "gnome-music/db", "rhythmbox/album-art",
    "rhythmbox/lyrics", "rhythmbox/audioscrobbler", "rhythmbox/listenbrainz",
    "quodlibet/tags_and_track_user_data", "mu",
    // Appointments, files and changes that lie nowhere else yet.
    "evolution", "akonadi*", "rclone", "obexd", "pre-commit/patch*", "kioexec", ".fr-*",
    // Unsaved texts and those before the last change, scans, notes, drawings, pictures, recordings and films.
    "*vim/swap", "*vim/backup*", "*vim/undo*", "emacs/backup*", "emacs/saves", "emacs/auto-save*",
    "emacs/#*#", "shutter/unsaved", "peek", "mypaint/doc.*", "darktable/img-*", "simple-scan/autosaves",
    "xournalpp/autosaves", "inkscape", "gummi", "freecad", "rawtherapee*", "gimp", "gegl-*", "kdenlive"};

/// Programs that nobody listed keep the same things there, under names with these words.
constexpr std::string_view preciousWords[] = {"history",      "token",    "credential", "session",
                                              "conversation", "autosave", "auto-save",  "recover",
                                              "draft",        "unsaved"};
/// They do so at the top: maker, program, profile, file. Further down the words name all kinds of things.
constexpr int lastLevelOfPreciousWords = 4;
/// Folders of other people's programs, where the words mean nothing: each Python has a "token.py".
constexpr std::string_view libraryFolders[] = {"node_modules", "site-packages", "lib/python*.*"};

struct TextHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
};

}  // namespace

/// A place that matters, or one on the way there.
struct DesktopUserDataTrail::Place {
  bool isProtected = false;
  bool isWay = false;          ///< Leads through what is protected to something that isn't.
  bool isCacheFolder = false;  ///< Or a folder in one: what has no place of its own here is unknown.
  bool isLibrary = false;
  std::unordered_map<std::string, std::unique_ptr<Place>, TextHash, std::equal_to<>> named = {};
  /// "*", which fits everything, comes last.
  std::map<std::string, std::unique_ptr<Place>, std::greater<>> patterns = {};

  /// What the name leads to; null when it means nothing here.
  const Place* find(std::string_view name) const {
    if (const auto found = named.find(name); found != named.end()) return found->second.get();
    for (const auto& [pattern, place] : patterns)
      if (matchesPattern(name, pattern)) return place.get();
    return nullptr;
  }

  /// That at the end of this way, made where it isn't known yet.
  Place& at(std::string_view way) {
    Place* place = this;
    const Path names(lowercased(way));
    for (const std::string_view name : names.components()) {
      const bool isInCaches = place->isCacheFolder;
      auto& next = name.contains('*') ? place->patterns[std::string(name)] : place->named[std::string(name)];
      if (!next) next = std::make_unique<Place>(Place{.isCacheFolder = isInCaches});
      place = next.get();
    }
    return *place;
  }

  /// Takes what lies at the end of this way out of the protection around it. All beside the way stays in it.
  void open(const Path& way) {
    Place* place = this;
    bool isInside = false;
    for (const std::string_view name : way.components()) {
      const auto all = place->patterns.find("*");
      isInside |= place->isWay || (all != place->patterns.end() && all->second->isProtected);
      if (place->isWay && all == place->patterns.end() && name != "*") place->at("*").isProtected = true;
      place = &place->at(name);
      if (!isInside) continue;
      place->isProtected = false;
      place->isWay = true;
    }
    place->isWay = false;
  }
  void open(const Path& appFolder, std::span<const StoragePlaces::AmongAppData> places) {
    for (const StoragePlaces::AmongAppData& each : places)
      for (const std::string_view cache : each.caches) open(appFolder / each.folder / cache);
  }
};

struct DesktopUserDataTrail::Places {
  Place anywhere;
  Place top;  ///< "/", with the ways to the home folders.
  const Place* caches = nullptr;
  std::vector<std::string> wayToMovedCaches;  ///< Empty when they lie where they usually do.

  Places() {
    for (const std::string_view place : protectedPlaces) anywhere.at(place).isProtected = true;
    anywhere.open(Path(".var/app/*"), StoragePlaces::flatpakData);
    anywhere.at("cachestorage/salt");  // It comes back by itself.
    for (const std::string_view folder : libraryFolders) anywhere.at(folder).isLibrary = true;
    for (const std::string_view folder : cacheFolders) addCaches(folder);
    caches = anywhere.find(".cache");

    const HostFolders folders;
    for (const Path& home : {Path("/home/*"), folders.home()}) {
      for (const std::string_view place : protectedInHomes) top.at((home / place).bytes()).isProtected = true;
      for (const std::string_view place : openInHomes) top.at((home / place).bytes());
      top.open(home / "snap/*", StoragePlaces::snapData);
    }
    if (folders.desktopCaches() == folders.home() / ".cache") return;
    const Path moved(lowercased(folders.desktopCaches().bytes()));
    for (const std::string_view name : moved.components()) wayToMovedCaches.emplace_back(name);
  }

  void addCaches(std::string_view folder) {
    Place& cache = anywhere.at(folder);
    cache.isCacheFolder = true;
    for (const std::string_view place : protectedInCaches) cache.at(place).isProtected = true;
    for (const auto category : allCases<CleanupCategory>())
      for (const StoragePlace& known : StoragePlaces::of(category)) {
        const Path place{std::string(known.place)};
        if (const auto below = Path(".cache").relativeName(place)) cache.at(*below).isCacheFolder = false;
      }
  }

  static const Places& all() {
    static const Places& places = *new Places;
    return places;
  }
};

DesktopUserDataTrail::DesktopUserDataTrail()
    : place_(&Places::all().anywhere), fixedPlace_(&Places::all().top) {}

DesktopUserDataTrail DesktopUserDataTrail::below(std::string_view name) const {
  const Places& places = Places::all();
  DesktopUserDataTrail trail = *this;
  trail.fixedPlace_ = fixedPlace_ ? fixedPlace_->find(name) : nullptr;
  trail.place_ = place_->find(name);
  if (isInUnknownCache() || (!trail.place_ && place_->isCacheFolder)) ++trail.levelsInUnknownCache_;
  if (!trail.place_) trail.place_ = places.anywhere.find(name);
  if (!trail.place_) trail.place_ = &places.anywhere;
  trail.isInLibrary_ |= trail.place_->isLibrary;

  const auto& way = places.wayToMovedCaches;
  if (stepsToMovedCaches_ < way.size()) {
    const bool isOnTheWay = way[stepsToMovedCaches_] == name;
    trail.stepsToMovedCaches_ = isOnTheWay ? stepsToMovedCaches_ + 1 : way.size();
    if (isOnTheWay && trail.stepsToMovedCaches_ == way.size()) trail.place_ = places.caches;
  }

  const bool doWordsCount = trail.isInUnknownCache() && !trail.isInLibrary_
                            && trail.levelsInUnknownCache_ <= lastLevelOfPreciousWords;
  const auto isInName = [&](std::string_view word) { return name.contains(word); };
  trail.isProtected_ |= trail.place_->isProtected || (trail.fixedPlace_ && trail.fixedPlace_->isProtected)
                        || virtualMachines.match(name) || KeyNames::ofSafes.match(name)
                        || (doWordsCount && std::ranges::any_of(preciousWords, isInName));
  return trail;
}

bool DesktopUserDataTrail::isOpenToFoldersOnly() const {
  return place_->isWay || (fixedPlace_ && fixedPlace_->isWay);
}

bool DesktopUserDataTrail::mayHoldProtected() const {
  const auto isProtectedPlace = [](const auto& each) { return each.second->isProtected; };
  return place_ != &Places::all().anywhere
         && (std::ranges::any_of(place_->named, isProtectedPlace)
             || std::ranges::any_of(place_->patterns, isProtectedPlace));
}

bool DesktopUserDataTrail::leadsToProtected() const {
  const auto leadsOn = [](const Place* place) {
    return place && !(place->named.empty() && place->patterns.empty());
  };
  return (place_ != &Places::all().anywhere && leadsOn(place_)) || leadsOn(fixedPlace_);
}
