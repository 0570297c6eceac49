/*
 * Hands all arguments, program name included, to NoticeCommandLine and returns its result.
 */
#include "AgentSpaceNotice/Hook/NoticeCommandLine.h"

int main(int count, char** arguments) {
  return NoticeCommandLine::main(std::span(arguments, static_cast<size_t>(count)));
}
