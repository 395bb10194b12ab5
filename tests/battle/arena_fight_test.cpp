// Arena battles in the whole game: entering them, their rounds, and leaving them at any moment.

#include "arena/pvp_team_combat_flow.h"
#include "arena/pvp_team_combat_system.h"
#include "battle/pvp_battle_loader.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/i_post_battle_screen.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/arena_header.h"
#include "combat/hud/battle_controls.h"
#include "content/global.h"
#include "content/types/states.h"
#include "core/input_gate.h"
#include "data/layer/pvp_battle_data.h"
#include "data/messages/arena.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_pvp_data.h"
#include "engine/audio/sound_table.h"
#include "engine/platform/files.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "ui/zx_audio_manager.h"

namespace game {
namespace {

// Plays arena battles from the loading screen to the result and back out. The fixture sets the
// player's trophies, starts the game and changes into the battle, and its helpers then defeat
// whole teams to end rounds quickly. Most tests catch the message with the result and check the
// number of won rounds in it. The last two repeat this at many moments to show that a battle can
// be given up or left in the middle of what it is doing. The helpers look up the current fight on
// each call, so they need one to exist.
class ArenaFightTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
    }
    void TearDown() override {
        // The mode is global and would otherwise carry over into the next test.
        Global::BattleMode = BattleModeType::Regular;
        GameTest::TearDown();
    }

    static PvPTeamCombatSystem& Fight() { return *PvPTeamCombatSystem::TypedInstance(); }
    // The cast is to a reference, so a fight with another kind of flow throws instead of yielding
    // null.
    static PvPTeamCombatFlow& Flow() { return dynamic_cast<PvPTeamCombatFlow&>(*Fight().CombatFlow); }
    static TagTeam& Ours() { return *Fight().LeftTeam(); }
    static TagTeam& Theirs() { return *Fight().RightTeam(); }
    static bool IsOnMap() { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }
    // An enabled board isn't enough, as the flow must also be waiting for the player's blocks. A
    // missing board counts as "no", so this can be polled while the battle loads.
    static bool IsPlayersMove() {
        const auto* board = DropCollectionSystem::TypedInstance();
        return board && board->InputController->IsEnabled() && Flow().WaitForPlayerCollectionProcess;
    }

    // The trophies must be set before the game starts with this player. The change of state is
    // only begun here, so callers have to wait for the battle and can still alter its data before
    // that.
    void Enter(int trophies) {
        player.trophies = trophies;
        StartGame();
        player.ChooseRival();
        StateManager::ChangeState<State::BattlePvP>();
    }
    void EnterAndBegin(int trophies) {
        Enter(trophies);
        ASSERT_TRUE(RunUntil([] {
            return !StateManager::IsChangingState() && !PvPBattleLoader::IsNull() &&
                   PvPBattleLoader::Instance()->IsPostBattleInitialized && IsPlayersMove();
        }));
        engine::Loop::RunFrames(10);
    }
    // Only the health changes here. Callers follow up with ForceProcess() to make the fight act on
    // it.
    static void KnockOut(TagTeam& team) {
        for (const auto& combatant : team.Combatants) combatant->SetCurrentHealth(0);
    }
    static bool IsResultShown() { return !CombatSystemBase::IsNull() && Fight().PostBattleScreen->Root->ActiveSelf(); }
    // Ends the round by defeating this team. Returns true once the player can move in the next round, or sees the
    // result.
    static bool EndRound(TagTeam& loser) {
        // Taken before the defeat, so that a higher index later proves that a new round has begun.
        const int round = Fight().CurrentRoundIndex;
        KnockOut(loser);
        Fight().ForceProcess();
        const auto has_ended = [round] {
            // The higher index alone isn't enough for a new round: its battle sequence must be
            // running, too.
            return IsResultShown() || (Fight().CurrentRoundIndex > round && bool(Flow().BattleSequenceCoroutine));
        };
        if (!RunUntil(has_ended)) return false;
        // After the last round there is no further move to wait for.
        if (IsResultShown()) return true;
        // The enemies may have the first turn, and mustn't win in it.
        for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
        return RunUntil(&IsPlayersMove);
    }
};

// With 120 trophies a single won round decides the battle, and the parts of the screen that count
// or announce rounds stay hidden.
TEST_F(ArenaFightTest, LowerLeaguesHaveOnlyOneRound) {
    EnterAndBegin(120);
    auto& results = ReplyWith(MPvPBattleResult::SMsg{});
    EXPECT_EQ(Fight().RoundsInFight, 1);
    // Battles run faster than the rest of the game, so the speed must be back at 1 after leaving.
    EXPECT_EQ(engine::Clock::Scale(), 1.25f);
    EXPECT_FALSE(Fight().ArenaAvatars->PlayerInfo->Rounds->ActiveSelf());
    EXPECT_FALSE(Fight().RoundBannerScreenObj->ActiveSelf());
    EXPECT_TRUE(EndRound(Theirs()));
    ASSERT_EQ(results.Requests.size(), 1u);
    EXPECT_EQ(results.Requests[0].BattleResult.PlayerWinRounds, 1);
    EXPECT_EQ(results.Requests[0].BattleResult.OpponentWinRounds, 0);
    Press("Home");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::PvPArena>() && !StateManager::IsChangingState(); }));
    // Fight and board are separate scenes, and both must be gone.
    EXPECT_FALSE(engine::Scene::Find("CombatPvPTeam") || engine::Scene::Find("CollectionMonsterDrop"));
    EXPECT_TRUE(CombatSystemBase::IsNull() && CollectionSystemBase::IsNull());
    EXPECT_EQ(engine::Clock::Scale(), 1);
}

TEST_F(ArenaFightTest, TwoWonRoundsWinTheBattle) {
    EnterAndBegin(900);
    auto& results = ReplyWith(MPvPBattleResult::SMsg{});
    const auto first = Theirs().Combatants.front()->MonsterData->InitData;
    EXPECT_EQ(first, PvPBattleData::Instance()->Teams[0].MonsterDataList[0]);
    // The player loses the first round on purpose, so the battle goes through all three rounds: 0
    // : 1, 1 : 1, 2 : 1.
    ASSERT_TRUE(EndRound(Ours()));
    EXPECT_EQ(Flow().enemyWinCount, 1);
    EXPECT_TRUE(Fight().ArenaAvatars->OpponentInfo->RoundStatus[0]->WinObject->ActiveSelf());
    for (const TagTeam* team : {&Ours(), &Theirs()}) {
        ASSERT_EQ(team->Combatants.size(), 3u) << "each side must have a full team in the next round";
        for (const auto& combatant : team->Combatants) EXPECT_FALSE(combatant->IsKnockedOut());
        // The new front creatures must face each other and not opponents left over from the last
        // round.
        EXPECT_EQ(team->CurrentCombatant->Opponent, team->OpposingTeam()->CurrentCombatant);
    }
    // Each round has its own team of the opponent: the first used Teams[0], this one uses
    // Teams[1].
    EXPECT_EQ(Theirs().Combatants[0]->MonsterData->InitData, PvPBattleData::Instance()->Teams[1].MonsterDataList[0]);
    ASSERT_TRUE(EndRound(Theirs()));
    ASSERT_TRUE(EndRound(Theirs()));
    ASSERT_EQ(results.Requests.size(), 1u);
    EXPECT_EQ(results.Requests[0].BattleResult.PlayerWinRounds, 2);
    EXPECT_EQ(results.Requests[0].BattleResult.OpponentWinRounds, 1);
}

TEST_F(ArenaFightTest, OpponentsLeaderStrengthensTheirTeam) {
    EnterAndBegin(120);
    // The last creature of each team is watched, because the ability belongs to the first and has
    // to reach its teammates.
    CombatantBase &theirs = *Theirs().Combatants.back(), &ours = *Ours().Combatants.back();
    const int before = theirs.HealthMax(), before_ours = ours.HealthMax();
    Theirs().Combatants.front()->MonsterData->AbilityCombatEffect = EffectType::LeaderAbilityIncreaseHealth;
    // The ability was set after the battle had begun, so the effects have to be added once more.
    Theirs().AddInitialCombatEffects();
    EXPECT_GT(theirs.HealthMax(), before);
    // The leader's ability must not spill over to the other side.
    EXPECT_EQ(ours.HealthMax(), before_ours);
}

TEST_F(ArenaFightTest, EmptyTeamLosesItsRound) {
    Enter(900);
    // Empties the opponent's team for the second round. This has to happen between the change of
    // state and the loading of the battle, which is why EnterAndBegin() isn't used.
    DataLayer::Instance()->PvPData->PvPTeamData.GetTeamData(1)->Members = {-1, -1, -1};
    ASSERT_TRUE(RunUntil([] { return !CombatSystemBase::IsNull() && Fight().IsLoaded() && IsPlayersMove(); }));
    // Ends only the first round. The second is lost by the empty team without a move, so the next
    // move of the player is already in the third round, with index 2 and a score of 1 : 1.
    ASSERT_TRUE(EndRound(Theirs()));
    EXPECT_EQ(Fight().CurrentRoundIndex, 2);
    EXPECT_EQ(Flow().enemyWinCount, 1);
    EXPECT_EQ(Flow().playerWinCount, 1);
}

TEST_F(ArenaFightTest, PauseAsksWhetherToGiveUp) {
    EnterAndBegin(900);
    auto& results = ReplyWith(MPvPBattleResult::SMsg{});
    const engine::Ref<engine::Object> question = Fight().SurrenderScreenComponent->GetObject();
    Press("Pause");
    EXPECT_TRUE(question->ActiveSelf() && Fight().Paused);
    EXPECT_EQ(engine::Clock::Scale(), 0);
    Press("Stay");
    EXPECT_FALSE(question->ActiveSelf() || Fight().Paused);
    // Resuming must restore the speed of the battle, not the normal speed of 1.
    EXPECT_EQ(engine::Clock::Scale(), 1.25f);
    KnockOut(Theirs());
    Fight().ForceProcess();
    ASSERT_TRUE(RunUntil([] { return Flow().playerWinCount == 1; }));
    // From here on the animations take their full time, so that the frame counts below reach the
    // intended moments between the rounds.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    engine::Loop::RunFrames(45);
    EXPECT_EQ(TextOf("Score"), "1 : 0");
    TakePicture("arena_round_won");
    engine::Loop::RunFrames(60);  // until about the beginning of the next round
    Fight().Pause();
    // The second call stands for a double tap and must not send another result.
    for (int taps = 0; taps < 2; ++taps) Fight().EndBattle();
    ASSERT_TRUE(RunUntil(&IsResultShown));
    ASSERT_EQ(results.Requests.size(), 1u);
    // The player led 1 : 0, yet giving up credits the opponent with the two rounds needed for a
    // victory.
    EXPECT_EQ(results.Requests[0].BattleResult.OpponentWinRounds, 2);
}

TEST_F(ArenaFightTest, GivingUpTheOnlyRoundCountsAsOneLostRound) {
    // The music can only be observed through its remaining duration, so the sounds must be loaded
    // first.
    ASSERT_TRUE(engine::LoadSounds(engine::Package()));
    EnterAndBegin(120);
    ReplyWith(MPvPBattleResult::SMsg{});
    Fight().EndBattle();
    // The music of defeat has to start before the result is waited for.
    EXPECT_TRUE(RunUntil([] { return ZXAudioManager::GetRemainingDuration(SoundEvent::MusDefeat) > 0; }));
    ASSERT_TRUE(RunUntil(&IsResultShown));
    // Where one round decides, giving up counts as 0 : 1 and not as 0 : 2.
    EXPECT_TRUE(TextOf("Against").starts_with("0 : 1.")) << TextOf("Against");
}

TEST_F(ArenaFightTest, VictoryMusicEndsEvenIfNoButtonIsTapped) {
    ASSERT_TRUE(engine::LoadSounds(engine::Package()));
    const auto plays = [] { return ZXAudioManager::GetRemainingDuration(SoundEvent::MusVictoryPost) > 0; };
    EnterAndBegin(120);
    ReplyWith(MPvPBattleResult::SMsg{});
    ASSERT_TRUE(EndRound(Theirs()));
    EXPECT_TRUE(plays());
    StateManager::ChangeState<State::Hub>();  // without a tap on a button of the result screen
    EXPECT_TRUE(RunUntil([&] { return !plays(); })) << "the battle's music must end in the town";
}

TEST_F(ArenaFightTest, NoPauseWhileAReplacementIsChosen) {
    EnterAndBegin(900);
    EXPECT_TRUE(Fight().PauseButton->IsInteractable());
    // Only the front creature falls, so the round goes on once a teammate takes its place.
    Ours().CurrentCombatant->SetCurrentHealth(0);
    EXPECT_FALSE(Fight().CanPause() || Fight().PauseButton->IsInteractable());
    // The tap is repeated until the tab accepts it.
    ASSERT_TRUE(RunUntil([] { return engine::Finger::Tap("LeftTabButton0"); }));
    ASSERT_TRUE(RunUntil([] { return Fight().CanPause(); }));
    EXPECT_TRUE(Fight().PauseButton->IsInteractable());
}

TEST_F(ArenaFightTest, VictoryCantBeGivenUp) {
    EnterAndBegin(900);
    auto& results = ReplyWith(MPvPBattleResult::SMsg{});
    ASSERT_TRUE(EndRound(Theirs()));
    // The second won round decides the battle, though its result isn't shown yet. The pause below
    // falls into this gap.
    KnockOut(Theirs());
    Fight().ForceProcess();
    ASSERT_TRUE(RunUntil([] { return Flow().playerWinCount == 2; }));
    Fight().Pause();
    ASSERT_TRUE(Fight().Paused);
    Press("GiveUpNow");
    ASSERT_TRUE(RunUntil(&IsResultShown));
    ASSERT_EQ(results.Requests.size(), 1u);
    // Giving up comes too late to turn the victory into a defeat.
    EXPECT_TRUE(results.Requests[0].BattleResult.IsPlayerWon());
}

// Gives up while the round is announced, or during a special, a tag or a defeat. The result must be sent only once, and
// nothing of the battle may cover it on the screen.
TEST_F(ArenaFightTest, BattleCanBeGivenUpAtAnyMoment) {
    player.trophies = 900;
    StartGame();
    // All battles of this test share one list of requests, which therefore grows by one per
    // battle.
    auto& results = ReplyWith(MPvPBattleResult::SMsg{});
    using Deed = void (*)();
    // Each deed looks up the fight when it runs, since every pass of the loop has a new one. The
    // first does nothing, as its pass begins while the round is still being announced.
    const std::vector<Deed> deeds = {
        [] {},
        [] {
            Fight().ForceSpecialAmount(1, {0});
            Fight().SpecialActivated();
        },
        [] { Ours().TagMember(1, false); },
        [] {
            KnockOut(Theirs());
            Fight().ForceProcess();
        },
        [] {
            Theirs().CurrentCombatant->SetCurrentSpecial(Theirs().CurrentCombatant->SpecialRequired);
            Fight().ForceProcess();
        },
    };
    // Runs each of the five deeds with four delays, 20 battles in all. Moment 7, for example, is
    // deed 2, the tag, followed by 1 * 40 + 2 = 42 frames.
    for (size_t moment = 0; moment < 4 * deeds.size(); ++moment) {
        const size_t deed = moment % deeds.size();
        player.ChooseRival();
        StateManager::ChangeState<State::BattlePvP>();
        ASSERT_TRUE(RunUntil([&] {
            return !CombatSystemBase::IsNull() && Fight().Initialised && !StateManager::IsChangingState() &&
                   (deed == 0 || (Fight().IsLoaded() && IsPlayersMove()));
        })) << moment;
        deeds[deed]();
        engine::Loop::RunFrames(int(moment / deeds.size()) * 40 + 2);
        // Pausing can be refused for a while, so it is tried again until it works.
        ASSERT_TRUE(RunUntil([] {
            // A defeated creature has to be replaced first.
            const CombatantBase* front = Ours().CurrentCombatant;
            if (front && front->IsKnockedOut()) engine::Finger::Tap("LeftTabButton0");
            Fight().Pause();
            return Fight().Paused;
        })) << moment;
        Press("GiveUpNow");
        ASSERT_TRUE(RunUntil(&IsResultShown)) << moment;
        // Gives a second result, or anything late from the battle, time to show up before the
        // checks.
        engine::Loop::RunFrames(30);
        // The battle was paused at speed 0, and the result screen must run at normal speed again.
        EXPECT_EQ(engine::Clock::Scale(), 1) << moment;
        EXPECT_EQ(results.Requests.size(), moment + 1) << moment;
        EXPECT_EQ(results.Requests.back().BattleResult.OpponentWinRounds, 2) << moment;
        Press("Home");
        ASSERT_TRUE(
            RunUntil([] { return StateManager::IsState<State::PvPArena>() && !StateManager::IsChangingState(); }));
    }
}

// Leaves the battle or reloads the game at moments from the loading screen to the second round. Nothing of the battle
// may be left, and the next screen must accept input.
TEST_F(ArenaFightTest, BattleCanBeLeftAtAnyMoment) {
    player.trophies = 900;
    StartGame();
    // Even moments go to the map, odd ones reload the game.
    for (int moment = 0; moment < 24; ++moment) {
        player.ChooseRival();
        StateManager::ChangeState<State::BattlePvP>();
        // The first six moments, 0 to 60 frames after the change of state, are meant for the
        // loading.
        if (moment < 6) {
            engine::Loop::RunFrames(moment * 12);
        } else {
            ASSERT_TRUE(RunUntil([] { return !CombatSystemBase::IsNull() && Fight().IsLoaded() && IsPlayersMove(); }));
            // In turn nobody, the opponent's team or the player's team is defeated. Moment 7 gives
            // 7 % 3 = 1, so the opponent's team falls, and the game is reloaded 20 frames later.
            if (moment % 3 > 0) KnockOut(moment % 3 == 1 ? Theirs() : Ours());
            Fight().ForceProcess();
            engine::Loop::RunFrames((moment - 6) * 20);
        }
        if (moment % 2 == 1) {
            Reload();
        } else {
            // An early moment may still be changing into the battle, and this has to end before
            // the next change is requested.
            ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }));
            StateManager::ChangeState<State::Map>();
            ASSERT_TRUE(RunUntil(&IsOnMap)) << moment;
        }
        EXPECT_TRUE(CombatSystemBase::IsNull() && CollectionSystemBase::IsNull()) << moment;
        EXPECT_EQ(engine::Clock::Scale(), 1) << moment;
        // Input may have been switched off during the battle and must be on again, or the next
        // screen would ignore taps.
        EXPECT_TRUE(EventSystemSingleton::Instance()->GlobalEventSystem->Enabled()) << moment;
    }
}

}  // namespace
}  // namespace game
