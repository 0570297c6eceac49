#include "TidewellUI/Agents/MacNowModel.h"

#include <algorithm>

std::shared_ptr<MacNowModel> MacNowModel::live(std::shared_ptr<MacAgentNoticeSettingsModel> agentNotice) {
  const auto state = NoticeStorage::defaultDirectory();
  if (!agentNotice || !state) return nullptr;
  return std::make_shared<MacNowModel>(std::move(agentNotice), NoticeStorage{*state}, MacNowSources::live());
}

MacNowModel::MacNowModel(std::shared_ptr<MacAgentNoticeSettingsModel> agentNotice, NoticeStorage storage,
                         MacNowSources sources)
    : agentNotice_(std::move(agentNotice)), storage_(std::move(storage)), sources_(std::move(sources)) {}

bool MacNowModel::isUnassignedSearchIncomplete() const {
  const auto hasNoCard = [&](const auto& found) {
    return std::ranges::none_of(*shelves,
                                [&](const AgentShelf& shelf) { return shelf.row.agent == found.first; });
  };
  return found_
         && (found_->isUnassignedIncomplete || std::ranges::any_of(found_->byAgent, [&](const auto& found) {
               return found.second.isSearchIncomplete && hasNoCard(found);
             }));
}

void MacNowModel::refresh(double measurementAge) {
  const Date now = Date::now();
  const NoticeState remembered = storage_.loadState().value_or(NoticeState());
  agentNotice_->reload();
  show(*agentNotice_->rows, remembered.records);
  if (startedMeasuringAt_ && now - *startedMeasuringAt_ < measurementAge) return;
  // To begin anew would only take longer, and with people who come and go never end.
  isDueAgain_ = measuring_.isRunning();
  if (!isDueAgain_) measure(remembered, now);
}

void MacNowModel::updateRows(const std::vector<MacAgentNoticeSettingsModel::AgentRow>& rows) {
  std::vector<NoticeRecord> records;
  for (const AgentShelf& shelf : *shelves)
    records.insert(records.end(), shelf.noticeRecords.begin(), shelf.noticeRecords.end());
  show(rows, records);
}

void MacNowModel::show(const std::vector<MacAgentNoticeSettingsModel::AgentRow>& rows,
                       const std::vector<NoticeRecord>& records) {
  std::vector<AgentShelf> made;
  for (const auto& row : rows) {
    AgentShelf shelf = {.row = row};
    std::ranges::copy_if(records, std::back_inserter(shelf.noticeRecords),
                         [&](const NoticeRecord& record) { return record.agent == row.agent; });
    made.push_back(withPiles(std::move(shelf)));
  }
  shelves = std::move(made);
}

MacNowModel::AgentShelf MacNowModel::withPiles(AgentShelf shelf) const {
  if (!found_) return shelf;
  const MeasuredPiles::OfAgent& found = found_->byAgent.at(shelf.row.agent);
  shelf.piles = found.piles;
  shelf.hasSearchedFolders = found.hasSearchedFolders;
  shelf.isSearchIncomplete = found.isSearchIncomplete;
  return shelf;
}

void MacNowModel::measure(const NoticeState& remembered, Date now) {
  startedMeasuringAt_ = now;
  measurement = {Measurement::Kind::measuring, measurement->date};
  std::set<AgentKind> agents;
  for (const AgentShelf& shelf : *shelves) agents.insert(shelf.row.agent);
  measuring_.start([=, sources = sources_] { return sources.measure(remembered, agents, now); },
                   [this, now](MeasuredPiles found) {
                     show(std::move(found), now);
                     if (isDueAgain_) refresh();
                   });
}

void MacNowModel::show(MeasuredPiles found, Date date) {
  found_ = std::move(found);
  unassigned = found_->unassigned;
  isFolderListTruncated = found_->isFolderListTruncated;
  measurement = {Measurement::Kind::measured, date};
  for (AgentShelf& shelf : shelves.edit()) shelf = withPiles(std::move(shelf));
}
