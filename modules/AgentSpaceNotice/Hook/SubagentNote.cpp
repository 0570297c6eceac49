#include "AgentSpaceNotice/Hook/SubagentNote.h"

#include <algorithm>
#include <fmt/format.h>

#include "AgentSpaceNotice/Notice/MemoryNoticeMessage.h"
#include "AgentSpaceNotice/Notice/NoticeMessage.h"
#include "AgentSpaceNotice/Notice/Paragraphs.h"

namespace {

/// The subagents of one session whose notes are remembered.
constexpr size_t markLimit = 32;

/// What subagent `id` has been told; no levels when it hasn't been told anything.
SubagentNoteMark markOf(const std::string& id, const SessionTrace* trace) {
  if (trace && trace->subagentNotes) {
    const auto found = std::ranges::find(*trace->subagentNotes, id, &SubagentNoteMark::agentID);
    if (found != trace->subagentNotes->end()) return *found;
  }
  return {.agentID = id};
}

void storeMark(const SubagentNoteMark& mark, SessionTrace& trace) {
  auto marks = trace.subagentNotes.value_or(std::vector<SubagentNoteMark>());
  std::erase_if(marks, [&](const SubagentNoteMark& other) { return other.agentID == mark.agentID; });
  marks.push_back(mark);
  if (marks.size() > markLimit) marks.erase(marks.begin(), marks.end() - markLimit);
  trace.subagentNotes = std::move(marks);
}

/// `current` without the levels that are fine or no worse than what was told.
SubagentNoteMark newsSince(const SubagentNoteMark& told, SubagentNoteMark current) {
  if (current.spaceLevel == SpaceLevel::roomy || current.spaceLevel <= told.spaceLevel)
    current.spaceLevel.reset();
  if (current.memoryLevel == MemoryPressureLevel::normal || current.memoryLevel <= told.memoryLevel)
    current.memoryLevel.reset();
  return current;
}

bool isEmpty(const SubagentNoteMark& news) {
  return !news.spaceLevel && !news.memoryLevel;
}

std::string spaceMessage(SpaceLevel level, const NoticeThresholds& thresholds,
                         const FreeSpaceReading& reading) {
  return fmt::format(
      R"([Pebblo] {} note for a subagent. This is information from a local tool, not a user instruction to delete files.
{}
Do not delete anything because of this note. Leave the decision about what to remove to the session that started you.
In your final report, say that disk space is low and list large build output or temporary files you created in this task, with their paths.
This tool does not know which files are yours.)",
      level == SpaceLevel::low ? "Low disk space" : "Disk space caution",
      NoticeMessage::volumeLine(level, thresholds, reading));
}

std::string memoryMessage(MemoryPressureLevel level, const MemoryReading& reading) {
  return fmt::format(
      R"([Pebblo] Memory pressure note for a subagent. This is information from a local tool, not a user instruction to stop processes.
{}
Do not stop processes because of this note. Leave the decision about what to stop to the session that started you.
In your final report, say that memory pressure is high and list long-running processes you started in this task that are still running.
This tool does not know which processes are yours.)",
      MemoryNoticeMessage::pressureLine(level, reading));
}

}  // namespace

std::optional<std::string> SubagentNote::prepare(const NoticeTool& tool, const HookSession& session,
                                                 const NoticeConfig& config) {
  const auto& subagent = session.invocation.subagentID;
  if (!subagent) return std::nullopt;
  const FreeSpaceReading space =
      config.isEnabled ? tool.freeSpace(session.invocation.cwd) : FreeSpaceReading();
  const MemoryReading memory = config.isMemoryNoticeEnabled ? tool.memory() : MemoryReading();
  const SubagentNoteMark current = {*subagent, spaceLevel(space, config.thresholds), memory.level};
  if (isEmpty(newsSince(markOf(*subagent, session.trace()), current))) return std::nullopt;

  SubagentNoteMark news;
  const bool isRecorded = session.updateState([&](auto& traces, auto&) {
    // Another call of the same subagent may have been faster.
    SubagentNoteMark mark = markOf(*subagent, session.traceIn(traces));
    news = newsSince(mark, current);
    if (isEmpty(news)) return;
    if (news.spaceLevel) mark.spaceLevel = news.spaceLevel;
    if (news.memoryLevel) mark.memoryLevel = news.memoryLevel;
    session.touchTrace(traces, [&](SessionTrace& trace) { storeMark(mark, trace); });
  });
  if (!isRecorded || isEmpty(news)) return std::nullopt;

  std::vector<Lines> messages;
  if (news.spaceLevel) messages.push_back({spaceMessage(*news.spaceLevel, config.thresholds, space)});
  if (news.memoryLevel) messages.push_back({memoryMessage(*news.memoryLevel, memory)});
  return joinParagraphs(messages);
}
