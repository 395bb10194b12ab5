// Prints the name of the running test if the program crashes, or takes so long that it is stopped. ./test needs this,
// because it hides the names of tests with GTEST_BRIEF.

#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>

static struct sigaction previous[NSIG];

static void NameTest(int signal, siginfo_t* info, void*) {
    if (const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info())
        std::fprintf(stderr, "This test was running: %s.%s\n", test->test_suite_name(), test->name());
    // When this returns, the same fault occurs again, and the previous handler ends the program: that of the system or
    // of a sanitizer.
    sigaction(signal, &previous[signal], nullptr);
    if (signal == SIGALRM || info->si_code <= 0) raise(signal);  // it was sent, so it wouldn't occur again
}

static const bool names_tests = [] {
    if (!std::getenv("GTEST_BRIEF")) return false;
    static char stack[1 << 16];  // used after a stack overflow; sanitizers have their own
    const stack_t spare = {.ss_sp = stack, .ss_flags = 0, .ss_size = sizeof stack};
    if (stack_t used; sigaltstack(nullptr, &used) == 0 && used.ss_flags & SS_DISABLE) sigaltstack(&spare, nullptr);
    struct sigaction action = {};
    action.sa_sigaction = NameTest;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGALRM})
        sigaction(signal, &action, &previous[signal]);
    alarm(1800);  // seconds
    return true;
}();
