/*
 * Fills a made-up home with two kinds of files, those that must stay and those that must go, then
 * scans and cleans it in many ways, deleting for good all that the scans offer. The lists of names
 * at the top feed the first kind; the second is written out in the test itself. Every pass works
 * on the same home, so a loss in an early pass is still visible at the end, where the disk alone
 * is asked what is left. The files have to be written and dated back before the first scan.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "CleanerCore/Clean/CleaningService.h"
#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Scan/StorageProfiles.h"
#include "CleanerCore/Scan/StorageScanner.h"
#include "foundation/FileStatus.h"
#include "testsupport/TestHome.h"

namespace {

/// What programs keep in the folder for caches though it is none.
constexpr const char* amongCaches[] = {"lm-studio/conversations/1.json",
                                       "huggingface/token",
                                       "huggingface/stored_tokens",
                                       "spotify/Browser/Cookies",
                                       "onedriver/auth_tokens.json",
                                       "nheko/nheko/db/data.mdb",
                                       "keepassxc/keepassxc.ini",
                                       "deno/location_data/ab/kv.sqlite3",
                                       "containers/short-name-aliases.conf",
                                       "wal/colors.sh",
                                       "git/credential/socket",
                                       "ibus/dbus-x7",
                                       "ibus/libpinyin/user_bigram.db",
                                       "cliphist/db",
                                       "greenclip.history",
                                       "xfce4/clipman/textsrc",
                                       "clipboard-indicator@tudmotu.com/registry.txt",
                                       "clipboard-history@alexsaveau.dev/database.log",
                                       "zsh/history",
                                       "awesome/history",
                                       "qtile/prompt_history",
                                       "xmonad/xmonad-x86_64-linux",
                                       "rofi3.druncache",
                                       "wofi-drun",
                                       "fuzzel",
                                       "sessions/xfce4-session-host:0",
                                       "calibre/srv-last-read.sqlite",
                                       "rhythmbox/album-art/store.tdb",
                                       "mu/xapian/iamglass",
                                       "evolution/calendar/1/cache.db",
                                       "rclone/vfs/remote/report.odt",
                                       "rclone/bisync/a..b.lst",
                                       "pre-commit/patch1700000000-42",
                                       "obexd/photo.jpg",
                                       "simple-scan/autosaves/1.pixels",
                                       "xournalpp/autosaves/notes.xopp",
                                       "inkscape/drawing.svg",
                                       "gummi/letter.tex.swp",
                                       "FreeCAD/Cache/part.FCStd",
                                       "RawTherapee/profiles/1.pp3",
                                       "kioexec/krun/letter.txt",
                                       ".fr-x7/letter.txt",
                                       "gimp/2.10/gimpswap.1",
                                       "gegl-0.4/swap/1",
                                       "kdenlive/1700000000000/proxy/clip.mkv",
                                       "winetricks/vcrun6/setup.exe",
                                       "ms-playwright/mcp-chrome-1/Default/Cookies",
                                       "ms-playwright/daemon/1/ud-default-chrome/Default/Cookies",
                                       "ms-playwright-mcp/mcp-chrome-1/Default/Cookies",
                                       "go-build/fuzz/example.com/FuzzParse/1",
                                       "tracker3/files/meta.db",
                                       "gnome-music/db/meta.db",
                                       "rhythmbox/lyrics/Nina Simone/Feeling Good.lyric",
                                       "rhythmbox/audioscrobbler/submission-queues/ann",
                                       "quodlibet/tags_and_track_user_data/index",
                                       "mypaint/doc.x7/autosave/data/layer.png",
                                       "shutter/unsaved/1.png",
                                       "peek/peek-1.gif",
                                       "vim/swap/%home%ann%letter.txt.swp",
                                       "nvim/backup/%home%ann%letter.txt~",
                                       "emacs/auto-save/#letter.txt#",
                                       "emacs/backup/!home!ann!letter.txt~",
                                       "emacs/saves/letter.txt",
                                       "emacs/bookmarks",
                                       "vim/viminfo",
                                       "deno/deno_history.txt",
                                       "emacs/#letter.txt#",
                                       "huggingface/lerobot/ann/cups/data/1.parquet",
                                       "JetBrains/IdeaIC2024.3/LocalHistory/changes.storageData",
                                       "JetBrains/IdeaIC2024.3/caches/content.dat",
                                       "JetBrains/RemoteDev-IU/_home_ann_x/caches/content.dat",
                                       "Google/AndroidStudio2024.2/LocalHistory/changes.storageData",
                                       "Google/AndroidStudio2024.2/caches/content.dat",
                                       "unheard-of-8/unsaved/1.png",
                                       "unheard-of/chat-history.db",
                                       "unheard-of-4/maker/profile/session.json"};

// These paths start at the home itself and are written once, without the cache folders put before
// the other list. Many lie below folders that are added by hand later, such as .ssh, so it is not
// enough that the default check passes them by. The repositories come in several shapes: .git as a
// folder, .git as a plain file as in a linked worktree, a bare thesis.git with no .git inside, and
// .hg within a cache.
constexpr const char* elsewhere[] = {
    ".ssh/id_ed25519", ".local/share/keyrings/login.keyring", ".local/share/evolution/mail/local/cur/1",
    ".local/share/gnome-boxes/images/debian", ".local/share/local-mail/inbox/cur/1",
    ".local/share/akonadi/db_data/1", ".local/share/plasma-vault/letters.enc/1",
    ".local/share/TelegramDesktop/tdata/1", ".local/share/dino/dino.db", ".local/share/gajim/logs.db",
    ".local/share/fractal/1/matrix.db", ".config/Signal/sql/db.sqlite", ".config/Element/IndexedDB/1",
    ".config/falkon/profiles/default/browsedata.db", ".config/chromium/Default/Login Data",
    ".mozilla/firefox/profile/places.sqlite", ".var/app/org.example.App/config/settings.ini",
    ".var/app/org.example.App/config/chat/Cookies", ".var/app/org.example.App/cache/tmp/take.wav",
    "snap/example/12/.config/chat/Local State", "snap/example/common/.local/share/Steam/steamapps/common/1",
    "Downloads/passwords.kdbx", "Downloads/machines/debian.qcow2",
    // Work that lies nowhere else.
    "Projects/notes/.git/HEAD", "Projects/notes/unfinished.txt", "Projects/worktrees/fix/.git",
    "Projects/worktrees/fix/uncommitted.txt", "Projects/thesis.git/objects/1",
    ".cache/unheard-of-5/clone/.hg/store"};

}  // namespace

// Both halves are needed: a cleaner that deletes nothing would pass the first loop at the end, and
// one that deletes everything would pass the second. A new rule of protection therefore belongs in
// one of the lists above, and its nearest harmless neighbour among the caches below.
TEST(PreciousData, SurvivesWhateverIsSelected) {
  const TestHome home;
  std::vector<Path> precious;
  // Writing and remembering are one step, so that no file can be written as precious and then be
  // left out of the final check. The caches below call home.write directly and stay out of this
  // list.
  const auto write = [&](const std::string& file) { precious.push_back(home.write(file, "precious")); };
  // Each name is tried below three roots: huggingface/token becomes .cache/huggingface/token, then
  // the same below the cache of a Flatpak app and below that of a snap. A rule that knows only the
  // first root fails here.
  for (const char* caches : {".cache", ".var/app/org.example.App/cache", "snap/example/common/.cache"})
    for (const char* file : amongCaches) {
      write(std::string(caches) + "/" + file);
      // Asks the rule by itself, right after the write. A file could otherwise survive the
      // cleaning for another reason, such as a neighbour that holds back the whole folder, and
      // hide that its own name is not recognised.
      EXPECT_TRUE(isProtectedUserDataPath(precious.back())) << file << ", whatever lies beside it";
    }
  // For these only survival counts. The rule for single paths is not asked, since they may be kept
  // by other means, such as the protection of repositories.
  for (const char* file : elsewhere) write(file);
  // Several of these sit close to a precious file, to show that protection does not spread too
  // far. In JetBrains/IdeaIC2024.3 the index goes while caches/content.dat stays; in go-build the
  // folder 00 goes while fuzz stays; in the sandboxed chat folder Code Cache goes while Cookies
  // beside it stays.
  const Path caches[] = {
      home.write(".cache/mozilla/firefox/x", "cache"), home.write(".cache/unheard-of-2/x", "cache"),
      home.write(".var/app/org.example.App/cache/pictures/x", "cache"),
      home.write("snap/example/common/.cache/pictures/x", "cache"), home.write("Projects/renders/x", "old"),
      // These names say nothing so far down, nor in other people's programs.
      home.write(".cache/unheard-of-6/a/b/c/d/token.c", "cache"),
      home.write(".cache/unheard-of-7/lib/python3.11/token.py", "cache"),
      home.write(".cache/unheard-of-7/node_modules/express-session/x", "cache"),
      home.write(".cache/go-build/00/x", "cache"),
      home.write(".cache/JetBrains/IdeaIC2024.3/index/x", "cache"),
      home.write(".var/app/org.example.App/cache/JetBrains/IdeaIC2024.3/index/x", "cache"),
      // What WebKitGTK makes again by itself.
      home.write(".cache/unheard-of-9/CacheStorage/salt", "cache"),
      // Among the data of sandboxed apps.
      home.write(".var/app/org.example.App/config/chat/Code Cache/x", "cache"),
      home.write("snap/example/12/.config/chat/Code Cache/x", "cache"),
      home.write("snap/example/common/.local/share/Steam/steamapps/shadercache/1", "cache")};
  // What a running program listens to keeps the folder around it.
  write(".cache/unheard-of-3/pictures");
  // A named pipe is no regular file, so it is made with mkfifo and added to the list by hand. The
  // file pictures beside it has a name that protects nothing: the same name as a folder in the
  // app's cache is expected to go. It stays only because of the pipe.
  precious.push_back(home / ".cache/unheard-of-3/control");
  ASSERT_EQ(mkfifo(precious.back().c_str(), 0600), 0);
  // Sets the age to 40 days, which is 40 * 86,400 = 3,456,000 seconds. It has to follow the last
  // write, because making an entry gives its folder a new modification time, and things that look
  // fresh may not be offered at all.
  setModified(home.path(), Date::now() - 40 * 86'400.0);

  // The check itself, the caches of apps, and folders that people add: whatever is offered is ticked.
  std::vector<std::vector<ScanLocation>> scans = {
      StorageProfiles::defaultLocations(ScanScope::full, home.path()),
      StorageProfiles::appContainerCacheResolution(home.path()).locations};
  // Adds one scan for each folder instead of one scan with all of them, because many are nested:
  // .local/share lies in .local, and Projects/notes in Projects. Each file is thus met from roots
  // at different heights, even from a root that is itself a repository. Hidden files and the
  // insides of packages are included, so that they are not spared merely by being skipped.
  for (const char* folder :
       {".cache", ".config", ".local", ".local/share", ".mozilla", ".ssh", ".var", ".var/app",
        ".var/app/org.example.App", "snap", "Downloads", "Projects", "Projects/notes"})
    scans.push_back({ScanLocation::make({.rootURL = home / folder,
                                         .category = CleanupCategory::customFolder,
                                         .includesHiddenFiles = true,
                                         .includesPackageDescendants = true,
                                         .protectsRepositories = true})});
  // A cache file needs to be offered by just one of these passes, while a precious file has to
  // outlive them all. Later passes see only what earlier ones left.
  for (const auto& locations : scans) {
    const CleanupScope scope(locations);
    const ScanReport report = StorageScanner().scan(locations, Date::now());
    // All candidates are passed on unfiltered, with a scope made from the same locations as the
    // scan. What clean returns is not looked at, because the files on disk decide. Deleting for
    // good leaves no copy in the Trash.
    CleaningService().clean(report.candidates, scope, CleaningMode::deletePermanently);
  }

  // Expectations that let the loop go on are used here, so that one run names every lost file and
  // not just the first.
  for (const Path& file : precious) EXPECT_TRUE(itemExists(file)) << file.bytes();
  for (const Path& file : caches) EXPECT_FALSE(itemExists(file)) << file.bytes();
}
