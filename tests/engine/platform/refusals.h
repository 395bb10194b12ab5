#pragma once
// Objects that keep the program from writing files for as long as they exist.

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>

// Gives up root's rights while it exists, because root may write into read-only folders.
class WithoutRootsRights {
public:
    WithoutRootsRights() : before_(geteuid()) {
        if (before_ == 0) EXPECT_EQ(seteuid(65534), 0);
    }
    ~WithoutRootsRights() { EXPECT_EQ(seteuid(before_), 0); }

private:
    uid_t before_;
};

// Simulates a full disk with a limit on the size of files.
class FullDisk {
public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &before_);
        const rlimit small{1000, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before_);
        std::signal(SIGXFSZ, signal_);
    }

private:
    rlimit before_;
    void (*signal_)(int) = std::signal(SIGXFSZ, SIG_IGN);
};
