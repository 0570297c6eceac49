#pragma once

#include <set>

#include "TidewellUI/Session/IgnoredCleanupItem.h"
#include "TidewellUI/Session/SavedDocument.h"
#include "TidewellUI/Wording/Message.h"

/// The candidates that the user has hidden from review, kept in the settings.
///
/// What has expired hides nothing any more, but stays in the list until its next change. The changes say
/// whether they made one; when that could not be saved, everything is as before and `lastErrorMessage` says
/// why. It also says so when the disk refuses what was hidden: that holds until the program ends, unless
/// a later change of the settings finds room.
///
/// When the list or all settings can't be read, or not all of the list, what the user had hidden is offered
/// again. So nothing may be chosen for the user until that has been said, however often the program starts
/// meanwhile.
class CleanupIgnoreStore : public Observable {
 public:
  static constexpr std::string_view defaultStorageKey = "tidewell.cleanupIgnoreItems.v1";

  explicit CleanupIgnoreStore(Settings& settings = Settings::standard(),
                              std::string_view storageKey = defaultStorageKey);

  /// The latest first.
  Published<std::vector<IgnoredCleanupItem>> items{this};
  Published<std::optional<Message>> lastErrorMessage{this};

  std::vector<IgnoredCleanupItem> activeItems(Date now = Date::now()) const;
  std::set<std::string> activeIDs(Date now = Date::now()) const;
  bool isIgnored(const std::string& id, Date now = Date::now()) const { return activeIDs(now).contains(id); }

  /// Only for a duration from `ignoreDurationOptions`.
  bool ignore(const CleanupCandidate& candidate, CleanupIgnoreDuration duration, Date now = Date::now());
  bool removeItem(const std::string& id);
  bool removeAll();
  bool pruneExpired(Date now = Date::now());

  /// Why what was hidden may be offered again, if nobody has been told yet.
  const std::optional<Message>& untoldLoss() const { return untoldLoss_; }
  void noteLossWasTold();

 private:
  void noteLoss(Message::Words what);
  bool replaceItems(std::vector<IgnoredCleanupItem> changed);
  void warnUntilSaved();

  const SavedDocument<std::vector<IgnoredCleanupItem>> document_;
  std::optional<Message> untoldLoss_;
  Observation savings_;
};
