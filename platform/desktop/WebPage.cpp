/*
 * Opens the page in the user's browser, or only notes it in a living `TestDesktop`.
 */
#include "desktop/WebPage.h"

#include <QDesktopServices>
#include <QUrl>

#include "desktop/TestDesktop.h"

bool WebPage::open() const {
  if (TestDesktop* test = TestDesktop::current()) {
    test->webPages.push_back(*this);
    return true;
  }
  return QDesktopServices::openUrl(QUrl(QString::fromStdString(address())));
}
