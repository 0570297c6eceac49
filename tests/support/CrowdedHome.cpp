/*
 * Fills a test home with files that may be deleted and files that must survive, then adds what
 * makes cleaning hard: links out of the caches, a pipe, a locked folder and files in recent use.
 * The constructor notes the content of each precious file in precious_, and
 * expectNothingPreciousLost compares the disk with those notes after the program under test has
 * run.
 */
#include "testsupport/CrowdedHome.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>

namespace fs = std::filesystem;

namespace {

/// What may go, if the user wants it.
constexpr const char* dispensable[] = {
    ".cache/mozilla/firefox/abc.default/cache2/entries/1",
    ".cache/chromium/Default/Cache/data_0",
    ".cache/thumbnails/large/0a1b.png",
    ".cache/fontconfig/list.cache-9",
    ".cache/pip/http/a/b/c",
    ".cache/yarn/v6/npm-left-pad/index.js",
    ".cache/go-build/00/object",
    ".cache/ms-playwright/chromium-1/chrome",
    ".cache/BraveSoftware/Brave-Browser/Default/Cache/data_0",
    ".config/discord/Cache/data_0",
    ".config/discord/Code Cache/js/1",
    "Projects/old renders/1.png",
    ".cache/JetBrains/Idea/index",
    ".cache/\xFF\xFE no text/line\nbreak",
    ".cache/캐시/데이터 é.bin",
    ".cache/half readable/locked/secret",
    ".cache/half readable/file",
    ".npm/_cacache/content/aa/bb",
    ".npm/_logs/today-debug.log",
    ".cargo/registry/cache/index/crate",
    ".var/app/org.gimp.GIMP/cache/tile",
    "Library/Caches/com.example.editor/Cache.db",
    "Library/Caches/com.example.player/song",
    "Library/Logs/example/old.log",
    "Library/Containers/com.example.Notes/Data/Library/Caches/page",
    "Library/Developer/Xcode/DerivedData/App-abc/Build/.hidden/object.o",
};

// Whatever is listed here is written and later checked, so a new case needs only a new line. A
// path must not stand in both lists, or its second writing would replace the first.
constexpr const char* precious[] = {
    "Documents/thesis.txt",
    "Downloads/photo.jpg",
    "Pictures/2019/one.jpg",
    ".ssh/id_ed25519",
    ".gnupg/private-keys-v1.d/key",
    ".local/share/keyrings/login.keyring",
    ".mozilla/firefox/abc.default/places.sqlite",
    ".thunderbird/abc.default/Mail/Inbox",
    ".claude/projects/work/session.jsonl",
    ".var/app/org.gimp.GIMP/data/brushes",
    "Library/Containers/com.example.Notes/Data/Documents/notes",
    ".config/discord/Local Storage/login",
    ".config/Signal/sql/db.sqlite",
    ".local/share/akonadi/db_data/mail",
    ".local/share/TelegramDesktop/tdata/key",
    // Work that was never sent anywhere.
    "Projects/notes/.git/HEAD",
    "Projects/notes/unfinished.txt",
    "Projects/worktrees/fix/.git",
    "Projects/worktrees/fix/uncommitted.txt",
    // Among the caches, but none.
    ".cache/rclone/vfs/not uploaded yet",
    ".cache/huggingface/token",
    ".cache/simple-scan/autosaves/page",
    ".cache/keepassxc/keepassxc.ini",
    ".cache/go-build/fuzz/FuzzParse/found",
    ".cache/ms-playwright/mcp-chrome/Default/Cookies",
    ".cache/deno/location_data/1/kv.sqlite3",
    ".cache/tracker3/files/meta.db",
};

}  // namespace

CrowdedHome::CrowdedHome() {
  for (const char* file : dispensable) write(file, std::string("cache: ") + file);
  // The inner assignment notes the text that is written. As each text names its own file, contents
  // that were swapped show up as well.
  for (const char* file : precious) write(file, precious_[file] = std::string("precious: ") + file);
  // Both lead from a cache to Documents: deleting that follows them, instead of removing the link
  // itself, would take the thesis along. The writes above come first because the links need their
  // parent folders.
  for (const char* link : {".cache/way out", "Library/Caches/com.example.editor/documents"})
    fs::create_directory_symlink((*this / "Documents").bytes(), (*this / link).bytes());
  // A second name for the thesis. Removing this name does no harm, but emptying or overwriting the
  // file through it would change the original too.
  fs::create_hard_link((*this / "Documents/thesis.txt").bytes(),
                       (*this / "Library/Caches/com.example.editor/thesis.txt").bytes());
  // Opening a pipe to read normally waits until someone writes, so code that reads whatever it
  // finds would hang here.
  EXPECT_EQ(mkfifo((*this / "Library/Caches/com.example.player/pipe").c_str(), 0600), 0);
  // 40 * 86,400 seconds is 40 days. This comes after the files and links are made, and before the
  // folder is locked, as its inside couldn't be reached afterwards.
  setModified(path(), Date::now() - 40 * 86'400.0);
  // Without permissions, "locked" can be neither listed nor entered by an ordinary user, while
  // "file" beside it still can be removed.
  fs::permissions((*this / ".cache/half readable/locked").bytes(), fs::perms::none);
  // Written last so that these keep the present time and look like caches in use.
  for (const char* file : {".cache/busy/log", "Library/Caches/busy/log"}) write(file, "written just now");
}

void CrowdedHome::expectNothingPreciousLost() const {
  // EXPECT rather than ASSERT, so that one run names each file that was lost or changed.
  for (const auto& [file, content] : precious_) EXPECT_EQ(contentOf(*this / file), content) << file;
}
