/*
 * Loads player saves from JSON, changes them through the record's methods, and checks the values,
 * the written text and the change notifications. An observer gathers the names of changed
 * properties until Heard returns and empties its list, so the order of changes and checks matters.
 * Teams exist both as the text in teams and parsed in UserTeamData, and several tests check when
 * one is brought in line with the other.
 */
#include "data/records/user_data.h"

#include "content/tables/player_effects_data_table.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/battles.h"
#include "data/records/record_test.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

using namespace game;

namespace {

// Plays the server for MTeamUpdate and keeps the teams of the latest request. Tests read them
// right after SerializeTeams(true), so the message must be handled before that call returns.
struct TeamServer final : ListenerHandlerComponent<IMessageHandler<MTeamUpdate, MsgSender::Client>> {
    engine::Routine Handle(MTeamUpdate::CMsg request) override {
        teams = request.Teams;
        co_return;
    }
    std::string teams;
};

// The complete save of a player in the second chapter.
const std::string kSave =
    R"({"_uid":0,"_monster_count":12,"_egg_count":1,"_starter_pid":2,"_gender":1,"_faction":3659754258,)"
    R"("_teams":"0,4,-1|-1,-1,-1|-1,-1,-1","_active_team":1,"_saveCreationTime":1650000000000.0,)"
    R"("_launchTimes":[63800000000.5,63800086400.0],"_xp":40,"_rxp":120,"_lvl":7,"_keys":0,"_key_l":5,"_lsrt":0,)"
    R"("_cci":1,"_csci":2,"_csb":33,"_save":20,"_p_save":19,"_battle_tier":7,)"
    R"("_battleProgressT1Data":[7,-2147483648],"_medalQualityT1Data":[6,0],"_starlessT1Data":[4,0],)"
    R"("_battleProgressT2Data":[1],"_medalQualityT2Data":[0],"_starlessT2Data":[0],)"
    R"("_battleProgressT3Data":[],"_medalQualityT3Data":[],"_starlessT3Data":[],)"
    R"("_sidePathProgressT1Data":[0],"_sidePathmedalT1Data":[2],"_sideStarlessT1Data":[0],)"
    R"("_sidePathProgressT2Data":[],"_sidePathmedalT2Data":[],"_sideStarlessT2Data":[],)"
    R"("_sidePathProgressT3Data":[],"_sidePathmedalT3Data":[],"_sideStarlessT3Data":[],)"
    R"("_tutorialProgressData":[5],"_challengeProgressData":[1,1],"_encyclopediaSeenData":[15],)"
    R"("_encyclopediaOwnedData":[3],"_encyclopediaOwnedPlusData":[1],"_is_pu":0,"_founder":1,)"
    R"("_persistentEffects":[{"_EffectName":"shield","_Value":0.1,"_ExpiryTime":0.0}],)"
    R"("_claimedDevMessages":["spring"],"_claimedDevPendingRewards":[],"_fta":250,)"
    R"("_fpbs":[{"_Season":"s4","_PointsAdded":250,"_RewardsClaimed":false,"_PointsUnreported":0}],)"
    R"("_cohort_data":[{"_CohortName":"shop","_CohortValue":"b"}],"_CompletedDrafts":[4000000000],)"
    R"("_DraftCompleteTimes":[{"PID":4000000000,"Time":63800000000.0}],)"
    R"("_calendar_data":{"_LoginsClaimed":3,"_CompletedCalendars":[12],"_ActiveCalendars":[)"
    R"({"_PID":13,"_ActivationTime":63800000000.0,"_ClaimedDays":[131],"_PreviousClaimTime":63799920000.0}]},)"
    R"("_seasonal_event_data":{"_ActiveSeasonalEvent":9,"_CurrentBoosts":1,"_CompletedSeasonEvents":[8]},)"
    R"("_equippedConsumables":[77],"_monsterTokensProgression":{"_monsterTokenProgressionT1":"12=3;15=1;",)"
    R"("_monsterTokenProgressionT2":"","_monsterTokenProgressionT3":""},)"
    R"("_genericDataValues":["rated|no","news|a|b","empty|"]})";

using UserDataTest = RecordTest;

}  // namespace

TEST_F(UserDataTest, StoredSaveIsWrittenAsItWasRead) {
    const auto user = RecordFromJson<UserData>(kSave);
    ASSERT_TRUE(user);
    EXPECT_EQ(engine::ToJson(*user), kSave);
    EXPECT_EQ(engine::ToJson(*user->Clone()), kSave);

    EXPECT_TRUE(user->founder);
    EXPECT_EQ(user->CurrentBattleTier(), BattleTier::Normal);  // there is no difficulty 7
    EXPECT_EQ(user->UserTeamData.CurrentTeamIndex, 1);
    EXPECT_EQ(user->UserTeamData.Teams[0].Members, (std::vector{0, 4, -1}));
    EXPECT_EQ(user->CalendarData->ActiveCalendars[0]->ClaimedDays, std::vector{131});
    EXPECT_EQ(user->MonsterTokensProgression->GetMonsterTokenCount(BattleTier::Normal, 12), 3);
    EXPECT_EQ(*user->GenericDataValues.Find("news"), "a|b");
    // In the story, battles 0 and 63 have a bronze medal, battle 1 has gold, and battle 2 gives no medal. There is one
    // more bronze medal at the next difficulty, and a silver one on a side path.
    EXPECT_EQ(user->medals(), 3 * 1 + 2 * 1 + 3 * 1);
}

TEST_F(UserDataTest, NewSaveHasDefaults) {
    UserData user;
    EXPECT_EQ(user.starter_pid, -1);
    EXPECT_FALSE(user.IsTutorialComplete(0));
    const std::string text = engine::ToJson(user);
    EXPECT_TRUE(text.starts_with(R"({"_uid":0,"_monster_count":0,"_egg_count":0,"_starter_pid":-1,"_gender":0,)"));
    EXPECT_NE(text.find(R"("_key_l":5,)"), text.npos);
    EXPECT_NE(text.find(R"("_tutorialProgressData":[],)"), text.npos);
    EXPECT_NE(text.find(R"("_seasonal_event_data":{"_ActiveSeasonalEvent":0,)"), text.npos);
}

// Missing teams are added as -1,-1,-1 and those after the third are dropped, but a short team such
// as 1 isn't filled up to three members. In 3,x,,4| the x and the empty member are skipped, which
// leaves 3,4 and two empty teams.
TEST_F(UserDataTest, LoadedSaveAlwaysHasThreeTeams) {
    const struct {
        std::string stored, loaded;
    } cases[] = {
        {"", "0,-1,-1|-1,-1,-1|-1,-1,-1"},
        {"5,6,7", "5,6,7|-1,-1,-1|-1,-1,-1"},
        {"1|2|3", "1|2|3"},
        {"1|2|3|4|5", "1|2|3"},
        {"3,x,,4|", "3,4|-1,-1,-1|-1,-1,-1"},
    };
    for (const auto& [stored, loaded] : cases) {
        const auto user = RecordFromJson<UserData>(R"({"_teams":")" + stored + "\"}");
        EXPECT_EQ(*user->teams, loaded);
        EXPECT_EQ(user->UserTeamData.Teams.size(), 3u);
    }
}

TEST_F(UserDataTest, ChangedTeamIsStoredAndSentToTheServer) {
    const auto user = RecordFromJson<UserData>(kSave);
    auto* observer = Observe(*user);
    auto* server = engine::Object::Create("Server")->Add<TeamServer>();
    user->active_team = 2;
    EXPECT_EQ(user->UserTeamData.CurrentTeamIndex, 2);
    EXPECT_EQ(observer->Heard(), "active_team ");

    // Editing the parsed teams tells nobody. SerializeTeams(false) stays silent too, while true
    // updates the text, reports it and sends it.
    user->UserTeamData.Teams[0].Members[2] = 8;
    user->SerializeTeams(false);
    EXPECT_EQ(observer->Heard() + server->teams, "");
    user->SerializeTeams(true);
    EXPECT_EQ(observer->Heard(), "teams ");
    EXPECT_EQ(*user->teams, "0,4,8|-1,-1,-1|-1,-1,-1");
    EXPECT_EQ(server->teams, *user->teams);

    // FromTeamString keeps just the teams it is given, without the filling up to three that
    // loading does.
    user->FromTeamString("1,2");
    EXPECT_EQ(user->UserTeamData.Teams.size(), 1u);
    EXPECT_EQ(observer->Heard(), "");
}

TEST_F(UserDataTest, ObserversMayCopyTheRecordWhileItsTeamsChange) {
    const auto user = RecordFromJson<UserData>(kSave);
    std::shared_ptr<UserData> copy;
    // This runs during the assignment to teams below, while the parsed list is still empty. A
    // Clone that rebuilt the text from that list would lose the new teams, so both the record and
    // the copy are checked.
    Observe(*user)->then = [&] { copy = user->Clone(); };
    const std::string teams = "1,2,3|4,5,6|-1,-1,-1";
    user->UserTeamData.Teams.clear();
    user->teams = teams;
    user->DeserializeTeams();
    EXPECT_EQ(*user->teams, teams);
    EXPECT_EQ(*copy->teams, teams);
}

TEST_F(UserDataTest, MedalsNeverGoDown) {
    UserData user;
    auto* observer = Observe(user);
    // Setting progress recounts the medals, and each count also reports medals, which is computed
    // from it. These names are heard even if no medal has changed.
    const std::string counts = "BronzeMedals medals SilverMedals medals GoldMedals medals ";
    // With false as the third argument the battle is on a side path, where 1003 uses bit 3. Hard
    // selects the T2 array.
    user.SetBattleProgressBit(1003, BattleTier::Hard, false, MedalQuality::Silver);
    EXPECT_EQ(observer->Heard(), "SidePathProgressT2 " + counts);
    EXPECT_EQ(user.LastBattleBitSet, 3);
    EXPECT_EQ(user.SidePathProgressT2.GetHighestMedalQuality(3), MedalQuality::Silver);

    // The short number 3 means the same side path battle. Its silver is better than bronze, so the
    // array is neither changed nor reported.
    user.SetBattleProgressBit(3, BattleTier::Hard, false, MedalQuality::Bronze);
    EXPECT_EQ(observer->Heard(), counts);
    EXPECT_EQ(user.LastBattlePreviousMedal, MedalQuality::Silver);
    EXPECT_EQ(user.GetBattleMedalEarned(1003, BattleTier::Hard, false), MedalQuality::Silver);
    EXPECT_TRUE(user.GetBattleProgressBit(1003, BattleTier::Hard, false));
    EXPECT_FALSE(user.GetBattleProgressBit(1003, BattleTier::Hard, true));

    // There is no array for this tier, so the gold isn't counted and medals() stays at 2 for the
    // one silver. LastBattleBitSet moves on all the same.
    user.SetBattleProgressBit(5, BattleTier(3), true, MedalQuality::Gold);
    EXPECT_EQ(user.LastBattlePreviousMedal, MedalQuality::Incomplete);
    EXPECT_EQ(user.LastBattleBitSet, 5);
    EXPECT_EQ(user.medals(), 2);

    user.SetCurrentBattleTier(BattleTier::Extreme);
    user.SetCurrentBattleTier(BattleTier(3));
    // The counts come from the call with the unknown tier above. The second tier set here is
    // invalid and ignored, so CurrentBattleTier is heard once.
    EXPECT_EQ(observer->Heard(), counts + "CurrentBattleTier ");
    EXPECT_EQ(user.CurrentBattleTier(), BattleTier::Extreme);
}

TEST_F(UserDataTest, SetsOfFlagsGrowAsNeeded) {
    const auto user = RecordFromJson<UserData>(R"({"_tutorialProgressData":[5]})");
    auto* observer = Observe(*user);
    EXPECT_TRUE(user->IsTutorialComplete(2));
    EXPECT_FALSE(user->IsTutorialComplete(1000));
    user->SetTutorialComplete(40);
    user->SetTutorialIncomplete(0);
    // Clearing flag 0 turns 5 into 4. Flag 40 is bit 8 of a second number, which is added with the
    // value 256.
    EXPECT_NE(engine::ToJson(*user).find(R"("_tutorialProgressData":[4,256])"), std::string::npos);
    user->SetMonsterOwned(3, true);
    EXPECT_TRUE(user->encyclopediaSeen->GetBit(3) && user->encyclopediaOwnedPlus->GetBit(3));
    user->SetMonsterSeen(4);
    user->SetChallengeComplete(1);
    EXPECT_EQ(observer->Heard(),
              "tutorialProgress tutorialProgress encyclopediaOwned encyclopediaSeen challengeProgress ");
}

TEST_F(UserDataTest, MedalIsStoredAsThreeBits) {
    TierProgressArray tier;
    tier.SetBattleMedal(7, MedalQuality::CompletedStarless);
    tier.SetBattleMedal(7, MedalQuality::Silver);
    EXPECT_EQ(tier.GetHighestMedalQuality(7), MedalQuality::Silver);
    tier.SetBattleMedal(7, MedalQuality(9));  // no such medal: changes nothing
    tier.SetBattleMedal(1, MedalQuality::Bronze);
    tier.SetBattleMedal(2, MedalQuality::CompletedStarless);
    // GetMedalCount adds to the numbers it is given, so a caller can total several arrays. Bronze
    // starts at 1 and battle 1 makes it 2; battle 7 adds a silver and the starless battle 2
    // nothing.
    int bronze = 1, silver = 0, gold = 0;
    tier.GetMedalCount(bronze, silver, gold);
    EXPECT_EQ(bronze * 100 + silver * 10 + gold, 210);
    // A silver medal has no progress bit, so the search for the highest battle must include the
    // quality bits.
    tier.TierQuality.SetBit(40);
    EXPECT_EQ(tier.GetHighestSetBit(), 40);
    tier.UpgradeAllToGold();
    EXPECT_EQ(tier.GetHighestMedalQuality(2), MedalQuality::Gold);
    EXPECT_EQ(tier.GetHighestMedalQuality(3), MedalQuality::Incomplete);
    EXPECT_EQ(TierProgressArray().GetHighestSetBit(), -1);
}

TEST_F(UserDataTest, GenericValuesCanContainBars) {
    UserData user;
    EXPECT_TRUE(user.GenericDataValues.Set("note", "a|b|"));
    EXPECT_TRUE(user.GenericDataValues.Set("nothing", ""));
    engine::LogCapture log;
    // Entries are stored as key|value and split at the first bar. With the key a|b, the entry
    // would come back as key a and value b|lost, so such keys are refused.
    EXPECT_FALSE(user.GenericDataValues.Set("a|b", "lost"));
    EXPECT_FALSE(user.GenericDataValues.Set("", "lost"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
    const auto copy = user.Clone();
    EXPECT_EQ(*copy->GenericDataValues.Find("note"), "a|b|");
    EXPECT_EQ(*copy->GenericDataValues.Find("nothing"), "");
}

TEST_F(UserDataTest, NewEffectReplacesTheOldOneAccordingToItsRule) {
    using enum PlayerEffect::EffectMultipleResolution;
    SetTime(1000);
    const auto type = PlayerEffect::EffectType::Battle_Shield;
    PlayerEffectsDataTable* table = PlayerEffectsDataTable::Instance();
    table->IsLoaded = true;
    // The table row supplies the Scope, which the effects added below leave out.
    table->PlayerEffects["shield"] = {.Name = "shield", .Type = type, .Scope = PlayerEffect::EffectScope::Battle};
    const auto add = [&](UserData& user, float value, PlayerEffect::EffectMultipleResolution rule,
                         double duration = 0) {
        user.AddEffect({.Name = "shield", .Value = value, .Duration = duration, .Type = type, .Resolution = rule});
        std::string values;
        for (const auto& effect : user.GetEffectList(PlayerEffect::EffectPersistence::Temporary))
            values += engine::ToText(*effect->Value) + " ";
        return values;
    };
    UserData user;
    EXPECT_EQ(add(user, 3, ReplaceIfGreater), "3 ");
    EXPECT_EQ(add(user, 2, ReplaceIfGreater), "3 ");
    EXPECT_EQ(add(user, 4, ReplaceIfGreater), "4 ");
    EXPECT_EQ(add(user, 4, ReplaceIfLesser), "4 ");
    EXPECT_EQ(add(user, 4, ReplaceIfLesserOrEqual), "4 ");
    EXPECT_EQ(add(user, 1, Stack), "4 1 ");
    // Replace removes the first effect of the type, with value 4, and adds 7 at the end. The
    // stacked 1 stays.
    EXPECT_EQ(add(user, 7, Replace), "1 7 ");

    EXPECT_EQ(user.GetEffectsByScope(PlayerEffect::EffectScope::Battle).size(), 2u);
    // The first effect that hasn't expired is returned as a pointer to the stored one, so the next
    // line changes the list itself.
    EXPECT_EQ(user.GetEffectByType(type)->Value, 1);
    user.GetEffectByType(type)->ExpiryTime = 1;  // expired: no longer returned, but still in the list
    EXPECT_EQ(user.GetEffectByType(type)->Value, 7);
    user.RemoveEffectsByType(type);
    EXPECT_TRUE(user.GetEffectList(PlayerEffect::EffectPersistence::Temporary).empty());
}

TEST_F(UserDataTest, ReputationAndClaimedRewardsBelongToTheirSeason) {
    const auto user = RecordFromJson<UserData>(kSave);
    EXPECT_EQ(user->GetReputationContributedToSeason("s4"), 250);
    EXPECT_EQ(user->GetReputationContributedToSeason("S4"), 0);
    user->MarkRewardsClaimedForSeason("s4");
    // The save has no entry for s5, and marking it doesn't create one.
    user->MarkRewardsClaimedForSeason("s5");
    EXPECT_TRUE(user->HasClaimedRewardsForSeason("s4"));
    EXPECT_FALSE(user->HasClaimedRewardsForSeason("s5"));
}
