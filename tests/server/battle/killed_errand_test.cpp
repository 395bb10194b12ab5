// If the game is killed while it stores what the player has just done, the next start has both the rewards for that and
// the progress of quests, or neither.
#include "content/catalogue/content_layer.h"
#include "content/catalogue/gachas.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/quest_objective_data_table.h"
#include "data/messages/arena.h"
#include "data/messages/battles.h"
#include "data/messages/rewards.h"
#include "data/messages/shop.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "game_test.h"
#include "meta/calendars/daily_wheel.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"

namespace game {

// Plays one errand, such as a won battle, an arena fight, a free egg or a turn of the wheel, and
// checks that the quest of that type has moved along with the stored result. StartOnADayWith comes
// first, because the tests dereference what Quest returns, and that is null on a day without such
// a quest. The helpers for battles send their message without waiting for the outcome, so
// KillAfter decides how many frames the game gets to handle it. After the restart the records are
// looked up again through DataLayer and Quest.
class KilledErrandTest : public GameTest {
protected:
    // Starts the game on a day that has a quest of this type.
    void StartOnADayWith(QuestType type) {
        player = TestPlayer::Experienced();
        StartGame();
        ASSERT_TRUE(RunUntil(HasLists));
        // The current day is tried first, then up to 12 further ones. UtcNow is read again in each
        // pass, so the days add up.
        for (int day = 0; day < 12 && !Quest(type); ++day) AdvanceTo(TimerManager::UtcNow().AddDays(1));
        ASSERT_TRUE(Quest(type));
    }
    static bool HasLists() { return DataLayer::Instance()->DataLoadFinished<PlayerQuestData>(); }
    // Joins the player's quests with the table of objectives by PID, since the type is known only
    // to the table. Completed quests are still found, because just the expired ones are skipped.
    // The pointer belongs to the list in DataLayer, so ask again after a restart instead of
    // keeping it.
    static const PlayerQuestData* Quest(QuestType type) {
        for (const auto& quest : DataLayer::Instance()->PlayerQuests.List()) {
            const QuestObjective* objective = QuestObjectiveDataTable::Instance()->GetQuest(int(*quest->PID));
            if (objective && objective->QuestType == type && !quest->Expired()) return quest.get();
        }
        return nullptr;
    }

    static void Win(std::vector<unsigned> defeated) {
        BattlesDataTable& battles = *BattlesDataTable::Instance();
        // The group that holds battle 1 isn't looked up: every group is requested, and the wait
        // ends once entry 1 is there.
        for (const auto& [name, group] : battles.Groups) battles.LoadGroupAdditive(name);
        ASSERT_TRUE(RunUntil([&] { return battles.GetEntry(1) != nullptr; }));
        MBattleResult::CMsg victory{.BattleID = 1, .NextBattleID = 2, .MedalAchieved = MedalQuality::Silver};
        victory.UserID = OrvaneAccounts::UserID();
        victory.MonstersDefeated = std::move(defeated);
        // The seed is requested and handled before the victory is sent, so the frames counted by
        // KillAfter belong to the victory alone.
        Dispatcher::Send(MBattleRewardSeed::CMsg{.UserID = victory.UserID});
        ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
        Dispatcher::Send(std::move(victory));
    }
    static void LoseInTheArena() {
        MPvPBattleResult::CMsg defeat{.BattleResult = {.OpponentWinRounds = 1}};
        defeat.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(defeat));
    }
    // With 0 frames the restart follows the sending of the message directly. The wait afterwards
    // is needed before Quest can find anything again.
    void KillAfter(int frames) {
        engine::Loop::RunFrames(frames);
        Restart();
        ASSERT_TRUE(RunUntil(HasLists));
    }
};

TEST_F(KilledErrandTest, AStoredVictoryHasCountedForTheQuest) {
    StartOnADayWith(QuestType::DefeatMonsters);
    // Moves the kill from 0 to 4 frames after the victory. Progress and experience carry over
    // between the passes, so both are read anew in each one.
    for (int frames = 0; frames < 5; ++frames) {
        const int before = Quest(QuestType::DefeatMonsters)->Progress, xp = DataLayer::Instance()->UserGameData->xp;
        Win({3});
        KillAfter(frames);
        // The experience shows that the victory itself survived. Without this, unchanged progress
        // could also mean that neither was stored.
        ASSERT_NE(DataLayer::Instance()->UserGameData->xp, xp) << "the victory is stored";
        EXPECT_EQ(Quest(QuestType::DefeatMonsters)->Progress, before + 1)
            << "the victory must count even if the game is killed after " << frames << " frames";
    }
}

TEST_F(KilledErrandTest, AStoredVictoryHasRewardedTheCompletedQuest) {
    StartOnADayWith(QuestType::DefeatMonsters);
    const unsigned pid = Quest(QuestType::DefeatMonsters)->PID;
    const int amount = QuestObjectiveDataTable::Instance()->GetQuest(int(pid))->CompletionAmount;
    // One entry per defeated monster: for a CompletionAmount of 5 this is five times monster 3,
    // which completes the quest in a single battle.
    Win(std::vector<unsigned>(size_t(amount), 3));
    KillAfter(0);
    EXPECT_TRUE(Quest(QuestType::DefeatMonsters)->Completed);
    int waiting = 0;
    // Each comparison adds 0 or 1, so this counts the stashed rewards that name the quest as their
    // owner.
    for (const auto& reward : DataLayer::Instance()->PendingRewards.List()) waiting += reward->OwnerID == pid;
    EXPECT_GT(waiting, 0);
}

TEST_F(KilledErrandTest, AStoredArenaFightHasCountedForTheQuest) {
    StartOnADayWith(QuestType::ArenaBattle);
    const int fights = DataLayer::Instance()->PvPData->TotalBattlePlayedToday;
    ASSERT_EQ(Quest(QuestType::ArenaBattle)->Progress, 0);
    LoseInTheArena();
    KillAfter(0);
    ASSERT_EQ(DataLayer::Instance()->PvPData->TotalBattlePlayedToday, fights + 1) << "the fight is stored";
    EXPECT_EQ(Quest(QuestType::ArenaBattle)->Progress, 1);
}

TEST_F(KilledErrandTest, AVictoryIsStoredEvenIfTheRewardOfTheQuestIsInvalid) {
    StartOnADayWith(QuestType::DefeatMonsters);
    // Replaces the reward of every loaded objective, so whichever quest the victory completes has
    // one that can't be given.
    for (const auto& list : QuestObjectiveDataTable::Instance()->LoadedEntries())
        for (QuestObjective& quest : list->objectives) quest.Reward = {.Reward = "Key,many"};
    const int xp = DataLayer::Instance()->UserGameData->xp;
    // 50 monsters have to reach the CompletionAmount of the day's quest, or the last check fails.
    Win(std::vector<unsigned>(50, 3));
    KillAfter(5);
    EXPECT_NE(DataLayer::Instance()->UserGameData->xp, xp);
    EXPECT_TRUE(Quest(QuestType::DefeatMonsters)->Completed);
}

// A fight in the arena that ended without a connection is reported at the next start.
TEST_F(KilledErrandTest, AFightThatIsReportedBeforeTheQuestsAreLoadedStillCounts) {
    StartOnADayWith(QuestType::ArenaBattle);
    QuestObjectiveDataTable& quests = *QuestObjectiveDataTable::Instance();
    // Empties the table and clears its flag, so it looks as if it hasn't loaded yet. The entries
    // are kept here to be put back later.
    const auto lists = std::exchange(quests.Entries, {});
    quests.IsInitialised = false;
    LoseInTheArena();
    // The fight is reported and gets 10 frames while no objective can be looked up. Its progress
    // must still arrive once the table is back.
    engine::Loop::RunFrames(10);
    quests.Entries = lists;
    quests.IsInitialised = true;
    EXPECT_TRUE(RunUntil([] { return Quest(QuestType::ArenaBattle)->Progress == 1; }));
}

// There is only one free egg a day, so CanPlayGacha tells whether it was stored.
TEST_F(KilledErrandTest, AStoredFreeEggHasCountedForTheQuest) {
    StartOnADayWith(QuestType::DailyHatch);
    const auto& gachas = ContentLayer::GetTableContents<ContentGachaData>();
    // Compares the type of each row's record, not the row itself. The result is dereferenced
    // directly, so the content must have a daily gacha.
    const auto free = std::ranges::find(gachas, GachaType::Daily, [](const auto& row) { return row.second->Type; });
    const unsigned gacha = (*free).second->PID;
    Dispatcher::Send(MGacha::CMsg{.UserID = OrvaneAccounts::UserID(), .GachaID = gacha, .Seed = 5, .FreeRoll = true});
    KillAfter(1);
    ASSERT_NE(
        DataLayer::Instance()->UserCurrencyData->CanPlayGacha(*ContentLayer::GetDataObject<ContentGachaData>(gacha)),
        GachaCanPlayResult::Free)
        << "the free egg is stored";
    EXPECT_EQ(Quest(QuestType::DailyHatch)->Progress, 1);
}

// There is only one free turn a day, so CanPlayDailyBonus tells whether it was stored.
TEST_F(KilledErrandTest, AStoredTurnOfTheWheelHasCountedForTheQuest) {
    StartOnADayWith(QuestType::DailySpin);
    const int seed = DailyWheel::SeedOfToday();
    // The monster is taken from the roll of the same seed, so the two fields of the message agree.
    Dispatcher::Send(MDailyBonus::CMsg{
        .UserID = OrvaneAccounts::UserID(),
        .Seed = seed,
        .MonsterPID = DailyWheel::Roll(seed, DataLayer::Instance()->UserGameData).Tokens.at(0).ObjectId});
    KillAfter(1);
    ASSERT_EQ(DataLayer::Instance()->UserCurrencyData->CanPlayDailyBonus(), DailyBonusCanPlayResult::Ad)
        << "the turn is stored";
    EXPECT_EQ(Quest(QuestType::DailySpin)->Progress, 1);
}

}  // namespace game
