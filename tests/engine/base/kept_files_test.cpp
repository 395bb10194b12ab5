/*
 * Exercises a store of files with a size limit, in a temporary folder for each test. The
 * constructor takes the limit and Open the folder, before the first read or write. The tests then
 * change the stored files directly, to see how damage and age are handled.
 */
#include "engine/base/kept_files.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>

#include "engine/base/random.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

class KeptFilesTest : public testing::Test {
protected:
    void SetUp() override {
        // mkdtemp writes the final name into this buffer.
        std::string name = (fs::temp_directory_path() / "kept-XXXXXX").string();
        root_ = mkdtemp(name.data());
    }
    void TearDown() override { fs::remove_all(root_); }

    fs::path FileOf(const std::string& name) const {
        for (const auto& file : fs::recursive_directory_iterator(root_))
            if (file.path().filename() == name) return file.path();
        return {};
    }
    // Bytes that can't be packed.
    static std::string Noise(size_t size) {
        // A fixed seed, so equal sizes give equal bytes.
        Random chance(7);
        std::string bytes(size, '\0');
        for (char& byte : bytes) byte = char(chance.Next(256));
        return bytes;
    }

    fs::path root_;
};

}  // namespace

TEST_F(KeptFilesTest, ADamagedOneIsMadeAnew) {
    KeptFiles pictures(1 << 20);
    pictures.Open(root_);
    const std::string lake = Noise(5000);
    pictures.Write("lake", lake);
    EXPECT_EQ(pictures.Read("lake"), lake);
    std::fstream file(FileOf("lake"), std::ios::in | std::ios::out | std::ios::binary);
    // The length stays the same, so the damage shows in the content alone.
    file.seekp(3000);
    file.put(char(lake[3000] ^ 1)).put(char(lake[3001] ^ 1));
    file.close();
    EXPECT_EQ(pictures.Read("lake"), "") << "nobody looks at a picture with a hole";
}

TEST_F(KeptFilesTest, WhatWasntWantedForLongestGoesFirst) {
    // Room for three files of 6000 bytes, but not for four.
    KeptFiles pictures(20'000);
    pictures.Open(root_);
    // Taken once, so the ages differ by whole hours however long the writes take.
    const auto now = fs::file_time_type::clock::now();
    for (const int hours : {1, 3, 2}) {
        const std::string name = "from " + std::to_string(hours) + " hours ago";
        pictures.Write(name, Noise(6000));
        fs::last_write_time(FileOf(name), now - std::chrono::hours(hours));
    }
    // Reading renews the file's time, which leaves the one from 3 hours ago as the oldest.
    EXPECT_NE(pictures.Read("from 2 hours ago"), "") << "now it was wanted again";
    pictures.Write("new", Noise(6000));
    EXPECT_EQ(pictures.Read("from 3 hours ago"), "");
    EXPECT_NE(pictures.Read("from 2 hours ago"), "");
    EXPECT_NE(pictures.Read("new"), "");
}
