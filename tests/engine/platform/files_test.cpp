/*
 * Checks folders of player data and the read-only package against the real file system.
 * TemporaryData opens a fresh folder as PlayerData(), and the tests then cause real failures: a
 * limit on file sizes, withdrawn permissions, a deleted folder, a second process. They compare the
 * reported FileProblem with what is left on disk, and follow the shared unsaved state that
 * IsUnsaved and WhyUnsaved report.
 */
#include "engine/platform/files.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "engine/platform/refusals.h"
#include "engine/platform/temporary_data.h"

using namespace engine;

namespace {

using Names = std::vector<std::string>;

}  // namespace

TEST(Files, WritesReadsListsAndDeletes) {
    TemporaryData data;
    // The length is given because the text holds a zero byte; without it the string would end
    // after "a".
    const std::string bytes("a\0b\n", 4);
    EXPECT_TRUE(PlayerData().Write("photos/2.png", bytes));
    EXPECT_TRUE(PlayerData().Write("photos/old/1.png", "first"));
    EXPECT_TRUE(PlayerData().Write("a.txt", ""));
    EXPECT_EQ(PlayerData().Read("photos/2.png").bytes, bytes);
    EXPECT_TRUE(PlayerData().Read("a.txt"));
    // The list is sorted and goes into subfolders, but names only files, with paths that start at
    // the opened folder.
    EXPECT_EQ(PlayerData().List(), (Names{"a.txt", "photos/2.png", "photos/old/1.png"}));
    EXPECT_EQ(PlayerData().List("photos/old"), (Names{"photos/old/1.png"}));

    EXPECT_TRUE(PlayerData().Delete("photos"));
    // Deleting what is already gone counts as success, so callers needn't ask first.
    EXPECT_TRUE(PlayerData().Delete("photos"));
    EXPECT_FALSE(PlayerData().Exists("photos/2.png"));
    EXPECT_EQ(PlayerData().Read("photos/2.png").problem, FileProblem::Missing);
    EXPECT_EQ(PlayerData().List("photos"), Names{});
}

TEST(Files, NoPathLeavesItsFolder) {
    TemporaryData data;
    std::filesystem::create_directory(data.Root() / "inner");
    Folder inner(data.Root() / "inner");
    ASSERT_TRUE(PlayerData().Write("secret", "x"));
    // These climb out directly, climb out through a subfolder, start at the root of the file
    // system, name the parent, or hold a zero byte, at which C functions would cut the path to
    // "a".
    const std::string outside[] = {"../secret", "a/../../secret", (data.Root() / "secret").string(), "..",
                                   std::string("a\0b", 3)};
    for (const std::string& path : outside) {
        EXPECT_EQ(inner.Read(path).problem, FileProblem::Refused) << path;
        EXPECT_EQ(inner.Write(path, "y").problem, FileProblem::Refused) << path;
        EXPECT_EQ(inner.Delete(path).problem, FileProblem::Refused) << path;
        EXPECT_TRUE(inner.PathOf(path).empty()) << path;
        EXPECT_FALSE(inner.Exists(path)) << path;
    }
    // All three resolve to the folder itself, which Delete would otherwise remove with everything
    // in it.
    for (const char* path : {"", ".", "a/.."}) EXPECT_FALSE(inner.Delete(path)) << "the folder itself stays";
    // Two dots alone are no reason to refuse: the path resolves to "b", and "a" needn't exist.
    EXPECT_TRUE(inner.Write("a/../b", "inside all the time"));
    EXPECT_EQ(PlayerData().Read("secret").bytes, "x");
}

TEST(Files, PackageCannotBeWritten) {
    TemporaryData data;
    ASSERT_TRUE(PlayerData().Write("table.json", "{}"));
    // The package is the same folder that was just written to, so the refusals below come from
    // Package() and not from permissions on disk.
    ASSERT_TRUE(OpenPackage(data.Root()));
    EXPECT_EQ(Package().Read("table.json").bytes, "{}");
    EXPECT_EQ(Package().Write("table.json", "x").problem, FileProblem::Refused);
    EXPECT_EQ(Package().Delete("table.json").text, (data.Root() / "table.json: Read-only file system").string());
    EXPECT_EQ(OpenPackage(data.Root() / "none").problem, FileProblem::Missing);
}

TEST(Files, AFailedWriteLeavesTheOldFile) {
    TemporaryData data;
    ASSERT_TRUE(PlayerData().Write("save", "old"));

    // A limit on the size of files stands in for a full disk.
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered. The hard limit stays, because a process without root's
    // rights couldn't raise it again.
    const rlimit small{1000, before.rlim_max};
    // By default this signal ends the process when a file passes the limit. Ignored, it lets the
    // write fail with an error instead.
    auto* signal_before = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    const FileStatus status = PlayerData().Write("save", std::string(5000, 'n'));
    // The limit goes before the signal handler comes back, so that no write in between can end the
    // process. Both happen before the checks, whose output may itself go to a file.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, signal_before);

    EXPECT_EQ(status.problem, FileProblem::Full);
    // The text is the system's own, although the problem is classed as Full.
    EXPECT_EQ(status.text, (data.Root() / "save: File too large").string());
    EXPECT_EQ(PlayerData().Read("save").bytes, "old");
    // The partly written file has to go too, or it would go on taking up room on a full disk.
    EXPECT_FALSE(PlayerData().Exists("save.unfinished"));
}

TEST(Files, CacheFilesAreDeletedWhenThePlayersFilesNeedTheRoom) {
    TemporaryData data;
    ASSERT_TRUE(PlayerData().WriteCacheFile("copies/table", "can be had again"));
    ASSERT_TRUE(PlayerData().Write("save", "the player's"));
    EXPECT_TRUE(PlayerData().Exists("copies/table"));
    // The result tells whether anything was deleted, so the second call below returns false.
    EXPECT_TRUE(DeleteCacheFiles());
    EXPECT_FALSE(PlayerData().Exists("copies/table"));
    EXPECT_EQ(PlayerData().Read("save").bytes, "the player's");
    EXPECT_FALSE(DeleteCacheFiles()) << "there are no cache files left to delete";

    ASSERT_TRUE(PlayerData().WriteCacheFile("copies/table", "can be had again"));
    const FullDisk disk;
    // The limit of 1000 bytes applies to each file, so 2000 bytes still don't fit after the cache
    // files are gone, and the write has to report Full.
    EXPECT_EQ(PlayerData().Write("save", std::string(2000, 'x')).problem, FileProblem::Full);
    EXPECT_FALSE(PlayerData().Exists("copies/table")) << "cache files are deleted before a full disk is reported";
    EXPECT_TRUE(IsUnsaved());
    // Four bytes fit under the limit, and this success clears the unsaved state.
    EXPECT_TRUE(PlayerData().Write("save", "less"));
    EXPECT_FALSE(IsUnsaved());
}

// Otherwise the game would take the incomplete folder for that of a new player.
TEST(Files, DataFolderThatDisappearedIsNotCreatedAgain) {
    TemporaryData data;
    Folder inner = PlayerData().Inner("bundles/new");
    EXPECT_TRUE(inner.WriteCacheFile("a/b", "x"));
    EXPECT_EQ(PlayerData().Read("bundles/new/a/b").bytes, "x");

    std::filesystem::remove_all(data.Root());
    EXPECT_FALSE(inner.WriteCacheFile("a/b", "x"));
    EXPECT_FALSE(IsUnsaved()) << "a cache file can be replaced, so nothing is lost";
    // Unlike the cache file above, a failed write of the player's own data is recorded as unsaved.
    EXPECT_FALSE(inner.Write("a/b", "x"));
    EXPECT_EQ(WhyUnsaved(), FileProblem::Missing);
    EXPECT_FALSE(PlayerData().Rename("bundles/new", "bundles/old"));
    EXPECT_FALSE(std::filesystem::exists(data.Root()));
}

TEST(Files, ReadOnlyDataFolderIsReported) {
    TemporaryData data;
    std::filesystem::create_directory(data.Root() / "copies");
    // Open to everyone, because WithoutRootsRights may switch to a user who doesn't own the
    // folder.
    std::filesystem::permissions(data.Root() / "copies", std::filesystem::perms(0777));
    // Comes last, since nothing can be created in the folder afterwards without root's rights.
    // Reading and entering stay allowed.
    std::filesystem::permissions(data.Root(), std::filesystem::perms(0555));
    {
        WithoutRootsRights rights;
        const FileStatus status = PlayerData().Write("save", "x");
        EXPECT_EQ(status.problem, FileProblem::Refused);
        EXPECT_EQ(status.text, (data.Root() / "save: Permission denied").string());
        EXPECT_EQ(WhyUnsaved(), FileProblem::Refused) << "nothing else can be saved, either";
        EXPECT_TRUE(PlayerData().WriteCacheFile("copies/table", "can be had again"));
        // This write succeeds, yet it must not clear the state that the failed "save" left behind.
        EXPECT_TRUE(PlayerData().Write("copies/table", "can be had again"));
        EXPECT_EQ(WhyUnsaved(), FileProblem::Refused) << "only this subfolder is writable";
        EXPECT_EQ(OpenPlayerData(data.Root() / "deeper").problem, FileProblem::Refused);
    }
    // Has to follow the block, where root's rights return, and come before the end of the test:
    // TemporaryData can't empty a folder that isn't writable.
    std::filesystem::permissions(data.Root(), std::filesystem::perms(0755));
}

TEST(Files, ReadersNeverSeeHalfAFile) {
    TemporaryData data;
    // The two contents differ in both letter and length, so a mixture or a shortened file equals
    // neither.
    const std::string a(300'000, 'a'), b(200'000, 'b');
    ASSERT_TRUE(PlayerData().Write("save", a));
    Folder& folder = PlayerData();
    std::thread other([&] {
        for (int i = 0; i < 20; ++i) EXPECT_TRUE(folder.Write("save", b));
    });
    for (int i = 0; i < 20; ++i) {
        EXPECT_TRUE(folder.Write("save", a));
        const std::string found = folder.Read("save").bytes;
        EXPECT_TRUE(found == a || found == b);
    }
    other.join();
}

TEST(Files, ASecondRunningGameCantUseTheSameData) {
    TemporaryData data;
    const pid_t other = fork();
    if (other == 0) {
        // The parent still holds the lock, so the child sees the folder as a second game would.
        const FileStatus status = OpenPlayerData(data.Root());
        // _exit leaves without running destructors; the one of TemporaryData would delete the
        // folder that the parent still uses. The code is 0 only if both opening and writing fail.
        _exit(status.problem == FileProblem::Refused && !PlayerData().Write("save", "x") ? 0 : 1);
    }
    // Not a status that a clean exit gives, so the check also fails if waitpid does.
    int result = -1;
    waitpid(other, &result, 0);
    EXPECT_EQ(result, 0);
    // The process that holds the lock can open the folder again.
    data.Open();
    EXPECT_TRUE(PlayerData().Write("save", "x"));
}
