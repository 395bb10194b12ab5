/*
 * Checks how a player's points for their house are counted, both in the player's own record and in
 * the cloud's total for the season. Points are stored with the player first and reported to the
 * cloud afterwards, so a part of them can be unreported when the game ends. The tests set the
 * clock, because the month selects the season's record, and add the houses to the content table
 * before they use them.
 */
#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "data/messages/events.h"
#include "data/records/user_data.h"
#include "engine/base/text.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "server/cloud/factions.h"
#include "server/factions/dev_server_faction.h"
#include "server/server_test.h"

namespace game {

using FactionTest = ServerTest;

TEST_F(FactionTest, TheSmallerHouseGetsMorePoints) {
    constexpr unsigned large = ContentFactionData::FactionAPID, small = ContentFactionData::FactionBPID;
    TimerManager::InternalManager::Instance()->CurrentTime = engine::DateTime::From(2021, 3, 5).TotalSeconds();
    auto& factions = ContentLayer::Instance()->AddTable<ContentFactionData>();
    factions.Add(large), factions.Add(small);
    // 50 members against 20 give the smaller house a factor of 50 / 20 = 2.5.
    Wait(Records().Set("factions/members", {{engine::ToText(small), 20}, {engine::ToText(large), 50}}));
    auto& updates = Listen<MFactionAddedUpdate>();
    auto& refusals = Listen<MDBAccessError>();

    // House 0 stands for a player without a house and gives neither an update nor an error, while
    // 7 isn't in the table and is refused. That makes three updates and one refusal.
    for (const unsigned faction : {large, small, small, 0u, 7u}) {
        const PlayerRecords player(user);
        Wait(player.LoadData<UserData>())->faction = faction;
        Wait(DevServerFaction::AddFactionReputation(player, 11));
        Wait(player.PushData());
    }
    // The updates don't arrive with the push but later, so the loop has to run until all three are
    // there.
    ASSERT_TRUE(engine::Loop::RunUntil([&] { return updates.Messages.size() == 3; }));
    EXPECT_EQ(updates.Messages[0].Amount, 11);
    // 11 * 2.5 = 27.5, and the fraction is dropped.
    EXPECT_EQ(updates.Messages[1].Amount, 27) << "2.5 times as much, as the other house has 2.5 times as many members";
    EXPECT_EQ(Stored("user_data")["_fta"], 11 + 27 + 27);
    EXPECT_EQ(Stored("user_data")["_fpbs"][0]["_PointsAdded"], 11 + 27 + 27);
    // The cloud counts each house separately, so the 11 points for the large one are missing here,
    // whereas the player's own total includes them.
    EXPECT_EQ(Wait(Records().Get("factions/seasons/2021March/" + engine::ToText(small))), 27 + 27);
    ASSERT_EQ(refusals.Messages.size(), 1u) << "there is no house 7";
    EXPECT_EQ(refusals.Messages[0].Error, ErrorType::FactionInvalidFaction);
}

TEST_F(FactionTest, UnreportedPointsArriveOnceAfterTheNextStart) {
    constexpr unsigned faction = ContentFactionData::FactionAPID;
    TimerManager::InternalManager::Instance()->CurrentTime = engine::DateTime::From(2021, 3, 5).TotalSeconds();
    ContentLayer::Instance()->AddTable<ContentFactionData>().Add(faction);
    const auto points = [&] { return Wait(Records().Get("factions/seasons/2021March/" + engine::ToText(faction))); };
    const auto unreported = [&] { return Stored("user_data")["_fpbs"][0]["_PointsUnreported"]; };
    auto& updates = Listen<MFactionAddedUpdate>();
    {
        const PlayerRecords player(user);
        Wait(player.LoadData<UserData>())->faction = faction;
        Wait(DevServerFaction::AddFactionReputation(player, 11));
        Wait(player.PushData());
    }
    ASSERT_TRUE(engine::Loop::RunUntil([&] { return updates.Messages.size() == 1; }));
    EXPECT_EQ(unreported(), 0);

    // The game was killed before the cloud's reply arrived: first the cloud already has the points, then it doesn't.
    for (const auto& [added, expected] : {std::pair(11, 11), {20, 20}}) {
        const PlayerRecords player(user);
        auto& season = *Wait(player.LoadData<UserData>())->FactionPointsBySeason.front();
        // The cloud holds 11 points. In the first round the player's total is 11 as well, so the 9
        // have arrived and must not be added again. In the second the total is 20, and 11 + 9 = 20
        // shows that they are still missing.
        season.PointsAdded = added, season.PointsUnreported = 9;
        // The state has to be stored first, because ReportWhatIsLeft gets only the user's id and
        // not these records.
        Wait(player.PushData());
        Wait(DevServerFaction::ReportWhatIsLeft(user));
        EXPECT_EQ(points(), expected);
        EXPECT_EQ(unreported(), 0);
    }
}

TEST_F(FactionTest, AnInvalidCountInTheCloudIsReplaced) {
    // UpdateFactions takes no date, so the clock has to point to the month whose records are
    // damaged below.
    const engine::DateTime day = engine::DateTime::From(2027, 3, 5);
    TimerManager::InternalManager::Instance()->CurrentTime = day.TotalSeconds();
    const std::string faction = engine::ToText(ContentFactionData::FactionAPID);
    for (const char* record : {"members", "seasons/2027March", "others/2027March"})
        Wait(Records().Set(std::string("factions/") + record + "/" + faction, "many"));
    Wait(cloud::UpdateFactions());
    // The text "many" is treated like a missing count: the season starts again with the points of
    // the other players for that day.
    EXPECT_EQ(Wait(Records().Get("factions/seasons/2027March/" + faction)),
              cloud::PointsOfOthers(ContentFactionData::FactionAPID, day));
}

}  // namespace game
