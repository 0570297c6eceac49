/*
 * Drives the program through a Python helper that runs in a D-Bus session of its own. The
 * constructor starts the helper and ties its input and output to two pipes. ask sends one JSON
 * array as a line and waits for one line in return, so there is never more than one request under
 * way. The other methods only word a request and unpack its answer; a failure that the helper
 * reports is thrown from ask.
 */
#include "Person.h"

#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

Person::Person() {
  int requests[2], answers[2];
  if (pipe(requests) != 0 || pipe(answers) != 0) throw std::runtime_error("no pipes");
  process_ = fork();
  if (process_ == 0) {
    dup2(requests[0], STDIN_FILENO);
    dup2(answers[1], STDOUT_FILENO);
    // The two ends in use live on as standard input and output. If the child kept requests[1], its
    // input would never end, even after the destructor has closed the other copy.
    for (const int each : {requests[0], requests[1], answers[0], answers[1]}) close(each);
    execlp("dbus-run-session", "dbus-run-session", "--", "/usr/bin/python3", "-B", "-W", "ignore", PERSON,
           nullptr);
    // Reached only when the start failed. It leaves without running the exit handlers copied from
    // the test; the parent then finds the answers at their end, and ask throws.
    _exit(127);
  }
  close(requests[0]);
  // With this end still open here, reading would wait forever once the helper is gone.
  close(answers[1]);
  requests_ = fdopen(requests[1], "w");
  answers_ = fdopen(answers[0], "r");
}

Person::~Person() {
  std::fclose(requests_);  // It ends what it has started, and itself.
  // Has to come after closing the requests, whose end is what the helper stops at.
  waitpid(process_, nullptr, 0);
  std::fclose(answers_);
}

Json Person::ask(Json::Array request) {
  std::fprintf(requests_, "%s\n", Json(std::move(request)).write().value().c_str());
  // A stream to a pipe is buffered, so without this the request could stay here while both sides
  // wait for each other.
  std::fflush(requests_);
  std::string line;
  for (int each; (each = std::getc(answers_)) != EOF && each != '\n';) line += static_cast<char>(each);
  const auto answer = Json::parse(line);
  if (!answer) throw std::runtime_error("no answer from Person.py: " + line);
  if (const Json* failure = answer->member("failure")) throw std::runtime_error(*failure->text());
  return *answer;
}

void Person::startProgram(std::string_view argument) {
  // The path is read at each start, so a test can exchange `program` in between.
  Json::Array request = {"start", program.bytes()};
  if (!argument.empty()) request.push_back(argument);
  ask(std::move(request));
}

std::string Person::waitFor(std::string_view name, double seconds) {
  return *ask({"wait_for", name, seconds}).text();
}
void Person::waitWhile(std::string_view name, double seconds) {
  ask({"wait_while", name, seconds});
}
void Person::press(std::string_view name, double seconds) {
  ask({"press", name, seconds});
}
void Person::pressByKeyboard(std::string_view name, double seconds) {
  waitFor(name, seconds);
  ask({"reach", name, seconds});
  // The last value says whether Control is held down; controlKey sends true.
  ask({"key", int(' '), false});
}
std::string Person::waitForNotification() {
  return *ask({"wait_for_notification"}).text();
}
std::string Person::hear() {
  return *ask({"hear"}).text();
}
void Person::controlKey(char key) {
  ask({"key", int(key), true});
}

bool Person::offersQuit() {
  return *ask({"offers_quit"}).boolean();
}

void Person::waitUntilUp() {
  ask({"wait_until_up"});
}
void Person::signal(int number) {
  ask({"signal", number});
}
bool Person::isRunning() {
  return *ask({"is_running"}).boolean();
}
int Person::waitForEnd(double seconds) {
  return *ask({"wait_for_end", seconds}).integer<int>();
}
