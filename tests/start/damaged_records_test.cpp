// An unreadable or senseless value in the player's records never keeps the player out of the game.

#include <nlohmann/json.hpp>

#include "data/layer/data_layer.h"
#include "devtools/background_work.h"
#include "engine/core/clock.h"
#include "engine/platform/files.h"
#include "game_test.h"
#include "online/orvane_accounts.h"
#include "services/local/database.h"
#include "services/local/records_file.h"
#include "services/record_store.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"

namespace game {
namespace {

class DamagedRecordsTest : public GameTest {
protected:
    static services::RecordStore& Records() { return services::RecordStore::Of("DEV"); }
    static bool HasStarted() {
        return GameBaseLoader::Instance()->Loaded && DataLayer::Instance()->PlayerMonsterInitData.Count() > 0;
    }
    static bool IsToldToStartAgain() {
        const engine::Object* messages = engine::Object::Find("(singleton) ServerConnector");
        const engine::Object* end = messages ? messages->Child("End") : nullptr;
        return end && end->ActiveSelf();
    }
    // Restarts the game. Returns false if it asks the player to start it once more.
    static bool StartAgain() {
        engine::Loop::Restart();
        const std::filesystem::path folder = engine::PlayerData().Root();
        engine::ClosePlayerData();
        services::records_file::Open();  // closes the file with the player's records
        EXPECT_TRUE(engine::OpenPlayerData(folder));
        EXPECT_TRUE(Kernel::Boot());
        EXPECT_TRUE(RunUntil([] { return HasStarted() || IsToldToStartAgain(); }));
        if (HasStarted()) engine::Loop::RunFrames(200);  // until there is a backup of these records
        return HasStarted();
    }
};

TEST_F(DamagedRecordsTest, DamagedValuesAreToleratedOrTheLastBackupIsRestored) {
    player = TestPlayer::Experienced();
    StartGame();
    ASSERT_TRUE(StartAgain());  // now there is a backup
    const std::string me = OrvaneAccounts::UserID();
    const std::pair<std::string, engine::Json> damages[] = {
        {"user_keys/" + me + "/_keys", "many"},
        {"user_pvp_data/" + me + "/_trophies", "many"},
        {"user_season_leaderboard_rank_data/" + me + "/SeasonIndex", "the last"},
        {"factions/members/1126841000", "all"},
        {"user_monster_collection/" + me + "/0/_grd", 99},
    };
    for (const auto& [path, value] : damages) {
        SCOPED_TRACE(path);
        const engine::Async<void> written = Records().Set(path, value);
        ASSERT_TRUE(RunUntil([&] { return written.IsDone(); }));
        const double before = engine::Clock::RealNow();
        if (StartAgain()) continue;
        EXPECT_LT(engine::Clock::RealNow() - before, 10) << "the game mustn't keep trying to read the damaged record";
        EXPECT_TRUE(StartAgain());
    }
}

// The game stays open for days, and on the third day the disk damages a record.
TEST_F(DamagedRecordsTest, ADamagedRecordCostsAtMostOneDay) {
    player = TestPlayer::Experienced();
    StartGame();
    ASSERT_TRUE(StartAgain());
    const auto write = [](int day) {
        const engine::Async<void> written = Records().Set("day", day);
        ASSERT_TRUE(RunUntil([&] { return written.IsDone(); }));
    };
    const auto await_midnight = [](int day) {
        IdleUntil(kTestStartTime.Date().AddDays(day));
        engine::Loop::RunFrames(150);
    };
    for (const int day : {1, 2}) {
        write(day);
        await_midnight(day);
        EXPECT_FALSE(IsToldToStartAgain());
    }
    write(3);
    services::Database("cloud.db", "").Run("UPDATE leaf SET value = '4' WHERE path = 'records/DEV/day/'");
    await_midnight(3);
    EXPECT_TRUE(IsToldToStartAgain()) << "the player must stop here, or would lose all later progress, too";

    ASSERT_TRUE(StartAgain());
    const auto day = Records().Get("day");
    ASSERT_TRUE(RunUntil([&] { return day.IsDone(); }));
    EXPECT_EQ(*day.Result(), 2);
}

}  // namespace
}  // namespace game
