#include "testsupport/TestRepository.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

#include "foundation/ChildProcess.h"

void git(const Path& folder, std::vector<std::string> arguments) {
  arguments.insert(arguments.begin(), {"-C", folder.bytes(), "-c", "user.name=Test", "-c", "user.email=test",
                                       "-c", "protocol.file.allow=always"});
  const auto result = ChildProcess{.program = Path("/usr/bin/git"),
                                   .arguments = std::move(arguments),
                                   .keepsErrors = true,
                                   .timeout = 60}
                          .run();
  ASSERT_TRUE(result);
  ASSERT_EQ(result->status, 0) << result->errors;
}

void commitSourcesTo(const Path& repository, const std::vector<std::string>& folders) {
  // All that is made within one tick of the system's clock has the same date. No tick is longer.
  std::this_thread::sleep_for(std::chrono::milliseconds(10));
  for (const std::string& folder : folders) {
    const std::filesystem::path place = std::filesystem::path(repository.bytes()) / folder;
    std::filesystem::create_directories(place);
    std::ofstream(place / "main.c") << "int main() {}";
    git(repository, {"add", "--", (place / "main.c").native()});
  }
  git(repository, {"commit", "-q", "-m", "sources"});
}
