/*
 * Works out which covers are due, steps through them and turns the record of seen ones into
 * comma-separated text and back. unseenCovers picks the pages for a section, merge adds them to
 * the run, and advance moves along until the run empties itself.
 */
#include "TidewellUI/Covers/MacOnboardingCoverPresentation.h"

#include <algorithm>
#include <optional>

#include "foundation/Parts.h"

using enum MacOnboardingCoverScene;

namespace {

std::string withoutBlanksAround(std::string_view name) {
  constexpr std::string_view blanks = " \t";
  // A name of blanks only gives the end of the text as start, so substr returns an empty string;
  // the count wraps around there, which substr cuts to what is left.
  const size_t start = std::min(name.find_first_not_of(blanks), name.size());
  return std::string(name.substr(start, name.find_last_not_of(blanks) + 1 - start));
}

}  // namespace

OnboardingCoversSeen OnboardingCoversSeen::parse(std::string_view list) {
  OnboardingCoversSeen seen;
  for (const std::string_view part : partsOf(list, ",")) {
    const std::string name = withoutBlanksAround(part);
    if (name.empty()) continue;
    if (const auto scene = fromRawValue<MacOnboardingCoverScene>(name)) {
      seen.scenes.insert(*scene);
    } else {
      seen.unknownNames.push_back(name);
    }
  }
  return seen;
}

// Known scenes come first, in the order of the enumeration, then the unknown names in the order
// they were read.
std::string OnboardingCoversSeen::text() const {
  std::string list;
  const auto append = [&](std::string_view name) {
    if (!list.empty()) list += ',';
    list += name;
  };
  for (const MacOnboardingCoverScene scene : scenes) append(rawValue(scene));
  for (const std::string& name : unknownNames) append(name);
  return list;
}

void MacOnboardingCoverPresentation::merge(const std::vector<MacOnboardingCoverScene>& scenes) {
  // Within a run the passed pages stay in the list, so a scene that was already shown isn't added
  // again.
  if (!current()) *this = {};
  for (const MacOnboardingCoverScene scene : scenes)
    if (std::ranges::find(pages, scene) == pages.end()) pages.push_back(scene);
}

void MacOnboardingCoverPresentation::advance() {
  if (hasNext()) {
    ++pageIndex;
  } else {
    *this = {};
  }
}

std::vector<MacOnboardingCoverScene> unseenCovers(MacDashboardSection section,
                                                  const OnboardingCoversSeen& seen,
                                                  OnboardingCoverOccasions occasions) {
  std::vector<MacOnboardingCoverScene> scenes = {welcome};
  switch (section) {
    case MacDashboardSection::dashboard:
      scenes.push_back(clean);
      break;
    case MacDashboardSection::agents:
      if (occasions.hasAgents) scenes.push_back(agents);
      break;
    case MacDashboardSection::reviewEvidence:
      scenes.push_back(history);
      break;
    case MacDashboardSection::settings:
      if (occasions.isAutoCleanOff) scenes.push_back(settings);
      break;
  }
  // With welcome already seen, the dashboard section leaves just clean; with both seen the list is
  // empty.
  std::erase_if(scenes, [&](MacOnboardingCoverScene scene) { return seen.scenes.contains(scene); });
  return scenes;
}
