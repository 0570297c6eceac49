#pragma once

#include "TidewellUI/Session/HomeAccessBookmark.h"
#include "TidewellUI/Session/SavedDocument.h"
#include "TidewellUI/Wording/Message.h"

/// The user's leave to look into the home folder, kept in the settings.
///
/// Only an edition that may open nothing by itself needs it. What was given before stays in force when
/// another choice is refused; `lastErrorMessage` says why.
class HomeAccessBookmarkStore : public Observable {
 public:
  static constexpr std::string_view defaultStorageKey = "tidewell.homeAccessBookmark.v1";

  explicit HomeAccessBookmarkStore(Settings& settings = Settings::standard(),
                                   std::string_view storageKey = defaultStorageKey);

  Published<std::optional<HomeAccessBookmark>> bookmark{this};
  Published<std::optional<Message>> lastErrorMessage{this};

  bool isAuthorized() const { return bookmark->has_value(); }

  /// Takes the folder that the user chose; says whether it will do.
  bool grantAccess(const Path& chosen);
  void revokeAccess();
  /// What a scan can work with now. One that no longer leads to the user's home is revoked, with a message.
  std::optional<ResolvedHomeAccessBookmark> resolvedBookmark();
  void clearError();

 private:
  const SavedDocument<HomeAccessBookmark> document_;
};
