#include "testsupport/TestRepository.h"

#include <gtest/gtest.h>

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
