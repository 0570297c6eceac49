/*
 * Captures the machine's state at intervals, publishes it with the reminders that the policy draws
 * from it, and delivers those when they are due. The timer and an opening popover both end in
 * `refreshNow`, whose capture hands its result to `show`. Each switch of the reminders raises a
 * counter; the coroutines that wait for the desktop carry the number they began with and compare
 * it afterwards, so an overtaken answer changes neither the wish nor the permission. The wish and
 * the time of the last delivery live in the settings, where the constructor finds them again.
 */
#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"

#include "TidewellUI/MenuBar/TidewellMenuBarStrings.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "propertylist/Bundle.h"

namespace {

constexpr double backgroundInterval = 60, visibleInterval = 5;  // Seconds.
constexpr std::string_view enabledKey = "tidewell.menuBarRemindersEnabled";
constexpr std::string_view deliveredAtKey = "tidewell.menuBarReminderLastDeliveredAt";

/// Reminders of the same things take each other's place.
std::string identifierOf(const std::vector<TidewellMenuBarReminder>& reminders) {
  // The kinds follow in the order of the list, so the same kinds in another order make another
  // identifier.
  std::string identifier = "tidewell.menu-bar-reminder";
  for (const TidewellMenuBarReminder& reminder : reminders)
    identifier += "." + std::string(rawValue(reminder.kind));
  return identifier;
}

}  // namespace

TidewellMenuBarReminderScheduling TidewellMenuBarReminderScheduling::live() {
  return {.isPossible = Bundle::main().path().extension() == "app",
          .requestAuthorization = Notification::areShown,
          .deliver = [](Notification notification) { return notification.show(); }};
}

TidewellMenuBarStatusModel::TidewellMenuBarStatusModel(Options options, Settings& settings)
    : options_(std::move(options)), settings_(settings) {
  // The first capture runs right here and waits for the disk, so the snapshot and reminders have
  // values before anybody reads them.
  snapshot = options_.capture();
  activeReminders = options_.policy.reminders(*snapshot);
  remindersEnabled = settings.boolean(enabledKey).value_or(false);
  const double deliveredAt = settings.number(deliveredAtKey).value_or(0);
  if (deliveredAt > 0) lastReminderDeliveredAt = Date::fromUnixSeconds(deliveredAt);
  // A stored wish that this copy can't meet is also switched off in the settings.
  if (*remindersEnabled && !options_.scheduling.isPossible) setReminders(false, true);
}

TidewellMenuBarStatusModel::~TidewellMenuBarStatusModel() {
  polling_.cancel();
}

void TidewellMenuBarStatusModel::startPolling() {
  pollEvery(backgroundInterval);
}

// Viewers are counted, and the first one sets the pace. With figures 3 seconds old (3 < 5) the
// next tick is soon enough; with figures 40 seconds old a refresh starts at once.
void TidewellMenuBarStatusModel::beginVisiblePolling() {
  if (++viewers_ > 1) return;
  pollEvery(visibleInterval);
  const bool isFresh = refreshedAt_ && double(Clock::uptime() - *refreshedAt_) / 1e9 < visibleInterval;
  if (!isFresh) refreshNow();
}

void TidewellMenuBarStatusModel::endVisiblePolling() {
  if (viewers_ > 0 && --viewers_ == 0) pollEvery(backgroundInterval);
}

void TidewellMenuBarStatusModel::pollEvery(double seconds) {
  // Without the cancel, the old loop would go on beside the new one. `weak_from_this` is empty
  // until a `shared_ptr` owns the model, so the constructor can't start this.
  polling_.cancel();
  polling_ = poll(weak_from_this(), seconds);
}

Task TidewellMenuBarStatusModel::poll(WeakSelf model, double seconds) {
  // The sleep comes first, so a new loop refreshes after one interval. The model is locked for the
  // refresh alone, and a sleeping loop doesn't keep it alive.
  while (co_await Task::sleep(seconds)) {
    if (const auto self = model.lock()) self->refreshNow();
  }
}

void TidewellMenuBarStatusModel::refreshNow() {
  // A call during a capture is dropped, so a slow disk doesn't pile up work. The age of the
  // figures counts from the start of the capture.
  if (capturing_.isRunning()) return;
  refreshedAt_ = Clock::uptime();
  capturing_.start(options_.capture, [this](TidewellMenuBarStatusSnapshot captured) { show(captured); });
}

void TidewellMenuBarStatusModel::show(TidewellMenuBarStatusSnapshot captured) {
  // The reminders are drawn before the snapshot is moved away, and both are in place before
  // `remindIfDue` reads them.
  activeReminders = options_.policy.reminders(captured);
  snapshot = std::move(captured);
  remindIfDue();
  if (*remindersEnabled) checkReminders(weak_from_this(), reminderRequest_);
}

void TidewellMenuBarStatusModel::requestRemindersEnabled(bool isEnabled) {
  // Switching off counts too: on is request 1, off is request 2, and when the answer to 1 arrives,
  // 1 != 2 and the reminders stay off.
  const std::uint64_t request = ++reminderRequest_;
  if (!isEnabled) return setReminders(false, false);
  if (!options_.scheduling.isPossible) return setReminders(false, true);
  enableReminders(weak_from_this(), request);
}

Task TidewellMenuBarStatusModel::enableReminders(WeakSelf model, std::uint64_t request) {
  const auto asked = model.lock();
  if (!asked) co_return;
  const bool isGranted = co_await asked->options_.scheduling.requestAuthorization();
  if (request != asked->reminderRequest_) co_return;
  asked->setReminders(isGranted, !isGranted);
  asked->remindIfDue();
}

/// Desktops change: the next session may be another one.
Task TidewellMenuBarStatusModel::checkReminders(WeakSelf model, std::uint64_t request) {
  // The function is copied out so that the model isn't held while the desktop is asked. Afterwards
  // only the permission changes: the wish stays, and counts again once the desktop agrees.
  const auto requestAuthorization = model.lock()->options_.scheduling.requestAuthorization;
  const bool isGranted = co_await requestAuthorization();
  const auto self = model.lock();
  if (self && request == self->reminderRequest_) self->reminderPermissionDenied = !isGranted;
}

void TidewellMenuBarStatusModel::setReminders(bool isEnabled, bool isDenied) {
  remindersEnabled = isEnabled;
  reminderPermissionDenied = isDenied;
  lastReminderError = std::nullopt;
  settings_.set(enabledKey, isEnabled);
}

void TidewellMenuBarStatusModel::remindIfDue() {
  // `isReminding_` keeps a later capture from sending a second reminder while the first is under
  // way.
  const bool isDue = *remindersEnabled && !activeReminders->empty() && !isReminding_
                     && options_.policy.shouldDeliver(*lastReminderDeliveredAt, Date::now());
  if (!isDue) return;
  isReminding_ = true;
  const TidewellMenuBarStrings strings = {storedCopy(settings_)};
  remind(weak_from_this(),
         {.identifier = identifierOf(*activeReminders),
          .title = strings.reminderTitle(),
          .body = strings.reminderBody(*activeReminders, *snapshot),
          .clickTitle = strings.openTitle()},
         reminderRequest_);
}

Task TidewellMenuBarStatusModel::remind(WeakSelf model, Notification notification, std::uint64_t request) {
  // Taken before the wait, so a slow delivery doesn't shift the recorded time. A failure records
  // none, and the policy is asked again with the old one after the next capture.
  const Date now = Date::now();
  const auto self = model.lock();
  if (!self) co_return;
  const std::expected<void, std::string> delivered = co_await self->options_.scheduling.deliver(notification);
  self->isReminding_ = false;
  if (!delivered) {
    self->lastReminderError = delivered.error();
  } else if (request == self->reminderRequest_) {
    self->lastReminderDeliveredAt = now;
    self->lastReminderError = std::nullopt;
    self->settings_.set(deliveredAtKey, now.unixSeconds());
  }
}
