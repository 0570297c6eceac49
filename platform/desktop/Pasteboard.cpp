/*
 * Puts text on the clipboard, or into a living `TestDesktop`, which leaves the real clipboard
 * untouched.
 */
#include "desktop/Pasteboard.h"

#include <QClipboard>
#include <QGuiApplication>

#include "desktop/TestDesktop.h"

void Pasteboard::setText(const std::string& text) {
  if (text.empty()) return;
  if (TestDesktop* test = TestDesktop::current()) {
    test->copiedText = text;
    return;
  }
  QGuiApplication::clipboard()->setText(QString::fromStdString(text));
}
