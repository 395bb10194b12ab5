#include "app/crash_notice.h"

#include <csignal>
#include <string>

#include <unistd.h>

#include "app/refusal.h"

namespace app {
namespace {

constexpr int kCrashes[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};

std::string notice;  // prepared in advance, because a signal handler can't allocate memory
struct sigaction previous[NSIG];

// When this returns, the same fault occurs again, and the previous handler ends the program: that of the system or of a
// sanitizer.
void Announce(int signal, siginfo_t* info, void*) {
    [[maybe_unused]] const ssize_t written = write(STDERR_FILENO, notice.data(), notice.size());
    sigaction(signal, &previous[signal], nullptr);
    if (info->si_code <= 0) raise(signal);  // sent by a program, e.g. by kill, so it wouldn't occur again
}

}  // namespace

void AnnounceCrashes() {
    notice =
        InPlayersLanguage(
            "The game has crashed. Your progress is saved. If the lines above name missing or damaged files, build "
            "or install the game again.") +
        "\n";
    struct sigaction action = {};
    action.sa_sigaction = Announce;
    // Sanitizers report a stack overflow from a stack of their own.
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    for (const int signal : kCrashes) sigaction(signal, &action, &previous[signal]);
}

}  // namespace app
