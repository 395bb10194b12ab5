// Reading content from the player's folder, the package and the server, and the treatment of bad files.
#include "content/loader/data_loader.h"

#include "content/catalogue/content_data_object.h"
#include "content/config/global_config.h"
#include "content/config/server_config.h"
#include "content/global.h"
#include "content/loader/published_content.h"
#include "engine/base/log.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "online/server_connector.h"

using namespace game;

namespace {

// The text is requested without the ending ".encrypted" that its stored file has, while the name
// of the binary file includes it.
constexpr const char *kTable = "config/levels.json", *kConfig = "config/GlobalConfig.bde.encrypted";

class DataLoaderTest : public EngineTest {
protected:
    static std::string ReadTable() { return Wait(DataLoader::Instance()->StreamJsonDataAsync(kTable)); }
    static std::shared_ptr<GlobalConfig> ReadConfig() {
        return Wait(DataLoader::Instance()->StreamBsonDataAsync<GlobalConfig>(kConfig));
    }
    // Asks the server for updates once, and waits until that has found any, or has set a timer for the next request.
    static void LookForUpdates(void (DataLoaderBase::*check)()) {
        // The checks return nothing to wait for, so their outcome has to be read from the loader's
        // flags and the timers.
        DataLoader& loader = *DataLoader::Instance();
        (loader.*check)();
        const auto& timers = TimerManager::InternalManager::Instance()->Timers;
        WaitUntil([&] { return loader.PendingDataChanges || loader.PendingNewVersion || !timers.empty(); });
    }
    // Returns the path of the copy in the player's folder.
    static std::string CopyOf(const char* path) { return std::string(engine::kCacheFolder) + engine::Md5(path); }

    PublishedContent content;
    // Captures messages from the start of each test, including those of content.Start().
    engine::LogCapture log;
};

}  // namespace

TEST_F(DataLoaderTest, FirstStartDownloadsAndSecondStartReadsCopies) {
    GlobalConfig config;
    config.MaxPlayerLevel = 33;
    content.AddText(kTable, "first");
    content.AddBinary(kConfig, config);

    EXPECT_FALSE(DataLoader::IsLoaded);
    content.Start();
    EXPECT_TRUE(DataLoader::IsLoaded);
    EXPECT_EQ(ReadTable(), "first");
    EXPECT_EQ(ReadConfig()->MaxPlayerLevel, 33);

    // The second start still gets the list of hashes. After that the files themselves are removed
    // from the server, so only the copies in the player's folder can answer.
    content.Start();
    content.Remove("bucket/config");
    EXPECT_EQ(ReadTable(), "first");
    EXPECT_EQ(ReadConfig()->MaxPlayerLevel, 33);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST_F(DataLoaderTest, DamagedCopyIsDownloadedAgain) {
    content.AddText(kTable, "a text of more than one block");
    content.AddBinary(kConfig, GlobalConfig());
    content.Start();
    ReadTable();
    ReadConfig();
    for (const char* path : {kTable, kConfig}) {
        // The copy is kept in its encrypted form, so the damage below is done to encrypted bytes.
        const std::string good = engine::PlayerData().Read(CopyOf(path)).bytes;
        std::string changed = good;
        changed[3] ^= 1;
        // The copy is cut to 17 bytes, cut to 16 bytes, changed by one bit, or empty. None of
        // these may reach the caller or raise an error; each must lead to a new download.
        for (const std::string& bad : {good.substr(0, 17), good.substr(0, 16), changed, std::string()}) {
            ASSERT_TRUE(engine::PlayerData().Write(CopyOf(path), bad));
            EXPECT_EQ(ReadTable(), "a text of more than one block");
            // The config was published unchanged, so 20 is the default of MaxPlayerLevel.
            EXPECT_EQ(ReadConfig()->MaxPlayerLevel, 20);
            // The download also repairs the copy, byte for byte, so the next round starts from a
            // good one.
            EXPECT_EQ(engine::PlayerData().Read(CopyOf(path)).bytes, good);
        }
    }
}

TEST_F(DataLoaderTest, FileWithoutHashIsDownloadedEveryTime) {
    content.AddText(kTable, "first");
    // This only changes the list in memory. PublishHashes then puts it on the server, which has to
    // happen before Start reads it.
    content.hashes.Remove(kTable);
    content.PublishHashes();
    content.Start();
    EXPECT_EQ(ReadTable(), "first");
    // The game still uses the list from its start, which has no entry for this file. A copy can't
    // be checked without a hash, so the file is fetched again and "second" arrives.
    content.AddText(kTable, "second");
    EXPECT_EQ(ReadTable(), "second");
}

TEST_F(DataLoaderTest, PackagedCopyMakesTheDownloadUnnecessary) {
    content.AddText(kTable, "as published");
    const auto packaged = content.Read("bucket/config/levels.json.encrypted");
    // The package gets the same encrypted bytes as the server, so they match the hash in the list.
    content.Put("package/config/levels.json.encrypted", packaged);
    content.Start();
    content.Remove("bucket/config");
    EXPECT_EQ(ReadTable(), "as published");
    // The packaged file is also copied to the player's folder, still encrypted.
    EXPECT_EQ(engine::PlayerData().Read(CopyOf(kTable)).bytes, packaged);
}

// ---- Files with an unexpected hash ----

TEST_F(DataLoaderTest, FileNewerThanTheListIsUsedAndAnnouncesNewContent) {
    content.AddText(kTable, "old");
    content.Start();
    // The file changes after the start, so it no longer matches the list that the game has read.
    // The new text is used all the same, and the flag tells the game that its other content may be
    // out of date.
    content.AddText(kTable, "new");
    EXPECT_EQ(ReadTable(), "new");
    EXPECT_TRUE(DataLoader::Instance()->PendingDataChanges);
}

TEST_F(DataLoaderTest, FileOlderThanTheListIsDownloadedAgain) {
    content.AddText(kTable, "old");
    const std::string old = content.Read("bucket/config/levels.json.encrypted");
    content.AddText(kTable, "new");
    const std::string fresh = content.Read("bucket/config/levels.json.encrypted");
    // Now the list describes "new" while the file still holds "old", as when a server hands out a
    // stale file.
    content.Put("bucket/config/levels.json.encrypted", old);
    content.Start();
    // Not awaited here, because the reading can't finish before the right file is back in place.
    const auto reading = DataLoader::Instance()->StreamJsonDataAsync(kTable);
    // Makes sure that the old file was really fetched and rejected before it is replaced.
    WaitUntil([&] { return log.Has("config/levels.json doesn't match its hash in the list"); });
    content.Put("bucket/config/levels.json.encrypted", fresh);
    EXPECT_EQ(Wait(reading), "new");
    // The list was right and only the file was late, so no new content is announced.
    EXPECT_FALSE(DataLoader::Instance()->PendingDataChanges);
}

// ---- Missing and damaged files ----

TEST_F(DataLoaderTest, MissingFileIsReportedAtOnce) {
    content.Start();
    // Wait would never return here, since the reading is left unfinished on purpose when the game
    // has to close.
    const auto reading = DataLoader::Instance()->StreamJsonDataAsync(kTable);
    WaitUntil([&] { return log.Has("The game has to close: error 22"); });
    EXPECT_TRUE(log.Has("config/levels.json can't be loaded: "));
    // Gives the reading a hundred more frames in which it could wrongly finish.
    engine::Loop::RunFrames(100);
    EXPECT_FALSE(reading.IsDone()) << "the caller must not continue without the file";
}

TEST_F(DataLoaderTest, UnreadableFileIsReported) {
    content.AddText(kTable, "no JSON");
    content.AddBinary(kConfig, GlobalConfig());
    content.Start();
    // Only the call with a type parses the text. ReadTable returns any text as it stands, which is
    // why other tests can publish "first". Unlike a missing file, a damaged one ends the reading
    // with an exception.
    EXPECT_THROW(Wait(DataLoader::Instance()->StreamJsonDataAsync<ServerConfig>(kTable)), std::runtime_error);
    EXPECT_TRUE(log.Has("error 22, GCDownloadFailed: config/levels.json: damaged"));
    // The file is intact, but contains an object of another type.
    EXPECT_THROW(Wait(DataLoader::Instance()->StreamBsonDataAsync<ContentDataObject>(kConfig)), std::runtime_error);
    EXPECT_TRUE(log.Has("error 22, GCDownloadFailed: config/GlobalConfig.bde.encrypted: damaged"));
}

TEST_F(DataLoaderTest, StartFailsWithTheWrongKey) {
    // Replaced before the start, because Start already reads this file and fails on it.
    content.Put("bucket/tallowin.txt.encrypted",
                PublishedContent::Encrypted("text-key-0000001", "another-key-0001", "start-vector-001"));
    EXPECT_THROW(content.Start(), std::runtime_error);
    EXPECT_TRUE(log.Has("error 22, GCDownloadFailed: tallowin.txt: damaged, or encrypted with another key"));
    // A failed start must not leave the content marked as loaded.
    EXPECT_FALSE(DataLoader::IsLoaded);
}

// ---- Files that come with the game ----

TEST_F(DataLoaderTest, PackagedTextIsCopiedUnlessThePlayerHasACopy) {
    const auto read = [](TextSource source) {
        return Wait(DataLoader::Instance()->StreamJsonDataAsync("client/start.json", source));
    };
    const TextSource usual{.encrypted = false, .fromPersistentData = true};
    const TextSource fresh{.encrypted = false, .fromPersistentData = true, .ignoreCached = true};
    content.Put("package/client/start.json", "first");
    EXPECT_EQ(read(usual), "first");
    content.Put("package/client/start.json", "second");
    // The first reading left a copy in the player's folder, and that copy hides the change in the
    // package.
    EXPECT_EQ(read(usual), "first");
    // ignoreCached skips the copy and also overwrites it, so the usual reading below gets "second"
    // too.
    EXPECT_EQ(read(fresh), "second");
    EXPECT_EQ(read(usual), "second");
    // A missing file of the player's own gives an empty text and no error.
    EXPECT_EQ(Wait(DataLoader::Instance()->StreamJsonPersistentAsync("records.json", false, false, false)), "");
}

TEST_F(DataLoaderTest, PackageCanBeReadWithoutTheServer) {
    content.AddText(kTable, "as published");
    content.AddBinary(kConfig, GlobalConfig());
    content.Start();
    DataLoader& loader = *DataLoader::Instance();
    // The server has both files, but local readings don't ask it. Missing files give an empty text
    // or a null pointer here, and the game doesn't have to close.
    EXPECT_EQ(Wait(loader.StreamJsonLocalAsync(kTable, true)), "");
    EXPECT_EQ(Wait(loader.StreamBsonLocalAsync<GlobalConfig>(kConfig)), nullptr);
    for (const std::string file : {"config/levels.json.encrypted", "config/GlobalConfig.bde.encrypted"})
        content.Put("package/" + file, content.Read("bucket/" + file));
    // The flag says that the packaged text is encrypted, so the file with the ending ".encrypted"
    // is read.
    EXPECT_EQ(Wait(loader.StreamJsonLocalAsync(kTable, true)), "as published");
    EXPECT_EQ(Wait(loader.StreamBsonLocalAsync<GlobalConfig>(kConfig))->MaxPlayerLevel, 20);
}

// ---- Updates while the game runs ----

TEST_F(DataLoaderTest, NewContentIsNoticedWithinAMinute) {
    content.AddText(kTable, "old");
    content.Start();
    TimerManager::InternalManager* clock = TimerManager::InternalManager::Instance();
    // The next request is set with a timer, so the clock has to be started and given a time before
    // the first check.
    clock->Start(clock->Initialise());
    Dispatcher::Send(MTime::SMsg{.CurrentTime = 1e9});

    DataLoader& loader = *DataLoader::Instance();
    // This check finds nothing new and leaves a timer for the next one.
    LookForUpdates(&DataLoader::CheckForFileUpdatesFireAndForget);
    // A list that can't be read goes to the log. It must neither count as new content nor end the
    // checks.
    content.Put("bucket/hashes/hashes.json.encrypted", "damaged");
    engine::Loop::Step(60);
    WaitUntil([&] { return log.Has("hashes"); });
    EXPECT_FALSE(loader.PendingDataChanges);
    // Publishes the list again along with the file, which replaces the damaged one, so the check a
    // minute later finds the change.
    content.AddText(kTable, "new");
    engine::Loop::Step(60);
    WaitUntil([&] { return loader.PendingDataChanges; });
    // The hash is that of the plain text "old", not of the encrypted file.
    EXPECT_EQ(loader.ServerFileHashes.DataList.at(0).Hash, engine::Md5("old")) << "the game keeps using the old list";
}

TEST_F(DataLoaderTest, ChangesOfTheVersionEntryAreNoticed) {
    struct Case {
        const char* row;
        bool data_changes, new_version;
    };
    // Another bucket means new data, while a maintenance title or a missing entry for 1.0.0 means
    // a new version. Other terms or an unreadable entry change neither flag.
    for (const Case& each : {
             Case{R"({"Version":"1.0.0","GCBucket":"bucket","TermsVersion":7})", false, false},
             Case{R"({"Version":"1.0.0","GCBucket":"other"})", true, false},
             Case{R"({"Version":"1.0.0","GCBucket":"bucket","MaintenanceTitle":"Tea time"})", false, true},
             Case{"damaged", false, false},
             Case{R"({"Version":"1.0.1","GCBucket":"bucket"})", false, true},
         }) {
        // Each round starts again from the good entry, so the flags show the effect of its own row
        // alone. The row must be published after Start, or the game would begin with it and see no
        // change.
        content.PutVersion(R"({"Version":"1.0.0","GCBucket":"bucket"})");
        content.Start();
        content.PutVersion(each.row);
        LookForUpdates(&DataLoader::CheckForBucketUpdatesFireAndForget);
        EXPECT_EQ(DataLoader::Instance()->PendingDataChanges, each.data_changes) << each.row;
        EXPECT_EQ(DataLoader::Instance()->PendingNewVersion, each.new_version) << each.row;
    }
    EXPECT_EQ(DataLoader::Instance()->CachedVersionEntry, nullptr) << "this version is not in the list";

    // While the game restarts, the address of the content is unknown. A request for updates must survive that.
    DataLoader::Instance()->PendingNewVersion = false;
    // The last case left PendingNewVersion set, which would end the wait in LookForUpdates at
    // once, so it is cleared before the address is removed.
    ServerConnector::Instance()->VersionToServer = nullptr;
    LookForUpdates(&DataLoader::CheckForFileUpdatesFireAndForget);
    LookForUpdates(&DataLoader::CheckForBucketUpdatesFireAndForget);
    EXPECT_FALSE(DataLoader::Instance()->PendingNewVersion);
}
