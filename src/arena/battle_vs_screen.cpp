/*
 * Shows the player against the opponent stored in PvPBattleData, and offers suggested teams,
 * another opponent and the battle itself. Show activates the screen and fills both cards before it
 * works out a suggestion. PreviousTeam holds the members that can be restored, and TakenTeam those
 * present after the last accepted suggestion; comparing the latter with the current teams reveals
 * a change by hand. A new opponent arrives through ArenaView, which calls Show again. The battle
 * starts only after the server has answered, when ArenaView calls EnterPvPBattle.
 */
#include "arena/battle_vs_screen.h"

#include <algorithm>

#include "arena/arena_view.h"
#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "battle/select/company.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_currency_data.h"
#include "data/rules/arena_rules.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "frame/nav_bar_view.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "shop/missing_money.h"
#include "teams/team_slots.h"
#include "tutorial/tutorial_data.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(BattleVsScreen)

namespace {

// The number of places that take part, and so the length a list must have for PutIntoTeams to
// accept it. Such lists run team by team: first the members of team 0, then those of team 1.
size_t Seats() {
    return size_t(kTeamSize * OwnProfile().RoundsInFight());
}

// Returns the members of the player's teams that take part: in low leagues only the first team fights.
std::vector<int> Members() {
    const TeamData& teams = OwnProfile().PvPTeamData;
    const UserTeamData* first = teams.GetTeamData(0);
    return OwnProfile().RoundsInFight() == 1 && first ? first->Members : teams.GetAllTeamMembers();
}

}  // namespace

// ---- Opening and closing the screen ----

void BattleVsScreen::Show(bool active) {
    // The button must work again for this opponent, even if it was pressed for an earlier one.
    IsBattleButtonPressed = false;
    if (!active) return SetActive(false);
    // Hidden until SetupSuggestedTeamUI has decided which of them suits the new opponent.
    for (const auto& part : {RecommendTeamButton, UndoTeamButton, UsingRecommendTeamText}) SetShown(part, false);
    if (IsActive())  // another opponent was found: play the opening animation again
        GetObject()->SetActive(false);
    SetActive(true);
    PopulateSuggestedTeam();
    SetupSuggestedTeamUI();
}

void BattleVsScreen::SetActive(bool active) {
    GetObject()->SetActive(active);
    NavBarView& bars = *NavBarView::Instance();
    bars.ShowNavBar(!active);
    bars.ShowTopBar(!active);
    bars.EnableGenericCurrency(active);
    // The arena hides its own contents when this screen opens. When it closes, the arena shows
    // them again and redraws the team, which may have changed here.
    if (const engine::Ref<ArenaView> arena = PvPArenaSystem::Instance()->ArenaView) {
        if (active)
            arena->OnEnterBattleVsScreen();
        else
            arena->OnLeaveBattleVsScreen();
    }
    if (!active) return;
    SetRerollCost();
    SetPlayer();
    SetOpponent();
    ShowStakes();
}

void BattleVsScreen::SetRerollCost() {
    SetWords(RerollCostText, UtilityMethods::LocaliseNumberSeperators(OwnProfile().RerollCost()));
}

// ---- Both players ----

void BattleVsScreen::SetPlayer() {
    Player->ShowSelf();
    UpdatePlayerTeam();
}

void BattleVsScreen::SetOpponent() {
    Opponent->ShowOpponent();
    ShowRounds(*Opponent, false);
}

void BattleVsScreen::Refresh() {
    UpdatePlayerTeam();
    SetOpponent();
}

void BattleVsScreen::UpdatePlayerTeam() {
    Player->SetTeamRating(PvPArenaSystem::GetTeamRating());
    ShowRounds(*Player, true);
}

void BattleVsScreen::ShowRounds(BattlePlayer& side, bool is_player) {
    const int rounds = OwnProfile().RoundsInFight();
    // With one round, only index 0 is shown and SetRound is called just for round 1. The index
    // here starts at 0, the round at 1.
    for (size_t i = 0; i < Rounds.size(); ++i) SetShown(Rounds[i], int(i) < rounds);
    for (int round = 1; round <= rounds; ++round) side.SetRound(round, is_player);
}

void BattleVsScreen::ShowStakes() {
    const UserPvPData& player = OwnProfile();
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(player.CurrentLeaugePID);
    if (!league) return;
    const int theirs = PvPBattleData::Instance()->Trophies;
    SetWords(TrophiesToWin, Signed(UtilityMethods::GetTrophyChange(*league, player.Trophies, theirs, true)));
    SetWords(TrophiesToLose, Signed(UtilityMethods::GetTrophyLoss(*league, player.Trophies, theirs)));
    const bool is_new_day = player.NextDailyRewardTime <= TimerManager::GetNonCheatTime();
    // The daily limit caps the prize. With 100 for a victory, a limit of 500 and 450 already won,
    // min(100, 50) leaves 50. On a new day the old total no longer counts, so the full 100 is
    // shown. At the limit the result is 0 and the prize is hidden below.
    const int gold = std::min(league->GoldVictory, league->MaxDailyGold - (is_new_day ? 0 : *player.TotalGoldWin));
    const int keys = std::min(league->KeysVictory, league->MaxDailyKeys - (is_new_day ? 0 : *player.TotalKeysWin));
    SetWords(GoldToWin, UtilityMethods::LocaliseNumberSeperators(gold));
    SetWords(KeysToWin, engine::ToText(keys));
    SetShown(GoldToWinObject, gold > 0);
    SetShown(KeysToWinObject, keys > 0);
    SetWords(RoundsWord, Localise(player.RoundsInFight() == 1 ? "LOC_ARENA_ONE_ROUND" : "LOC_ARENA_THREE_ROUNDS"));
}

// ---- Suggested teams ----

// Suggests the creatures that suit all of the opponent's teams best, in the order of the rounds. The player can restore
// their own teams after any number of accepted suggestions, until they change a suggested team by hand.
void BattleVsScreen::PopulateSuggestedTeam() {
    // Say the player's own teams are A and they accept suggestion B, so TakenTeam is B. For the
    // next opponent the current teams still equal B, and PreviousTeam stays A. If the player has
    // edited B, the lists differ, and the edited teams become those to restore.
    if (Members() != TakenTeam) {
        PreviousTeam = Members();
        TakenTeam.clear();
    }
    std::vector<ElementType> elements;
    const auto& teams = PvPBattleData::Instance()->Teams;
    // Teams beyond the rounds in fight don't influence the suggestion, and an opponent may have
    // fewer teams than there are rounds. Members without content data are left out.
    for (size_t team = 0; team < std::min(teams.size(), Seats() / kTeamSize); ++team)
        for (const auto& member : teams[team].MonsterDataList)
            if (const ContentMonsterData* species = member->Content()) elements.push_back(species->Element);
    SuggestedTeam.clear();
    if (!elements.empty())
        SuggestedTeam = SuggestTeam(elements, MonsterCollection::Instance()->GetMonstersList(),
                                    Global::GConfig->SuggestedTeam, Seats());
}

void BattleVsScreen::SetupSuggestedTeamUI() {
    const std::vector<int> members = Members();
    // Only membership counts, not the place: suggested creatures that already fight in another
    // order or team are in use.
    const bool is_in_use = std::ranges::all_of(SuggestedTeam, [&](int id) { return engine::Contains(members, id); });
    const bool has_changed = PreviousTeam != members;
    // PutIntoTeams ignores a list of any other length, so a suggestion that doesn't fill the
    // places isn't offered.
    SetShown(RecommendTeamButton, !is_in_use && SuggestedTeam.size() == Seats());
    SetShown(UsingRecommendTeamText, is_in_use && !has_changed);
    SetShown(UndoTeamButton, is_in_use && has_changed);
}

void BattleVsScreen::ApplySuggestedTeam() {
    PutIntoTeams(SuggestedTeam);
    // Read back instead of copying SuggestedTeam, because PutIntoTeams may have kept a current
    // member or left a gap. A plain copy would then look like a change by hand.
    TakenTeam = Members();
    SetupSuggestedTeamUI();
}

void BattleVsScreen::UndoTeam() {
    PutIntoTeams(PreviousTeam);
    // Read back as well, since a former member may not have been able to return. Otherwise the
    // teams would still count as changed and the undo button would stay.
    PreviousTeam = Members();
    TakenTeam.clear();
    SetupSuggestedTeamUI();
}

// Forms the teams from these members. If one of them can't join any more, for example because the player no longer has
// it, the current member keeps the place, unless it is itself one of `members`.
void BattleVsScreen::PutIntoTeams(const std::vector<int>& members) {
    // Also covers a list made for another number of rounds; the teams then stay untouched.
    if (members.size() != Seats()) return;
    UserPvPData& player = OwnProfile();
    // Copied before the teams are emptied, because the loop below looks up who held each place.
    const ArenaTeamData before = player.PvPTeamData;
    for (int team = 0; team < player.RoundsInFight(); ++team) player.PvPTeamData.ResetTeamData(team);
    for (int i = 0; i < int(members.size()); ++i) {
        // If a team had 3 places, i = 4 would mean team 1, slot 1.
        const int team = i / kTeamSize, slot = i % kTeamSize, current = before.GetTeamMember(team, slot);
        int member = members[size_t(i)];
        // An empty place, -1, needs no check. A current member that is also in the list has a
        // place of its own there, so keeping it here as well would enter it twice.
        if (member != -1 && !TeamSlots::MayJoin(member, team))
            member = engine::Contains(members, current) ? -1 : current;
        player.PvPTeamData.AddTeamMember(member, team, slot, false);
    }
    player.SerializeTeams(true);  // stored even if all places are empty now
    player.MarkFighters();
    ZXAudioManager::PlayOneShot(SoundEvent::TeamMonSelect);
    UpdatePlayerTeam();
}

// ---- Another opponent ----

void BattleVsScreen::OnClickRerollButton() {
    if (!IsActive()) return;  // the season has ended while the player was buying coins
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
    const PriceTag price{ZXObjectType::SoftCurrency, OwnProfile().RerollCost()};
    // After the purchase the whole click runs again, so the price is read and checked afresh.
    if (!OfferMissingCurrency(price, this, [this] { OnClickRerollButton(); })) DoReroll();
}

void BattleVsScreen::DoReroll() {
    PvPArenaSystem& system = *PvPArenaSystem::Instance();
    system.RememberPlayer(PvPBattleData::Instance()->PlayerName);
    // If found players are left, the server only has to confirm the price and the next one is
    // shown. Otherwise a new search starts, and its flags must be reset first: foundOpponent is
    // still set from the search that found this opponent, and the reply would be dropped.
    if (!system.RequestedPlayers.empty()) {
        ServerWait::Show();
        Dispatcher::Send(MDoReroll::CMsg{.UserID = OrvaneAccounts::UserID()});
    } else {
        system.ArenaView->ResetPlayerRequest();
        system.ArenaView->ShowWaitScreen();
        MPvPPlayerRequest::CMsg search{.ReduceRerollCost = true};
        search.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(search));
    }
    ZXAudioManager::PlayOneShot(SoundEvent::CurrencySpent);
}

// ---- Editing the teams, and starting the battle ----

void BattleVsScreen::OnClickEditTeamButton() {
    // ArenaView::EnterState reads this when the player returns from the teams, and opens this
    // screen again.
    ShowScreenOnEnterState = true;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    StateManager::ChangeState<State::TeamBuildingPvP>();
}

void BattleVsScreen::OnClickBattleButton() {
    // Blocks a second tap while the server's answer is pending. The flag is set only after
    // CanFight has agreed, so a team with gaps doesn't lock the button.
    if (IsBattleButtonPressed) return;
    ZXAudioManager::PlayOneShot(SoundEvent::MapBattleSelect);
    if (!ArenaView::CanFight()) {
        ShowScreenOnEnterState = true;
        return;
    }
    IsBattleButtonPressed = true;
    PvPArenaSystem::Instance()->OnArenaButtonsTapped.Raise(TutorialCompletionType::ArenaBattleButtonTapped);
    ServerWait::Show();
    MPvPBattleEnter::CMsg entry{.OpponentTrophies = PvPBattleData::Instance()->Trophies};
    entry.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(entry));
}

void BattleVsScreen::EnterPvPBattle() {
    IsBattleButtonPressed = false;
    PvPArenaSystem& system = *PvPArenaSystem::Instance();
    system.ClearRequestedPlayers();
    system.RememberPlayer(PvPBattleData::Instance()->PlayerName);
    // The mode and the transition are set before ChangeState, so that both are in place when the
    // change begins.
    Global::BattleMode = BattleModeType::PvP;
    StateManager::Instance()->TransitionType = ScreenTransitionType::Arena;
    StateManager::ChangeState<State::BattlePvP>();
}

void BattleVsScreen::PlaySoundVSBattle() {
    ZXAudioManager::PlayOneShot(SoundEvent::PvPFound);
}

}  // namespace game
