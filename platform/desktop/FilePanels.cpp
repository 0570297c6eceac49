#include "desktop/FilePanels.h"

#include <QAction>
#include <QApplication>
#include <QFileDialog>
#include <QLabel>
#include <QLayout>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>
#include <QTreeView>

#include "desktop/TestDesktop.h"
#include "foundation/HostFolders.h"

namespace {

/// The toolkit's own panel, not that of the desktop's theme: those add a missing extension only after
/// they have asked about replacing, and so replace without a question.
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

  std::vector<Path> chosen() {
    std::vector<Path> paths;
    if (exec() != Accepted) return paths;
    for (const QString& file : selectedFiles())
      paths.push_back(Path(QFile::encodeName(file).toStdString()).standardized());
    return paths;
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
  /// The toolkit would ask the same, but read the name as markup.
  bool mayReplace(const QString& name) {
    QMessageBox question(QMessageBox::Warning, windowTitle(),
                         tr("%1 already exists.\nDo you want to replace it?").arg(name),
                         QMessageBox::Yes | QMessageBox::No, this);
    question.setTextFormat(Qt::PlainText);
    question.setDefaultButton(QMessageBox::No);
    return question.exec() == QMessageBox::Yes;
  }

  const QString ending_;
};

/// Where new files go at first; then where the last one went.
QString& folderForFiles() {
  static QString folder = [] {
    const QString documents = QFile::decodeName(HostFolders()[UserFolder::documents].c_str());
    return QFileInfo(documents).isDir() ? documents : QDir::homePath();
  }();
  return folder;
}

}  // namespace

std::vector<Path> FolderPanel::choose() const {
  if (TestDesktop* test = TestDesktop::current()) return test->choose(*this);
  Panel panel(message);
  panel.setFileMode(QFileDialog::Directory);
  panel.setOptions(panel.options() | QFileDialog::ShowDirsOnly | QFileDialog::ReadOnly);
  panel.setDirectory(QFile::decodeName(start.c_str()));
  panel.setLabelText(QFileDialog::Accept, QString::fromStdString(prompt));
  if (allowsSeveral) {
    panel.findChild<QListView*>("listView")->setSelectionMode(QAbstractItemView::ExtendedSelection);
    panel.findChild<QTreeView*>("treeView")->setSelectionMode(QAbstractItemView::ExtendedSelection);
  }
  return panel.chosen();
}

std::optional<Path> SavePanel::choose() const {
  if (TestDesktop* test = TestDesktop::current()) return test->choose(*this);
  NewFilePanel panel(message, "." + QString::fromStdString(extension));
  panel.setDirectory(folderForFiles());
  panel.selectFile(QString::fromStdString(suggestedName));
  const std::vector<Path> chosen = panel.chosen();
  if (chosen.empty()) return std::nullopt;
  folderForFiles() = panel.directory().absolutePath();
  return chosen.front();
}
