#pragma once
// What keeps a program from writing its files, for as long as one of these lives.

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>

// Folder modes do not bind root, so such a test acts as somebody else meanwhile.
class WithoutRootsRights {
public:
    WithoutRootsRights() : before_(geteuid()) {
        if (before_ == 0) EXPECT_EQ(seteuid(65534), 0);
    }
    ~WithoutRootsRights() { EXPECT_EQ(seteuid(before_), 0); }

private:
    uid_t before_;
};

// A limit on the size of files stands in for one.
class FullDisk {
public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &before_);
        const rlimit none{1000, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before_);
        std::signal(SIGXFSZ, signal_);
    }

private:
    rlimit before_;
    void (*signal_)(int) = std::signal(SIGXFSZ, SIG_IGN);
};
