#pragma once

#include "TidewellUI/MenuBar/TidewellMenuBarReminder.h"
#include "desktop/Notification.h"
#include "foundation/LatestWork.h"
#include "foundation/Observable.h"
#include "foundation/Settings.h"

/// How reminders reach the user.
struct TidewellMenuBarReminderScheduling {
  /// Whether this copy of the program shows any at all.
  bool isPossible = false;
  /// Asked when the user switches them on.
  std::function<TaskOf<bool>()> requestAuthorization;
  std::function<TaskOf<std::expected<void, std::string>>(Notification)> deliver;

  /// By the desktop's notifications. Only an installed program has them: the desktop looks up its name and
  /// icon.
  static TidewellMenuBarReminderScheduling live();
};

/// What the status icon shows, kept up to date, and the reminders of a full disk, which come whether the
/// program has a window or not.
class TidewellMenuBarStatusModel : public Observable,
                                   public std::enable_shared_from_this<TidewellMenuBarStatusModel> {
 public:
  struct Options {
    TidewellMenuBarReminderScheduling scheduling = TidewellMenuBarReminderScheduling::live();
    std::function<TidewellMenuBarStatusSnapshot()> capture = TidewellMenuBarStatusSnapshot::capture;
    TidewellMenuBarReminderPolicy policy = {};
  };
  explicit TidewellMenuBarStatusModel(Options options, Settings& settings = Settings::standard());
  ~TidewellMenuBarStatusModel();

  Published<TidewellMenuBarStatusSnapshot> snapshot{this};
  /// What there is to remind of now, even when the user wants to hear nothing.
  Published<std::vector<TidewellMenuBarReminder>> activeReminders{this};
  Published<bool> remindersEnabled{this};          ///< The user's wish.
  Published<bool> reminderPermissionDenied{this};  ///< It couldn't be met when that was last tried.
  Published<std::optional<Date>> lastReminderDeliveredAt{this};
  Published<std::optional<std::string>> lastReminderError{this};

  /// Looks at the machine once a minute from now on.
  void startPolling();
  // While somebody looks, it's every five seconds.
  void beginVisiblePolling();
  void endVisiblePolling();
  void refreshNow();

  /// Whether reminders reach the user, as far as anybody can tell.
  bool areRemindersOn() const { return *remindersEnabled && !*reminderPermissionDenied; }
  /// Reminders begin once the desktop has agreed. Of several requests the last one counts.
  void requestRemindersEnabled(bool isEnabled);

 private:
  using WeakSelf = std::weak_ptr<TidewellMenuBarStatusModel>;

  void pollEvery(double seconds);
  static Task poll(WeakSelf model, double seconds);
  void show(TidewellMenuBarStatusSnapshot captured);

  static Task enableReminders(WeakSelf model, std::uint64_t request);
  static Task checkReminders(WeakSelf model, std::uint64_t request);
  void setReminders(bool isEnabled, bool isDenied);
  void remindIfDue();
  static Task remind(WeakSelf model, Notification notification, std::uint64_t request);

  const Options options_;
  Settings& settings_;
  Task polling_;
  int viewers_ = 0;
  std::optional<std::uint64_t> refreshedAt_;
  std::uint64_t reminderRequest_ = 0;
  bool isReminding_ = false;
  LatestWork capturing_{TaskPriority::utility};
};
