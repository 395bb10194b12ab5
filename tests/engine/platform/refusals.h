#pragma once
// For tests of files that can't be read or written. Each of these has its effect for as long as the object exists.

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>

// Gives up root's rights, because root may read and write any file.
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
    explicit FullDisk(rlim_t largest_file = 1000) {
        getrlimit(RLIMIT_FSIZE, &before_);
        const rlimit small{largest_file, before_.rlim_max};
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
