/*
 * Runs work in a forked child and follows it through a pipe: first the name of its folder, ended
 * by a newline, then one int for each report. The kill comes after the first report and the delay.
 */
#include "tests/persistence/KilledProcess.hpp"

#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <thread>

KilledProcess::KilledProcess(
    int microseconds, const std::function<void(TestDatabase&, const Report&)>& work, Make make) {
  int pipe[2];
  if (::pipe(pipe) != 0) return;
  const pid_t child = fork();
  if (child == 0) {
    const std::unique_ptr<TestDatabase> database = make();
    const std::string name = database->world.folder.string() + '\n';
    bool good = write(pipe[1], name.data(), name.size()) > 0 && database->start();
    while (good) work(*database, [&](int number) { good = write(pipe[1], &number, sizeof number) == sizeof number; });
    _exit(1);
  }
  // Without this the pipe would never end, and the last loop would wait forever.
  close(pipe[1]);
  std::string name;
  for (char letter; read(pipe[0], &letter, 1) == 1 && letter != '\n';) name += letter;
  folder = name;
  if (read(pipe[0], &reported, sizeof reported) > 0)
    std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
  kill(child, SIGKILL);
  waitpid(child, nullptr, 0);
  // Takes the reports sent before the kill, so that the last one counts.
  while (read(pipe[0], &reported, sizeof reported) == sizeof reported) {}
  close(pipe[0]);
}

KilledProcess::~KilledProcess() {
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
}

void KilledProcess::handOver(const TestDatabase& heir) const {
  std::filesystem::copy(folder,
      heir.world.folder,
      std::filesystem::copy_options::overwrite_existing | std::filesystem::copy_options::recursive);
}
