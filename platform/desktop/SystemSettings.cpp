/*
 * Has pages only under a `TestDesktop` that says so; `open` notes the request there even when it
 * fails.
 */
#include "desktop/SystemSettings.h"

#include "desktop/TestDesktop.h"

bool SystemSettings::has(Page) {
  const TestDesktop* test = TestDesktop::current();
  return test && test->hasSystemSettings;
}

bool SystemSettings::open(Page page) {
  if (TestDesktop* test = TestDesktop::current()) test->settingsPages.push_back(page);
  return has(page);
}
