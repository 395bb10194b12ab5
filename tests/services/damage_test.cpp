// Tests how the game deals with damage to the file of all records by a bad disk, a power cut or another program.
#include <sqlite3.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <fstream>
#include <random>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/refusals.h"
#include "services/ads.h"
#include "services/local/database.h"
#include "services/local/records_file.h"
#include "services/local/tree.h"
#include "services/record_store.h"
#include "services/services_test.h"

namespace services {
namespace {

// Most tests here store a few values, make copies, release the files with LetGo, harm them, and
// open the folder again to see which values and which notice come back. MakeBackup writes
// cloud.last_start.db and keeps the previous one as cloud.start_before.db; MakeDailyBackup writes
// cloud.midnight.db. Giving a record another value before each copy shows later which file was
// used.
class DamageTest : public ServicesTest {
protected:
    void Set(const std::string& path, const Json& value) { Wait(records.Set(path, value)); }
    // Gives the value as JSON text, so the number 1 is "1" and a string keeps its quotes. A stored
    // string "absent" can therefore not be mistaken for a missing value.
    std::string Get(const std::string& path) {
        const std::optional<Json> value = Wait(records.Get(path));
        return value ? value->dump() : "absent";
    }
    // Asking takes the notice away, so a second call gives false. A test that needs the answer
    // twice has to keep it.
    bool HasNews() { return Wait(records.TakeRestoreNotice()); }

    // Has to come before a test replaces files by hand, as the game would otherwise still have
    // them open. The folder is closed first, so that the Open that follows finds no player's file
    // to use.
    static void LetGo() {
        engine::ClosePlayerData();
        records_file::Open();  // opens a database in memory, which closes the player's file
    }

    std::filesystem::path PathOf(const std::string& file) const { return data_.Root() / file; }
    // A file that doesn't exist gives an empty string, just like an empty one.
    std::string Read(const std::string& file) const {
        std::ifstream stream(PathOf(file), std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    void Write(const std::string& file, const std::string& bytes) const {
        std::ofstream(PathOf(file), std::ios::binary) << bytes;
    }

    // On a real disk, these tests would be much slower.
    static std::filesystem::path InMemory() {
        const char* folder = "/dev/shm";
        return access(folder, W_OK) == 0 ? folder : std::filesystem::temp_directory_path();
    }
    engine::TemporaryData data_{InMemory()};
    RecordStore& records = RecordStore::Of("DEV");
};

// Whatever is damaged, the next start has either all records, or those of the backup from the previous start. If the
// log was damaged, only the latest changes may be missing. If anything was lost, the player must be told.
TEST_F(DamageTest, ASingleChangedBitNeverCostsMoreThanTheLastSession) {
    constexpr int kTrials = 300, kBattles = 40;
    // The monsters are in the backup and don't change afterwards, so they must survive whichever
    // file is used. `won` is 0 in the backup and 40 at the end, and so tells how far the records
    // went back.
    for (int monster = 0; monster < 60; ++monster)
        Set("user_monsters/7/" + std::to_string(monster),
            {{"mid", monster}, {"lvl", 12}, {"name", "Tindersnap the " + std::to_string(monster)}, {"grade", 3}});
    Set("user_data/7", {{"won", 0}, {"name", "Mira"}, {"teams", {{"0", {4, 5, 6}}}}});
    Wait(records.MakeBackup());
    const std::string monsters = Get("user_monsters");
    LetGo();
    data_.Open();
    for (int battle = 1; battle <= kBattles; ++battle) Set("user_data/7/won", battle);

    // The files as they are after the game was killed, and after it was closed.
    using Files = std::map<std::string, std::string>;
    const auto read = [&] {
        Files files;
        for (const char* file : {"cloud.db", "cloud.db-wal", "cloud.last_start.db"}) files[file] = Read(file);
        return files;
    };
    // Read while the database is still open, so the battles are in the log. Closing it merges the
    // log into cloud.db, which is why `ended` is read after LetGo.
    const Files killed = read();
    LetGo();
    const Files ended = read();
    // An empty log would make the test worthless, and the remainder by its size below would divide
    // by zero.
    ASSERT_GT(killed.at("cloud.db-wal").size(), 10'000u);

    // The fixed seed gives the same sequence of numbers in each run, so a failure can be repeated.
    std::mt19937 random(7);
    int went_back = 0;
    for (int trial = 0; trial < kTrials; ++trial) {
        // Trials 0, 3, 6 and so on damage the log of a killed game, 100 in all; the other 200
        // damage the database of a closed one.
        Files files = trial % 3 == 0 ? killed : ended;
        const std::string damaged = trial % 3 == 0 ? "cloud.db-wal" : "cloud.db";
        const size_t place = random() % files[damaged].size();
        const int bit = int(random() % 8);
        files[damaged][place] ^= char(1 << bit);
        SCOPED_TRACE(damaged + ", byte " + std::to_string(place) + ", bit " + std::to_string(bit));

        LetGo();
        // All three files are written again because the previous trial has changed them. The
        // shared memory file is an index of the old log; without it, SQLite builds a new one from
        // the log it finds.
        for (const auto& [file, bytes] : files) Write(file, bytes);
        std::filesystem::remove(PathOf("cloud.db-shm"));
        data_.Open();
        ASSERT_EQ(Get("user_monsters"), monsters);
        const std::string won = Get("user_data/7/won");
        const bool has_news = HasNews();
        // Either the last battle is there and nothing is reported, or something is missing and the
        // player is told. A number between 0 and 40 is allowed only for a damaged log, of which
        // SQLite can still use the part before the damage.
        ASSERT_EQ(won == std::to_string(kBattles), !has_news) << won;
        ASSERT_TRUE(!has_news || won == "0" || damaged == "cloud.db-wal") << won;
        Set("user_data/7/won", 99);
        ASSERT_EQ(Get("user_data/7/won"), "99") << "the game must be able to store new values";
        went_back += has_news;
    }
    // More than 75 of the 300. Not every trial counts, as a changed bit may lie where it makes no
    // difference to a record.
    EXPECT_GT(went_back, kTrials / 4) << "damage is noticed in at least a quarter of the trials";
}

TEST_F(DamageTest, ADamagedLogLosesNothingThatIsInTheCopy) {
    Set("user/1", 1);
    Wait(records.MakeBackup());
    Set("user/1", 2);
    std::map<std::string, std::string> killed;
    for (const char* file : {"cloud.db", "cloud.db-wal", "cloud.last_start.db"}) killed[file] = Read(file);
    // Only `log` is a reference, so changes to it reach the files written below. `intact` is a
    // copy of the undamaged bytes.
    std::string &log = killed["cloud.db-wal"], intact = log;
    const auto expect_notice = [&](const char* what) {
        LetGo();
        for (const auto& [file, bytes] : killed) Write(file, bytes);
        std::filesystem::remove(PathOf("cloud.db-shm"));
        data_.Open();
        EXPECT_EQ(Get("user/1"), "1") << what;
        EXPECT_TRUE(HasNews()) << what;
    };
    // The log starts with a header of 32 bytes, and each page in it has one of 24 bytes. This byte
    // is therefore within the first page, whose checksum no longer fits, so that SQLite uses
    // neither this page nor the ones after it.
    log[32 + 24 + 2000] ^= 8;
    expect_notice("a damaged change");
    // Starts from the intact bytes again, so that the beginning is the only damage this time. With
    // its header gone, the whole log is void.
    log = intact.replace(0, 512, 512, 'x');
    expect_notice("a damaged beginning");
}

TEST_F(DamageTest, ALostFileIsReplacedWithTheCopyOfTheLastStart) {
    Set("user/1", 1);
    Wait(records.MakeBackup());
    // No new backup is made between the rounds, so the copy still has 1 while the lost file had 2.
    for (const bool leaves_empty_file : {false, true}) {
        Set("user/1", 2);
        LetGo();
        std::filesystem::remove(PathOf("cloud.db"));
        if (leaves_empty_file) Write("cloud.db", "");
        // Here the main file is missing or empty, so there is nothing to put aside. The file from
        // an earlier start must keep its content.
        Write("cloud.damaged.db", "put aside by a start that found no room to go on");
        data_.Open();
        EXPECT_EQ(Get("user/1"), "1");
        EXPECT_EQ(Read("cloud.damaged.db"), "put aside by a start that found no room to go on");
        EXPECT_TRUE(HasNews());
        EXPECT_FALSE(HasNews()) << "the player is told only once";
    }
}

// With daily copies, players who leave the game open for weeks lose only a day.
TEST_F(DamageTest, OnlyAnIntactFileIsCopied) {
    Set("user/1", 1);
    EXPECT_TRUE(Wait(records.MakeBackup()));
    Set("user/1", 2);
    EXPECT_TRUE(Wait(records.MakeDailyBackup()));
    Set("user/1", 3);
    // Changes the row through a second connection, behind the back of the record store. The values
    // are stored as JSON text, hence the quotes around 3.
    Database("cloud.db", "").Run("UPDATE leaf SET value = '4' WHERE value = '3'");
    // Refusing to copy is what saves the older copies: the next start finds 2 in the daily copy,
    // which is newer than the 1 in the copy of the start.
    EXPECT_FALSE(Wait(records.MakeDailyBackup()));
    EXPECT_FALSE(Wait(records.MakeBackup()));
    data_.Open();
    EXPECT_EQ(Get("user/1"), "2");
    EXPECT_TRUE(HasNews());
}

// For example a folder that is shared with a virtual machine.
TEST_F(DamageTest, AFolderWithoutSharedMemoryWorks) {
    sqlite3_vfs* disk = sqlite3_vfs_find(nullptr);
    // SQLite lets a program replace the system calls it uses, by name. It maps the index of the
    // log with mmap, so this imitates a folder where that is impossible. The plus sign turns the
    // lambda into a plain function pointer.
    const auto refuse = [](void*, size_t, int, int, int, off_t) { return MAP_FAILED; };
    disk->xSetSystemCall(disk, "mmap", reinterpret_cast<sqlite3_syscall_ptr>(+refuse));
    // The second round has to find what the first one stored, so the records really reach the disk
    // without shared memory.
    for (const int coins : {1, 2}) {
        Set("user/" + std::to_string(coins), coins);
        EXPECT_TRUE(Wait(records.MakeBackup()));
        LetGo();
        data_.Open();
        EXPECT_EQ(Get("user/1"), "1");
    }
    EXPECT_FALSE(HasNews());
    // A null pointer brings back the original call. The replacement applies to the whole process,
    // so later tests would otherwise run with it.
    disk->xSetSystemCall(disk, "mmap", nullptr);
}

TEST_F(DamageTest, AFolderHasAPlayerAsLongAsACopyIsLeft) {
    EXPECT_FALSE(RecordStore::HasPlayer(data_.Root()));
    Set("user/1", 1);
    // The second backup turns the first one into cloud.start_before.db. With the daily copy, that
    // makes the four files which are removed one by one below.
    for (int start = 0; start < 2; ++start) Wait(records.MakeBackup());
    Wait(records.MakeDailyBackup());
    LetGo();
    for (const char* file : {"cloud.db", "cloud.last_start.db", "cloud.midnight.db", "cloud.start_before.db"}) {
        EXPECT_TRUE(RecordStore::HasPlayer(data_.Root())) << file;
        ASSERT_TRUE(std::filesystem::remove(PathOf(file)));
    }
    EXPECT_FALSE(RecordStore::HasPlayer(data_.Root()));
    Write("analytics.log", "somebody has played here");
    // Captures both starts, so a count of 1 after the second means that it added no further error.
    engine::LogCapture log;
    for (int start = 0; start < 2; ++start) {
        data_.Open();
        EXPECT_TRUE(RecordStore::Check());
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 1) << "only the first start says that the progress is missing";
    }
}

TEST_F(DamageTest, TheNewestIntactCopyIsUsedAndDamagedFilesAreKept) {
    for (const int start : {1, 2}) {
        Set("user/1", start);
        Wait(records.MakeBackup());
    }
    Set("user/1", 3);
    Wait(records.MakeDailyBackup());
    Set("user/1", 4);
    LetGo();
    // From the newest to the oldest, with the values 4, 3, 2 and 1. If the first two are damaged,
    // the third must be used, and 4 - 2 gives its value 2.
    const std::string files[] = {"cloud.db", "cloud.midnight.db", "cloud.last_start.db", "cloud.start_before.db"};
    std::map<std::string, std::string> sound;
    for (const std::string& file : files) sound[file] = Read(file);
    for (size_t damaged = 0; damaged < std::size(files); ++damaged) {
        LetGo();
        for (const std::string& file : files) Write(file, sound[file]);
        for (size_t i = 0; i < damaged; ++i) Write(files[i], "wet");
        data_.Open();
        EXPECT_EQ(Get("user/1"), std::to_string(4 - damaged));
        // A new backup must not remove the damaged files either. For example, cloud.midnight.db is
        // kept as cloud.midnight.damaged.db.
        Wait(records.MakeBackup());
        for (size_t i = 0; i < damaged; ++i)
            EXPECT_EQ(Read(engine::Replace(files[i], ".db", ".damaged.db")), "wet") << files[i];
    }
}

TEST_F(DamageTest, ACopyMayBeReadOnlyAndAnUnreadableOneIsSkipped) {
    // A read-only daily copy is good enough and gives 2. One without any rights is passed over for
    // the older copy of the start, which gives 1.
    for (const auto& [rights, found] : {std::pair(0444, "2"), {0, "1"}}) {
        Set("user/1", 1);
        Wait(records.MakeBackup());
        Set("user/1", 2);
        Wait(records.MakeDailyBackup());
        LetGo();
        std::filesystem::remove(PathOf("cloud.db"));
        std::filesystem::permissions(PathOf("cloud.midnight.db"), std::filesystem::perms(rights));
        // The test may continue as another user below, who must be able to create the new database
        // in this folder.
        std::filesystem::permissions(data_.Root(), std::filesystem::perms(0777));
        data_.Open();
        const uid_t before = geteuid();
        if (before == 0) ASSERT_EQ(seteuid(65534), 0);  // root may read anything
        EXPECT_TRUE(RecordStore::Check());
        EXPECT_EQ(Get("user/1"), found);
        // Back to the former user before the next round; if the test doesn't run as root, this
        // changes nothing.
        ASSERT_EQ(seteuid(before), 0);
    }
}

TEST_F(DamageTest, IfTheDailyCopyHasAnInvalidRecordTheCopyOfTheStartIsUsed) {
    Set("user/1", 1);
    Wait(records.MakeBackup());
    Set("user/1", "of no use");
    Wait(records.MakeDailyBackup());
    // Each round marks the current records as damaged and starts again, which goes back by one
    // copy: first to the daily one with the same bad record, then to that of the start.
    for (const char* found : {R"("of no use")", "1"}) {
        Wait(records.MarkDamaged());
        data_.Open();
        EXPECT_EQ(Get("user/1"), found);
    }
}

TEST_F(DamageTest, AfterAnInvalidRecordEachCopyIsUsedOnlyOnce) {
    Set("user/1", 1);
    Wait(records.MakeBackup());
    Set("user/1", "of no use");
    Wait(records.MarkDamaged());
    // Once the records are marked, they must not replace the only good copy, from which the next
    // start gets its 1.
    EXPECT_FALSE(Wait(records.MakeBackup()));
    data_.Open();
    EXPECT_EQ(Get("user/1"), "1");
    EXPECT_TRUE(engine::PlayerData().Exists("cloud.damaged.db"))
        << "the damaged file is kept, so that it can still be rescued";

    Wait(records.MarkDamaged());  // the copy has an invalid record, too
    data_.Open();
    // The only copy is used up. An error is right here, since loading it again would lead back to
    // the same invalid record at each start.
    EXPECT_NE(Failure(records.Get("user/1")), "");
}

TEST_F(DamageTest, WithoutAnIntactCopyDamagedFilesAreKeptAndThePlayerCanStartOver) {
    LetGo();
    Write("cloud.db", "the newer one, damaged");
    data_.Open();
    // Tries to start and gives the files that the failure names, or an empty list if the start
    // succeeds.
    const auto files = [&]() -> std::vector<std::string> {
        try {
            Wait(records.Start());
        } catch (const DamagedRecords& damage) {
            return damage.files;
        }
        return {};
    };
    EXPECT_EQ(files(), std::vector{PathOf("cloud.db").string()});
    Write("cloud.last_start.db", "the older one, damaged");
    // A start that fails leaves the files where they are, so each attempt names the same two, the
    // newer one first.
    for (int attempt = 0; attempt < 3; ++attempt)
        EXPECT_EQ(files(), (std::vector{PathOf("cloud.db").string(), PathOf("cloud.last_start.db").string()}));
    EXPECT_EQ(Read("cloud.db"), "the newer one, damaged");
    EXPECT_EQ(Failure(Ads::Instance().Start()), "") << "a player who starts over also wants the short films";

    {
        const FullDisk disk(9000);  // there is room for only a part of the new file
        for (int attempt = 0; attempt < 2; ++attempt) {
            EXPECT_NE(Failure(records.BeginAnew()), "");
            EXPECT_NE(Failure(records.Get("user/1")), "");  // the rest of the game doesn't wait for the next attempt
        }
    }
    // Now there is room. The checks at the end show that the failed attempts cost neither of the
    // damaged files.
    Wait(records.BeginAnew());
    Set("user/1", 1);
    data_.Open();
    EXPECT_EQ(Get("user/1"), "1");
    EXPECT_EQ(Read("cloud.damaged.db"), "the newer one, damaged");
    EXPECT_EQ(Read("cloud.last_start.damaged.db"), "the older one, damaged");
}

// For example on a full disk. `false` would end the game.
TEST_F(DamageTest, ABackupThatCantBeWrittenDoesntEndTheGame) {
    Set("user/1", 1);
    // A folder in the place of the daily copy makes writing it fail, even for root. The copy of
    // the start has another name and isn't affected.
    std::filesystem::create_directory(PathOf("cloud.midnight.db"));
    engine::LogCapture log;
    EXPECT_TRUE(Wait(records.MakeBackup()));
    EXPECT_TRUE(Wait(records.MakeDailyBackup()));
    EXPECT_TRUE(
        log.Has("can't be backed up now, so the older backups are kept: " + PathOf("cloud.midnight.db").string()));
}

TEST_F(DamageTest, CachedFilesMakeRoomForRecordsBeforeAFullDiskIsReported) {
    Database full("full.db", "CREATE TABLE IF NOT EXISTS thing (name TEXT)");
    const auto write = [&] { full.Run("INSERT INTO thing VALUES (?)", {std::string(50'000, 'x')}); };
    // Imitates a full disk: with SQLite's default pages of 4096 bytes, a row of 50,000 bytes needs
    // about thirteen pages, and three are allowed.
    full.Run("PRAGMA max_page_count = 3");
    ASSERT_TRUE(engine::PlayerData().WriteCacheFile("copies/table", "can be had again"));
    EXPECT_THROW(write(), ServiceError);
    EXPECT_FALSE(engine::PlayerData().Exists("copies/table"));
    EXPECT_FALSE(engine::IsUnsaved()) << "the deleted file may have made enough room";
    // There is no cached file left to delete, so this time the failure is reported.
    EXPECT_THROW(write(), ServiceError);
    EXPECT_TRUE(engine::IsUnsaved());

    full.Run("PRAGMA max_page_count = 1000");
    Transaction change(full);
    write();
    change.Commit();
    EXPECT_FALSE(engine::IsUnsaved()) << "a successful write ends the report";
}

// While the game is running, the folder is deleted or moved, or its disk is unplugged.
TEST_F(DamageTest, ALostFolderIsCreatedAgainOrUsedAgainWhenItReturns) {
    // Next to the folder, so that moving it there and back is a mere change of name.
    const std::filesystem::path elsewhere = data_.Root().string() + ".elsewhere";
    Set("user/1", 1);
    std::filesystem::remove_all(data_.Root());
    EXPECT_NE(Failure(records.Set("user/1", 2)), "");
    EXPECT_EQ(engine::WhyUnsaved(), engine::FileProblem::Missing);
    EXPECT_FALSE(engine::PlayerData().Write("settings", "new"))
        << "a new folder with only this file would look like that of a new player";
    EXPECT_FALSE(std::filesystem::exists(data_.Root()));
    // This call creates the folder again with the records in memory. The 2 whose storing failed
    // isn't among them: user/1 is still 1 below.
    RecordStore::TryAgain();
    EXPECT_FALSE(engine::IsUnsaved());
    Set("user/2", 2);

    std::filesystem::rename(data_.Root(), elsewhere);
    EXPECT_NE(Failure(records.Set("user/3", 3)), "");
    std::filesystem::rename(elsewhere, data_.Root());
    // The same files have returned, so storing works again without TryAgain, and success ends the
    // report.
    Set("user/3", 3);
    EXPECT_FALSE(engine::IsUnsaved());
    data_.Open();
    EXPECT_EQ(Get("user"), R"({"1":1,"2":2,"3":3})");

    // An older copy of the folder comes back. Its records must not be mixed with those in memory.
    std::filesystem::copy(data_.Root(), elsewhere);
    Set("user/4", 4);
    std::filesystem::remove_all(data_.Root());
    std::filesystem::rename(elsewhere, data_.Root());
    // The folder that came back lacks user/4, which the game still has in memory. Even TryAgain
    // must refuse to go on; only opening the folder anew accepts its older records, without 4.
    EXPECT_NE(Failure(records.Set("user/5", 5)), "");
    RecordStore::TryAgain();
    EXPECT_TRUE(engine::IsUnsaved());
    EXPECT_NE(Failure(records.Set("user/5", 5)), "");
    data_.Open();
    EXPECT_EQ(Get("user"), R"({"1":1,"2":2,"3":3})");
}

// For example a file that was restored from a write-protected backup.
TEST_F(DamageTest, AReadOnlyFileIsReportedAtTheStart) {
    Set("user/1", 1);
    LetGo();
    // The folder itself stays writable for everybody, so that the file's own rights are the reason
    // for the failure.
    std::filesystem::permissions(data_.Root(), std::filesystem::perms(0777));
    std::filesystem::permissions(PathOf("cloud.db"), std::filesystem::perms(0444));
    data_.Open();
    const uid_t before = geteuid();
    if (before == 0) ASSERT_EQ(seteuid(65534), 0);  // root may write anything
    const engine::FileStatus status = RecordStore::Check();
    ASSERT_EQ(seteuid(before), 0);
    EXPECT_EQ(status.text, PathOf("cloud.db").string() + " can't be written: Permission denied");

    std::filesystem::permissions(PathOf("cloud.db"), std::filesystem::perms(0644));
    EXPECT_TRUE(RecordStore::Check());
    EXPECT_EQ(Get("user/1"), "1");
}

// SQLite takes a file with this header for a read-only one of a later version.
TEST_F(DamageTest, AHeaderThatForbidsWritingCountsAsDamage) {
    constexpr size_t kHowItIsWritten = 18;
    Set("user/1", 1);
    LetGo();
    std::string bytes = Read("cloud.db");
    std::filesystem::copy_file(PathOf("cloud.db"), PathOf("cloud.last_start.db"));
    // SQLite keeps the version for writing in this byte, which is 1 or 2 in the formats it knows.
    // The changed bit makes it 17 or 18.
    bytes[kHowItIsWritten] ^= 0x10;
    Write("cloud.db", bytes);
    data_.Open();
    EXPECT_EQ(Get("user/1"), "1");
    Set("user/2", 2);
    EXPECT_EQ(Get("user/2"), "2");
}

// Without the lock, another program that opens the file could delete the log that the game is still using.
TEST_F(DamageTest, MakingACopyKeepsTheFileLocked) {
    Set("user/1", 1);
    Wait(records.MakeBackup());
    // On Linux, closing any descriptor of a file drops all locks that the process has on it
    // through fcntl. A copy made by simply reading the file would lose them in this way.
    const std::string locks = [] {
        std::ifstream file("/proc/locks");
        return std::string(std::istreambuf_iterator<char>(file), {});
    }();
    struct stat info = {};
    ASSERT_EQ(stat(PathOf("cloud.db-shm").c_str(), &info), 0);
    // The list names a file by its device and inode. The colon and the space around the number
    // keep inode 123 from being found in 51234.
    EXPECT_NE(locks.find(':' + std::to_string(info.st_ino) + ' '), std::string::npos);
    ASSERT_EQ(stat(PathOf("cloud.db").c_str(), &info), 0);
    EXPECT_NE(locks.find(':' + std::to_string(info.st_ino) + ' '), std::string::npos);
}

}  // namespace
}  // namespace services
