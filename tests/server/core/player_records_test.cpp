/*
 * Checks how PlayerRecords loads, changes and writes a player's records. A test loads objects,
 * changes them in memory and calls PushData; then it compares what the store holds. Some tests
 * write to the store directly, behind the server's back, to find out which items a later push
 * touches. Others make the store fail for a while, or put damaged rows into it, to show that
 * trouble is never mistaken for missing data.
 */
#include "server/core/player_records.h"

#include "data/layer/data_layer.h"
#include "data/messages/player.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_message.h"
#include "server/server_test.h"
#include "services/injected_fault.h"

namespace game {

using engine::Async;
using engine::Loop::RunUntil;

namespace {

std::shared_ptr<UserMessage> Letter(const std::string& id) {
    auto message = std::make_shared<UserMessage>();
    message->ID = id;
    return message;
}

// Reads the count, waits three frames and only then writes the sum. The pause gives other
// transactions the chance to run in between, so an update would get lost if two of them could work
// on the same old count. The user's id is taken by value, as the coroutine needs it after each
// suspension.
Async<void> AddKeys(std::string user, int count) {
    const PlayerRecords player(user);
    const auto keys = co_await player.LoadData<UserKeyData>();
    const int before = keys->keys;
    co_await engine::Frames(3);
    keys->keys = before + count;
    co_await player.PushData();
}

}  // namespace

using PlayerRecordsTest = ServerTest;

TEST_F(PlayerRecordsTest, ChangesAreStoredTogetherAndSurviveARestart) {
    {
        const PlayerRecords player(user);
        EXPECT_EQ(Wait(player.FindData<UserKeyData>()), nullptr);
        const auto keys = Wait(player.LoadData<UserKeyData>());
        EXPECT_EQ(keys, Wait(player.LoadData<UserKeyData>())) << "both loads return the same object";
        keys->keys = 7;
        const auto inbox = Wait(player.LoadData<UserMessage>());
        inbox->Add(Letter("a"));
        inbox->Add(Letter("b"));
        // Changes stay in memory until PushData, so keys and letters reach the store together.
        EXPECT_TRUE(Stored("user_keys").is_null());
        Wait(player.PushData());
    }
    EXPECT_EQ(Stored("user_keys")["_keys"], 7);
    EXPECT_EQ(Stored("user_messages").size(), 2u);

    // After the restart the records have to come from the store, not from the objects used above.
    Restart();
    const PlayerRecords player(user);
    EXPECT_EQ(Wait(player.FindData<UserKeyData>())->keys, 7);
    EXPECT_EQ(Wait(player.LoadData<UserMessage>())->DataList.size(), 2u);
}

TEST_F(PlayerRecordsTest, ScreensAreNotNotifiedOfChangesToTheServersRecords) {
    struct KeyBar final : engine::Component, IDataObserver<UserKeyData> {
        int heard = 0;
        void HandlePropertyChange(const PropertyChangedEventArgs<UserKeyData>&) override { ++heard; }
    };
    auto* bar = engine::Object::Create("Keys")->Add<KeyBar>();
    DataLayer::Instance()->RegisterDataTypeObserver<UserKeyData>(bar);
    // Both the creation of a record and a later change to it must stay silent.
    for (int time = 0; time < 2; ++time) Wait(AddKeys(user, 3));  // creates the record, then changes it
    EXPECT_EQ(bar->heard, 0);
    // This object was made without PlayerRecords, so its change is announced. It also proves that
    // the observer was registered properly, and that the zero above means something.
    std::make_shared<UserKeyData>()->keys = 1;  // a record of the client
    EXPECT_EQ(bar->heard, 1);
}

TEST_F(PlayerRecordsTest, OnlyChangedItemsOfAListAreWritten) {
    const auto change_inbox = [&](auto change) {
        const PlayerRecords player(user);
        change(*Wait(player.LoadData<UserMessage>()));
        Wait(player.PushData());
    };
    change_inbox([](auto& inbox) {
        for (const char* id : {"a", "b", "c", "d"}) inbox.Add(Letter(id));
    });
    // The marks are put straight into the store, so the server's objects still have empty
    // subjects. Writing a letter replaces its mark with the empty subject, which shows afterwards
    // which letters were written.
    for (const char* id : {"a", "b", "c", "d"}) Store("user_messages", std::string(id) + "/_Subject", "marked");

    change_inbox([](auto& inbox) {
        // The list is a, b, c, d: letter b is changed in place, d is replaced by a new object, and
        // c is removed. The removal comes last because it moves d from index 3 to 2.
        inbox.DataList[1]->Read = true;
        inbox.DataList[3] = Letter("d");  // a different letter with the same key
        inbox.DataList[3]->Urgent = true;
        inbox.DataList.erase(inbox.DataList.begin() + 2);
    });
    const engine::Json stored = Stored("user_messages");
    EXPECT_EQ(stored.size(), 3u);
    EXPECT_EQ(stored["a"]["_Subject"], "marked") << "letter a hasn't changed, so it wasn't written";
    EXPECT_EQ(stored["b"]["_Subject"], "");
    EXPECT_EQ(stored["d"]["_Urgent"], true);

    Store("user_messages", "b/_Subject", "marked");
    // The first push has no changes and the second changes only letter a. If b still counted as
    // changed after its earlier write, either push would wipe out the new mark.
    change_inbox([](auto& inbox) {});
    change_inbox([](auto& inbox) { inbox.DataList[0]->Read = true; });
    EXPECT_EQ(Stored("user_messages")["b"]["_Subject"], "marked") << "letter b hasn't changed since the last write";
}

TEST_F(PlayerRecordsTest, ParallelTransactionsDoNotOverwriteEachOther) {
    // All three are started before any is awaited. If they overlapped, each would read 0 and the
    // last to write would leave 1, 10 or 100; one after the other they add up to 111.
    const auto one = AddKeys(user, 1), two = AddKeys(user, 10), three = AddKeys(user, 100);
    ASSERT_TRUE(RunUntil([&] { return one.IsDone() && two.IsDone() && three.IsDone(); }));
    EXPECT_EQ(Stored("user_keys")["_keys"], 111);
}

TEST_F(PlayerRecordsTest, UnreachableOrDamagedRecordsAreNotTakenForMissingOnes) {
    Store("user_keys", "_keys", 7);
    const PlayerRecords player(user);
    engine::Async<std::shared_ptr<UserKeyData>> keys;
    {
        // The store fails only until the end of this block. Meanwhile the load must stay pending:
        // a nullptr would look like a player without keys, and a later push could overwrite the 7.
        const services::InjectedFault trouble(services::RecordStore::Of("DEV"), {.failure = "closed for the night"});
        keys = player.FindData<UserKeyData>();
        engine::Loop::RunFrames(30);
        EXPECT_FALSE(keys.IsDone());
    }
    EXPECT_EQ(Wait(keys)->keys, 7);

    // An object in place of the level is damage that waiting can't cure, so this load throws
    // instead of trying again or starting with a new record.
    Store("user_data", "_lvl", engine::Json{{"what", "is this"}});
    EXPECT_THROW(Wait(player.LoadData<UserData>()), std::runtime_error) << "the level isn't a number";
}

TEST_F(PlayerRecordsTest, AnUnreadableRowStaysInTheCloudAndKeepsItsId) {
    Store("user_monster_collection", "0", {{"_mid", 0}, {"_tid", 1}, {"_lvl", 3}, {"_grd", 0}});
    // Unlike row 0, this row has no level, so it can't be turned into a creature.
    const engine::Json damaged = {{"_grd", 0}, {"_mid", 1}, {"_tid", 1}};
    Store("user_monster_collection", "1", damaged);
    engine::LogCapture log;
    const PlayerRecords player(user);
    const auto monsters = Wait(player.LoadData<MonsterInitData>());
    EXPECT_EQ(monsters->DataList.size(), 1u);
    EXPECT_TRUE(log.Has("MonsterInitData \"1\" can't be read"));

    auto newcomer = std::make_shared<MonsterInitData>();
    // Row 1 isn't in the loaded list, but its id is taken. Counting only the readable rows would
    // give 1, and the newcomer would replace the damaged row.
    newcomer->mid = Wait(player.NextID<MonsterInitData>());
    EXPECT_EQ(newcomer->mid, 2);
    monsters->Add(newcomer);
    Wait(player.PushData());
    EXPECT_EQ(Stored("user_monster_collection")["1"], damaged);
    EXPECT_EQ(Stored("user_monster_collection").size(), 3u);
}

TEST_F(PlayerRecordsTest, MessagesAreSentOnlyAfterTheChangesAreStored) {
    const PlayerRecords player(user);
    Wait(player.LoadData<UserKeyData>())->keys = 7;
    auto& told = Listen<MTutorialComplete>();
    // The message is handed over before the push, but has to wait for it: the client must not hear
    // of a success that the store doesn't have yet.
    player.Send(MTutorialComplete::SMsg());
    engine::Async<void> end;
    {
        const services::InjectedFault trouble(services::RecordStore::Of("DEV"), {.failure = "closed for the night"});
        end = player.PushData();
        engine::Loop::RunFrames(30);
        EXPECT_TRUE(told.Messages.empty());
    }
    Wait(end);
    EXPECT_EQ(told.Messages.size(), 1u);
    EXPECT_EQ(Stored("user_keys")["_keys"], 7);
}

}  // namespace game
