#include <gmock/gmock.h>

#include "foundation/ChildProcess.h"
#include "testsupport/TestFolder.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

/// The errors that a page with this child of a stack gives, one a line.
std::vector<std::string> errorsOf(const std::string& child) {
  const TestFolder folder;
  const Path source = folder.write("Page.cpp",
                                   "#include \"views/Views.h\"\n"
                                   "struct Changing { View body(ViewContext&) { return {}; } };\n"
                                   "const std::string words;\n"
                                   "View page() { return vstack({}, text(words), "
                                       + child + "); }\n");
  const auto result =
      ChildProcess{.program = Path(COMPILER),
                   .arguments = {"-std=c++2b", "-fsyntax-only", "-I" PLATFORM_HEADERS, source.bytes()},
                   .keepsErrors = true,
                   .timeout = 60}
          .run();
  std::vector<std::string> errors;
  std::istringstream lines(result.value().errors);
  for (std::string line; std::getline(lines, line);) {
    if (line.find("error: ") != std::string::npos) errors.push_back(line);
  }
  return errors;
}

}  // namespace

TEST(Mistakes, AmongAStacksChildrenGiveOneErrorThatNamesThem) {
  EXPECT_THAT(errorsOf("View()"), testing::IsEmpty());
  for (const char* child : {"words", "\"Words\"", "Changing()"})
    EXPECT_THAT(errorsOf(child), testing::ElementsAre(testing::HasSubstr("This is no view."))) << child;
}

TEST(Mistakes, InTestsNameTheirLine) {
  ViewDriver driver(text("Page"), {100, 100});
  try {
    driver.press("Button");
    FAIL();
  } catch (const std::exception& error) {
    const std::string place = "MistakesTest.cpp:" + std::to_string(__LINE__ - 3);
    EXPECT_THAT(error.what(), testing::HasSubstr(place + ": Nothing is called \"Button\""));
  }
}
