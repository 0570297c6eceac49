#include "CleanerCore/Safety/StoragePlaces.h"

#include <algorithm>
#include <vector>

#include "CleanerCore/Safety/NamePattern.h"
#include "CleanerCore/Safety/ProtectedUserData.h"
#include "foundation/Utf8.h"

namespace {

/// Caches that their programs build anew by themselves. The program works on, logged in and with its history.
constexpr StoragePlace programCaches[] = {
    // Pages and start-up files. The profiles lie elsewhere.
    {.place = ".cache/mozilla", .program = "Firefox", .processes = {"firefox*"}},
    {.place = ".cache/librewolf", .program = "LibreWolf", .processes = {"librewolf*"}},
    {.place = ".cache/thunderbird", .program = "Thunderbird", .processes = {"thunderbird*"}},
    {.place = ".cache/chromium", .program = "Chromium", .processes = {"chromium*"}},
    // Other programs have a "chrome_crashpad_handler", too.
    {.place = ".cache/google-chrome*", .program = "Chrome", .processes = {"chrome"}},
    {.place = ".cache/BraveSoftware", .program = "Brave", .processes = {"brave*"}},
    {.place = ".cache/microsoft-edge*", .program = "Edge", .processes = {"msedge*"}},
    {.place = ".cache/vivaldi*", .program = "Vivaldi", .processes = {"vivaldi*"}},
    {.place = ".cache/opera*", .program = "Opera", .processes = {"opera*"}},
    {.place = ".cache/qutebrowser", .program = "qutebrowser", .processes = {"qutebrowser"}},
    // But for what pages keep to work without a network. It lies here, and they fail without it.
    {.place = ".cache/epiphany", .program = "GNOME Web", .processes = {"epiphany*"}, .isDivisible = true},
    {.place = ".cache/falkon", .program = "Falkon", .processes = {"falkon"}},
    {.place = ".cache/konqueror", .program = "Konqueror", .processes = {"konqueror"}},
    // Small pictures of files, made again when a folder is opened.
    {.place = ".cache/thumbnails", .program = "Thumbnails"},
    {.place = ".cache/shotwell/thumbs", .program = "Shotwell", .processes = {"shotwell"}},
    {.place = ".cache/darktable/mipmaps-*", .program = "darktable", .processes = {"darktable"}},
    // Lists of what is installed, made again when a program needs them.
    {.place = ".cache/fontconfig", .program = "Fonts"},
    {.place = ".cache/gstreamer-1.0", .program = "Media Players"},
    {.place = ".cache/matplotlib", .program = "Matplotlib"},
    {.place = ".cache/fish", .program = "fish", .processes = {"fish"}},
    // The next of KDE's programs that starts makes it again, so each check would have something to choose.
    {.place = ".cache/ksycoca5*", .program = "KDE", .isChosenByHand = true},
    {.place = ".cache/ksycoca6*", .program = "KDE", .isChosenByHand = true},
    // Compiled shaders: games stutter until they are compiled again. The desktop itself writes to them all
    // the time, so they have mostly changed between check and move.
    {.place = ".cache/mesa_shader_cache*", .program = "Graphics", .isChosenByHand = true},
    {.place = ".cache/qtshadercache*", .program = "Graphics", .isChosenByHand = true},
    // Ratings and icons, exchange rates, map tiles: downloaded again.
    {.place = ".cache/gnome-software", .program = "Software", .processes = {"gnome-software"}},
    {.place = ".cache/gnome-calculator", .program = "Calculator", .processes = {"gnome-calculat*"}},
    {.place = ".cache/shumate", .program = "Maps", .processes = {"gnome-maps", "org.gnome.Maps"}},
};

/// What package managers have downloaded. They download it again, and nothing runs from here.
constexpr StoragePlace packageManagerCaches[] = {
    {.place = "Library/Caches/Homebrew/*", .program = "Homebrew", .command = "brew cleanup"},
    {.place = "Library/Caches/pip/*", .program = "pip", .command = "python3 -m pip cache purge"},
    {.place = "Library/Caches/pypoetry/cache", .program = "Poetry"},
    {.place = "Library/Caches/pypoetry/artifacts", .program = "Poetry"},
    {.place = ".cache/Homebrew", .program = "Homebrew", .command = "brew cleanup"},
    {.place = ".cache/pip", .program = "pip", .command = "python3 -m pip cache purge"},
    // Beside these two lie installed environments.
    {.place = ".cache/pypoetry/cache", .program = "Poetry"},
    {.place = ".cache/pypoetry/artifacts", .program = "Poetry"},
    {.place = ".cache/pipenv", .program = "Pipenv", .command = "pipenv --clear"},
    // Whole: "index-v5" in it says what lies in "content-v2", and without that installing fails.
    {.place = ".npm/_cacache", .program = "npm", .command = "npm cache clean --force"},
    {.place = ".gradle/caches/*", .program = "Gradle", .name = "Gradle Caches"},
    {.place = ".cargo/registry/cache/*", .program = "Cargo", .name = "Cargo Registry Cache"},
    {.place = ".cargo/git/checkouts/*", .program = "Cargo", .name = "Cargo Git Checkouts"},
    {.place = ".cache/composer", .program = "Composer", .command = "composer clear-cache"},
    // But for what tests have found by trying for days, which Go's own command keeps as well.
    {.place = ".cache/go-build", .program = "Go", .command = "go clean -cache", .isDivisible = true},
    {.place = ".local/share/NuGet/v3-cache",
     .program = "NuGet",
     .command = "dotnet nuget locals http-cache --clear"},
};

/// What developers' tools keep, and what costs more than a download or may be needed as it is. People choose.
constexpr StoragePlace developerToolCaches[] = {
    // Installed environments: projects stop running without them.
    {.place = "Library/Caches/pypoetry/virtualenvs", .program = "Poetry", .name = "Poetry Environments"},
    {.place = ".cache/pypoetry/virtualenvs", .program = "Poetry", .name = "Poetry Environments"},
    // Projects run out of these stores, and programs that were installed with pnpm as well.
    {.place = ".bun/install/cache", .program = "Bun"},
    {.place = ".pnpm-store/*", .program = "pnpm", .command = "pnpm store prune", .name = "pnpm Store"},
    {.place = ".local/share/pnpm/store",
     .program = "pnpm",
     .command = "pnpm store prune",
     .name = "pnpm Store"},
    // Used by projects directly: they don't run or build until it is restored. After its own command, those
    // of Yarn 1 don't, either.
    {.place = ".cache/yarn", .program = "Yarn"},
    {.place = ".yarn/berry/cache",
     .program = "Yarn",
     .command = "yarn cache clean --mirror",
     .name = "Yarn Berry Cache"},
    {.place = ".nuget/packages",
     .program = "NuGet",
     .command = "dotnet nuget locals global-packages --clear"},
    // Its documentation asks to leave the folder to the tool.
    {.place = ".cache/uv", .program = "uv", .command = "uv cache clean"},
    // Read-only files, which the Trash can't always be emptied of.
    {.place = "go/pkg/mod", .program = "Go", .command = "go clean -modcache", .name = "Go Modules"},
    // Programs that were run once, sources, packages and build tools: downloaded and unpacked again.
    {.place = ".npm/_npx", .program = "npm"},
    {.place = ".cargo/registry/src", .program = "Cargo"},
    {.place = ".cargo/git/db", .program = "Cargo"},
    {.place = ".gradle/wrapper/dists", .program = "Gradle"},
    {.place = ".ivy2/cache", .program = "Ivy"},
    {.place = ".cabal/packages", .program = "Cabal"},
    // Environments may be linked to what lies here.
    {.place = "miniconda3/pkgs", .program = "Conda", .command = "conda clean --all"},
    {.place = "anaconda3/pkgs", .program = "Conda", .command = "conda clean --all"},
    {.place = "miniforge3/pkgs", .program = "Conda", .command = "conda clean --all"},
    // Databases of people's own programs may lie beside it. Its own command deletes them, too.
    {.place = ".cache/deno", .program = "Deno", .isDivisible = true},
    // May hold changes that were set aside during a commit.
    {.place = ".cache/pre-commit", .program = "pre-commit", .command = "pre-commit gc"},
    // Long rebuilds. Projects link into Bazel's.
    {.place = ".cache/ccache", .program = "ccache", .command = "ccache -C"},
    {.place = ".cache/sccache", .program = "sccache"},
    {.place = ".cache/bazel", .program = "Bazel", .command = "bazel clean --expunge"},
    // Also has what people built and installed there themselves, which its own command deletes, too.
    {.place = ".m2/repository", .program = "Maven"},
    // But for the Local History, all earlier states of people's sources. The index is built again.
    {.place = ".cache/JetBrains/*", .program = "JetBrains", .isDivisible = true},
    {.place = ".cache/Google/AndroidStudio*", .program = "Android Studio", .isDivisible = true},
    // Browsers for tests, which fail until these are installed again. Profiles that are logged in may lie
    // beside them.
    {.place = ".cache/ms-playwright",
     .program = "Playwright",
     .command = "playwright uninstall --all",
     .isDivisible = true},
    {.place = ".cache/puppeteer", .program = "Puppeteer"},
    {.place = ".cache/Cypress", .program = "Cypress", .command = "cypress cache clear"},
    {.place = ".cache/electron", .program = "Electron"},
    // Models: many gigabytes to download. Logins lie beside them.
    {.place = ".cache/huggingface/hub", .program = "Hugging Face", .command = "hf cache prune"},
    {.place = ".cache/huggingface/datasets", .program = "Hugging Face"},
    {.place = ".cache/torch/hub", .program = "PyTorch"},
    {.place = ".ollama/models", .program = "Ollama"},
    // Compiled shaders of which nobody has tried yet how games do without them.
    {.place = ".cache/nvidia", .program = "NVIDIA"},
    {.place = ".nv/ComputeCache", .program = "NVIDIA"},
    {.place = ".cache/radv_builtin_shaders*", .program = "Graphics"},
    {.place = ".local/share/Steam/steamapps/shadercache", .program = "Steam"},
    {.place = ".steam/debian-installation/steamapps/shadercache", .program = "Steam"},
    // A coding agent's notes on its connections.
    {.place = ".cache/claude-cli-nodejs", .program = "Claude Code"},
};

/// Only logs. Elsewhere a file called "….log" may well be a database.
constexpr StoragePlace logs[] = {
    {.place = ".npm/_logs/*", .program = "npm"},
    {.place = ".local/state/pipx/log/*", .program = "pipx"},
    {.place = ".local/state/nvim/log", .program = "Neovim"},
    {.place = ".local/share/xorg/Xorg.*.log*", .program = "Xorg"},
    {.place = ".local/share/sddm/xorg-session.log", .program = "SDDM", .isOfSession = true},
    {.place = ".local/share/sddm/wayland-session.log", .program = "SDDM", .isOfSession = true},
    {.place = ".cache/simple-scan/*.log", .program = "Document Scanner"},
    {.place = ".cache/shotwell/*.log", .program = "Shotwell"},
    {.place = ".cache/virt-manager/*.log", .program = "Virtual Machine Manager"},
    {.place = ".cache/xournalpp/errorlogs/*", .program = "Xournal++"},
    {.place = ".cache/libvirt/qemu/log/*", .program = "libvirt"},
    {.place = ".config/obs-studio/logs/*", .program = "OBS Studio"},
    // What programs say while a session on X11 lasts, and the session before.
    {.place = ".xsession-errors", .program = "Desktop Session", .isOfSession = true},
    {.place = ".xsession-errors.old", .program = "Desktop Session"},
};

/// Places whose rules stand elsewhere, for the name of whose they are.
constexpr StoragePlace others[] = {
    {.place = "Library/Caches/pypoetry/*", .program = "Poetry"},
    {.place = "Xcode/DerivedData/*", .program = "DerivedData"},
    {.place = "Xcode/Products/*", .program = "Xcode Products"},
    {.place = "CoreSimulator/Caches/*", .program = "Simulator"},
    {.place = ".cache/*", .program = "~/.cache"},
};

/// All tables. Of two places that fit, the first counts.
std::vector<std::span<const StoragePlace>> tables() {
  std::vector<std::span<const StoragePlace>> all;
  for (const auto category : allCases<CleanupCategory>()) all.push_back(StoragePlaces::of(category));
  all.emplace_back(others);
  return all;
}

/// Folders of containers from the home folder, in lower case and between separators.
constexpr std::string_view containerFolders[] = {"/library/containers/", "/library/group containers/",
                                                 "/.var/app/"};

/// A place taken apart, to be held against many items.
struct PlaceNames {
  std::vector<std::string> patterns;  ///< In lower case.
  const StoragePlace* place;
  bool isOfPart = false;

  /// Whether they are the last names of an item.
  bool areLastOf(std::span<const std::string_view> names) const {
    return names.size() >= patterns.size()
           && std::ranges::equal(names.last(patterns.size()), patterns, matchesPattern);
  }
};

std::vector<PlaceNames> namesOfAllPlaces() {
  std::vector<PlaceNames> places;
  const auto add = [&](const Path& pattern, const StoragePlace& place, bool isOfPart) {
    const auto names = pattern.components();
    places.push_back({{names.begin(), names.end()}, &place, isOfPart});
  };
  for (const auto& table : tables()) {
    for (const StoragePlace& each : table) {
      const Path pattern = standardizedLowercasedPath(Path(std::string(each.place)));
      add(pattern, each, false);
      if (each.isDivisible) add(pattern / "*", each, true);
    }
  }
  return places;
}

/// The first place whose last names the item has; null when there is none.
const PlaceNames* placeOf(const Path& item) {
  static const auto& places = *new std::vector<PlaceNames>(namesOfAllPlaces());
  const Path path = standardizedLowercasedPath(HostFolders().usualPlace(item));
  const auto names = path.components();
  const auto found =
      std::ranges::find_if(places, [&](const PlaceNames& each) { return each.areLastOf(names); });
  return found == places.end() ? nullptr : &*found;
}

/// The program after which the folder around the item is called. That is so among the caches, and for
/// programs that are built on a browser.
std::optional<std::string> programOfFolderAround(const Path& item) {
  using StoragePlaces::browserCaches;
  const HostFolders home;
  const Path folder = item.parent();
  const bool isBrowserCache = folder.parent() == home.desktopSettings()
                              && std::ranges::find(browserCaches, item.name()) != std::end(browserCaches);
  if (!isBrowserCache && folder.parent() != home.desktopCaches()) return std::nullopt;
  return validUtf8(folder.name());
}

}  // namespace

bool StoragePlace::isOpenIn(const std::vector<RunningProcess>& running) const {
  return std::ranges::any_of(processes, [&](std::string_view pattern) {
    return !pattern.empty() && std::ranges::any_of(running, [&](const RunningProcess& process) {
      return matchesPattern(process.name, pattern);
    });
  });
}

std::span<const StoragePlace> StoragePlaces::of(CleanupCategory category) {
  switch (category) {
    case CleanupCategory::userCaches:
      return programCaches;
    case CleanupCategory::userLogs:
      return logs;
    case CleanupCategory::packageManagerCaches:
      return packageManagerCaches;
    case CleanupCategory::developerToolCaches:
      return developerToolCaches;
    case CleanupCategory::xcodeDerivedData:
    case CleanupCategory::simulatorCaches:
    case CleanupCategory::appSandboxCaches:
    case CleanupCategory::appContainerCaches:
    case CleanupCategory::groupContainerCaches:
    case CleanupCategory::xcodeDeviceSupport:
    case CleanupCategory::buildArchives:
    case CleanupCategory::temporaryFiles:
    case CleanupCategory::customFolder:
    case CleanupCategory::deviceBackups:
    case CleanupCategory::deviceSoftwareUpdates:
      break;
  }
  return {};
}

std::optional<std::string> StoragePlaces::programOf(const Path& item,
                                                    std::optional<CleanupCategory> category) {
  const PlaceNames* found = placeOf(item);
  if (category
      && (!found || std::ranges::none_of(of(*category), [&](auto& own) { return &own == found->place; })))
    return std::nullopt;
  if (!found) return programOfFolderAround(item);
  // A program of which several versions keep a folder each: "index" alone doesn't tell whose it is.
  if (found->isOfPart && found->place->place.contains('*')) return validUtf8(item.parent().name());
  return std::string(found->place->program);
}

bool StoragePlaces::isLogInHome(std::string_view name) {
  return std::ranges::find(logs, name, &StoragePlace::place) != std::end(logs);
}

bool StoragePlaces::isLogOfSession(const Path& item) {
  const PlaceNames* found = placeOf(item);
  return found && found->place->isOfSession;
}

bool StoragePlaces::isOpenNow(const Path& item) {
  const PlaceNames* found = placeOf(item);
  return found && !found->place->processes.front().empty() && found->place->isOpenIn(RunningProcess::own());
}

std::optional<StoragePlace> StoragePlaces::clearedByCommand(std::string_view folder) {
  const HostFolders folders;
  for (const auto& table : tables())
    for (const StoragePlace& each : table) {
      const std::string_view place = each.place.substr(0, each.place.find("/*"));
      if (!each.command.empty() && folders.abbreviated(folders.actualPlace(place)) == folder) return each;
    }
  return std::nullopt;
}

bool StoragePlaces::isInAppContainers(const Path& path, const HostFolders& folders) {
  const std::string place = standardizedLowercasedPath(path).bytes() + "/";
  return (folders.home() / "snap").holds(path.standardized())
         || std::ranges::any_of(containerFolders,
                                [&](std::string_view folder) { return place.contains(folder); });
}
