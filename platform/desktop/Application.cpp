#include "desktop/Application.h"

#include <QApplication>
#include <QIcon>
#include <QLibraryInfo>
#include <QSessionManager>
#include <QTranslator>
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "desktop/LoginItem.h"
#include "desktop/Notification.h"
#include "desktop/TestDesktop.h"
#include "desktop/Window.h"
#include "desktop/toolkit/Appearance.h"
#include "desktop/toolkit/OneAtATime.h"
#include "desktop/toolkit/Session.h"
#include "desktop/toolkit/X11.h"
#include "foundation/Clock.h"
#include "foundation/CurrentProcess.h"
#include "foundation/Log.h"
#include "foundation/MainQueue.h"
#include "foundation/Task.h"
#include "views/Canvas.h"
#include "views/tree/Pixels.h"

namespace {

struct Happening : Observable {};

const Happening& activation() {
  static const Happening& instance = *new Happening;
  return instance;
}
const Happening& wakeUp() {
  static const Happening& instance = *new Happening;
  return instance;
}

/// Hands the main queue to the toolkit's event loop, one event for each block.
class QueueServer final : public QObject {
 public:
  QueueServer() {
    MainQueue::setWakeUp([this] { QCoreApplication::postEvent(this, new QEvent(QEvent::User)); });
  }
  bool event(QEvent* event) override {
    if (event->type() != QEvent::User) return QObject::event(event);
    MainQueue::runNext();
    return true;
  }
};

/// The desktop says so for a moment, too, when the user goes from one of our windows to another.
class ActivityWatcher {
 public:
  void stateChanged(Qt::ApplicationState state) {
    constexpr std::uint64_t moment = 300'000'000;  // Nanoseconds.
    const bool isActive = state == Qt::ApplicationActive;
    if (isActive == isActive_) return;
    isActive_ = isActive;
    if (!isActive) {
      leftAt_ = Clock::uptime();
    } else if (!leftAt_ || Clock::uptime() - *leftAt_ > moment) {
      activation().changed();
    }
  }

 private:
  bool isActive_ = false;
  std::optional<std::uint64_t> leftAt_;
};

class Program final : public QApplication {
 public:
  Program(int& count, char** arguments, ApplicationDelegate& delegate)
      : QApplication(count, arguments), delegate_(delegate) {
    setQuitOnLastWindowClosed(false);
    // Slow hands take this long. The toolkit doesn't hear what the desktop has been told of them.
    constexpr int slowDoubleClick = 600;  // Milliseconds.
    setDoubleClickInterval(std::max(slowDoubleClick, doubleClickInterval()));
    connect(this, &QGuiApplication::applicationStateChanged,
            [this](Qt::ApplicationState state) { activity_.stateChanged(state); });
    connect(this, &QGuiApplication::saveStateRequest, [](QSessionManager& session) {
      // Without a window it comes back without one.
      if (std::ranges::none_of(Window::all(), &Window::isVisible))
        session.setRestartCommand(session.restartCommand() << QString::fromUtf8(LoginItem::mark));
    });
  }

  /// The toolkit passes on what an X session manager says.
  bool event(QEvent* event) override {
    if (event->type() != QEvent::Quit) return QApplication::event(event);
    Application::terminate();
    return true;
  }

  void reopen() { delegate_.applicationShouldHandleReopen(); }
  /// As `ProgramRequests` has it.
  bool startAgain(bool isAtLogin) {
    if (!isEnding_ && delegate_.applicationShouldGiveWay()) askToTerminate();
    if (!isEnding_ && !isAtLogin) reopen();
    return !isEnding_;
  }

  void askToTerminate() {
    if (delegate_.applicationShouldTerminate() == ApplicationDelegate::TerminateReply::now) end();
    isEnding_ = true;
  }
  void answerToTerminate(bool shouldTerminate) {
    if (shouldTerminate) end();
    isEnding_ = false;
  }

  [[noreturn]] void end() {
    for (Window* window : Window::all()) window->orderOut();  // They remember where they were.
    Notification::withdrawAll();
    MainQueue::setWakeUp({});
    // Hands a copied text to the desktop's clipboard manager, which keeps it for others.
    delete this;
    Task::endProgram(EXIT_SUCCESS);
  }

 private:
  ApplicationDelegate& delegate_;
  ActivityWatcher activity_;
  bool isEnding_ = false;
};

Program* program = nullptr;

/// The toolkit itself would end with a dump of its memory.
void checkDisplay(const std::string& name) {
  for (const char* variable : {"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM"}) {
    if (const char* value = std::getenv(variable); value && *value) return;
  }
  std::fprintf(stderr, "%s needs a desktop to show its windows on, and there is none here.\n", name.c_str());
  std::exit(EXIT_FAILURE);
}

/// With the name by which the session manager knows the program that it starts again: it waits for the
/// answer.
constexpr std::string_view sessionOption = "-session";

std::vector<std::string> toolkitArguments(const Application::Identity& identity) {
  // By its path a session manager starts the program again, and by its name docks find the desktop file that
  // belongs to a window.
  std::vector<std::string> arguments = {CurrentProcess::program().bytes(), "-name",
                                        identity.identifier.empty() ? identity.name : identity.identifier};
  const std::vector<std::string> given = CurrentProcess::arguments();
  const auto session = std::ranges::find(given, sessionOption);
  if (given.end() - session >= 2) arguments.insert(arguments.end(), session, session + 2);
  // Where there are two kinds of display, X11 comes first, unless the user has chosen: with Wayland's own, a
  // second start leaves the window behind others, and a place for status icons that comes later stays unseen.
  const bool hasBoth = std::getenv("DISPLAY") && std::getenv("WAYLAND_DISPLAY");
  if (hasBoth && !std::getenv("QT_QPA_PLATFORM"))
    arguments.insert(arguments.end(), {"-platform", "xcb;wayland"});
  return arguments;
}

}  // namespace

void Application::run(const Identity& identity, ApplicationDelegate& delegate) {
  CurrentProcess::surviveFailedWrites();  // Whoever read the log may have gone.
  CurrentProcess::keepLittleFreedMemory();
  checkDisplay(identity.name);
  static std::vector<std::string> texts = toolkitArguments(identity);
  static std::vector<char*> arguments;
  for (std::string& text : texts) arguments.push_back(text.data());
  static int count = static_cast<int>(arguments.size());
  arguments.push_back(nullptr);
  QGuiApplication::setDesktopFileName(QString::fromStdString(identity.identifier));
  // The toolkit takes it away when it starts.
  const std::string startupId = qEnvironmentVariable("DESKTOP_STARTUP_ID").toStdString();
  program = new Program(count, arguments.data(), delegate);
  QCoreApplication::setApplicationName(QString::fromStdString(identity.name));
  setIcon(std::nullopt);

  if (const auto given = CurrentProcess::arguments(); std::ranges::find(given, quitMark) != given.end()) {
    quitTheOnlyOne(identity.identifier);
    x11::endStart(startupId);
    Task::endProgram(EXIT_SUCCESS);
  }
  if (!identity.identifier.empty()) {
    const auto startAgain = [](bool isAtLogin) { return program->startAgain(isAtLogin); };
    becomeTheOnlyOne(identity.identifier, startupId, {.startAgain = startAgain, .quit = terminate});
  }
  const auto queueServer = std::make_unique<QueueServer>();
  followSession(identity.identifier, {.end = terminate, .wake = [] { wakeUp().changed(); }});
  followAppearance();
  MainQueue::post([&] { delegate.applicationDidFinishLaunching(); });
  Program::exec();
  program->end();
}

std::vector<std::string> Application::options() {
  std::vector<std::string> options = CurrentProcess::arguments();
  std::erase_if(options, [](const std::string& each) {
    return !each.starts_with('-') || each == sessionOption || each == LoginItem::mark;
  });
  return options;
}

void Application::reopen() {
  MainQueue::post([] {
    if (program) program->reopen();
  });
}

void Application::terminate() {
  if (TestDesktop* test = TestDesktop::current()) {
    test->isAskedToTerminate = true;
    return;
  }
  MainQueue::post([] {
    if (program) program->askToTerminate();
  });
}

void Application::replyToShouldTerminate(bool shouldTerminate) {
  if (program) program->answerToTerminate(shouldTerminate);
}

const Observable& Application::becameActive() {
  return activation();
}
const Observable& Application::computerWoke() {
  return wakeUp();
}

void Application::setIcon(const std::optional<Image>& icon) {
  if (!qApp) return;
  QApplication::setWindowIcon(icon ? QIcon(QPixmap::fromImage(icon->pixels().image))
                                   : QIcon::fromTheme(QGuiApplication::desktopFileName()));
}

void Application::setLanguage(const std::string& tag) {
  static QTranslator* current = nullptr;
  if (!qApp) return;
  auto* translator = new QTranslator(qApp);
  const QLocale locale(QString::fromStdString(tag));
  if (!translator->load(locale, "qtbase", "_", QLibraryInfo::path(QLibraryInfo::TranslationsPath))) {
    Log("Application").info("no texts of the toolkit in " + tag);
  }
  delete std::exchange(current, translator);
  QCoreApplication::installTranslator(translator);
}
