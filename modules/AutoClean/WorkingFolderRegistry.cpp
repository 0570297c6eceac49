#include "AutoClean/WorkingFolderRegistry.h"

#include <algorithm>
#include <map>

#include "AgentSpaceNotice/Notice/NoticeRecord.h"
#include "AgentSpaceNotice/Notice/SessionTrace.h"
#include "AutoClean/CanonicalFolderPath.h"
#include "foundation/FileStatus.h"
#include "foundation/SilentFolders.h"

std::vector<KnownWorkingFolder> WorkingFolderRegistry::merge(const std::vector<KnownWorkingFolder>& known,
                                                             const std::vector<SessionTrace>& sessions,
                                                             const std::vector<NoticeRecord>& notices,
                                                             Date now) {
  std::map<Path, Date> lastSeen;
  for (const KnownWorkingFolder& folder : known) {
    const auto path = symlinkFreePath(Path(folder.path));
    if (!path) continue;
    Date& seen = lastSeen.try_emplace(*path, folder.lastSeen).first->second;
    seen = std::max(seen, folder.lastSeen);
  }
  const auto see = [&](const std::optional<std::string>& folder) {
    if (const auto path = folder ? symlinkFreePath(Path(*folder)) : std::nullopt) lastSeen[*path] = now;
  };
  for (const SessionTrace& session : sessions)
    see(session.sessionRootRealPath ? session.sessionRootRealPath : session.sessionRoot);
  for (const NoticeRecord& notice : notices) see(notice.workingFolder);

  std::vector<KnownWorkingFolder> folders;
  for (const auto& [path, seen] : lastSeen)
    if (folderExists(path) || !doesAnswer(path)) folders.push_back({path.bytes(), seen});
  // Those seen at one moment stay in the order of their paths.
  std::ranges::stable_sort(folders, std::greater(), &KnownWorkingFolder::lastSeen);
  if (folders.size() > maximumFolderCount) folders.resize(maximumFolderCount);
  return folders;
}

std::optional<Path> WorkingFolderRegistry::symlinkFreePath(const Path& folder) {
  const auto canonical = canonicalFolderPath(folder);
  return canonical == folder.standardized() ? canonical : std::nullopt;
}
