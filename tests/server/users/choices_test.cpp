// Tests of the player's choices and settings, of gifts that are given only once, and of the times of offers.
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/layer/data_layer.h"
#include "data/messages/battles.h"
#include "data/messages/first_run.h"
#include "data/messages/player.h"
#include "data/messages/shop.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "server/server_test.h"

namespace game {

class ChoicesTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        // A fixed clock lets the tests compare stored times exactly.
        TimerManager::InternalManager::Instance()->CurrentTime = 1000;
        auto& species = ContentLayer::Instance()->AddTable<ContentMonsterData>();
        // Holds the creatures that the tests can meet: 13, which a new player owns, and the
        // starters.
        for (const unsigned pid : {0u, 1u, 2u, 13u}) species.Add(pid);
        // The configuration is global and one test puts a gift into it, so it is replaced both
        // before and after each test.
        Global::CConfig = std::make_shared<ClientConfig>();
        // The first request for the user's data creates the records that the tests then change.
        Ask<MUserData>({});
    }
    void TearDown() override {
        Global::CConfig = std::make_shared<ClientConfig>();
        ServerTest::TearDown();
    }
};

TEST_F(ChoicesTest, TheStarterReplacesTheCollectionUntilTheFirstTutorialIsComplete) {
    MonsterUpgradeDataTable::Instance()->ConfigData.MonsterShinyBoostByRarity[ContentRarity::Common] = 0.25f;
    auto reply = Ask<MMonsterSelection>({.MonsterIndex = 0});
    // The new player's only creature is taken away, so the starter becomes number 0 in the
    // collection.
    EXPECT_EQ(reply.MonsterPIDsRemoved, std::vector<unsigned>{13});
    EXPECT_EQ(reply.StarterPID, 2);
    // Teams hold positions in the collection and not species. The 0 is therefore the starter of
    // species 2, and -1 is an empty place.
    EXPECT_EQ(reply.Team, "0,-1,-1|-1,-1,-1|-1,-1,-1");
    const engine::Json monsters = Stored("user_monster_collection");
    ASSERT_EQ(monsters.size(), 1u);
    EXPECT_EQ(monsters["0"]["_tid"], "2");
    EXPECT_EQ(monsters["0"]["_plus"], true);
    EXPECT_EQ(monsters["0"]["_locked"], true);
    // The boost comes from the table entry set above. 0.25 has an exact binary form, so comparing
    // for equality works.
    EXPECT_EQ(monsters["0"]["_bst"], 0.25f);
    EXPECT_EQ(Stored("user_data")["_monster_count"], 1);

    // Index 5 isn't refused but gives species 0. The last check relies on this, because species 0
    // must still be there after the refused choice.
    EXPECT_EQ(Ask<MMonsterSelection>({.MonsterIndex = 5}).StarterPID, 0) << "the player can still change the choice";
    Ask<MTutorialComplete>({.TutorialIndex = 0});
    reply = Ask<MMonsterSelection>({.MonsterIndex = 1});
    EXPECT_EQ(reply.StarterPID, 0) << "the choice is final after the first tutorial";
    EXPECT_TRUE(reply.MonstersRemoved.empty() && reply.StartingMonsters.RewardMetaData.empty());
    EXPECT_EQ(Stored("user_monster_collection")["0"]["_tid"], "0");
}

TEST_F(ChoicesTest, GenderAndHouseAreStored) {
    EXPECT_EQ(Ask<MUserSelection>({.GenderIndex = 0}).Gender, Gender::Female);
    EXPECT_EQ(Ask<MUserSelection>({.GenderIndex = 1}).Gender, Gender::Male);
    // An index other than 0 or 1 isn't refused either, but gives the invalid gender.
    EXPECT_EQ(Ask<MUserSelection>({.GenderIndex = 2}).Gender, Gender::Invalid);
    EXPECT_EQ(Ask<MFactionSelection>({.FactionIndex = 7}).FactionPID, 1126841000u);
    // This id is larger than a signed 32-bit integer can hold, so it has to stay unsigned all the
    // way into the record.
    EXPECT_EQ(Ask<MFactionSelection>({.FactionIndex = 0}).FactionPID, 3659754258u);
    EXPECT_EQ(Stored("user_data")["_faction"], 3659754258u);
}

TEST_F(ChoicesTest, TeamsDifficultyAndOtherSettingsAreStored) {
    Tell<MTeamUpdate>({.Teams = "0,1,-1|2,-1,-1"});
    EXPECT_EQ(Stored("user_data")["_teams"], "0,1,-1|2,-1,-1");
    // Tiers outside the known range are stored as 0. The second {1, 1} is needed because the tier
    // is already 0 after 3, and without it nobody could see whether -1 was stored at all.
    for (const auto& [asked, kept] : {std::pair(1, 1), {2, 2}, {3, 0}, {1, 1}, {-1, 0}}) {
        Tell<MUserBattleTier>({.BattleTier = asked});
        EXPECT_EQ(Stored("user_data")["_battle_tier"], kept) << asked;
    }
    // The value must arrive in two places: the client's own data, which has to exist for that, and
    // the stored record, which joins key and value with a "|".
    DataLayer::Instance()->UserGameData = std::make_shared<UserData>();
    Ask<MWriteGenericUserData>({.Key = "seen", .Value = "yes"});
    EXPECT_EQ(*DataLayer::Instance()->UserGameData->GenericDataValues.Find("seen"), "yes");
    EXPECT_EQ(Stored("user_data")["_genericDataValues"].dump(), R"(["seen|yes"])");
}

TEST_F(ChoicesTest, TheGiftForAllowingNotificationsIsGivenOnce) {
    EXPECT_FALSE(Ask<MUserPushNotificationStashReward>({}).Success) << "the content has no such gift";
    Global::CConfig->PushNotificationReward = "SoftCurrency,5|HardCurrency,2";
    EXPECT_TRUE(Ask<MUserPushNotificationStashReward>({}).Success);
    // Each part of the gift becomes a pending reward of its own. The purse stays at 0 coins, as
    // the last line checks, because the gift waits there instead of being paid out.
    EXPECT_EQ(Stored("user_pending_rewards").size(), 2u);
    EXPECT_FALSE(Ask<MUserPushNotificationStashReward>({}).Success);
    EXPECT_TRUE(Ask<MUserPushNotificationReward>({}).Rewards.empty());
    EXPECT_EQ(Stored("user_currency")["_SoftCurrency"], 0);
}

TEST_F(ChoicesTest, CountersAndTheTimesOfOffersAreStored) {
    using enum PAUConversionCondition;
    Send<MPAUUpdate>({.Condition = PlayForXSessions, .Value = 1});
    Send<MPAUUpdate>({.Condition = CompletedBattle, .Value = 7});
    // The value replaces the old one and isn't added to it: 1 and then 2 gives 2. The other
    // counter, sent just before, must survive.
    Tell<MPAUUpdate>({.Condition = PlayForXSessions, .Value = 2});
    const engine::Json counters = Stored("user_pau_conversion");
    EXPECT_EQ(counters["PlayForXSessions"]["_Value"], 2);
    EXPECT_EQ(counters["CompletedBattle"]["_Value"], 7);

    Tell<MPAUSetUnsetSeenTime>({.PAUPID = 4});
    TimerManager::InternalManager::Instance()->CurrentTime = 2000;
    // Seeing the offer twice lists it only once. Its first time stays 1000, although the clock now
    // says 2000, and only the time of the last offer moves on.
    for (int time = 0; time < 2; ++time) Tell<MPAUSeen>({.PAUPID = 4});
    const engine::Json purse = Stored("user_currency");
    EXPECT_EQ(purse["ConversionOffersSeen"].dump(), "[4]");
    EXPECT_EQ(purse["_ConversionOffersSeenTime"][0]["Time"], 1000);
    EXPECT_EQ(purse["_LastConversionOffer"], 2000);
}

}  // namespace game
