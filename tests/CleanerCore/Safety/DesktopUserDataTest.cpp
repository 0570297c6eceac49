/*
 * Checks which paths on a Linux desktop count as the user's own data and must not be cleaned, and
 * which caches next to them may be. Most cases are plain path strings below a made-up home, so no
 * such files need to exist. A trail answers the same question step by step while a folder is
 * walked. The last two tests run in child processes, because they depend on the environment and on
 * the order in which a program is torn down.
 */
#include <cstdlib>
#include <gtest/gtest.h>
#include <unistd.h>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "foundation/Volume.h"

namespace {

bool isProtected(std::string_view path) {
  return isProtectedUserDataPath(Path("/home/ann") / path);
}

}  // namespace

TEST(DesktopUserData, CoversWhatPeopleKeepHere) {
  // Some names count at any depth and in any letter case, as backup/.gnupg and old/Passwords.KDB
  // show. Others need their surroundings: the files of a mail folder are recognised by the cur
  // folder below Maildir.
  for (const auto* path : {".ssh/id_ed25519",
                           "backup/.gnupg",
                           ".local/share/keyrings/login.keyring",
                           "safe.kdbx",
                           "old/Passwords.KDB",
                           ".thunderbird/x",
                           "Maildir/work/INBOX/cur/1",
                           "/mnt/Maildir/cur/1",
                           "projects/maildir/.ssh/id",
                           ".config/google-chrome-beta/Default",
                           ".mozilla/firefox",
                           ".config/discord/Local Storage",
                           "VirtualBox VMs/Debian",
                           "Downloads/debian.qcow2",
                           ".local/share/docker",
                           ".claude/projects/x.jsonl",
                           ".codex/auth.json",
                           ".local/share/Tidewell/state.json",
                           ".config/com.veltmark.Tidewell.json",
                           "Library/Application Support/Tidewell/state.json",
                           ".var/app/org.example.App/data/x",
                           ".var/app/org.example.App/cache/tmp/take.wav",
                           "snap/firefox/common/.mozilla",
                           "snap/firefox/4173/x",
                           ".var/app/com.discordapp.Discord/config/discord/Cookies",
                           ".var/app/com.valvesoftware.Steam/data/Steam/steamapps/common",
                           "snap/discord/4173/.config/discord/settings.json",
                           "snap/firefox/common/x"})
    EXPECT_TRUE(isProtected(path)) << path;
  // These resemble the paths above but are free. The folder .claude is not protected as a whole
  // though its projects are, and projects/maildir/src has no mail folder in it. Caches inside
  // protected app data, such as Code Cache and shadercache, stay cleanable.
  for (const auto* path :
       {".local/share", ".config/chrome", ".config/discord/Code Cache", ".claude",
        ".claude/worktrees/fix/build", "projects/a/.claude/settings.json", "go/pkg/mod/etcd/snap/snappb/x.go",
        "projects/maildir/src", "adder.vhd", ".var/app/org.example.App/cache/x",
        "snap/firefox/common/.cache/mozilla", ".var/app/com.discordapp.Discord/config/discord/Code Cache/js",
        ".var/app/com.valvesoftware.Steam/data/Steam/steamapps/shadercache/1",
        "snap/discord/4173/.config/discord/Cache/x"})
    EXPECT_FALSE(isProtected(path)) << path;
  // Only folders lead there.
  const ProtectedUserDataTrail settings(Path("/home/ann/.var/app/org.example.App/config/settings"));
  // The same place gives two answers, so the caller has to pass the real kind of what it found
  // there.
  EXPECT_TRUE(settings.protects({.kind = FileStatus::Kind::file}));
  EXPECT_FALSE(settings.protects({.kind = FileStatus::Kind::folder}));
}

TEST(DesktopUserData, CoversWhatIsNoCacheAmongTheCaches) {
  // The same rules have to hold for the ordinary cache folder and for those that Flatpak and Snap
  // give to each app.
  for (const std::string folder : {".cache", ".var/app/org.example.App/cache", "snap/x/common/.cache"}) {
    for (const auto* path : {"lm-studio/models", "huggingface/token", "pre-commit/patch1700000000-42",
                             "FreeCAD/x", "clipboard-indicator@tudmotu.com/registry.txt", "greenclip.history",
                             "epiphany/CacheStorage/1", "org.gnome.Epiphany.WebApp_1/CacheStorage/1",
                             // Programs that nobody listed.
                             "unheard-of/2/chat_history.db", "unheard-of/AccessTokens",
                             "unheard-of/autosave-1", "maker/unheard-of/profile/session"})
      EXPECT_TRUE(isProtected(folder + "/" + path)) << folder << " " << path;
    // These show where the rules end. The file huggingface/token is protected, but
    // hub/tokenizer.json in the same cache is not, and epiphany loses its WebKitCache but keeps
    // its CacheStorage.
    for (const auto* path :
         {"", "mozilla", "epiphany/WebKitCache", "org.gnome.Fractal/CacheStorage/salt", "pip/tokenizer.whl",
          "pre-commit/repo1/node_modules/history/index.js", "JetBrains/Idea/session",
          "huggingface/hub/tokenizer.json", "unheard-of/pictures",
          // So far down, and in other people's programs, the words mean something else.
          "maker/unheard-of/sources/1/session.c", "unheard-of/lib/python3.11/token.py",
          "unheard-of/node_modules/express-session", "unheard-of/site-packages/.cache/x/token"})
      EXPECT_FALSE(isProtected(folder + "/" + path)) << folder << " " << path;
  }
  // Outside a cache folder, a word such as history is no sign of private data.
  EXPECT_FALSE(isProtected("projects/history"));
}

TEST(DesktopUserDataDeathTest, FollowsCachesThatTheUserMoved) {
  // The place is asked once in a process.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  // The variable is set before the first question, in a process that has asked nothing yet; the
  // threadsafe style starts the program anew for that. The child exits with 0 if the cache rules
  // moved along: obexd is protected in the new place but not directly in .config, and pip in the
  // new place is free, while the browser data in .config stays protected.
  EXPECT_EXIT(
      {
        setenv("XDG_CACHE_HOME", "/home/ann/.config/Caches", 1);
        const ProtectedUserDataTrail settings(Path("/home/ann/.config"));
        std::exit(isProtected(".config/Caches/rclone/vfs")
                          && settings.below("Caches").below("obexd").isProtected()
                          && isProtected(".config/chromium") && !isProtected(".config/obexd")
                          && !isProtected(".config/Caches/pip")
                      ? 0
                      : 1);
      },
      testing::ExitedWithCode(0), "");
}

TEST(DesktopUserData, CanBeAskedByThreadsThatStillWorkWhileTheProgramExits) {
  // A fresh process is needed here too, or earlier tests might already have created the static
  // data whose destruction is being tested.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  // Being static, it can be used in the exit handler without a capture, which a handler for atexit
  // may not have.
  static const auto areKnown = [] {
    return isProtected(".ssh/id_ed25519") && Volume::holding(Path("/")).has_value();
  };
  // Exit handlers and static destructors run in reverse order. The handler is registered before
  // the first question, so whatever that question creates would be destroyed before the handler
  // asks again. The handler's _exit replaces the status given to std::exit: 0 means the answers
  // still held, 1 that they didn't, and 2 or 3 could come through only if the handler had not run.
  EXPECT_EXIT(
      {
        // Runs when all that was made later has been destroyed.
        std::atexit([] { _exit(areKnown() ? 0 : 1); });
        std::exit(areKnown() ? 2 : 3);
      },
      testing::ExitedWithCode(0), "");
}
