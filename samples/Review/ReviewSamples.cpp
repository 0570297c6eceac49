/*
 * Builds four samples of the pages that come before a move: the custom folders page with every
 * candidate chosen and with none found, and the preview panel filled and empty. Each sample
 * carries a function that builds its view for the language it is given, with handlers that do
 * nothing.
 */
#include "samples/Review/ReviewSamples.h"

#include "TidewellUI/Review/CleanupPreviewPanel.h"
#include "TidewellUI/Review/CustomFoldersPage.h"
#include "samples/Session/SampleCheck.h"
#include "views/Layout.h"

namespace {

Sample customFolders(std::string name, ScanReport report, bool isAllChosen) {
  // The lambda is const and so is copied into the sample. The shared pointer keeps that copy
  // cheap, and each page built later reads the same report.
  const auto page = [report = std::make_shared<const ScanReport>(std::move(report)),
                     isAllChosen](AppLanguage language) {
    std::set<std::string> chosen;
    if (isAllChosen)
      for (const CleanupCandidate& candidate : report->candidates) chosen.insert(candidate.id);
    const auto nothing = [] {};
    return CustomFoldersPage{
               .report = report,
               .selectedIDs = chosen,
               .actions = {.onBack = nothing,
                           .onToggleAll = nothing,
                           .onMove = nothing,
                           .candidate = {
                               .onToggle = [](const auto&) {},
                               .onReveal = [](const auto&) {},
                               .ignoreDurations =
                                   [](const auto&) { return std::vector{CleanupIgnoreDuration::oneDay}; },
                               .onIgnore = [](const auto&, auto) {}}},
               .copy = {language}}
           | padding(24);
  };
  return {std::move(name), page, Sample::smallPane};
}

}  // namespace

std::vector<Sample> reviewSamples() {
  return {
      customFolders("Found in custom folders", SampleCheck::report(), true),
      customFolders("Nothing in custom folders", SampleCheck::clean(), false),
      {"Preview of a move",
       [](AppLanguage language) {
         const ScanReport report = SampleCheck::report();
         MacCheckCandidates chosen;
         // The list holds pointers into the report, so the report needs a name that outlives the
         // preview call, and the loop must take references: the address of a copy would dangle.
         for (const CleanupCandidate& candidate : report.candidates) chosen.push_back(&candidate);
         return CleanupPreviewPanel{CleanupSelectionPreview::of(chosen), {language}};
       }},
      {"Preview of nothing", [](AppLanguage language) { return CleanupPreviewPanel{.copy = {language}}; }}};
}
