/*
 * Shows one of the player's creatures on a tile and passes on what the player does with it. A tile
 * in a list gets an index through Populate; Refresh then has PopulateFromOwned look up the record,
 * either in the collection or, for the other sources, from the screen's guest. A single tile is
 * filled by its owner through PopulateFromMonsterData. Both ways go through Dress, which resets
 * the look, and end in UpdateSelected, which marks the choice. While the tile is enabled, changes
 * to the player's creatures lead back to Refresh. Taps go to the guest before the collection, and
 * the guest can keep them.
 */
#include "monsters/view/monster_collection_item.h"

#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/messages/monsters.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/anim/motion.h"
#include "meta/factions/conversion_system.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/state_manager.h"
#include "notify/ig_notification_system.h"
#include "online/orvane_accounts.h"
#include "teams/team_slots.h"
#include "ui/monster_tile.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

namespace game {

using enum MonsterCollectionItem::eItemState;

REGISTER(MonsterCollectionItem)

namespace {

MonsterCollectionSystem& Screen() {
    return *MonsterCollectionSystem::Instance();
}

// TeamBuildingSelect doesn't count here; Tap and GetPermittedInputs test for it separately.
bool IsTeamScreen() {
    return StateManager::IsState<State::MonsterCollection>() || StateManager::IsState<State::TeamBuildingPvP>();
}

}  // namespace

// Every handler registered here needs its Remove in OnListenerDestroy, or screen changes would
// still be sent to a destroyed tile.
void MonsterCollectionItem::OnListenerAwake() {
    IStateHandler<State::MonsterCollection>::Register(this);
    IStateHandler<State::TeamBuildingSelect>::Register(this);
    IStateHandler<State::TrophyRoad>::Register(this);
}

void MonsterCollectionItem::OnListenerDestroy() {
    IStateHandler<State::MonsterCollection>::Remove(this);
    IStateHandler<State::TeamBuildingSelect>::Remove(this);
    IStateHandler<State::TrophyRoad>::Remove(this);
}

void MonsterCollectionItem::OnEnable() {
    if (!DataLayer::IsNull())
        DataLayer::Instance()->PlayerMonsters.CollectionChanged.Add(this, &MonsterCollectionItem::OnCollectionChanged);
}

void MonsterCollectionItem::OnDisable() {
    // A disabled tile doesn't hear of changes. It catches up at its next Refresh, which looks the
    // creature up again by its MUID.
    if (!DataLayer::IsNull()) DataLayer::Instance()->PlayerMonsters.CollectionChanged.RemoveAll(this);
    // Without this, a tile that is disabled while its creature is being carried would still be
    // pale when it comes back.
    SetAway(false);
}

void MonsterCollectionItem::OnExitState(State::MonsterCollection, State::Type) {
    SetInteractable(false);
    // Leaving the collection counts as having seen the creature, even if it was never tapped. This
    // reaches just the creatures that a tile holds at that moment.
    if (ItemData) ItemData->New = false;
}

void MonsterCollectionItem::SetInteractable(bool interactable) {
    if (SelectionButton) SelectionButton->SetInteractable(interactable);
}

// ---- What the tile shows ----

void MonsterCollectionItem::Populate(int index) {
    SetIndex(index);
    is_in_list_ = true;
    Refresh();
}

// The tile starts out untappable, so each early way out has to allow taps itself. The calendar
// does so and keeps what its owner put on the tile; while hatching, and in the register of
// species, the tile stays untappable.
void MonsterCollectionItem::Refresh() {
    SetInteractable(false);
    SetShown(Drafted, false);
    if (StateManager::IsState<State::Hatch>()) return;
    if (StateManager::IsState<State::LoginCalendar>()) return SetInteractable(true);
    if (Screen().State != CollectionState::MonsterDex) PopulateFromOwned();
}

void MonsterCollectionItem::PopulateFromOwned() {
    ICollectionGuest* guest = Screen().Guest();
    // A forced record is used once: the exchange empties the field, so the Refresh after this one
    // reads the list again.
    if (ForcedUpdateItem)
        ItemData = std::exchange(ForcedUpdateItem, nullptr);
    else if (Source == DataSource::Collection)
        ItemData = Screen().GetMonsterDataByIndex(Index());
    else
        ItemData = guest ? guest->GetMonster(Source, Index()) : nullptr;
    // The list may hold an older record of the creature.
    if (const auto now = ItemData ? MonsterCollection::Instance()->GetMonsterData(ItemData->MUID) : nullptr)
        ItemData = now;

    const bool loaded = MonsterCollection::Instance()->Loaded();
    SetShown(LoadingIndicator, !loaded);
    // In this class, only SetBoostContribution shows this again, so it has to be called after the
    // tile was filled, not before.
    SetShown(UpgradeBoostParent, false);
    SetInteractable(loaded);
    // An empty tile goes through UpdateSelected too, which hides the marks left by the previous
    // creature before it returns for lack of a new one.
    if (!loaded || !ItemData) {
        if (Tile) Tile->ShowEmpty();
        return UpdateSelected();
    }
    Dress();
    // This has to come before UpdateSelected, which sets the fade once more on the PvP team
    // screen. In the other order, a creature that may not join would look available.
    Dim(Source == DataSource::DraftsIncompatible || Source == DataSource::NonUpgradeable);
    if (ConversionStoneCount)
        ConversionStoneCount->SetContent(std::to_string(UtilityMethods::GetTokensFromReputation(*ItemData->InitData)));
    // On the upgrade screen, both marks are switched off, whatever the creature has to tell.
    if (Source == DataSource::Collection) {
        const bool tells_news = !StateManager::IsState<State::Upgrade>();
        if (Tile) Tile->SetNew(ItemData->New && tells_news);
        SetShown(NewNotification, ItemData->WantsRune() && tells_news);
    }
    if (Source == DataSource::Collection || Source == DataSource::DraftsCompatible || Source == DataSource::Upgradeable)
        SetShown(EnhanceNotification, ItemData->CanGrowNow());
    SetShown(HatchNotification, false);
    UpdateSelected();
    // Creature 57 gives "Monster57", and "Monster57Button" for a button on an object of its own.
    // If the button sits on the tile's own object, the second name would replace the first, hence
    // the check.
    GetObject()->SetName("Monster" + std::to_string(*ItemData->MUID));
    if (SelectionButton && SelectionButton->GetObject() != GetObject())
        SelectionButton->GetObject()->SetName(GetObject()->Name() + "Button");
}

// This doesn't make the tile part of a list, so OnCollectionChanged passes it over, and the owner
// must call again when the creature changes. With null, the tile forgets its creature but its look
// stays as it was.
void MonsterCollectionItem::PopulateFromMonsterData(std::shared_ptr<MonsterData> data) {
    ItemData = std::move(data);
    if (!ItemData) return;
    SetShown(LoadingIndicator, false);
    SetShown(UpgradeBoostParent, false);
    SetInteractable(true);
    Dress();
    Dim(false);
    SetShown(NewNotification, false);
    SetShown(EnhanceNotification, false);
    SetShown(HatchNotification, false);
    UpdateSelected();
}

// Needs a creature in ItemData. It clears state and highlight, so anything that marks the tile
// must run after it.
void MonsterCollectionItem::Dress() {
    SetItemState(Idle);
    Highlight(false);  // UpdateSelected may highlight it again
    if (Tile) Tile->Show(*ItemData);
    SetLevel();
    UpdateLock();
}

void MonsterCollectionItem::UpdateLock() {
    SetShown(LockNotification, ItemData && ItemData->InitData && *ItemData->InitData->IsLocked);
}

void MonsterCollectionItem::Dim(bool dimmed) {
    if (Tile) engine::Motion::SetFade(Tile, dimmed ? 0.45f : 1);
}

// The number goes into the part of the tile named "Level", which is looked up at each call, so the
// tile's template must keep that name. Without a creature, the text is emptied.
void MonsterCollectionItem::SetLevel() {
    if (Tile)
        Tile->GetObject()->Part<engine::Text>("Level").SetContent(ItemData ? std::to_string(*ItemData->Level) : "");
}

void MonsterCollectionItem::SetBoostContribution() {
    const int boost = ItemData ? ItemData->UpgradeBoostContribution : 0;
    SetShown(UpgradeBoostParent, boost > 0);
    if (boost <= 0 || !UpgradeBoostNumber) return;
    // The fallback for boosts that no tier covers. As its cap is 100, a tier with a higher cap is
    // never chosen.
    ColourTier chosen{100, {}};
    // Finds the lowest cap that still covers the boost, whatever the order of the tiers. With caps
    // of 25, 50 and 100 and a boost of 30, 25 is too low, 50 is taken, and 100 is then refused for
    // being above 50. Of two equal caps, the later one wins.
    for (const ColourTier& tier : UpgradeColourTiers)
        if (tier.Cap >= boost && tier.Cap <= chosen.Cap) chosen = tier;
    UpgradeBoostNumber->SetContent(std::to_string(boost));
    UpgradeBoostNumber->SetColor(chosen.Colour);
}

void MonsterCollectionItem::Highlight(bool highlight) {
    SetShown(Highlighted, highlight);
}

void MonsterCollectionItem::SetItemState(eItemState state) {
    itemState = state;
    // The animator receives the plain number, such as 6 for Selected, so the values of eItemState
    // must stay in step with the animator's states.
    if (ItemAnimator) ItemAnimator->SetInt("State", int(state));
    if (Tile) Tile->SetChosen(state == SelectedTeam || state == Selected);
}

// Clears the marks, then lets a guest decide alone: with a guest, nothing below its call runs.
// Without one, only the collection and the PvP team screen mark members of a team; elsewhere the
// tile stays as Dress left it.
void MonsterCollectionItem::UpdateSelected() {
    SetShown(SelectedForConversion, false);
    SetShown(Drafted, false);
    if (!MonsterCollection::Instance()->Loaded() || !ItemData) return;
    if (ICollectionGuest* guest = Screen().Guest()) return guest->UpdateSelected(*this);
    if (Screen().State != CollectionState::OwnedMonsters) return;
    if (StateManager::IsState<State::MonsterCollection>()) {
        const TeamData& teams = UtilityMethods::User()->UserTeamData;
        GetObject()->SetActive(true);
        // The index is that of the place in the team, so 0 is a member too; a negative one means
        // that the creature isn't in the current team.
        SetItemState(teams.MonsterIndexInTeam(ItemData->MUID, teams.CurrentTeamIndex) >= 0 ? SelectedTeam : Idle);
    } else if (StateManager::IsState<State::TeamBuildingPvP>()) {
        GetObject()->SetActive(true);
        SetItemState(TeamSlots::IsInTeam(ItemData->MUID) ? SelectedTeam : Idle);
        Dim(!TeamSlots::MayJoin(ItemData->MUID));  // pale if the creature is in another round's team
    }
}

// Needs a creature in ItemData. New is cleared before the collection checks its badge, as this
// creature would otherwise still count as new.
void MonsterCollectionItem::DisableNewNotification() {
    ItemData->New = false;
    if (Tile) Tile->SetNew(false);
    // Having been seen doesn't settle this reason for the mark, so it can stay lit after the tap.
    SetShown(NewNotification, ItemData->WantsRune());
    MonsterCollection::Instance()->ClearBadgeIfNothingIsNew();
}

// On the collection screen, a replaced record concerns just the tile that shows this creature: a
// change to creature 12 leaves the tile of creature 13 alone. Additions and removals can shift the
// indices, so there every tile in a list looks its creature up again.
void MonsterCollectionItem::OnCollectionChanged(const CollectionChange<int, MonsterData>& change) {
    if (!is_in_list_ || StateManager::IsState<State::TrophyRoad>()) return;
    if (!StateManager::IsState<State::MonsterCollection>() || change.Action != CollectionAction::Replace)
        return Refresh();
    for (const auto& [key, monster] : change.NewItems)
        if (ItemData && key == int(*ItemData->MUID)) {
            // Hands over the new record directly, as the list behind the index may still hold the
            // old one.
            ForcedUpdateItem = monster;
            Refresh();
        }
}

// ---- Taps ----

void MonsterCollectionItem::Tap() {
    if (Screen().State == CollectionState::MonsterDex && DexData) return ShowMonsterInfo();
    if (!ItemData) return;
    ICollectionGuest* guest = Screen().Guest();
    // If the guest takes the tap, the creature keeps its mark as new and isn't selected in the
    // collection.
    if (guest && guest->OnTap(*this)) return;
    if (!IsTeamScreen() && !StateManager::IsState<State::TeamBuildingSelect>()) return;
    DisableNewNotification();
    Screen().SelectMonster(this);
}

void MonsterCollectionItem::ShowMonsterInfo() {
    MonsterInfoPanel* panel = GlobalMonsterInfo::Panel();
    if (!panel) return;
    using enum MonsterInfoPanel::InfoState;
    if (Screen().State == CollectionState::MonsterDex && DexData)
        panel->ShowDex(*DexData);
    else
        panel->Show(ItemData, StateManager::IsState<State::TeamBuildingSelect>() ? TeamBuilding : MonsterCollection,
                    InfoRuneSlot::SlotMode::OwnedMonster, false, this);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
}

void MonsterCollectionItem::UseMonster() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    ICollectionGuest* guest = Screen().Guest();
    // True means that the guest has placed the creature itself, so no token is made.
    if (guest && guest->OnUse(*this)) return Screen().HideSelecters();
    if (!TokenSlot) return;
    ITokenBase* token = TokenSlot->GenerateToken(GetObject()->Position(), nullptr);
    if (!token) return;
    TokenEventBroadcaster& events = *TokenEventBroadcaster::Instance();
    // Outside the team screens, no free place is looked for, so there the player always chooses
    // one.
    ITokenSlot* free = IsTeamScreen() ? Screen().GetFreeTeamMemberSlot() : nullptr;
    // Until a place is chosen, input is limited to the objects named by GetPermittedInputs. The
    // limit is set before listeners hear of the token.
    if (!free) EventSystemSingleton::LimitInput(GetPermittedInputs());
    events.OnTokenGenerated({token, TokenSlot.Get()});
    Screen().MonsterUsedEvent.Raise({*ItemData->MUID});
    if (!free) return token->Wait();
    // Listeners hear of the token first, then of the creature's use, and of the deposit only once
    // the token is in its slot.
    token->DepositTokenIntoSlot(free);
    events.OnTokenDeposited({token, free});
}

void MonsterCollectionItem::Enhance() {
    // The guest is merely told: unlike OnTap and OnUse, this call can't stop the change of screen.
    if (ICollectionGuest* guest = Screen().Guest()) guest->OnEnhance(*this);
    Screen().OpenFor(State::Enhance(), ItemData);
}
void MonsterCollectionItem::Upgrade() {
    Screen().OpenFor(State::Upgrade(), ItemData);
}

void MonsterCollectionItem::Unlock() {
    Dispatcher::Send(
        MLockMonster::CMsg{.UserID = OrvaneAccounts::UserID(), .MonsterID = ItemData->MUID, .LockedState = false});
    // Set at once, without waiting for the server's answer. It must precede UpdateLock, which
    // reads it, and OnLockChanged, where a guest such as UpgradeSystem works out its lists anew.
    ItemData->InitData->IsLocked = false;
    UpdateLock();
    Screen().HideSelecters();
    if (ICollectionGuest* guest = Screen().Guest()) guest->OnLockChanged();
}

void MonsterCollectionItem::Donate() {
    Screen().HideSelecters();
    if (ItemData) ConversionSystem::AskToDonate({ItemData});
}

void MonsterCollectionItem::DonateLocked() {
    // Null means that nothing stands in the way, so the donation goes ahead; otherwise the result
    // is the text of the popup.
    const char* reason = ConversionSystem::WhyNot(*ItemData);
    if (!reason) return Donate();
    InformationPopUp::ShowInfoPopUp("LOC_DONATE_LOCKED_HEADER", reason, InformationType::Negative);
}

void MonsterCollectionItem::SetTeam(int teamIndex, int teamMemberIndex) {
    if (ItemData) UtilityMethods::User()->UserTeamData.AddTeamMember(ItemData->MUID, teamIndex, teamMemberIndex, false);
}

// Looks at the given team alone, so a creature in team 0 is still available for team 1. An empty
// tile is never available.
bool MonsterCollectionItem::MonsterAvailableForTeam(int teamIndex) const {
    return ItemData && !UtilityMethods::User()->UserTeamData.MonsterInTeam(ItemData->MUID, teamIndex);
}

// These are names of objects in the scene, so renaming one there means changing it here too, or it
// can't be tapped while a place is being chosen.
const std::vector<std::string> MonsterCollectionItem::TeamInputs = {"FullscreenBlocker",
                                                                    "TeamPanel1",
                                                                    "TeamPanel2",
                                                                    "TeamPanel3",
                                                                    "TeamPanelButton1",
                                                                    "TeamPanelButton2",
                                                                    "TeamPanelButton3",
                                                                    "(singleton) SystemButtonEventHandlerStack",
                                                                    "Current",
                                                                    "Matched",
                                                                    "Maxed",
                                                                    "Back"};

std::vector<std::string> MonsterCollectionItem::GetPermittedInputs() const {
    const bool has_teams = IsTeamScreen() || StateManager::IsState<State::TeamBuildingSelect>();
    return has_teams ? TeamInputs : std::vector<std::string>();
}

// ---- Carrying ----

bool MonsterCollectionItem::CanBeCarried() const {
    // One creature is carried at a time, so nothing can be picked up while another token is
    // selected.
    if (!ItemData || !TokenSlot || SelectedToken::Selected || !Screen().HasTeam() ||
        Screen().State != CollectionState::OwnedMonsters)
        return false;
    if (IsTeamScreen()) return TeamSlots::MayJoin(ItemData->MUID);
    const ICollectionGuest* guest = Screen().Guest();
    // Away from the team screens, the guest decides, and a tile that is already chosen can't be
    // picked up again.
    return guest && itemState == Idle && guest->MayJoin(*this);
}

// Sets the same fade as Dim, so whichever of the two is called last wins.
void MonsterCollectionItem::SetAway(bool away) {
    if (!Tile) return;
    engine::Motion::SetFade(Tile, away ? 0.16f : 1);
}

}  // namespace game
