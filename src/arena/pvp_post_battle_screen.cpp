/*
 * Fills the screen after an arena battle from two sources: the server's reply, and what the combat
 * system and the player's profile hold at that moment. Handle stores the reply and then raises
 * MBattleResultReceived, while ShowResultsInternal waits for that flag before it reads anything,
 * so the two may come in either order. The league from before the battle is kept in
 * currentLeaugePID. Both the progress bar and the choice made on leaving depend on it. Leaving
 * goes through Leave and BackToState, with the league screen in between if the player's league has
 * changed.
 */
#include "arena/pvp_post_battle_screen.h"

#include <algorithm>

#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "arena/pvp_team_combat_system.h"
#include "battle/results/choices.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/localisation/localise_count.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/lookup.h"
#include "engine/anim/motion.h"
#include "engine/draw/markup.h"
#include "navigation/state_manager.h"
#include "online/analytics_system.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(PvPPostBattleScreen)
REGISTER(ArenaBattleReward)
REGISTER(LeagueUpgradeScreen)

namespace {

constexpr engine::Color kDefeatColor{1, 0.78f, 0.74f};
constexpr float kResultsDelay = 0.5f;  // seconds
constexpr float kCupsLand = 1.26f;     // seconds until the first trophy reaches the bar in the victory's animation
constexpr float kBarGrows = 0.6f;      // seconds

}  // namespace

// ---- The server's reply ----

engine::Routine PvPPostBattleScreen::Handle(MPvPBattleResult::SMsg reply) {
    // Must be read before TakeFightResult. CheckIfLeagueUpgrade later compares this PID with the
    // one in the profile, and would find no difference if both were read after the change.
    currentLeaugePID = OwnProfile().CurrentLeaugePID;
    earnedTrophies = reply.EarnedTrophies.Quantity;
    // A reply without this reward leaves the amount at 0, which ShowReward presents as the daily
    // limit.
    if (reply.GoldReward) currencyEarned = reply.GoldReward->Quantity;
    if (reply.KeysReward) keysEarned = reply.KeysReward->Quantity;
    TakeFightResult(reply);
    SendAnalytics();
    // Comes last, because ShowResultsInternal may go on as soon as this is true and then reads the
    // trophies, rewards and profile set above.
    MBattleResultReceived = true;
    co_return;
}

void PvPPostBattleScreen::SendAnalytics() const {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(currentLeaugePID);
    const PvPTeamCombatSystem* battle = PvPTeamCombatSystem::TypedInstance();
    // Nothing is tracked if the old league is unknown or the arena's combat system is already
    // gone.
    if (!league || !battle) return;
    const UserPvPData& player = OwnProfile();
    const auto* board = ContentLayer::GetDataObject<ContentSeasonLeaderboardData>(player.SeasonLeaderboardPID());
    AnalyticsSystem::TrackArenaBattle(
        {.LeagueName = league->LeagueName,
         .TeamRating = player.PvPTeamData.GetTotalTeamRating(),
         .OpponentRating = PvPBattleData::Instance()->GetTeamRating(),
         .Victory = battle->BattleResult.IsPlayerWon(),
         .RoundsWon = battle->BattleResult.PlayerWinRounds,
         .RoundsLost = battle->BattleResult.OpponentWinRounds,
         .BattlesDoneToday = player.TotalBattlePlayedToday,
         .PlayerLevel = DataLayer::Instance()->UserGameData->lvl,
         .SeasonLeaderboardName = board ? std::string(engine::EnumName(board->SeasonLeaderboardCategory)) : "",
         .Region = player.Region});
}

// ---- Showing the results ----

void PvPPostBattleScreen::ShowResults(int) {
    // The league screen belongs on top of the results, so it stays hidden until
    // OnClickContinueButton asks for it.
    if (LeagueUpgradeScreen) LeagueUpgradeScreen->SetActive(false);
    Start(ShowResultsInternal());
}

engine::Routine PvPPostBattleScreen::ShowResultsInternal() {
    co_await engine::RealSeconds(kResultsDelay);
    // There is no time limit here: the results stay hidden until Handle has run. If the reply came
    // during the delay, this goes on at once.
    co_await engine::Until([this] { return MBattleResultReceived; });
    const UserPvPData& player = OwnProfile();
    const PvPBattleData& opponent = *PvPBattleData::Instance();
    const PvPArenaSystem& arena = *PvPArenaSystem::Instance();
    const PvPTeamCombatSystem& fight = *PvPTeamCombatSystem::TypedInstance();
    const ArenaBattleResult result = fight.BattleResult;
    const bool won = result.IsPlayerWon();
    // Giving up always counts as two lost rounds, even if the battle has only one.
    const int theirs = std::min(result.OpponentWinRounds, fight.RoundsInFight);
    SetWords(PlayerName, engine::Verbatim(*player.Name));
    SetWords(OpponentName, engine::Verbatim(opponent.PlayerName));
    SetPicture(PlayerImage, arena.GetAvatarSprite(std::string(engine::EnumName(player.GetAvatar()))));
    SetPicture(OpponentImage, arena.GetAvatarSprite(opponent.PlayerAvatar));
    // The opponent's rounds are capped for display only. Giving up a battle of one round stores 0
    // to 2, but the score shows 0 to min(2, 1) = 1.
    SetWords(Score, Localise(won ? "LOC_ARENA_WON" : "LOC_ARENA_LOST", result.PlayerWinRounds, theirs));
    SetWords(Trophies, Signed(earnedTrophies));
    // Zero trophies count as a poor result too and get this colour, even after a victory.
    if (Trophies && earnedTrophies < 1) Trophies->SetColor(kDefeatColor);
    SetShown(RewardsObject, won);  // after a defeat, they would say that the day's limit is reached
    if (CurrencyReward) CurrencyReward->ShowReward(currencyEarned);
    if (KeysReward) KeysReward->ShowReward(keysEarned);
    SetShown(VictoryBannerObj, won);
    SetShown(DefeatBannerObj, !won);
    if (const ContentLeagueData* league = UtilityMethods::GetLeagueData(currentLeaugePID)) {
        SetWords(LeagueTitle, Localise(league->LeagueName));
        SetPicture(LeagueIcon, arena.GetArenaSprite(league->LeagueName));
    }
    // Root appears only now that the texts and pictures are set, so that no old or empty contents
    // are seen.
    SetShown(Root, true);
    ShowWay();
    if (Animator) Animator->Play(won ? "arena_postbattle_victory" : "arena_postbattle_defeat");
    Start(ShowAfterTappingStops(Choices));
    ZXAudioManager::PlayOneShot(won ? SoundEvent::VictoryBanner : SoundEvent::DefeatBanner);
    ZXAudioManager::PlayLooping(won ? SoundEvent::MusVictoryPost : SoundEvent::MusDefeatPost, 0);
}

// Shows how the battle has changed the progress in the league where it took place.
void PvPPostBattleScreen::ShowWay() const {
    // This is the league from before the battle, so the current trophies may already lie outside
    // its range. The clamp in part() covers that.
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(currentLeaugePID);
    if (!league || !ProgressBefore || !ProgressNow) return;
    // The top league has no upper end, which is stored as the largest int. Adding 1 to that would
    // overflow, so each use of the maximum plus 1 below is skipped when is_top is set.
    const bool is_top = league->MaxTrophies == std::numeric_limits<int>::max();
    const ContentLeagueData* next = is_top ? nullptr : UtilityMethods::GetLeagueAt(league->MaxTrophies + 1);
    SetShown(NextLeagueIcon, !is_top);
    // The profile already includes this battle, so the earlier count is worked out backwards: 170
    // now with 20 earned gives 150 before, and 142 now with 8 lost gives 150 as well.
    const int now = OwnProfile().Trophies, before = now - earnedTrophies, goal = league->MaxTrophies;
    const auto part = [&](int trophies) {
        return is_top ? 1
                      : engine::Clamp01(float(trophies - league->MinTrophies) / float(goal + 1 - league->MinTrophies));
    };
    if (next) SetPicture(NextLeagueIcon, PvPArenaSystem::Instance()->GetArenaSprite(next->LeagueName));
    // The goal is the first count beyond this league. With a maximum of 199 and 170 trophies, the
    // text reads 170 / 200. In the top league, only the player's own count is shown.
    SetWords(ProgressText, UtilityMethods::LocaliseNumberSeperators(now) +
                               (is_top ? "" : " / " + UtilityMethods::LocaliseNumberSeperators(goal + 1)));
    // This bar stands still at the lower of the two counts, while ProgressNow starts at the old
    // count and moves to the new one. In a league from 100 to 199, going from 150 to 170 keeps
    // this bar at 50/100 = 0.5 and moves the other from 0.5 to 0.7. Going from 150 to 142 puts
    // this one at 0.42 and lets the other shrink to it.
    ProgressBefore->SetFillAmount(part(std::min(before, now)));
    ProgressNow->SetFillAmount(part(before));
    engine::Motion::Change(ProgressNow.Get(), &engine::Image::FillAmount, &engine::Image::SetFillAmount, part(now),
                           {kBarGrows, engine::Ease::Out, kCupsLand});
}

void ArenaBattleReward::ShowReward(int amount) {
    // Any amount below 1 is taken to mean that the daily limit is reached: the limit's text
    // replaces the number, the name is blank and RewardMaxed is shown. From 1 on, the effects are
    // shown instead.
    SetWords(RewardAmount,
             amount < 1 ? Localise("LOC_ARENA_DAILY_REWARDS_MAXED") : UtilityMethods::LocaliseNumberSeperators(amount));
    SetWords(RewardName, amount < 1 ? "" : LocaliseCount(NameKey, amount));
    SetShown(RewardMaxed, amount < 1);
    SetShown(RewardEffects, amount > 0);
}

void ArenaBattleReward::OnClickReward() const {
    ToolTipManager::Instance()->Show(ToolTipKey, this);
}

// ---- Leaving the results ----

bool PvPPostBattleScreen::CheckIfLeagueUpgrade() const {
    const unsigned now = OwnProfile().CurrentLeaugePID;
    // Both PIDs must lead to known leagues, because LeagueUpgradeScreen::Show dereferences them
    // unchecked. If either is unknown, the player goes straight back to the arena.
    return UtilityMethods::GetLeagueData(currentLeaugePID) && UtilityMethods::GetLeagueData(now) &&
           currentLeaugePID != now;
}

void PvPPostBattleScreen::OnClickContinueButton() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    // Only the defeat's music ends here. The victory's music plays on beneath the league screen
    // until Leave stops it.
    ZXAudioManager::Stop(SoundEvent::MusDefeatPost, 1);
    if (LeagueUpgradeScreen && CheckIfLeagueUpgrade())
        LeagueUpgradeScreen->Show(currentLeaugePID, OwnProfile().CurrentLeaugePID);
    else
        Leave();
}

void PvPPostBattleScreen::Leave() {
    ZXAudioManager::Stop(SoundEvent::MusVictoryPost, 1);
    Start(BackToState(State::PvPArena(), State::Hub()));
}

engine::Routine PvPPostBattleScreen::BackToState(State::Type state, State::Type majorOverride) {
    // The battle may have run faster than normal. The speed is reset before the state changes,
    // while the combat system can still be reached.
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->SetCombatTimeScale(1);
    StateManager::ChangeState(state, majorOverride);
    co_return;
}

// ---- Another league ----

void LeagueUpgradeScreen::Show(unsigned oldLeaguePID, unsigned newLeaguePID) {
    const PvPArenaSystem& arena = *PvPArenaSystem::Instance();
    const ContentLeagueData &before = *UtilityMethods::GetLeagueData(oldLeaguePID),
                            &now = *UtilityMethods::GetLeagueData(newLeaguePID);
    HangBadge(OldArenaBadgeTransform, arena.GetArenaPrefab(before.LeagueName));
    HangBadge(NewArenaBadgeTransform, arena.GetArenaPrefab(now.LeagueName));
    SetWords(LeagueTitle, Localise(now.LeagueName));
    SetWords(GoldBefore, WriteCount(before.GoldVictory));
    SetWords(GoldNow, WriteCount(now.GoldVictory));
    // This is the gain, not the new limit: going from 500 to 800 a day shows 300.
    SetWords(DailyGoldArenaReward, WriteCount(now.MaxDailyGold - before.MaxDailyGold));
    SetShown(Rounds, now.RoundsInFight > before.RoundsInFight);
    // Only a milestone at exactly the league's first trophy count matches. For a league that
    // begins at 200, one at 210 is ignored. Without a match, Road is hidden.
    const auto* gift = UtilityMethods::FirstRecord<ContentTrophyRoadData>(
        [&now](const auto& milestone) { return milestone.TrophiesRequired == now.MinTrophies; });
    SetShown(Road, gift != nullptr);
    if (gift && RoadGifts) RoadGifts->Show(gift->Rewards.GetRewards(RewardSourceType::Arena));
    SetActive(true);
    ZXAudioManager::PlayOneShot(SoundEvent::PvPRankUp);
}

void LeagueUpgradeScreen::OnClickTabButton() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    // OnClickContinueButton didn't call Leave when it opened this screen, so it is done here. This
    // object must sit below the results screen in the scene, or the tap only makes a sound.
    if (auto* result = GetObject()->GetInParents<PvPPostBattleScreen>()) result->Leave();
}

}  // namespace game
