/*
 * Connects an agent to the notice tool by editing the agent's settings file, and tells how the two
 * stand. A change takes two steps: planConnect or planDisconnect reads the file and works out the
 * new contents without writing, and apply carries that plan out later. In between the agent or its
 * user may change the file, so apply compares it with the plan before the backups, after them, and
 * once more as it writes. Failures come back as error values, with changedSincePlanned meaning
 * that a new plan is needed.
 */
#include "AgentSpaceNotice/Connector/AgentHookConnector.h"

#include <algorithm>

#include "AgentSpaceNotice/Connector/AgentHookDocument.h"
#include "AgentSpaceNotice/Connector/AgentHookFileSnapshot.h"
#include "AgentSpaceNotice/Connector/OurHookCommand.h"
#include "foundation/Ascii.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/Utf8.h"

namespace {

using enum AgentHookConnectorError;
using Action = AgentHookPlan::Action;

/// The size of an earlier copy, 0 when there is none yet. Nothing when something else has its name.
std::optional<std::int64_t> backupSize(const Path& file) {
  const auto status = FileStatus::of(file);
  // A missing file and an empty one both give 0, so an empty copy counts as none.
  if (!status) return status.error().code == ENOENT ? std::optional(0) : std::nullopt;
  return status->isFile() ? std::optional(status->size) : std::nullopt;
}

/// Both copies lie in the configuration folder itself, wherever the settings file lies.
std::expected<std::vector<Path>, AgentHookConnectorError> backupFiles(const AgentHookTarget& target,
                                                                      std::string_view contents) {
  // The folder's links are resolved so that writeBackups can compare the copies with the settings
  // file's resolved path.
  const auto folder = files::realPath(target.configDirectory);
  if (!folder) return std::unexpected(unparsable);
  const std::string name(target.settingsFile.name());
  const Path original = *folder / (name + ".tidewell-original"),
             latest = *folder / (name + ".tidewell-backup");
  // A file that we made ourselves was never without our entries.
  const auto entries = AgentHookDocument::ourEntries(contents, target.agent);
  // Our entries are in the file but no original was kept, so what it held before is unknown, and a
  // copy made now must not pass for the original. If the entries can't be read, both copies are
  // planned.
  const bool isOriginalUnknown = entries && !entries->empty() && backupSize(original) == 0;
  // The latest copy must stand last: writeBackups overwrites the last one each time and treats any
  // before it as the original.
  return isOriginalUnknown ? std::vector{latest} : std::vector{original, latest};
}

std::expected<AgentHookPlan, AgentHookConnectorError> plan(const AgentHookTarget& target, Action action,
                                                           const std::vector<HookAddition>& additions) {
  if (!folderExists(target.configDirectory)) return std::unexpected(notInstalled);
  auto snapshot = AgentHookFileSnapshot::of(target);
  if (!snapshot) return std::unexpected(snapshot.error());
  if (!snapshot->isRewritable) return std::unexpected(unparsable);
  auto edit = AgentHookDocument::edit(snapshot->contents, additions, target.agent);
  if (!edit) return std::unexpected(edit.error());

  AgentHookPlan plan = {*std::move(edit), target, action, std::move(snapshot->resolvedFile),
                        std::move(snapshot->contents)};
  // A plan that writes nothing, or that makes a new file, has nothing to save and keeps an empty
  // list of backups.
  if (plan.writesFile() && plan.originalContents) {
    auto backups = backupFiles(target, *plan.originalContents);
    if (!backups) return std::unexpected(backups.error());
    plan.backupFiles = *std::move(backups);
  }
  return plan;
}

/// The settings file as it is now, if it still is what `plan` was made for.
std::optional<AgentHookFileSnapshot> unchangedSnapshot(const AgentHookPlan& plan) {
  // Reads the file anew. The resolved path is compared too, since a link may by now lead to
  // another file with the same contents.
  auto snapshot = AgentHookFileSnapshot::of(plan.target);
  const bool isUnchanged = snapshot && snapshot->resolvedFile == plan.resolvedFile
                           && snapshot->contents == plan.originalContents && snapshot->isRewritable;
  if (!isUnchanged) return std::nullopt;
  return *std::move(snapshot);
}

/// Copies what the settings file holds. The first copy ever made is kept for good.
bool writeBackups(const AgentHookPlan& plan, std::uint32_t permissions) {
  // Somebody may have linked the settings file to a copy, which the change would then overwrite.
  for (const Path& copy : plan.backupFiles)
    if (plan.resolvedFile == copy || !backupSize(copy)) return false;
  // Runs after all copies have passed the checks above, so a refusal leaves none of them written.
  // At the first change both copies are written; later the original has a size above 0 and is
  // kept, and the latest is replaced.
  for (const Path& copy : plan.backupFiles) {
    const bool isKept = copy != plan.backupFiles.back() && backupSize(copy) > 0;
    if (!isKept && !files::write(copy, *plan.originalContents, permissions)) return false;
  }
  // An empty list is a failure: apply calls this only when there are contents to save, and nothing
  // would have been saved.
  return !plan.backupFiles.empty();
}

/// Only Grok's settings file lies in a folder of its own, which may not be there yet.
bool makeSettingsFolder(const AgentHookPlan& plan) {
  // If the settings file was there, so is its folder, and none is made.
  return plan.originalContents || files::makeFolder(plan.resolvedFile.parent());
}

std::expected<void, AgentHookConnectorError> writeSettingsFile(const AgentHookPlan& plan) {
  if (plan.newContents.size() > maximumSettingsSize || !makeSettingsFolder(plan))
    return std::unexpected(writeFailed);
  // The agent may write its file at any moment, and knows of no lock.
  const auto written = files::writeUnlessChanged(plan.resolvedFile, plan.originalContents, plan.newContents);
  if (written) return {};
  // ESTALE is how the write says that the file no longer holds the planned contents. The user can
  // plan again then, unlike after a real write error.
  return std::unexpected(written.error().code == ESTALE ? changedSincePlanned : writeFailed);
}

}  // namespace

AgentConnectionStatus AgentHookConnector::status(const AgentHookTarget& target) const {
  using enum AgentConnectionStatus;
  if (!folderExists(target.configDirectory)) return notInstalled;
  const auto snapshot = AgentHookFileSnapshot::of(target);
  if (!snapshot) return unreadable;
  if (!snapshot->contents) return notConnected;
  const auto entries = AgentHookDocument::ourEntries(*snapshot->contents, target.agent);
  // An entry of ours that was edited by hand counts as broken and not as unreadable, as the file
  // itself could be understood.
  if (!entries) return entries.error() == handEditedEntry ? broken : unreadable;
  return statusOfEntries(*entries, target.agent);
}

// Connected takes three things: each entry has exactly today's command and fits a registration,
// each registration has an entry, and the tool can be run. If the app has moved, the entries still
// carry the old path, so the result is broken. An entry that stands there twice changes nothing.
AgentConnectionStatus AgentHookConnector::statusOfEntries(const std::vector<OurHookEntry>& entries,
                                                          AgentKind agent) const {
  using enum AgentConnectionStatus;
  if (entries.empty()) return notConnected;
  const auto registrations = AgentAdapter::registrations(agent);
  auto isFor = [](const HookRegistration& registration, const OurHookEntry& entry) {
    return entry.event == rawValue(registration.event) && entry.matcher == registration.matcher;
  };
  const OurHookCommand command = {toolPath_.bytes(), agent};
  const bool areAllOurs = std::ranges::all_of(entries, [&](const OurHookEntry& entry) {
    return entry.command == command.text()
           && std::ranges::any_of(registrations,
                                  [&](const auto& registration) { return isFor(registration, entry); });
  });
  const bool areAllThere = std::ranges::all_of(registrations, [&](const HookRegistration& registration) {
    return std::ranges::any_of(entries, [&](const auto& entry) { return isFor(registration, entry); });
  });
  return areAllOurs && areAllThere && isExecutableFile(toolPath_) ? connected : broken;
}

std::expected<AgentHookPlan, AgentHookConnectorError> AgentHookConnector::planConnect(
    const AgentHookTarget& target) const {
  if (!isSuitableAppLocation()) return std::unexpected(unsuitableAppLocation);
  const auto entries = additions(target.agent);
  if (!entries) return std::unexpected(entries.error());
  return plan(target, Action::connect, *entries);
}

std::expected<AgentHookPlan, AgentHookConnectorError> AgentHookConnector::planDisconnect(
    const AgentHookTarget& target) const {
  // Asks neither for the app's location nor for the tool's path, so disconnecting also works from
  // where connecting is refused.
  return plan(target, Action::disconnect, {});
}

std::expected<void, AgentHookConnectorError> AgentHookConnector::apply(const AgentHookPlan& plan) {
  // Comes before the question whether there is anything to write, so an outdated plan is refused
  // even if it would change nothing.
  const auto snapshot = unchangedSnapshot(plan);
  if (!snapshot) return std::unexpected(changedSincePlanned);
  if (!plan.writesFile()) return {};
  // The snapshot has the same contents as the plan, so a file is there and its permissions can be
  // handed on to the copies.
  if (plan.originalContents && !writeBackups(plan, *snapshot->permissions))
    return std::unexpected(writeFailed);
  // Writing the copies takes time in which the file may change. An empty result differs from the
  // snapshot too, so a file that is gone or has become unreadable also ends here.
  if (unchangedSnapshot(plan) != snapshot) return std::unexpected(changedSincePlanned);
  return writeSettingsFile(plan);
}

std::expected<std::string, AgentHookConnectorError> AgentHookConnector::manualSnippet(AgentKind agent) const {
  if (!isSuitableAppLocation()) return std::unexpected(unsuitableAppLocation);
  const auto entries = additions(agent);
  if (!entries) return std::unexpected(entries.error());
  // Edits a file that doesn't exist, so the snippet is just what planConnect would write for an
  // agent without settings.
  auto newFile = AgentHookDocument::edit(std::nullopt, *entries, agent);
  if (!newFile) return std::unexpected(newFile.error());
  newFile->newContents.pop_back();  // The line break at the end.
  return std::move(newFile->newContents);
}

std::expected<std::string, AgentHookConnectorError> AgentHookConnector::agentInstructionText() const {
  if (!isSuitableAppLocation()) return std::unexpected(unsuitableAppLocation);
  // The path is put between apostrophes below, so one that contains an apostrophe or a line break
  // would break the command.
  if (!isSafeToolPath()) return std::unexpected(unsafeToolPath);
  return "Before large builds or installs, and after a command fails for lack of disk space, run '"
         + toolPath_.bytes()
         + "' status to check free disk space on this computer. It only reports; it never deletes anything.";
}

std::expected<std::vector<HookAddition>, AgentHookConnectorError> AgentHookConnector::additions(
    AgentKind agent) const {
  if (!isSafeToolPath()) return std::unexpected(unsafeToolPath);
  const std::string command = OurHookCommand{toolPath_.bytes(), agent}.text();
  std::vector<HookAddition> additions;
  for (HookRegistration& registration : AgentAdapter::registrations(agent))
    additions.push_back({std::move(registration), command, AgentAdapter::statusMessage(agent)});
  return additions;
}

/// An app that runs from a disk image, or from where its download was unpacked, will soon be elsewhere.
bool AgentHookConnector::isSuitableAppLocation() const {
  // Lowercased because the comparisons are with lowercase text, while macOS writes /Volumes and
  // AppTranslocation. Standardized first, so that a roundabout path can't hide the beginning.
  const std::string path = asciiLowercased(toolPath_.standardized().bytes());
  return !path.starts_with("/volumes/") && !path.contains("/apptranslocation/")
         && !HostFolders().isPassing(toolPath_);
}

/// The path goes into JSON, and between apostrophes into one line of shell.
bool AgentHookConnector::isSafeToolPath() const {
  // The length is given because a string_view made from the bare literal would end at the zero
  // byte and leave it out of the set.
  constexpr std::string_view unsafe("'\n\r\0", 4);
  return toolPath_.isAbsolute() && toolPath_.bytes().find_first_of(unsafe) == std::string::npos
         && isValidUtf8(toolPath_.bytes()) && OurHookCommand::isToolPath(toolPath_.bytes());
}
