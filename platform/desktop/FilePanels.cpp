#include "desktop/FilePanels.h"

#include <QAction>
#include <QApplication>
#include <QCompleter>
#include <QEventLoop>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QLabel>
#include <QLayout>
#include <QLineEdit>
#include <QListView>
#include <QRegularExpression>
#include <QTreeView>

#include "desktop/Alert.h"
#include "desktop/DesktopAppearance.h"
#include "desktop/TestDesktop.h"
#include "desktop/toolkit/PortalPanel.h"
#include "desktop/toolkit/Standstill.h"
#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"
#include "views/tree/PanelColors.h"

namespace {

/// What the toolkit writes on its own buttons, without the mark of the letter that presses them.
std::string answerTitle(const char* marked) {
  return QCoreApplication::translate("QPlatformTheme", marked)
      .remove(QRegularExpression("\\(&.\\)|&"))
      .toStdString();
}

/// Asks as the program does wherever something can't be taken back.
bool mayReplace(const QString& name) {
  using Role = Dialog::Button::Role;
  bool isAgreed = false;
  QEventLoop waiting;
  const auto agree = [&] {
    isAgreed = true;
    waiting.quit();
  };
  PanelStyle style = views::panelColors({}, *DesktopAppearance::shared().colorScheme);
  style.textScale = dynamicTypeFactor(*DesktopAppearance::shared().textSize);
  Alert::show(
      {.title = QFileDialog::tr("%1 already exists.\nDo you want to replace it?").arg(name).toStdString(),
       .buttons = {{answerTitle("&No"), [&] { waiting.quit(); }, Role::cancel, true},
                   {answerTitle("&Yes"), agree, Role::destructive}}},
      nullptr, panelStyle(style));
  waiting.exec();
  return isAgreed;
}

/// For desktops without a panel of their own. That of the toolkit's theme wouldn't do: those add a missing
/// extension only after they have asked about replacing, and so replace without a question.
class Panel : public QFileDialog {
 public:
  explicit Panel(const std::string& message) : QFileDialog(QApplication::activeWindow()) {
    setOption(DontUseNativeDialog);
    auto* explanation = new QLabel(QString::fromStdString(message));
    explanation->setTextFormat(Qt::PlainText);
    explanation->setWordWrap(true);
    explanation->setMargin(12);
    layout()->setMenuBar(explanation);  // That is, above all else.
    // It deletes for good, and nobody expects that here.
    findChild<QAction*>("qt_delete_action")->setVisible(false);
  }

  /// To be called once: the panel goes by itself.
  std::vector<Path> chosen() {
    std::vector<Path> paths;
    if (exec() == Accepted)
      for (const QString& file : selectedFiles())
        paths.push_back(Path(QFile::encodeName(file).toStdString()).standardized());
    dropSecondPress();
    setParent(nullptr);
    if (const QCompleter* names = findChild<QLineEdit*>("fileNameEdit")->completer()) names->popup()->hide();
    endOnceNothingIsAwaited();
    return paths;
  }

 private:
  /// Its end would wait for its look at a folder of a machine that is off. It looks at one folder after the
  /// other, so it has done with all others when it has seen one more.
  void endOnceNothingIsAwaited() {
    auto* folders = findChild<QFileSystemModel*>();
    const QString last = QCoreApplication::applicationDirPath();
    connect(folders, &QFileSystemModel::directoryLoaded, this, [this, last](const QString& seen) {
      if (seen == last) deleteLater();
    });
    folders->setRootPath(last);
  }
};

class NewFilePanel final : public Panel {
 public:
  NewFilePanel(const std::string& message, const QString& ending) : Panel(message), ending_(ending) {
    setAcceptMode(AcceptSave);
    setOption(DontConfirmOverwrite);
    setNameFilter("*" + ending);
  }

  void accept() override {
    auto* name = findChild<QLineEdit*>("fileNameEdit");
    const auto place = [&] { return QFileInfo(directory(), name->text()); };
    if (!name->text().isEmpty() && !place().isDir()) {
      if (!name->text().endsWith(ending_, Qt::CaseInsensitive)) name->setText(name->text() + ending_);
      if (place().exists() && !place().isDir() && !mayReplace(place().fileName())) return;
    }
    Panel::accept();
  }

 private:
  const QString ending_;
};

/// Where new files go at first; then where the last one went.
QString& folderForFiles() {
  static QString folder = QFile::decodeName(HostFolders()[UserFolder::documents].c_str());
  return folder;
}

/// The same while it's there, else the home folder.
Path startForFiles() {
  const Path folder(QFile::encodeName(folderForFiles()).toStdString());
  return folderExists(folder) ? folder : HostFolders().home();
}

/// Gives a disk the time to answer what is asked on another thread, while the rest of the program goes on.
void waitFor(const std::function<void()>& question) {
  QEventLoop waiting;
  Task::detached(TaskPriority::userInitiated, [&] {
    question();
    QMetaObject::invokeMethod(&waiting, &QEventLoop::quit, Qt::QueuedConnection);
  });
  const Standstill standstill;
  waiting.exec();
}

/// A question of the main thread, which doesn't wait, is good after this.
std::vector<Path> oncePlacesAnswer(std::vector<Path> chosen) {
  if (chosen.empty()) return chosen;
  waitFor([&] {
    for (const Path& place : chosen) doesAnswer(place);
  });
  return chosen;
}

/// Also on a slow disk: nothing may be replaced without a question.
bool isTaken(const QString& file) {
  bool isThere = false;
  waitFor([&] { isThere = itemExists(Path(QFile::encodeName(file).toStdString())); });
  return isThere;
}

/// Asks with the desktop's own panel; nothing where it has none. That panel has asked about replacing what it
/// knew the name of, which was without the extension if the user left that out.
std::optional<std::optional<Path>> chooseInPortal(const SavePanel& panel) {
  const QString ending = "." + QString::fromStdString(panel.extension);
  const PortalPanel portal = {.method = "SaveFile",
                              .title = QFileDialog::tr("Save As"),
                              .options = {{"current_name", QString::fromStdString(panel.suggestedName)},
                                          {"current_folder", PortalPanel::optionFor(startForFiles())}}};
  while (true) {
    const auto chosen = portal.choose();
    if (!chosen) return std::nullopt;
    if (chosen->empty()) return std::optional<Path>();
    QString file = QFile::decodeName(chosen->front().c_str());
    if (!file.endsWith(ending, Qt::CaseInsensitive)) {
      file += ending;
      if (isTaken(file) && !mayReplace(QFileInfo(file).fileName())) continue;
    }
    folderForFiles() = QFileInfo(file).absolutePath();
    return Path(QFile::encodeName(file).toStdString());
  }
}

}  // namespace

std::vector<Path> FolderPanel::choose() const {
  if (TestDesktop* test = TestDesktop::current()) return test->choose(*this);
  const PortalPanel portal = {.method = "OpenFile",
                              .title = QString::fromStdString(prompt),
                              .options = {{"directory", true},
                                          {"multiple", allowsSeveral},
                                          {"accept_label", QString::fromStdString(prompt)},
                                          {"current_folder", PortalPanel::optionFor(start)}}};
  if (auto chosen = portal.choose()) return oncePlacesAnswer(*std::move(chosen));
  Panel& panel = *new Panel(message);
  panel.setFileMode(QFileDialog::Directory);
  panel.setOptions(panel.options() | QFileDialog::ShowDirsOnly | QFileDialog::ReadOnly);
  panel.setDirectory(QFile::decodeName(start.c_str()));
  panel.setLabelText(QFileDialog::Accept, QString::fromStdString(prompt));
  if (allowsSeveral) {
    panel.findChild<QListView*>("listView")->setSelectionMode(QAbstractItemView::ExtendedSelection);
    panel.findChild<QTreeView*>("treeView")->setSelectionMode(QAbstractItemView::ExtendedSelection);
  }
  return oncePlacesAnswer(panel.chosen());
}

std::optional<Path> SavePanel::choose() const {
  if (TestDesktop* test = TestDesktop::current()) return test->choose(*this);
  if (auto chosen = chooseInPortal(*this)) return *std::move(chosen);
  NewFilePanel& panel = *new NewFilePanel(message, "." + QString::fromStdString(extension));
  panel.setDirectory(QFile::decodeName(startForFiles().c_str()));
  panel.selectFile(QString::fromStdString(suggestedName));
  const std::vector<Path> chosen = panel.chosen();
  if (chosen.empty()) return std::nullopt;
  folderForFiles() = QFile::decodeName(chosen.front().parent().c_str());
  return chosen.front();
}
