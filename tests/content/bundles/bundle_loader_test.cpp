// Bundles from a server: their references, their dependencies, and the cache on this machine.
#include "content/bundles/bundle_loader.h"

#include "content/loader/published_content.h"
#include "engine/base/log.h"

using namespace game;
using enum AssetBundleLoadType;

namespace {

// Tests publish bundles with `Add`, call `content.Start()` and then load under a holder's name. A
// bundle is kept open by its holders and by loaded bundles that depend on it, so each `Load` needs
// a `Release` with the same holder before the bundle can close.
class BundleLoaderTest : public EngineTest {
protected:
    // Adds a bundle that contains a template with the same name.
    std::string Add(const std::string& name, const std::vector<std::string>& needs = {}) {
        return content.AddBundle(name, {{"templates/" + name + ".json", R"({"name": ")" + name + "\"}"}}, needs);
    }
    static std::shared_ptr<engine::Bundle> Load(const std::string& bundle, const std::string& holder,
                                                AssetBundleLoadType type = Cached) {
        // The result is null if the bundle can't be loaded, so tests can check for failure without
        // catching anything.
        return Wait(BundleLoader::Instance()->LoadAssetBundleAsync(bundle, type, holder));
    }
    static void Release(const std::string& holder, bool force = false) {
        // The first flag is `unload`. Without it, the reference goes away but the bundle stays
        // open, which is why one test calls this function directly.
        BundleLoader::Instance()->DeregisterReferencedAssetEx(holder, true, true, force);
    }
    // Returns the names of all open bundles, without "test_".
    static std::string OpenBundles() {
        std::string names;
        // The prefix "templates/test_" has 15 characters and ".json" has 5. For
        // "templates/test_map.json", with 23 characters, this takes 3 characters from position 15:
        // "map".
        for (const std::string& file : engine::Package().List("templates"))
            if (file.starts_with("templates/test_")) names += file.substr(15, file.size() - 20) + " ";
        return names;
    }

    PublishedContent content;
    engine::LogCapture log;
};

}  // namespace

TEST_F(BundleLoaderTest, BundleStaysLoadedWhileItHasReferences) {
    Add("test_map", {"test_trees"});
    // A dependency that doesn't exist must neither stop the bundle from loading nor log an error;
    // the error count at the end checks this.
    Add("test_trees", {"test_leaves", "nobody has this"});
    Add("test_leaves");
    content.Start();
    BundleLoader& loader = *BundleLoader::Instance();
    {
        // Both spellings mean the same bundle, and the second load starts before the first is
        // awaited. They must share one bundle but still count as two references. The block drops
        // both results, with their pointers to the bundle, before the references are released.
        const auto first = loader.LoadAssetBundleAsync("Test_Map", Cached, "one");
        const auto second = loader.LoadAssetBundleAsync("test_map_bundle", Cached, "two");
        EXPECT_EQ(Wait(first), Wait(second));
        EXPECT_TRUE(first.Result());
    }
    EXPECT_EQ(OpenBundles(), "leaves map trees ");
    Release("one");
    // Releasing a holder that has no references changes nothing.
    Release("nobody");
    EXPECT_EQ(OpenBundles(), "leaves map trees ");
    Release("two");
    EXPECT_EQ(OpenBundles(), "");

    Load("test_map", "one");
    Load("test_leaves", "two");
    // "two" has loaded the leaves directly, so they outlive the map and the trees, through which
    // "one" held them.
    Release("one");
    EXPECT_EQ(OpenBundles(), "leaves ");
    loader.DeregisterReferencedAssetEx("two", false, true, false);
    EXPECT_EQ(OpenBundles(), "leaves ") << "without `unload` only the reference is removed";

    // The leaves are still open here without a holder, and loading them again gives them a
    // reference as usual.
    Load("test_map", "one");
    Load("test_leaves", "two");
    Release("one", true);
    EXPECT_EQ(OpenBundles(), "") << "forceUnload ignores the other reference";
    EXPECT_EQ(Load("test_sea", "one"), nullptr);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST_F(BundleLoaderTest, CyclicDependenciesLoadAndUnload) {
    Add("test_hen", {"test_egg", "test_nest"});
    Add("test_egg", {"test_hen", "test_egg"});
    Add("test_nest", {"test_egg", "test_hen"});
    content.Start();
    // The cycle is reported with the two bundles that close it, but it doesn't make loading fail.
    EXPECT_TRUE(log.Has("Cyclical ref detected: test_hen_bundle : test_egg_bundle"));
    // From each of the three bundles the other two can be reached, so the starting point must not
    // matter. If the members of the cycle counted as holders of each other, none of them would
    // close after the last release.
    for (const std::string first : {"test_hen", "test_egg", "test_nest"}) {
        EXPECT_TRUE(Load(first, "one"));
        EXPECT_TRUE(Load("test_hen", "two"));
        EXPECT_EQ(OpenBundles(), "egg hen nest ");
        Release("one");
        EXPECT_EQ(OpenBundles(), "egg hen nest ");
        Release("two");
        EXPECT_EQ(OpenBundles(), "");
    }
}

TEST_F(BundleLoaderTest, BundleReleasedWhileLoadingIsUnloaded) {
    Add("test_map", {"test_trees"});
    Add("test_trees");
    content.Start();
    {
        const auto early = BundleLoader::Instance()->LoadAssetBundleAsync("test_map", Cached, "one");
        // The reference goes away while the load is still running. That caller gets null, but the
        // load requested next under another holder must still deliver the bundle and its
        // dependency.
        Release("one");
        const auto late = BundleLoader::Instance()->LoadAssetBundleAsync("test_map", Cached, "two");
        EXPECT_EQ(Wait(early), nullptr);
        EXPECT_TRUE(Wait(late));
    }
    EXPECT_EQ(OpenBundles(), "map trees ");
    Release("two");
    EXPECT_EQ(OpenBundles(), "");
}

// ---- Where bundles come from ----

TEST_F(BundleLoaderTest, BundleIsDownloadedOnceAndCheckedWhenOpened) {
    const std::string file = Add("test_map"), packed = content.Read(file);
    content.Start();
    // Nothing has been downloaded yet, and `ForceLocal` doesn't ask the server, so this fails
    // although the server has the file.
    EXPECT_EQ(Load("test_map", "one", ForceLocal), nullptr);
    EXPECT_TRUE(log.Has("Failed to load asset bundle: test_map_bundle, test_map"));
    EXPECT_TRUE(Load("test_map", "one"));

    // At the next start, the server doesn't have the file any more.
    content.Start();
    // With the file gone from the server, the load below can succeed only with the copy saved by
    // the earlier download.
    content.Remove(file);
    EXPECT_TRUE(Load("test_map", "one", ForceLocal));
    Release("one");

    const std::string copy = engine::PlayerData().List("bundles").at(0);
    // The second text is a well-formed template, so parsing alone wouldn't reject it. The content
    // itself has to be checked.
    for (const std::string bad : {"", R"({"name": "Evil"})"}) {
        ASSERT_TRUE(engine::PlayerData().Write(copy, bad));
        EXPECT_EQ(Load("test_map", "one", ForceLocal), nullptr);
        content.Put("package/AssetBundles/test_map", packed);
        EXPECT_TRUE(Load("test_map", "one", ForceLocal)) << "it should be loaded from the package";
        Release("one");
        // The next round starts without the packaged file again, so its first load has nothing to
        // fall back on.
        content.Remove("package/AssetBundles");
    }

    content.Put(file, packed);
    // `ForceRemote` has to replace the damaged copy as well as return the bundle, so the saved
    // text is compared afterwards.
    ASSERT_TRUE(engine::PlayerData().Write(copy, "damaged"));
    EXPECT_TRUE(Load("test_map", "one", ForceRemote));
    EXPECT_EQ(engine::PlayerData().Read(copy).bytes, R"({"name": "test_map"})");
}

TEST_F(BundleLoaderTest, BundleWithWrongHashIsDownloadedAgain) {
    const std::string file = Add("test_map"), good = content.Read(file);
    // The list of bundles still has the hash of the whole file, so half of it can't match.
    content.Put(file, good.substr(0, good.size() / 2));
    content.Start();
    const auto loading = BundleLoader::Instance()->LoadAssetBundleAsync("test_map", Cached, "one");
    WaitUntil([&] { return log.Has("test_map_bundle doesn't match its hash in the list of bundles"); });
    // The rejected download must not be saved, or later starts would find a bad copy.
    EXPECT_TRUE(engine::PlayerData().List("bundles").empty());
    content.Put(file, good);
    // The load that met the bad file finishes by itself once the server has the good one; nobody
    // has to ask again.
    EXPECT_TRUE(Wait(loading));
}

TEST_F(BundleLoaderTest, BundleDownloadRetriesWhileServerFilesAreDamaged) {
    const std::string file = Add("test_map"), good = content.Read(file);
    content.Start();
    content.Put(file, "half a file");
    // After a mismatch the list of hashes is fetched again, to see whether the bundle is newer
    // than the list. Here that fails, too.
    content.Put("bucket/hashes/hashes.json.encrypted", "half a list");
    const auto loading = BundleLoader::Instance()->LoadAssetBundleAsync("test_map", Cached, "one");
    WaitUntil([&] { return log.Has("hashes/hashes.json: damaged"); });
    // Only the bundle is repaired. The list on the server stays damaged, so the hash known since
    // the start has to be enough.
    content.Put(file, good);
    EXPECT_TRUE(Wait(loading));
}

TEST_F(BundleLoaderTest, PlayerIsToldOfNewContentIfABundleIsNewerThanTheList) {
    const std::string file = Add("test_map"), old = content.Read(file);
    content.Start();
    // This is published after the start, so the game's own list is now out of date. The changed
    // bundle below therefore means new content, not a damaged download.
    content.AddText("config/levels.json", "new");
    content.Put(file, old + " and more");
    const auto loading = BundleLoader::Instance()->LoadAssetBundleAsync("test_map", Cached, "one");
    WaitUntil([&] { return log.Has("There is new content"); });
    engine::Loop::Step(60);
    engine::Loop::RunFrames(10);
    // The load stays pending instead of returning null, so the caller doesn't carry on without its
    // bundle before the restart.
    EXPECT_FALSE(loading.IsDone());
    EXPECT_FALSE(log.Has("The game has to close")) << "the game restarts with the new bundle, so this isn't an error";
}

TEST_F(BundleLoaderTest, BundlesUnusedForTwoWeeksAreDeleted) {
    Add("test_map");
    Add("test_trees");
    content.Start();
    const auto age = [](int days) {  // sets the age of all cached bundles
        for (const auto& version : std::filesystem::directory_iterator(engine::PlayerData().PathOf("bundles")))
            std::filesystem::last_write_time(version,
                                             std::filesystem::file_time_type::clock::now() - std::chrono::days(days));
    };
    Load("test_map", "one");
    Load("test_trees", "one");
    // 13 days are within the two weeks, so the next start keeps both bundles.
    age(13);
    content.Start();
    EXPECT_EQ(engine::PlayerData().List("bundles").size(), 2u);
    age(15);
    // Both copies are 15 days old now. Loading the map from the disk counts as use and renews its
    // age, so the next start deletes just the trees.
    Load("test_map", "one", ForceLocal);
    content.Start();
    EXPECT_EQ(engine::PlayerData().List("bundles").size(), 1u);
    EXPECT_TRUE(Load("test_map", "one", ForceLocal));
}

// ---- Preloading ----

TEST_F(BundleLoaderTest, PreloadingReportsItsProgress) {
    Add("test_map", {"test_trees"});
    Add("test_trees");
    content.Start();
    std::string told;
    const auto tell = [&](int done, int total, int downloaded, int downloads) {
        for (int number : {done, total, downloaded, downloads}) told += std::to_string(number);
        told += " ";
    };
    BundleLoader& loader = *BundleLoader::Instance();
    Wait(loader.CacheBundlesAsync({"Test_Map", "test_trees", "test_map", "unknown"}, tell));
    // Each group shows done, total, downloaded and downloads. "0412" is 0 of 4 bundles done and 1
    // of 2 files downloaded. The two spellings of the map count separately in the total but need
    // one download, and the unknown bundle is never done, so the count ends at 3 of 4.
    EXPECT_EQ(told, "0412 0422 1400 2400 3400 ");

    EXPECT_TRUE(Load("test_map", "one", ForceLocal));
}

// The player is told which folder is missing. A new folder with a few files would look like that of a new player.
TEST_F(BundleLoaderTest, DownloadWaitsWhileThePlayersFolderIsMissing) {
    Add("test_map");
    content.Start();
    const std::filesystem::path folder = engine::PlayerData().Root();
    std::filesystem::remove_all(folder);
    const auto map = BundleLoader::Instance()->LoadAssetBundleAsync("test_map", Cached, "one");
    // The load can't finish without the folder, so the test waits for the reported problem instead
    // of the load.
    WaitUntil([] { return engine::IsUnsaved(); });
    EXPECT_EQ(engine::WhyUnsaved(), engine::FileProblem::Missing);
    EXPECT_FALSE(std::filesystem::exists(folder));

    std::filesystem::create_directory(folder);
    // The same load goes on as soon as the folder is back, without a new request.
    EXPECT_TRUE(Wait(map));
    EXPECT_FALSE(engine::IsUnsaved()) << "the message about the missing folder must disappear";
}

// Without the bundles, the player would see an empty town.
TEST_F(BundleLoaderTest, UnwritableBundleFolderIsReplaced) {
    Add("test_map");
    // A file now has the name that the folder needs, so the folder can't be created until the file
    // is out of the way.
    ASSERT_TRUE(engine::PlayerData().Write("bundles", "somebody has put a file here"));
    content.Start();
    EXPECT_TRUE(Load("test_map", "one"));
}
