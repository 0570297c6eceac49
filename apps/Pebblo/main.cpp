#include "TidewellApplication/CommandLine.h"
#include "TidewellApplication/TidewellMacApplicationDelegate.h"

int main() {
  if (const auto status = answerOptions(Application::options())) return *status;
  TidewellMacApplicationDelegate delegate;
  Application::run({.name = std::string(TidewellCopy::appName),
                    .identifier = std::string(TidewellMacApplicationDelegate::applicationIdentifier)},
                   delegate);
}
