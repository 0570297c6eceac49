#include "TidewellApplication/CommandLine.h"

#include "desktop/Application.h"
#include "foundation/CurrentProcess.h"
#include "propertylist/Bundle.h"

namespace {

constexpr std::string_view help =
    "Usage: pebblo [--quit | --help | --version]\n"
    "\n"
    "Opens Pebblo, which shows what fills your disk and helps you clean it up.\n"
    "\n"
    "  --quit     quits Pebblo, which may be running without a window\n"
    "  --help     shows this\n"
    "  --version  says which version it is\n";

std::string version() {
  const PropertyList info = Bundle::main().info();
  const PropertyList* number = info.member("CFBundleShortVersionString");
  return number && number->text() ? *number->text() : "of an unknown version";
}

}  // namespace

std::optional<int> answerOptions(const std::vector<std::string>& options) {
  for (const std::string& option : options) {
    if (option == Application::quitMark) continue;
    if (option == "--help") {
      CurrentProcess::writeOutput(help);
      return 0;
    }
    if (option == "--version") {
      CurrentProcess::writeOutput("Pebblo " + version() + "\n");
      return 0;
    }
    CurrentProcess::writeErrors("pebblo has no option " + option + ". See: pebblo --help\n");
    return 2;
  }
  return std::nullopt;
}
