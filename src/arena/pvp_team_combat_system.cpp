/*
 * Sets up an arena battle and adapts the shared combat system to it: its own settings, background,
 * round announcements and a pause that asks about giving up. Initialise reads the number of
 * rounds, takes the screens and teams, starts PvPTeamCombatFlow and only then runs the base's own
 * setup. During the battle, the flow calls back to announce rounds and reads or writes
 * RoundsInFight and BattleResult here. Pausing stops the clock and sound, so each way out of the
 * surrender screen has to set them going again.
 */
#include "arena/pvp_team_combat_system.h"

#include "arena/pvp_team_combat_flow.h"
#include "battle/pvp_battle_loader.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "combat/hud/arena_banner.h"
#include "combat/hud/arena_header.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/flying_numbers.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "core/base/dispatcher.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/kept_fight.h"
#include "data/layer/pvp_battle_data.h"
#include "data/messages/arena.h"
#include "data/records/season_data.h"
#include "data/records/user_pvp_data.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "online/orvane_accounts.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(PvPTeamCombatSystem)

namespace {

constexpr float kUsualSpeed = 1.25f;
constexpr float kBannerSeconds = 2;
constexpr int kMostRounds = 3;

}  // namespace

PvPTeamCombatSystem::PvPTeamCombatSystem() {
    // The arena has its own keys, so its switches are kept apart from the story's AutoPlayStatus
    // and SpeedUpStatus.
    AutoPlayStatusKey = "AutoPlayStatusPvP";
    SpeedUpStatusKey = "SpeedUpStatusPvP";
    CombatBGAssetName = "arena_bg_01";
    CombatBGBundleName = "combatbg_arena";
    CombatBGAtlasName = "arena_background_atlas";
}

void PvPTeamCombatSystem::OnSingletonDestroy() {
    // Undoes the registration from OnAwake, so that no state change is reported to a destroyed
    // object.
    IStateHandler::Remove(this);
    CombatSystemBase::OnSingletonDestroy();
}

engine::Routine PvPTeamCombatSystem::Initialise(std::optional<FriendlingOptionData> friendlingOption) {
    if (Initialised || Initialising) co_return;
    // Set before the first wait, so that a second call made while the battle loads returns at
    // once.
    Initialising = true;
    const UserPvPData& player = *DataLayer::Instance()->PvPData;
    const PvPBattleData& opponent = *PvPBattleData::Instance();
    // Must come before the flow starts, because PvPTeamCombatFlow::Initialise derives the number
    // of wins needed from it.
    RoundsInFight = player.RoundsInFight();
    for (const auto& object : {ElementGuide, RoundInfo}) SetShown(object, false);
    if (RewardsDrawer) RewardsDrawer->GetObject()->SetActive(false);
    if (ArenaAvatars) ArenaAvatars->Initialize(RoundsInFight != 1);
    if (RoundStatus) {
        RoundStatus->SetPlayerAvatar(std::string(engine::EnumName(player.GetAvatar())), player.Name);
        RoundStatus->SetEnemyAvatar(opponent.PlayerAvatar, opponent.PlayerName);
    }
    BattleResult.Initialise();
    TakeScreens();
    TakeTeams(GetObject()->Add<PvPTeamCombatFlow>(), std::move(friendlingOption));
    co_await StartFlow();
    // Without creatures on both sides, the rest of the setup is skipped, including the base's.
    // CantBeFought is what tells others about it.
    if (!HasBothTeams()) {
        engine::LogError("One of the arena teams has no creatures");
        CantBeFought = true;
        co_return;
    }
    co_await LoadBackground();
    BoardEvents.clear();
    ScopedDamageTotals = {{BattleScope::Attack, 0}, {BattleScope::Battle, 0}};
    WireScreens();
    if (ConsumableActivationPanel) ConsumableActivationPanel->SetVisible(AreConsumablesAllowed());
    SetShown(OptionButtons, false);
    // The friendling option has already been moved into TakeTeams, so the base gets none.
    co_await CombatSystemBase::Initialise(std::nullopt);
    SetBattleSpeed(kUsualSpeed);
}

bool PvPTeamCombatSystem::IsLoaded() const {
    // Without a loader there is nothing to wait for, so the battle counts as loaded. Otherwise the
    // screen for the results must be ready too.
    return PvPBattleLoader::IsNull() || PvPBattleLoader::Instance()->IsPostBattleInitialized;
}

bool PvPTeamCombatSystem::AreConsumablesAllowed() const {
    return Global::CConfig->UseItemsInArena;
}

void PvPTeamCombatSystem::AddInitialCombatEffects() {
    for (TagTeam* team : {LeftTeam(), RightTeam()}) team->AddInitialCombatEffects();
}

void PvPTeamCombatSystem::ShowAround(bool shown) {
    CombatSystemBase::ShowAround(shown);
    // These stay hidden whatever is asked for. It has to follow the base call, which could have
    // shown them.
    for (const auto& object : {ElementGuide, RoundInfo, OptionButtons}) SetShown(object, false);
    // In the arena's scene, OptionButtons, the group of these buttons, is null. So they are shown one by one.
    SetShown(PauseButton, shown);
    for (const auto& toggle : {SpeedUpToggle, AutoPlayToggle}) SetShown(toggle, shown);
    if (RewardsDrawer) RewardsDrawer->GetObject()->SetActive(false);
    if (ArenaAvatars) ArenaAvatars->SetActive(shown);
}

// ---- Rounds and the result ----

int PvPTeamCombatSystem::RoundCount() const {
    return PvPBattleData::Instance()->Rounds();
}

engine::Routine PvPTeamCombatSystem::PlayRoundBanner() {
    if (CurrentRoundIndex > 0) ZXAudioManager::PlayArenaBattleMusic();  // the end of a round has stopped it
    // The index starts at 0, so the first round is announced as 1.
    if (ArenaAvatars) ArenaAvatars->SetRound(CurrentRoundIndex + 1);
    if (!RoundBanner) co_return;
    RoundBanner->SetRoundNumber(CurrentRoundIndex + 1, kMostRounds);
    co_await RoundBanner->PlayRoundBanner(false, "", false);
    co_await engine::Seconds(kBannerSeconds);
}

void PvPTeamCombatSystem::ShowRoundWon(bool by_player, int wins) {
    // Here, wins is the count of the side that has just won, not the number of rounds played.
    if (ArenaAvatars) (by_player ? ArenaAvatars->PlayerInfo : ArenaAvatars->OpponentInfo)->UpdateRoundUI(wins);
    if (!RoundStatus) return;
    // The cast holds because Initialise adds a PvPTeamCombatFlow as this battle's flow. Its counts
    // already include the round that has just ended.
    const auto* flow = static_cast<const PvPTeamCombatFlow*>(TypedCombatFlow.Get());
    RoundStatus->SetScore(CurrentRoundIndex + 1, flow->playerWinCount, flow->enemyWinCount, by_player);
    if (by_player)
        RoundStatus->ShowPlayerWinStatus(wins);
    else
        RoundStatus->ShowEnemyWinStatus(wins);
}

void PvPTeamCombatSystem::SendBattleResults() {
    MPvPBattleResult::CMsg result = {.BattleResult = BattleResult};
    result.UserID = OrvaneAccounts::UserID();
    const auto season = DataLayer::Instance()->GlobalSeasonLeaderboardData;
    const UserPvPData& player = *DataLayer::Instance()->PvPData;
    if (season && season->IsSeasonExist()) {
        // The player's season may have ended during the battle. Then the result counts for its last day.
        const bool has_ended = player.IsSeasonExist() && player.SeasonIndex() != season->SeasonIndex;
        // If the player's season 4 had 28 days and season 5 is now on day 1, the result is sent
        // for day 28. If both are in the same season, the current day is used. Without a running
        // season, the day isn't filled in.
        result.GlobalSeasonDay = has_ended ? player.Season().TotalDaysInSeason : season->Day;
    }
    // Has to come before Send, which moves the result away.
    KeptFight::Keep(result);
    Dispatcher::Send(std::move(result));
}

engine::Routine PvPTeamCombatSystem::UnloadBoard() {
    if (!PvPBattleLoader::IsNull()) co_await PvPBattleLoader::Instance()->UnloadCollectionScene();
}

void PvPTeamCombatSystem::SetupPostBattleScreen() {
    HideGameHelp();
    if (Specials) Specials->SetButtonVisible(false);
    if (PostBattleScreen) PostBattleScreen->Preload();
}

void PvPTeamCombatSystem::ShowVictoryScreen() {
    // This is reached after a defeat as well. PvPPostBattleScreen picks the banner from
    // BattleResult and ignores the number passed below. If the scene has no such screen, the
    // player leaves at once.
    TypedCombatFlow->HideAllTagTabs();
    if (PostBattleScreen)
        PostBattleScreen->ShowResults(0);
    else
        PvPBattleLoader::Leave();
}

void PvPTeamCombatSystem::ShowDefeatScreen() {
    HideGameHelp();
    SetShown(OptionButtons, false);
    CombatSystemBase::ShowDefeatScreen();
}

void PvPTeamCombatSystem::HideDefeatScreen() {
    CombatSystemBase::HideDefeatScreen();
    // Repeated after the base call, so that closing the defeat screen doesn't bring the buttons
    // back.
    SetShown(OptionButtons, false);
}

// ---- Pause, speed, giving up ----

void PvPTeamCombatSystem::Pause() {
    // Once the player has given up, there is nothing left to pause, and the question must not open
    // again.
    if (SurrenderScreenComponent && SurrenderScreenComponent->IsSurrenderPressed) return;
    if (CurrentModifierPanel) CurrentModifierPanel->ShowPanel(false);
    OnClickGiveUp();
}

void PvPTeamCombatSystem::OnClickGiveUp() {
    if (!SurrenderScreenComponent || !CanPause()) return;
    // Pauses without the usual popup, because the surrender screen takes its place.
    PauseNoPopup();
    SurrenderScreenComponent->GetObject()->SetActive(true);
}

void PvPTeamCombatSystem::CancelSurrender() {
    Paused = false;
    engine::Clock::SetScale(1);
    ZXAudioManager::ResumeAllSound();
    // The player's choice of speed is applied after the clock's scale is back at 1, so that it has
    // the last word. With the toggle missing or off, that is kUsualSpeed.
    ToggleBattleSpeed(SpeedUpToggle && SpeedUpToggle->IsOn());
    HideSurrenderScreen();
}

void PvPTeamCombatSystem::HideSurrenderScreen() {
    CombatSystemBase::HideSurrenderScreen();
    const bool has_given_up = SurrenderScreenComponent && SurrenderScreenComponent->IsSurrenderPressed;
    // Goes on only if the player has given up and the clock still stands still. The battle must
    // run again then, or the way to the results would wait on a stopped clock. After
    // CancelSurrender the scale is already above 0, so nothing is done twice.
    if (!has_given_up || engine::Clock::Scale() > 0) return;
    Paused = false;
    engine::Clock::SetScale(1);
    ZXAudioManager::ResumeAllSound();
    SetBattleSpeed(kUsualSpeed);
}

void PvPTeamCombatSystem::EndBattle() {
    if (SurrenderScreenComponent && SurrenderScreenComponent->IsSurrenderPressed) return;
    CombatSystemBase::EndBattle();
}

void PvPTeamCombatSystem::ToggleBattleSpeed(bool speedUp) {
    // Switching the speed-up off returns to 1.25, the arena's usual speed, so the base is only
    // asked to speed up.
    if (speedUp)
        CombatSystemBase::ToggleBattleSpeed(true);
    else
        SetBattleSpeed(kUsualSpeed);
}

void PvPTeamCombatSystem::DisableAutoPlay() {
    CombatSystemBase::DisableAutoPlay();
    // The story's switches are turned off too. PvPTeamCombatFlow does this when the last round is
    // lost, so a lost arena battle also affects the next story battle.
    for (const char* story_setting : {"AutoPlayStatus", "SpeedUpStatus"}) engine::Preferences::SetInt(story_setting, 0);
}

}  // namespace game
