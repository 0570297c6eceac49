/*
 * Runs the built program as a child process without a display and checks what it writes and its
 * exit status. Questions are answered on the output with status 0, and unknown options are refused
 * on the error stream with status 2.
 */
#include <gmock/gmock.h>

#include "foundation/ChildProcess.h"

using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;

namespace {

/// Where there is no display.
ChildProcess::Result run(const std::vector<std::string>& arguments) {
  return ChildProcess{.program = Path(PROGRAM_UNDER_TEST),
                      .arguments = arguments,
                      .environment = {{"HOME=/nonexistent"}},
                      .keepsErrors = true}
      .run()
      .value();
}

}  // namespace

TEST(CommandLine, AnswersWithoutADisplay) {
  const auto help = run({"--help"});
  EXPECT_THAT(help.output, HasSubstr("--quit"));
  EXPECT_EQ(help.status, 0);
  const auto version = run({"--version"});
  EXPECT_THAT(version.output, MatchesRegex("Pebblo [0-9]+\\.[0-9]+\\.[0-9]+\n"));
  EXPECT_EQ(version.status, 0);

  // "--" alone is refused as well, and nothing of a refusal gets into the output.
  for (const char* unknown : {"--versoin", "-x", "--"}) {
    const auto refusal = run({unknown});
    EXPECT_THAT(refusal.errors, HasSubstr("no option " + std::string(unknown)));
    EXPECT_THAT(refusal.output, IsEmpty());
    EXPECT_EQ(refusal.status, 2);
  }
}

TEST(CommandLine, TakesWhatDesktopsWrite) {
  using Arguments = std::vector<std::string>;
  // The complaint about the desktop shows that the arguments were accepted, since a refused one
  // would end with "no option". "-session" takes the word after it as its value.
  for (const Arguments& given : {Arguments{}, Arguments{"--quit"}, Arguments{"--at-login"},
                                 Arguments{"-session", "10a_20", "--at-login"}, Arguments{"/dropped/file"}})
    EXPECT_THAT(run(given).errors, HasSubstr("needs a desktop")) << testing::PrintToString(given);
}
