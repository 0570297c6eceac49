#pragma once

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// The newest five notices, the latest first, each compared with the next one for its folder or with the free
/// space of now. `freeSpace` is asked five times at the most.
std::vector<MacAgentNoticeSettingsModel::NoticeLine> recentNoticeLines(
    const std::vector<NoticeRecord>& records, const std::function<FreeSpaceReading(const Path&)>& freeSpace);

/// The whole line as a sentence or two.
std::string noticeLineText(const MacAgentNoticeSettingsModel::NoticeLine& line, const TidewellCopy& copy);
