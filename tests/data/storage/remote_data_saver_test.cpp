/*
 * Tests how records are saved to and loaded from the online record store, as single values, row by
 * row or through listeners. The calls are asynchronous, so each is passed to Wait() before its
 * result is used. A missing record, a damaged one and a failed read must stay distinguishable,
 * because a caller that took a failure for "no data" could overwrite a player's progress.
 */
#include "data/storage/remote_data_saver.h"

#include <set>

#include "data/records/monster_init_data.h"
#include "data/records/user_key_data.h"
#include "online/cloud_test.h"
#include "services/injected_fault.h"

using namespace game;
using engine::Json;

class RemoteDataSaverTest : public CloudTest {
protected:
    // Uses the same number for the ID and the species, so a list of species shows which rows were
    // loaded.
    static Json Monster(int id) { return {{"_mid", id}, {"_tid", std::to_string(id)}, {"_lvl", 1}, {"_grd", 1}}; }
};

TEST_F(RemoteDataSaverTest, MissingRecordIsNullAndAFailedReadThrows) {
    EXPECT_EQ(Wait(Saver().LoadData<UserKeyData>()), nullptr);
    UserKeyData keys;
    keys.keys = 3;
    Wait(Saver().SaveData("UserKeyData", engine::ToJson(keys)));
    Restart();
    EXPECT_EQ(Wait(Saver().LoadData<UserKeyData>())->keys, 3);
    {
        // The fault lasts until the end of this block; the calls after it reach the store again.
        const services::InjectedFault closed(Records(), {.failure = "closed"});
        EXPECT_ANY_THROW(Wait(Saver().LoadData<UserKeyData>()));
        EXPECT_ANY_THROW(Wait(Saver().LoadDataList<MonsterInitData>()));
        EXPECT_ANY_THROW(Wait(Saver().ClearData("UserKeyData")));
    }
    // The third argument names the one field to write. It gets a text where a number is expected,
    // which makes the record unreadable.
    Wait(Saver().SaveData("UserKeyData", R"("many")", "_keys"));
    EXPECT_ANY_THROW(Wait(Saver().LoadData<UserKeyData>())) << "a damaged record must not seem to be missing";
    Wait(Saver().ClearData("UserKeyData"));
    EXPECT_EQ(Wait(Saver().LoadData<UserKeyData>()), nullptr);
}

// Otherwise one of two records would replace the other, and the player would notice it after a restart.
TEST_F(RemoteDataSaverTest, EachTypeHasAPlaceOfItsOwn) {
    std::set<std::string> places;
    // insert() reports false in `second` if an earlier type already has the same path.
    for (const std::string_view type : RemoteDataSaver::StoredTypes())
        EXPECT_TRUE(places.insert(RemoteDataSaver::PathOf(type)).second) << type;
}

TEST_F(RemoteDataSaverTest, ListIsSavedRowByRow) {
    EXPECT_TRUE(Wait(Saver().LoadDataList<MonsterInitData>()).DataList.empty());
    Wait(Saver().SaveListChanges("MonsterInitData", {{"1", Monster(1)}, {"2", Monster(2)}, {"10", Monster(10)}}));
    // Null deletes row 2, and rows that aren't named, such as 1 and 10, stay untouched.
    Wait(Saver().SaveListChanges("MonsterInitData", {{"2", nullptr}, {"DebugEntry", {{"_tid", "5"}}}}));
    // Unlike a damaged single record, a damaged row doesn't make the load throw: it is left out
    // and the other rows still arrive.
    Wait(Saver().SaveData("MonsterInitData", R"({"broken": true})", "3"));

    std::string species;
    for (const auto& monster : Wait(Saver().LoadDataList<MonsterInitData>()).DataList)
        species += std::to_string(monster->tid) + " ";
    EXPECT_EQ(species, "1 10 ");
    const std::string path = RemoteDataSaver::PathOf<MonsterInitData>();
    // The list dictionary leaves out DebugEntry, while the plain dictionary returns the rows as
    // stored.
    EXPECT_FALSE(Wait(Saver().LoadDataListDictionary(path))->contains("DebugEntry"));
    EXPECT_TRUE(Wait(Saver().LoadDataDictionary(path))->contains("DebugEntry"));
}

TEST_F(RemoteDataSaverTest, WritesSucceedWithoutEffectWhilePersistenceIsProhibited) {
    Wait(Saver().SaveData("UserKeyData", R"({"_keys": 3})"));
    OrvaneAccounts::ProhibitDataPersistance = true;
    // None of these four ways to write may throw or wait forever; the callers can't tell that
    // nothing was stored.
    Wait(Saver().SaveData("UserKeyData", R"({"_keys": 4})"));
    Wait(Saver().SaveListChanges("UserKeyData", {{"_keys", 5}}));
    Wait(Saver().SaveChanges({{RemoteDataSaver::PathOf("UserKeyData"), nullptr}}));
    Wait(Saver().ClearData("UserKeyData"));
    EXPECT_EQ(Stored("user_keys").dump(), R"({"_keys":3})");
    // The flag holds until the game is reloaded, which sets it back to false.
    engine::Loop::ResetForReload();
    EXPECT_FALSE(OrvaneAccounts::ProhibitDataPersistance);
}

TEST_F(RemoteDataSaverTest, SecondHandlerOfAListenerForTheSamePathIsIgnored) {
    std::string heard;
    const auto hear = [&](std::string handler) {
        // The handler's name is captured by value, since the parameter is gone when the listener
        // is called.
        return [&heard, handler](const std::string& key, const Json&) { heard += handler + key + " "; };
    };
    Saver().RegisterForDBAdditions<UserKeyData>("gifts", hear("a"));
    Saver().RegisterForDBAdditions<UserKeyData>("gifts", hear("b"));
    // Listeners are told apart by type and path together. The same path with another type is a
    // listener of its own, so "c" is heard but "b" isn't, and removing the first leaves "c" in
    // place.
    Saver().RegisterForDBAdditions<MonsterInitData>("gifts", hear("c"));
    Wait(Records().Set("gifts/1", 1));
    engine::Loop::RunFrames(2);
    EXPECT_EQ(heard, "a1 c1 ");
    Saver().UnregisterForDBAdditions<UserKeyData>("gifts");
    Wait(Records().Set("gifts/2", 1));
    engine::Loop::RunFrames(2);
    EXPECT_EQ(heard, "a1 c1 c2 ");
}
