/*
 * Checks which single piece of advice FindTeamHelp gives for a player's state, and which creature
 * FindNextToLevelUp picks. Both are asked again after each change to the purse, the creatures, the
 * rewards or the chosen battle, and they read the same live data that the tests edit. Changes
 * within a test add up, so its steps can't be reordered freely: an option that was taken away
 * stays away until the test puts it back.
 */
#include "battle/team_help.h"

#include "battle/battle_loader.h"
#include "battle/select/company.h"
#include "content/catalogue/items.h"
#include "content/tables/battles_data_table.h"
#include "content/util/extension_methods.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_quest_data.h"
#include "data/rules/lookup.h"
#include "game_test.h"
#include "rewards/gacha/gacha_system.h"

namespace game {
namespace {

// The team is a fox, a frog and a hedgehog. Outside it there are an owl, and a hen and a candle, which the player can
// give up to promote the fox.
class TeamHelpTest : public GameTest {
protected:
    // The values are creature ids and follow the order in which SetUp adds the creatures, so both
    // lists have to change together. The owl is the sixth to be added and has id 5, although its
    // kind is 27.
    enum Who { kFox, kFrog, kHedgehog, kHen, kCandle, kOwl };

    void SetUp() override {
        GameTest::SetUp();
        for (const unsigned kind : {0u, 1u, 2u, 3u, 4u, 27u}) player.AddCreature(kind);
        player.user->UserTeamData.Teams = {{{kFox, kFrog, kHedgehog}}};
        for (int battle = 0; battle < 10; ++battle)
            player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
        StartGame();
        // The tests use creatures and quests straight away, so both must have been loaded.
        ASSERT_TRUE(RunUntil([] {
            return MonsterCollection::Instance()->Loaded() &&
                   DataLayer::Instance()->DataLoadFinished<PlayerQuestData>();
        }));
    }

    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    // Gives the collection's own object, not a copy: a rating set through it counts for the
    // advice, and comparing two of these pointers tells whether they mean the same creature.
    static std::shared_ptr<MonsterData> Creature(int id) { return MonsterCollection::Instance()->GetMonsterData(id); }
    // Completes a quest of the day, and returns its reward, which waits to be collected.
    static std::shared_ptr<PendingRewardsData> AddRewardOfQuest(RewardData reward) {
        DataLayer& data = *DataLayer::Instance();
        const auto quest = data.PlayerQuests.List().front();
        quest->Completed = true;
        const auto waiting = std::make_shared<PendingRewardsData>();
        waiting->PID = "reward";
        // The reward belongs to the quest through this id and also takes over the quest's expiry
        // below.
        waiting->OwnerID = *quest->PID;
        reward.ExpirationTime = quest->Expiry;
        waiting->PendingReward = std::move(reward);
        // The caller gets the same object that is stored here, so it can still change the reward
        // later. The key is fixed, so a test should add just one.
        data.PendingRewards.Add(waiting->PID, waiting);
        return waiting;
    }
    static void LockHelpers() {  // so that the player can't give them up
        for (const int id : {kHen, kCandle}) Creature(id)->InitData->IsLocked = true;
    }
    static void ExpectHelp(State::Type place, std::string_view advice) {
        // The advice is printed if the place is wrong, because the line number of a failure is the
        // same for all callers.
        EXPECT_EQ(FindTeamHelp().place, place) << advice;
        EXPECT_EQ(FindTeamHelp().advice, advice);
    }
};

// Starts with every kind of help on offer and removes the best one step by step, so that the next
// best shows up.
TEST_F(TeamHelpTest, MostHelpfulAdviceComesFirst) {
    constexpr unsigned kSpeckledEgg = 572465059;
    const auto reward = AddRewardOfQuest({.RewardType = ZXObjectType::SoftCurrency, .Quantity = 1000});
    Purse().SoftCurrency = 1000;
    AddCount(Purse().SubData, ContentManaStoneData::GetManaStonePID(ElementType::Water), 100);
    AddCount(Purse().SubData, kSpeckledEgg, 1);

    ExpectHelp(State::Enhance(), "HINT_BATTLE_PROMOTE");
    EXPECT_EQ(FindNextToLevelUp(), Creature(kFox));
    // The fox has no fire stones and can grow only by promotion, the frog has water stones and
    // coins for a level, and the hedgehog has neither way.
    EXPECT_TRUE(Creature(kFox)->CanGrowNow() && Creature(kFrog)->CanGrowNow());
    EXPECT_FALSE(Creature(kHedgehog)->CanGrowNow());

    // A promotion costs a creature, so it isn't advised if a level brings more.
    AddCount(Purse().SubData, ContentManaStoneData::GetManaStonePID(ElementType::Fire), 100);
    ExpectHelp(State::Enhance(), "HINT_BATTLE_LEVEL");
    // Takes the fire stones back, so that promotion is again the fox's only way to grow.
    AddCount(Purse().SubData, ContentManaStoneData::GetManaStonePID(ElementType::Fire), -100);

    // Without helpers to give up, the fox can't be promoted, and the frog's level is the best that
    // is left.
    LockHelpers();
    ExpectHelp(State::Enhance(), "HINT_BATTLE_LEVEL");
    EXPECT_EQ(FindNextToLevelUp(), Creature(kFrog));

    // Without coins no level can be paid, so the waiting quest reward of 1000 coins becomes the
    // way forward.
    Purse().SoftCurrency = 0;
    EXPECT_FALSE(Creature(kFrog)->CanGrowNow()) << "a level also costs coins";
    ExpectHelp(State::Quest(), "HINT_BATTLE_FETCH");

    reward->PendingReward.RewardType = ZXObjectType::HardCurrency;
    ExpectHelp(State::Gacha(), "HINT_BATTLE_HATCH");  // gems don't make anybody in the team stronger

    const auto now = std::int64_t(TimerManager::GetTime());
    // Uses up the free roll of each hatchery, so that hatching drops out and the egg in the purse
    // comes next.
    for (const ContentGachaData* hatchery : GachaSystem::GetAvailableGachas())
        Purse().GachaRoll(hatchery->PID, now, true, false);
    ASSERT_GT(GachaSystem::Instance()->FreeGachasAvailable(), 0)
        << "an ad must still be offered, to test that it doesn't count as free";
    ExpectHelp(State::Incubation(), "HINT_BATTLE_NESTS");

    AddCount(Purse().SubData, kSpeckledEgg, -1);
    // With nothing left to offer, place and advice still hold a default. Only the gain tells that
    // there is no real help, so callers must check it.
    ExpectHelp(State::Enhance(), "HINT_BATTLE_LEVEL");
    EXPECT_EQ(FindTeamHelp().gain, TeamHelp::Gain::None);

    Creature(kOwl)->Rating = 2 * Creature(kFox)->Rating;
    // A reference to the loader's own entry: assigning to it chooses the battle for which teams
    // are compared.
    auto& battle = BattleLoader::Instance()->BattleEntry;
    battle = BattlesDataTable::Instance()->GetEntry(2);
    ASSERT_TRUE(battle);
    ExpectHelp(State::Map(), "HINT_BATTLE_OTHERS");
    AddCount(Purse().SubData, kSpeckledEgg, 1);
    ExpectHelp(State::Map(), "HINT_BATTLE_OTHERS");  // the creature in the egg can't help yet
    AddCount(Purse().SubData, kSpeckledEgg, -1);
    Purse().SoftCurrency = 1000;
    ExpectHelp(State::Map(), "HINT_BATTLE_OTHERS");  // the owl brings more than the level that the player can afford
    Purse().SoftCurrency = 0;
    // Once the suggested team is in use, a swap brings nothing. The coins were set to 0 before, so
    // that a level can't be the answer either.
    DataLayer::Instance()->UserGameData->UserTeamData.Teams[0].Members = SuggestTeam(*battle);
    EXPECT_EQ(FindTeamHelp().gain, TeamHelp::Gain::None) << "the suggested team is in use already";
}

TEST_F(TeamHelpTest, StrongestMemberIsPromotedFirst) {
    DataLayer::Instance()->UserGameData->UserTeamData.Teams[0].Members[1] = kHen;
    for (const int strongest : {kFox, kHen}) {
        // The sum is above both ratings, so each in turn becomes the strongest. With 100 and 80
        // the fox rises to 180, and then the hen to 180 + 80 = 260.
        Creature(strongest)->Rating = Creature(kFox)->Rating + Creature(kHen)->Rating;
        EXPECT_EQ(FindNextToLevelUp(), Creature(strongest));
    }
}

TEST_F(TeamHelpTest, SuggestsACreatureOutsideTheTeamIfNoMemberCanGrow) {
    LockHelpers();
    Creature(kOwl)->InitData->grd = int(MonsterGrade::C);
    Purse().SoftCurrency = 1000;
    EXPECT_NE(FindNextToLevelUp(), Creature(kOwl)) << "there are no mana stones for the owl yet";
    // Coins alone weren't enough for the owl; with dark stones it can pay for a level too.
    AddCount(Purse().SubData, ContentManaStoneData::GetManaStonePID(ElementType::Dark), 100);
    EXPECT_EQ(FindNextToLevelUp(), Creature(kOwl));
    ExpectHelp(State::Enhance(), "HINT_BATTLE_AT_HOME");
    // Raises the members so far that one more level wouldn't earn the owl a place in the team.
    for (const int member : {kFox, kFrog, kHedgehog}) Creature(member)->Rating = 200;
    // A free roll would otherwise be advised, and the gain wouldn't be None.
    for (const ContentGachaData* hatchery : GachaSystem::GetAvailableGachas())
        Purse().GachaRoll(hatchery->PID, std::int64_t(TimerManager::GetTime()), true, false);
    EXPECT_EQ(FindTeamHelp().gain, TeamHelp::Gain::None) << "the owl would still be weaker than every member";
    EXPECT_NE(FindNextToLevelUp(), Creature(kOwl)) << "the button after a defeat leads to this creature";
}

TEST_F(TeamHelpTest, TheRightElementsCountMoreThanAHigherRating) {
    Purse().SoftCurrency = 1000;
    // Makes a level for the fox affordable, so the change of team has to win against a real
    // alternative.
    AddCount(Purse().SubData, ContentManaStoneData::GetManaStonePID(ElementType::Fire), 100);
    auto& battle = BattleLoader::Instance()->BattleEntry;
    battle = BattlesDataTable::Instance()->GetEntry(1);
    const ElementType enemy = ElementsOfEnemies(*battle).front();
    // The members get 100 points but the wrong element, the owl 90 and the right one. By rating
    // alone the owl would stay at home, so only its element can explain the advice.
    for (const int member : {kFox, kFrog, kHedgehog}) {
        Creature(member)->Element = ExtensionMethods::GetWeakerElement(enemy);
        Creature(member)->Rating = 100;
    }
    Creature(kOwl)->Element = ExtensionMethods::GetStrongerElement(enemy);
    Creature(kOwl)->Rating = 90;
    ExpectHelp(State::Map(), "HINT_BATTLE_OTHERS");
}

}  // namespace
}  // namespace game
