/*
 * Opens the gallery's window when started without arguments, and otherwise saves pictures of its
 * pages to a folder. The exit code is 0 only if at least one picture was saved, 1 if saving failed
 * or no name matched, and 2 for arguments it doesn't understand.
 */
#include <cstdio>
#include <optional>
#include <string>
#include <vector>

#include "Gallery.h"
#include "Pictures.h"
#include "desktop/Application.h"
#include "desktop/Window.h"

namespace {

class Program final : public ApplicationDelegate {
  void applicationDidFinishLaunching() override {
    window_.emplace(Window::Options{.title = "Gallery",
                                    .size = {1180, 800},
                                    .minimumSize = {900, 400},
                                    .onClose = [] { Application::terminate(); }},
                    Gallery{});
    window_->reveal();
  }

  // Empty until launching has finished, as the window is made only then.
  std::optional<Window> window_;
};

}  // namespace

int main(int count, char** values) {
  const std::vector<std::string> arguments(values + 1, values + count);
  if (arguments.empty()) {
    Program program;
    Application::run({.name = "Gallery"}, program);
  }
  if (arguments.size() >= 2 && arguments[0] == "--pictures") {
    // Everything after the folder is a word to filter by; with none, the list is empty and all
    // pictures are saved.
    const auto saved = savePictures(Path(arguments[1]), {arguments.begin() + 2, arguments.end()});
    if (!saved) {
      std::fprintf(stderr, "%s\n", saved.error().message().c_str());
      return 1;
    }
    std::printf("%d pictures saved.\n", *saved);
    if (*saved > 0) return 0;
    // No picture had all the words, so the ones that exist are listed.
    std::fputs(pictureWords().c_str(), stderr);
    return 1;
  }
  std::fputs(
      "Usage: gallery                           opens a window\n"
      "       gallery --pictures FOLDER [WORD …] saves pictures of all pages, or of those with these words\n"
      "                                          in their names: Buttons dark de largest\n",
      stderr);
  std::fputs(pictureWords().c_str(), stderr);
  return 2;
}
