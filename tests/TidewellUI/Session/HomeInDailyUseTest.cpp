/*
 * Fills a home folder with the caches and private files of everyday programs, then checks what a
 * scan offers, under which title, and what is chosen from the start. One table gives both the
 * files to write and the expected answers, so a new entry changes the home and the expectation
 * together. Programs are imitated by forked processes that merely bear their names. The first test
 * compares the whole report with the programs closed and open, and the second starts them between
 * the scan and the move.
 */
#include <sys/prctl.h>
#include <unistd.h>

#include "TestSession.h"
#include "TidewellUI/Wording/CandidateTitle.h"
#include "foundation/FileStatus.h"
#include "foundation/RunningProcess.h"
#include "testsupport/Fork.h"

namespace {

/// A process that is called like a program, as long as this object lives.
class RunningAs {
 public:
  // The child renames itself and then sleeps. The constructor returns only when the process list
  // shows the new name, so a scan that follows can't miss it. Linux keeps 15 bytes of such a name,
  // so a longer one would never match and the wait would not end.
  explicit RunningAs(const std::string& name)
      : process_([&] {
          prctl(PR_SET_NAME, name.c_str());
          for (;;) pause();
        }) {
    const auto hasName = [&](const RunningProcess& each) { return each.name == name; };
    while (std::ranges::none_of(*RunningProcess::all(), hasName)) std::this_thread::yield();
  }

 private:
  Fork process_;
};

/// When something is chosen from the start, on a computer whose programs wrote to it two hours ago.
enum class Chosen { always, whileClosed, never };

// A path below the home, and what the report should make of it.
struct Place {
  const char* file;
  const char* title;  ///< What people read.
  Chosen chosen = Chosen::never;
};

// The report must match this table exactly, so anything else that is offered fails the test too.
// Titles serve as keys and have to differ from each other. The Firefox entry must stay first,
// because a later test writes to it by its index.
constexpr Place places[] = {
    // Browsers.
    {".cache/mozilla/firefox/a.default/cache2/entries/1", "mozilla (Firefox)", Chosen::whileClosed},
    {".cache/google-chrome/Default/Cache/1", "google-chrome", Chosen::whileClosed},
    {".cache/BraveSoftware/Brave-Browser/Default/Cache/1", "BraveSoftware", Chosen::always},
    {".cache/microsoft-edge/Default/Cache/1", "microsoft-edge", Chosen::always},
    {".cache/vivaldi/Default/Cache/1", "vivaldi", Chosen::always},
    // What the desktop makes.
    {".cache/thumbnails/large/1.png", "thumbnails", Chosen::always},
    {".cache/fontconfig/1", "fontconfig (Fonts)", Chosen::always},
    {".cache/ksycoca6_de_x", "ksycoca6_de_x (KDE)"},
    {".cache/qtshadercache-x86_64/1", "qtshadercache-x86_64 (Graphics)"},
    // What package managers keep is chosen once it's a day old.
    {".cache/pip/http/1", "pip"},
    {".cache/go-build/00/1", "go-build"},
    {".npm/_cacache/content-v2/1", "_cacache (npm)"},
    // What projects or tests may need as it is.
    {".npm/_npx/1/package.json", "_npx (npm)"},
    {".yarn/berry/cache/a.zip", "cache (Yarn)"},
    {".cargo/registry/src/index/1", "src (Cargo)"},
    {".gradle/wrapper/dists/gradle-8/1", "dists (Gradle)"},
    {"miniconda3/pkgs/1", "pkgs (Conda)"},
    {".cache/ms-playwright/chromium-1/1", "ms-playwright"},
    // Chats and editors.
    {".config/discord/Code Cache/js/1", "Code Cache (discord)"},
    {".config/discord/Cache/Cache_Data/1", "Cache (discord)"},
    {".config/Code/CachedData/1/1", "CachedData (Code)"},
    {".config/Code/Code Cache/js/1", "Code Cache"},
    // Flatpaks and snaps.
    {".var/app/org.telegram.desktop/cache/media/1", "media (Telegram)"},
    {".var/app/com.bitwarden.desktop/cache/pages/1", "pages (Bitwarden)"},
    {"snap/spotify/common/.cache/tiles/1", "tiles (spotify)"},
    {".var/app/com.slack.Slack/config/Slack/Code Cache/js/1", "Code Cache (Slack)"},
    {"snap/signal-desktop/4/.config/Chat/Code Cache/js/1", "Code Cache (signal-desktop)"},
    // Games.
    {".local/share/Steam/steamapps/shadercache/1/1", "shadercache (Steam)"},
};

// None of these may be offered, though some lie right beside caches or are even called one. They
// have no title in the table above, so offering one makes the comparison fail.
constexpr const char* precious[] = {
    ".config/discord/Local Storage/leveldb/1",
    ".config/Code/User/settings.json",
    ".config/Signal/Code Cache/1",
    ".cache/tracker3/files/meta.db",
    ".var/app/org.telegram.desktop/data/TelegramDesktop/tdata/1",
};

struct HomeInDailyUse : TestHome {
  HomeInDailyUse() {
    for (const Place& place : places) write(place.file, "content");
    for (const char* file : precious) write(file, "content");
    // The German name comes before the plain one, and its question mark must not turn up in an
    // English title.
    for (const auto& [id, name] :
         {std::pair("org.telegram.desktop", "Telegram"), std::pair("com.bitwarden.desktop", "Bitwarden")})
      write(std::string(".local/share/flatpak/exports/share/applications/") + id + ".desktop",
            std::string("[Desktop Entry]\nName[de]=?\nName=") + name + "\n");
    // This has to come after all the writing, which would make the files new again. At two hours
    // old, pip's cache is still too young to be chosen.
    setModified(path(), Date::now() - 2 * 3600.0);
  }
};

/// The titles of what is offered, and whether it's chosen.
std::map<std::string, bool> offered(const TestSession<HomeInDailyUse>& session) {
  // Two candidates with the same title would become one entry here, and the later one would decide
  // whether it counts as chosen.
  std::map<std::string, bool> titles;
  for (const CleanupCandidate& each : session.report().candidates)
    titles[candidateTitle(each, {AppLanguage::english})] = session.model->selectedIDs->contains(each.id);
  return titles;
}

}  // namespace

TEST(HomeInDailyUse, ShowsWhatFillsItUnderPeoplesNamesAndChoosesWhatNoProgramHasOpen) {
  const TestSession<HomeInDailyUse> session;
  std::map<std::string, bool> whileClosed, whileOpen;
  for (const Place& place : places) {
    // For example, google-chrome is true here and false in the next map, thumbnails is true in
    // both, and pip is false in both.
    whileClosed[place.title] = place.chosen != Chosen::never;
    whileOpen[place.title] = place.chosen == Chosen::always;
  }
  session.scan();
  EXPECT_EQ(offered(session), whileClosed);
  {
    // Brave isn't started, so its cache stays chosen in the second scan as well.
    const RunningAs firefox("firefox-esr"), chrome("chrome"), chat("Discord");
    session.scan();
    EXPECT_EQ(offered(session), whileOpen);
    for (const CleanupCandidate& each : session.report().candidates) {
      const std::string path = each.url.bytes();
      // Being in use is told apart from being chosen: Discord's caches are marked as in use now,
      // although they are not chosen even when it is closed.
      EXPECT_EQ(each.isInUse, path.contains("mozilla") || path.contains("chrome") || path.contains("discord"))
          << path;
    }
  }
}

TEST(HomeInDailyUse, LeavesWhatAProgramHasOpenedSinceTheCheckUntilItIsChosenByHand) {
  const TestSession<HomeInDailyUse> session;
  session.scan();
  // The report was made before these began, so both caches are still chosen when the move starts.
  // The move itself has to notice the programs.
  const RunningAs firefox("firefox"), brave("brave");
  session.home.write(places[0].file, "a new page");
  session.startMove();
  session.waitFor(CleanerViewModel::Phase::finished);
  for (const char* file : precious) EXPECT_TRUE(itemExists(session.home / file)) << file;
  // The rest of the selection is moved all the same; two caches in use don't stop it.
  EXPECT_FALSE(session.names().contains("thumbnails"));
  for (const char* name : {"mozilla", "BraveSoftware"}) {
    // What was left behind is offered once, not a second time beside its old entry. It is no
    // longer chosen, so another press of the button wouldn't take it unasked.
    EXPECT_EQ(std::ranges::count(session.report().candidates, name, &CleanupCandidate::displayName), 1);
    const CleanupCandidate* cache = session.model->candidate(session.id(name));
    EXPECT_TRUE(cache->isInUse) << name;
    EXPECT_FALSE(session.model->selectedIDs->contains(cache->id)) << name;
  }

  // Both programs still run here. Choosing their caches by hand is what lets the move take them.
  session.select({"mozilla", "BraveSoftware"});
  session.startMove();
  session.waitFor(CleanerViewModel::Phase::finished);
  EXPECT_EQ(session.outcome().kind, OutcomeKind::done);
}
