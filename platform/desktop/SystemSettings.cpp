#include "desktop/SystemSettings.h"

#include "desktop/TestDesktop.h"

bool SystemSettings::open(Page page) {
  if (TestDesktop* test = TestDesktop::current()) {
    test->settingsPages.push_back(page);
    return test->hasSystemSettings;
  }
  return false;
}
