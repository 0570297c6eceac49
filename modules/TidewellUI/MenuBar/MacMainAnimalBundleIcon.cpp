/*
 * Puts the picture of the main animal into the user's icon folder and takes it away again for the
 * cat, whose icon is the installed one. `requestSync` sends the work to a queue, where `show`
 * first reads the file and decides by the mark at its end whether it may touch it. The outcome
 * goes through `store` into the settings, from where `caption` makes a sentence of it.
 */
#include "TidewellUI/MenuBar/MacMainAnimalBundleIcon.h"

#include "TidewellUI/Animals/MacMainAnimalIcon.h"
#include "TidewellUI/Session/TidewellLaunchScanProbe.h"
#include "foundation/Files.h"
#include "foundation/HeldItem.h"
#include "foundation/HostFolders.h"
#include "foundation/Log.h"
#include "foundation/SerialQueue.h"
#include "hashing/Sha256.h"
#include "propertylist/Bundle.h"

namespace {

constexpr std::string_view statusKey = "tidewell.mainAnimal.bundleIconStatus";

/// Stands behind the picture, where viewers don't look, with the animal's name and a hash of the picture.
constexpr std::string_view markTitle = "\nTidewell main animal\n";

std::string marked(const std::string& picture, MacNowAnimal animal) {
  return picture + std::string(markTitle) + std::string(rawValue(animal)) + "\n" + sha256(picture).hex();
}

/// The animal of an icon that was made here and is still as it was.
std::optional<MacNowAnimal> ownAnimal(const std::string& content) {
  // The last title counts, since the bytes of a picture could hold the same text by chance.
  const size_t end = content.rfind(markTitle);
  if (end == content.npos) return std::nullopt;
  const std::string_view mark = std::string_view(content).substr(end + markTitle.size());
  const auto animal = fromRawValue<MacNowAnimal>(mark.substr(0, mark.find('\n')));
  // Building the whole content anew and comparing it finds a changed picture, a changed mark and
  // anything added behind it.
  if (!animal || content != marked(content.substr(0, end), *animal)) return std::nullopt;
  return animal;
}

MacMainAnimalBundleIconStatus outcome(const std::expected<void, FileError>& result) {
  if (result) return MacMainAnimalBundleIconStatus::normal;
  Log("MainAnimalBundleIcon").error("the icon stays as it was: " + result.error().message());
  return MacMainAnimalBundleIconStatus::failed;
}

std::expected<void, FileError> remove(const Path& file) {
  const auto item = HeldItem::at(file);
  return item ? files::remove(*item) : std::unexpected(item.error());
}

std::expected<void, FileError> write(const Path& file, MacNowAnimal animal) {
  // A user without icons of their own may not have these folders yet.
  if (auto made = files::makeFolders(file.parent()); !made) return made;
  return files::write(file, marked(mainAnimalAppIconImage(animal, 256).png(), animal));
}

}  // namespace

MacMainAnimalBundleIcon MacMainAnimalBundleIcon::of(std::string_view identifier) {
  return MacMainAnimalBundleIcon(HostFolders().desktopData() / "icons/hicolor/256x256/apps"
                                 / (std::string(identifier) + ".png"));
}

// Reads before it acts, and leaves a file that is right already alone. With no file, the cat needs
// nothing and another animal is written. With a file of ours, the cat removes it, the same animal
// keeps it and a different one overwrites it. With a foreign file nothing is touched, and only an
// animal other than the cat reports `otherIcon`.
MacMainAnimalBundleIconStatus MacMainAnimalBundleIcon::show(MacNowAnimal animal) const {
  constexpr std::uint64_t largest = 10 << 20;  // No icon of ours comes near.
  const bool isInstalledOne = animal == MacNowAnimal::cat;
  const auto content = files::read(file_, largest);
  const bool isMissing = !content && content.error().kind == files::ReadError::Kind::missing;
  const std::optional<MacNowAnimal> own = content ? ownAnimal(*content) : std::nullopt;
  // A file that exists but can't be read lands here too and is treated as the user's own, so that
  // it isn't overwritten unseen.
  if (!isMissing && !own) {
    return isInstalledOne ? MacMainAnimalBundleIconStatus::normal : MacMainAnimalBundleIconStatus::otherIcon;
  }
  if (isInstalledOne) return isMissing ? MacMainAnimalBundleIconStatus::normal : outcome(remove(file_));
  return own == animal ? MacMainAnimalBundleIconStatus::normal : outcome(write(file_, animal));
}

std::shared_ptr<MacMainAnimalBundleIconSync> MacMainAnimalBundleIconSync::live(std::string_view identifier) {
  const Path& bundle = Bundle::main().path();
  const bool isEligible = bundle.extension() == "app" && !HostFolders().isPassing(bundle)
                          && !TidewellLaunchScanProbe::configuration();
  return isEligible ? std::make_shared<MacMainAnimalBundleIconSync>(MacMainAnimalBundleIcon::of(identifier))
                    : nullptr;
}

void MacMainAnimalBundleIconSync::requestSync(MacNowAnimal animal) {
  // One queue for all objects, since two runs of `show` at once could each read the file before
  // the other has written it.
  static SerialQueue& oneAtATime = *new SerialQueue;
  const auto show = [icon = icon_, animal] {
    return oneAtATime.run([&]() -> std::optional<MacMainAnimalBundleIconStatus> {
      // Asked within the queue, because a request can become outdated while it waits for its turn.
      if (Task::isCancelled()) return std::nullopt;  // The user has chosen another one meanwhile.
      return icon.show(animal);
    });
  };
  work_.start(show, [this](std::optional<MacMainAnimalBundleIconStatus> status) {
    // A cancelled request has no outcome, so the stored one stays.
    if (status) store(*status);
  });
}

void MacMainAnimalBundleIconSync::store(MacMainAnimalBundleIconStatus status) {
  // The normal outcome is stored as a missing key, which `caption` reads as normal again. The
  // settings are written only on a change: a second failure in a row writes nothing.
  if (status == MacMainAnimalBundleIconStatus::normal) {
    if (settings_.text(statusKey)) settings_.remove(statusKey);
  } else if (settings_.text(statusKey) != rawValue(status)) {
    settings_.set(statusKey, rawValue(status));
  }
}

std::string MacMainAnimalBundleIconSync::caption(const TidewellCopy& copy) const {
  switch (settings_.choice(statusKey, MacMainAnimalBundleIconStatus::normal)) {
    case MacMainAnimalBundleIconStatus::normal:
      return copy.text(
          "작업 표시줄과 앱 메뉴의 아이콘도 함께 바뀌어요. 다음 로그인 뒤에야 보이는 데스크톱도 있어요.",
          "The icon in the dock and the app menu changes too. Some desktops show it only after the next "
          "login.");
    case MacMainAnimalBundleIconStatus::failed:
      return copy.text("작업 표시줄과 앱 메뉴의 아이콘은 바꾸지 못했어요.",
                       "Couldn't change the icon in the dock and the app menu.");
    case MacMainAnimalBundleIconStatus::otherIcon:
      return copy.text("앱에 다른 아이콘이 이미 정해져 있어서 그대로 뒀어요.",
                       "You already gave the app another icon, so it was kept.");
  }
  return {};
}
