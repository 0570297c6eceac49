#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
#include "foundation/MachineLoad.h"
#include "foundation/MachineMemory.h"
#include "foundation/RunningProcess.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

TEST(Machine, ReadsMemoryFiguresEachForItself) {
  const MachineMemory memory = MachineMemory::parse(
      "MemTotal:       16000000 kB\nMemFree:          100000 kB\nMemAvailable:    1599999 kB\n"
      "SwapCached:            9 kB\nSwapTotal:       2000000 kB\nSwapFree:        1500000 kB\n");
  EXPECT_EQ(memory, (MachineMemory{16'384'000'000, 1'638'398'976, 512'000'000}));
  EXPECT_EQ(memory.pressure(), MemoryPressure::warning);

  // Kernels before 3.14, and some containers, don't tell what is available.
  const MachineMemory partial =
      MachineMemory::parse("MemTotal: 1000 kB\nMemAvailable: x\nSwapTotal: 0 kB\nSwapFree: 0 kB");
  EXPECT_EQ(partial, (MachineMemory{1'024'000, std::nullopt, 0}));
  EXPECT_EQ(partial.pressure(), std::nullopt);
  EXPECT_EQ(MachineMemory::parse(""), MachineMemory());
}

TEST(Machine, TellsMemoryPressureAtItsBounds) {
  const struct {
    std::int64_t available;
    MemoryPressure pressure;
  } cases[] = {{100, MemoryPressure::normal},
               {99, MemoryPressure::warning},
               {50, MemoryPressure::warning},
               {49, MemoryPressure::critical}};
  for (const auto& [available, pressure] : cases)
    EXPECT_EQ((MachineMemory{1000, available}).pressure(), pressure) << available;
}

TEST(Machine, SortsProcessorTicks) {
  EXPECT_EQ(ProcessorTicks::parse("cpu  10 20 30 40 5 6 7 8 9 1\ncpu0 1 1 1 1 1 1 1 1 1 1\n"),
            (ProcessorTicks{.user = 10, .system = 30 + 6 + 7 + 8, .idle = 45, .nice = 20}));
  EXPECT_EQ(ProcessorTicks::parse("cpu  1 2 3 4\n"),
            (ProcessorTicks{.user = 1, .system = 3, .idle = 4, .nice = 2}));
  EXPECT_EQ(ProcessorTicks::parse("cpu  1 2\n"), std::nullopt);
}

TEST(Machine, ReadsProcessNamesWithBracketsAndBlanks) {
  EXPECT_EQ(RunningProcess::parse("12 (a) b (c)) S 7 12 12 0 -1"), (RunningProcess{12, 7, "a) b (c)"}));
  for (const char* text : {"", "12", "12 (a", "12 (a)", "x (a) S 7"})
    EXPECT_EQ(RunningProcess::parse(text), std::nullopt) << text;
  EXPECT_EQ(RunningProcess::parse("12 (ended) Z 7 12 12 0 -1"), std::nullopt);
  EXPECT_EQ(parseMemoryFootprint(
                "Name:\tx\nVmRSS:\t 900 kB\nRssAnon:\t     144 kB\nRssFile:\t 2060 kB\nVmSwap:\t 6 kB\n"),
            150 * 1024);
  EXPECT_EQ(parseMemoryFootprint("Name:\tkthreadd\n"), std::nullopt);
}

TEST(Machine, FindsThisProcess) {
  const auto self = RunningProcess::find(getpid());
  ASSERT_TRUE(self);
  EXPECT_EQ(self->parentId, getppid());
  const auto all = RunningProcess::all();
  ASSERT_TRUE(all);
  EXPECT_NE(std::ranges::find(*all, getpid(), &RunningProcess::id), all->end());
  EXPECT_GT(memoryFootprint(getpid()), 0);
  EXPECT_EQ(RunningProcess::find(-1), std::nullopt);
}

TEST(Machine, KnowsWhereProcessesAreAtWork) {
  const TestFolder folder;
  const Path work = folder.makeFolder("work"), log = folder.write("logs/log");
  const std::ofstream open(log.bytes());
  ASSERT_EQ(mkfifo((work / "pipe").c_str(), 0600), 0);
  const Fork worker([&] {
    std::filesystem::current_path(work.bytes());
    // An interpreter runs a script, and only its command line tells which.
    execl("/bin/sh", "sh", "-c", "echo > started; read line < pipe", "--path=../a/one:/srv/two", nullptr);
  });
  while (!itemExists(work / "started")) std::this_thread::yield();
  const std::set<Path> places = PlacesInUse::now().places;
  for (const Path& place : {work, log, folder / "a/one", Path("/srv/two")})
    EXPECT_TRUE(places.contains(place)) << place.bytes();
  EXPECT_FALSE(places.contains(folder / "a"));
}

TEST(Machine, KnowsMappedFilesAndFoldersOfServers) {
  const TestFolder folder;
  const Path library = folder.write("a library"), here(std::filesystem::current_path());
  const auto file = Descriptor::openToRead(library);
  void* const mapped = mmap(nullptr, 1, PROT_READ, MAP_PRIVATE, file->get(), 0);
  ASSERT_NE(mapped, MAP_FAILED);
  const Descriptor server(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
  std::filesystem::current_path(folder.path().bytes());
  EXPECT_FALSE(PlacesInUse::now().foldersOfServers.contains(folder.path()));
  EXPECT_EQ(listen(server.get(), 1), 0);
  const PlacesInUse inUse = PlacesInUse::now();
  std::filesystem::current_path(here.bytes());
  munmap(mapped, 1);
  EXPECT_TRUE(inUse.places.contains(library));
  EXPECT_TRUE(inUse.foldersOfServers.contains(folder.path()));
}

TEST(Machine, ReadsApplicationIdentifiersOfEachDesktop) {
  const struct {
    const char *unit, *identifier;
  } cases[] = {
      {"app.slice/app-gnome-org.gnome.TextEditor-4242.scope", "org.gnome.TextEditor"},
      {"app.slice/app-flatpak-org.mozilla.firefox-77.scope", "org.mozilla.firefox"},
      {"app.slice/app-org.kde.konsole-0a1b2c.scope", "org.kde.konsole"},
      {"app.slice/app-google\\x2dchrome@0a1b.service", "google-chrome"},
      {"app.slice/snap.firefox.firefox-0e1f2a3b-4c5d-6e7f-8091-a2b3c4d5e6f7.scope", "firefox_firefox"},
      {"app.slice/snap.code.url-handler.0e1f2a3b-4c5d-6e7f-8091-a2b3c4d5e6f7.scope", "code_url-handler"},
      {"app.slice/snap.syncthing.syncthing.service", "syncthing_syncthing"},
      {"app.slice/snap.firefox.scope", nullptr},
      {"app.slice/app-org.gnome.Terminal.slice/vte-spawn-1.scope", nullptr},
      {"session.slice/pipewire.service", nullptr},
  };
  for (const auto& [unit, identifier] : cases) {
    const auto found = parseApplicationIdentifier("0::/user.slice/user-1000.slice/user@1000.service/"
                                                  + std::string(unit) + "\n");
    EXPECT_EQ(found, identifier ? std::optional<std::string>(identifier) : std::nullopt) << unit;
  }
}

TEST(Machine, TakesTheWorstOfItsHeatSensors) {
  const TestFolder zones;
  EXPECT_EQ(thermalLevel(zones.path()), std::nullopt);
  EXPECT_EQ(thermalLevel(zones / "missing"), std::nullopt);
  const auto sensor = [&](std::string name, std::string temperature) {
    zones.write("thermal_zone" + name + "/temp", temperature + "\n");
    int number = 0;
    for (const auto& [type, trip] :
         {std::pair("passive", "0"), {"active", "50000"}, {"passive", "80000"}, {"critical", "100000"}}) {
      const std::string point = "thermal_zone" + name + "/trip_point_" + std::to_string(number++);
      zones.write(point + "_type", std::string(type) + "\n");
      zones.write(point + "_temp", std::string(trip) + "\n");
    }
  };
  zones.write("thermal_zone7/temp", "99000\n");  // Nothing to compare it with.
  EXPECT_EQ(thermalLevel(zones.path()), std::nullopt);
  sensor("0", "49999");
  EXPECT_EQ(thermalLevel(zones.path()), ThermalLevel::nominal);
  sensor("1", "80000");
  EXPECT_EQ(thermalLevel(zones.path()), ThermalLevel::serious);
  sensor("2", "-5000");
  sensor("3", "100500");
  EXPECT_EQ(thermalLevel(zones.path()), ThermalLevel::critical);
}
