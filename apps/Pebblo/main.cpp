#include "TidewellApplication/TidewellMacApplicationDelegate.h"

int main() {
  TidewellMacApplicationDelegate delegate;
  Application::run({.name = std::string(TidewellCopy::appName),
                    .identifier = std::string(TidewellMacApplicationDelegate::applicationIdentifier)},
                   delegate);
}
