/*
 * Exercises a cache with a size limit on real files, in a temporary folder that is made for each
 * test and removed afterwards. The tests write through DiskCache, then find the stored file by its
 * name to damage it, change its age or delete it behind the cache's back. What is deleted first
 * depends on file times, so the tests set these themselves. Contents are noise, so that sizes on
 * disk stay close to the sizes written and can be added up against the limit.
 */
#include "engine/base/disk_cache.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <thread>
#include <vector>

#include "engine/base/random.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

class DiskCacheTest : public testing::Test {
protected:
    void SetUp() override {
        // mkdtemp replaces the six X in place, so it needs a buffer that it may change.
        std::string name = (fs::temp_directory_path() / "kept-XXXXXX").string();
        root_ = mkdtemp(name.data());
    }
    void TearDown() override { fs::remove_all(root_); }

    // Demands no free space, so that it doesn't matter how full this machine's disk is.
    void Open(DiskCache& files, uintmax_t most_bytes) const { files.Open(root_, most_bytes, 0); }

    // Searches subfolders, too, and relies on the cache using the entry's name as the file name.
    // The path is empty if there is no such file.
    fs::path FileOf(const std::string& name) const {
        for (const auto& file : fs::recursive_directory_iterator(root_))
            if (file.path().filename() == name) return file.path();
        return {};
    }
    // Files that are written in quick succession can have the same time: many systems count in steps of 4 ms.
    static void MakeOlder(const fs::path& file, std::chrono::hours age) {
        fs::last_write_time(file, fs::last_write_time(file) - age);
    }
    // Includes files that the cache didn't write, because they count towards the limit as well.
    uintmax_t AllBytes() const {
        uintmax_t all = 0;
        for (const auto& file : fs::recursive_directory_iterator(root_))
            if (file.is_regular_file()) all += file.file_size();
        return all;
    }
    // Returns bytes that can't be compressed.
    static std::string Noise(size_t size) {
        // The fixed seed makes calls with the same size return the same bytes, so a test can
        // create the expected content again.
        Random chance(7);
        std::string bytes(size, '\0');
        for (char& byte : bytes) byte = char(chance.Next(256));
        return bytes;
    }

    fs::path root_;
};

}  // namespace

TEST_F(DiskCacheTest, DamagedFileReadsAsMissing) {
    DiskCache pictures;
    Open(pictures, 20'000);
    const std::string lake = Noise(5000);
    pictures.Write("lake", lake);
    EXPECT_EQ(pictures.Read("lake"), lake);
    std::fstream file(FileOf("lake"), std::ios::in | std::ios::out | std::ios::binary);
    // Two bytes change and the length stays the same, so a check of the size alone wouldn't notice
    // the damage.
    file.seekp(3000);
    file.put(char(lake[3000] ^ 1)).put(char(lake[3001] ^ 1));
    file.close();
    EXPECT_TRUE(pictures.Read("lake").empty()) << "a damaged picture was returned";
}

TEST_F(DiskCacheTest, LeastRecentlyUsedFileIsDeletedFirst) {
    DiskCache pictures;
    Open(pictures, 20'000);
    // Three files of 6000 bytes fit into 20,000, a fourth doesn't. They aren't written in the
    // order of their ages, so deleting by order of writing would fail the test.
    for (const int days : {1, 3, 2}) {
        const std::string name = "from " + std::to_string(days) + " days ago";
        pictures.Write(name, Noise(6000));
        MakeOlder(FileOf(name), std::chrono::days(days));
    }
    // This read makes it the most recently used file.
    EXPECT_FALSE(pictures.Read("from 2 days ago").empty()) << "the file was deleted before the limit was reached";
    pictures.Write("new", Noise(6000));
    EXPECT_TRUE(pictures.Read("from 3 days ago").empty());
    EXPECT_FALSE(pictures.Read("from 2 days ago").empty());
    EXPECT_FALSE(pictures.Read("new").empty());
}

TEST_F(DiskCacheTest, MusicIsDeletedBeforeOlderPictures) {
    // The contents add up to 20 * 300 + 60 * 1500 = 96,000 bytes, so deletion has to begin before
    // the contents alone reach 100,000.
    constexpr size_t kPicture = 300, kMusic = 1500, kPieces = 60;  // files above 1% of the limit count as music
    DiskCache files;
    Open(files, 100'000);
    const auto picture = [](int i) { return "picture " + std::to_string(i); };
    for (int i = 0; i < 20; ++i) {
        files.Write(picture(i), Noise(kPicture));
        // Three days are more than the 60 hours of the oldest music, so going by age alone would
        // delete these pictures first.
        MakeOlder(FileOf(picture(i)), std::chrono::days(i == 0 ? 10 : 3));
    }
    for (size_t i = 0; i < kPieces; ++i) {
        const std::string music = "music " + std::to_string(i);
        files.Write(music, Noise(kMusic));
        MakeOlder(FileOf(music), std::chrono::hours(kPieces - i));
    }
    for (int i = 1; i < 20; ++i) EXPECT_FALSE(files.Read(picture(i)).empty());
    EXPECT_TRUE(files.Read(picture(0)).empty()) << "a picture that wasn't used for ten days must be deleted, too";
    EXPECT_TRUE(files.Read("music 0").empty());
    EXPECT_FALSE(files.Read("music 59").empty());
}

TEST_F(DiskCacheTest, OtherFilesInTheFolderCountTowardsTheLimit) {
    std::ofstream(root_ / "downloaded") << Noise(9000);
    fs::create_directory(root_ / "another build");
    std::ofstream(root_ / "another build/lake") << Noise(9000);
    DiskCache files;
    Open(files, 20'000);
    // With the 9000 bytes of "downloaded" these make 21,000, so one of them has to go.
    for (const char* name : {"first", "second", "third"}) files.Write(name, Noise(4000));
    EXPECT_TRUE(fs::exists(root_ / "downloaded"));
    EXPECT_FALSE(fs::exists(root_ / "another build")) << "the pictures of another build must be deleted";
    EXPECT_TRUE(files.Read("first").empty());
    EXPECT_FALSE(files.Read("third").empty());
    EXPECT_LE(AllBytes(), 20'000u);
}

TEST_F(DiskCacheTest, NothingIsWrittenWhileTheDiskIsNearlyFull) {
    fs::create_directory(root_ / "another build");
    DiskCache files;
    // Demands more free space than the disk can hold, so the condition fails on whatever machine
    // runs this.
    files.Open(root_, 20'000, fs::space(root_).capacity + 1);
    files.Write("lake", "blue");
    EXPECT_TRUE(files.Read("lake").empty());
    EXPECT_FALSE(fs::exists(root_ / "another build"));
}

TEST_F(DiskCacheTest, TwoGamesMayShareAFolderWhileFilesAreDeleted) {
    DiskCache files, others;
    Open(files, 20'000);
    Open(others, 20'000);
    files.Write("lake", "blue");
    std::ofstream(FileOf("lake").string() + "~") << "bl";  // left by a game that was killed while writing
    std::vector<std::thread> threads;
    // Two threads share each cache and both caches share the folder, which covers both kinds of
    // competition.
    for (DiskCache* game : {&files, &others, &files, &others})
        threads.emplace_back([game] {
            for (int i = 0; i < 50; ++i) {
                // Each of the seven names has its own length, so mixed-up contents are noticed.
                // Together they exceed 21,000 bytes, which keeps deletion going while the threads
                // run.
                const std::string name = "picture " + std::to_string(i % 7), picture = Noise(size_t(3000 + i % 7));
                game->Write(name, picture);
                const std::string kept = game->Read(name);
                // The file may be deleted between the write and the read, so nothing is a valid
                // answer, but partial or foreign bytes aren't.
                EXPECT_TRUE(kept.empty() || kept == picture);
            }
        });
    for (int i = 0; i < 50; ++i) fs::remove(FileOf("picture " + std::to_string(i % 7)));
    for (std::thread& thread : threads) thread.join();
    files.Write("last", Noise(3000));
    EXPECT_LE(AllBytes(), 20'000u);

    // Once the folder is gone, a write is lost quietly and the read finds nothing.
    fs::remove_all(root_);
    files.Write("lake", "blue");
    EXPECT_TRUE(files.Read("lake").empty());
}
