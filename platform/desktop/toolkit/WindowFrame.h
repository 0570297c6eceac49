#pragma once

#include <QWidget>

#include "desktop/Window.h"
#include "desktop/toolkit/Alerts.h"
#include "views/toolkit/ViewWidget.h"

/// The toolkit's part of a window.
class Window::Frame final : public QWidget {
 public:
  Frame(Options given, View content);

  bool hasSheet();
  /// Gives the keyboard focus to where one begins, if it is nowhere yet.
  void beginWork() { view_.tree().interaction().begin(); }

  const Options options;
  const std::shared_ptr<Alerts> alerts = std::make_shared<Alerts>();

 protected:
  void closeEvent(QCloseEvent* event) override;
  void hideEvent(QHideEvent* event) override;
  void showEvent(QShowEvent* event) override;

 private:
  std::string frameKey() const { return "tidewell.windowFrame." + options.identifier; }
  void fitOnScreen();
  void renewTitle();
  void center(const QSize& wanted);
  bool restoreFrame();

  ViewWidget view_;
  double titleScale_ = 0;                     ///< By which the desktop has made the title.
  double drawnScale_ = 0;                     ///< By which the window was last drawn.
  std::optional<QSize> sizeBeforeTextsGrew_;  ///< While there is no room for it.
  Observation appearance_;
};
