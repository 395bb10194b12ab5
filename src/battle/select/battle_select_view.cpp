/*
 * Leads the player from a chosen page, or straight from a quick battle, into the battle or a raid,
 * and asks about keys on the way. The pending fields are the shared state: SetCurrentContentPanel
 * copies them from a page, QuickBattleSelect fills them without one, and the later steps read
 * them. CheckKeysBeforeBattleEnter either goes on to ConfirmBattleEnter or opens a question whose
 * answers lead back to one of these two. ConfirmBattleEnter gives everything to BattleLoader
 * before it changes the state, and the server's reply then corrects the key. ContentScroller is
 * set from LoadStateData until UnloadStateData.
 */
#include "battle/select/battle_select_view.h"

#include "battle/battle_loader.h"
#include "battle/battle_sound.h"
#include "battle/select/battle_select_content.h"
#include "battle/select/battle_select_content_scroller.h"
#include "battle/select/company.h"
#include "battle/select/confirmation_popup_ex.h"
#include "battle/select/raid_popup.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/shop.h"
#include "content/global.h"
#include "content/localisation/localisation_table.h"
#include "content/localisation/localise_count.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "content/util/extension_methods.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/user_key_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/player_levels.h"
#include "data/rules/shop_rules.h"
#include "engine/base/contains.h"
#include "frame/pop_up_handler.h"
#include "loot/loot_tables.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "rewards/key_purchase_before_battle_popup.h"
#include "ui/controls/screen_fitting.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Routine;

SYSTEM(BattleSelectView)

namespace {

bool IsWon(const BattleTableEntry& battle, BattleTier tier) {
    const bool is_main = ExtensionMethods::IsMainNode(battle.BattleType);
    // Like the medal, progress is kept by battle, difficulty and whether the battle is on the main
    // path.
    return DataLayer::Instance()->UserGameData->GetBattleProgressBit(battle.PID, tier, is_main);
}

// Whether the player will find a creature in the chest for their first victory in this battle. Such a chest opens
// without a key.
bool HasMonsterInChest(const BattleTableEntry& battle, BattleTier tier) {
    // After the first victory the chest comes from another table, so this exception ends.
    return !IsWon(battle, tier) && UtilityMethods::OpensWithoutKey(ForTier(battle.FirstTimeRewards, tier));
}

}  // namespace

// ---- The screen ----

Routine BattleSelectView::LoadStateData() {
    ContentScroller = ScreenContent<BattleSelectContentScroller>(State::BattleSelect());
    if (!ContentScroller) co_return;
    if (SafeZoneScaler) {
        // The scaler gets its rectangle before it is started by hand.
        SafeZoneScaler->SafeRect = ContentScroller->SafeZone;
        SafeZoneScaler->ManualStart();
    }
    // Components start to listen to state changes when they are first active.
    ContentScroller->GetObject()->SetActive(true);
    // Done while the object is active; it is then switched off again until OnEnterState.
    ContentScroller->Initialise();
    ContentScroller->GetObject()->SetActive(false);
}

Routine BattleSelectView::UnloadStateData() {
    // Cleanup needs the scroller, so it runs before the reference is dropped.
    if (ContentScroller) ContentScroller->Cleanup();
    ContentScroller = nullptr;  // destroyed with the screen's content
    co_return;
}

void BattleSelectView::OnEnterState(State::BattleSelect, State::Type) {
    NodeRedirectPID = -1;
    NodeRedirectDifficulty = BattleTier::Normal;
    // If this stayed set from an earlier visit, buying keys for another reason would start a
    // battle.
    PendingBattleEnterAfterKeysPurchase = false;
    if (!ContentScroller) return;
    ContentScroller->GetObject()->SetActive(true);
    // -1 means that no page is stored. Any other number holds both the node and the difficulty,
    // and takes precedence over the map's selection.
    if (StateManager::Page() != -1) return ContentScroller->ShowAgain(StateManager::Page());
    // The player may have come without tapping a place on the map.
    const Node* place = Node::SelectedNode;
    const BattleTier tier = DataLayer::Instance()->UserGameData->CurrentBattleTier();
    // Without a selected place, the screen opens at the latest node for the current difficulty.
    ContentScroller->Show(place ? place->PID() : NodesDataTable::GetLatestNodePID(tier));
}

void BattleSelectView::OnExitState(State::BattleSelect, State::Type) {
    if (!ContentScroller) return;
    // The panels are put away and the midnight timer is stopped before the object is switched off.
    ContentScroller->Hide();
    ContentScroller->GetObject()->SetActive(false);
}

void BattleSelectView::SetCurrentContentPanel(const BattleSelectContent& panel) {
    // These five fields belong together, as ConfirmBattleEnter passes them all to the loader.
    // Taking only some would mix the battle of one page with the rating or helper of another.
    PendingBattle = panel.PendingBattle;
    PendingDifficulty = panel.PendingDifficulty;
    PendingSubchapter = panel.PendingSubchapter;
    FriendlingOptionData = panel.FriendlingOptionData;
    TotalDisplayedBattleRating = panel.TotalDisplayedBattleRating;
}

Routine BattleSelectView::ScrollToNodeExternal(int nodePID) {
    MapManager* map = MapManager::Existing();
    // The selection also works without a loaded map; there is then nothing to move.
    ChapterMap* chapter = map ? map->LoadedChapter() : nullptr;
    if (!chapter || !chapter->PersistentData) co_return;
    const NodeMetaData* node = chapter->PersistentData->FindNode(nodePID);
    // A node that is still locked changes neither the selection nor the target of the map.
    if (node && node->State < NodeState::Unlocked) co_return;
    // A battle of another chapter has no node here. The map then doesn't scroll, but the target is
    // still stored below.
    if (node) chapter->ScrollToNode(nodePID, false, {});
    Node::SelectedNode = chapter->FindNode(nodePID);  // null while the map shows another chapter
    map->SetTargetNode(nodePID, false);
}

// ---- Into the battle ----

bool BattleSelectView::OpensChest(const BattleTableEntry& battle, BattleTier tier) {
    // Decides both how the chest is shown on the page and whether a battle starts with a key, so
    // the two agree.
    return UtilityMethods::HasKeys() || HasMonsterInChest(battle, tier);
}

void BattleSelectView::CheckKeysBeforeBattleEnter() {
    if (!PendingBattle) return;
    const UserData& user = *DataLayer::Instance()->UserGameData;
    // Tested before the keys, so that nobody is asked to buy keys for a battle they can't fight.
    if (!HasFighters(user))
        return InformationPopUp::ShowInfoPopUp("LOC_BSELECT_NOBODY", "LOC_BSELECT_NOBODY_WORDS",
                                               InformationType::Negative);
    // A battle already won starts without a question, even with 0 keys. The question is for
    // players who would miss the chest of their first victory.
    if (IsWon(*PendingBattle, PendingDifficulty) || OpensChest(*PendingBattle, PendingDifficulty))
        ConfirmBattleEnter();
    else
        ShowKeyOrBattlePurchasePrompt();
}

// The key is spent when the battle is won. `has_key` is also true for a chest that opens without one.
void BattleSelectView::ConfirmBattleEnter() {
    if (!PendingBattle) return;
    // Worked out again here, because this method is also reached through BattleWithoutKeys, where
    // the answer is usually false.
    const bool has_key = OpensChest(*PendingBattle, PendingDifficulty);
    CompanyAt.Clear();
    Global::BattleMode = BattleModeType::Regular;
    // The loader must have its parameters before the state changes to the battle below.
    BattleLoader::Instance()->SetBattleParameters(PendingDifficulty, PendingSubchapter, PendingBattle,
                                                  FriendlingOptionData, TotalDisplayedBattleRating, has_key);
    // After a defeat the map opens at this battle. CurrentNodeIndex must be set, too, because it replaces the target
    // when the player leaves the map.
    if (const int place = NodesDataTable::Instance()->GetNodePIDForBattle(PendingBattle->PID); place != -1) {
        MapManager::Instance()->SetTargetNode(place, false);
        MapManager::Instance()->CurrentNodeIndex = place;
    }
    StateManager::ChangeState<State::Battle>();
    PlayBattleSound(SoundEvent::MapBattleSelect);
    // The battle doesn't wait for the answer; Handle for MBattleEnter::SMsg adjusts the loader
    // when it comes.
    Dispatcher::Send(MBattleEnter::CMsg{
        .UserID = OrvaneAccounts::UserID(), .BattleID = PendingBattle->PID, .Difficulty = PendingDifficulty});
}

Routine BattleSelectView::Handle(MBattleEnter::SMsg reply) {
    BattleLoader& battle = *BattleLoader::Instance();
    // Stored first, because the test for the key below reads this list.
    battle.AppliedBoosters = reply.AppliedBoostersInBattle;
    // A player without keys relies on the booster for endless keys, which may already have expired on the server.
    if (battle.Key && DataLayer::Instance()->UserKeyData->keys < 1)
        battle.Key =
            engine::Contains(battle.AppliedBoosters, UtilityMethods::GetBoosterPID(BoosterType::EndlessKeys)) ||
            (PendingBattle && HasMonsterInChest(*PendingBattle, PendingDifficulty));
    RewardReceiver::ApplyRewards(reply.Results);
    co_return;
}

Routine BattleSelectView::Handle(MCheatSkipBattle::SMsg) {
    co_await engine::NextFrame();
}

// ---- Keys ----

void BattleSelectView::ShowKeyOrBattlePurchasePrompt() {
    // The pack is needed for the price in the question, so without one no question is asked.
    if (!PendingBattle || !PickKeyPack()) return;
    // Tells OnKeysBought to go on into the battle, and lets HasKeyNow report keys that have
    // arrived meanwhile.
    PendingBattleEnterAfterKeysPurchase = true;
    const bool is_boss_or_side =
        PendingBattle->BattleType == BattleType::Boss || PendingBattle->BattleType == BattleType::Side;
    auto* question = dynamic_cast<KeyPurchaseBeforeBattlePopup*>(PopUpHandler::Instance()->RequestPopUp(
        PopUpHandler::PopUpType::KeyWarning, is_boss_or_side ? "LOC_BSELECT_BOSS_KEYS_TITLE" : "LOC_BSELECT_KEYS_TITLE",
        is_boss_or_side ? "LOC_BSELECT_BOSS_KEYS_WARNING" : "LOC_BSELECT_KEYS_WARNING",
        UtilityMethods::LocaliseNumberSeperators(PurchasingKeyPack->GetCostValue()), PurchasingKeyPack->GetCostType()));
    if (!question) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    // CheckKeysBeforeBattleEnter comes here only for a battle that isn't won yet, so the chest
    // shown is that of the first victory.
    question->SetExtraDetails(KeysInPack(),
                              UtilityMethods::GetChestNameFromBattleRollableTable(
                                  ForTier(PendingBattle->FirstTimeRewards, PendingDifficulty)),
                              is_boss_or_side, "LOC_BSELECT_BATTLE_ANYWAY");
    // The second answer enters the battle all the same, and OpensChest then decides that it has no
    // key.
    BindKeyPurchase(*question, [this] { BattleWithoutKeys(); });
}

void BattleSelectView::ShowKeyPurchasePrompt() {
    // These keys aren't for a battle, so OnKeysBought must do nothing after the purchase.
    PendingBattleEnterAfterKeysPurchase = false;
    if (!PickKeyPack()) return;
    auto* question = dynamic_cast<ConfirmationPopupEx*>(PopUpHandler::Instance()->RequestPopUp(
        PopUpHandler::PopUpType::ConfirmationPopupEx, "LOC_REFILL_KEYS_H", "LOC_REFILL_KEYS_B",
        UtilityMethods::LocaliseNumberSeperators(PurchasingKeyPack->GetCostValue()), PurchasingKeyPack->GetCostType()));
    if (!question) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    question->SetExtraDetails(CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Key, KeysInPack()),
                              PurchasingKeyPack->InterfaceName + " " + WriteAmount(KeysInPack()));
    // No second action is given, as there is no battle to enter instead.
    BindKeyPurchase(*question);
}

void BattleSelectView::OnKeysBought() {
    // Goes through the whole check again instead of straight into the battle, so the question
    // returns if there is still no key.
    if (PendingBattleEnterAfterKeysPurchase) CheckKeysBeforeBattleEnter();
}

// Returns false if the keys aren't for a battle: a player who just wants more keys still pays.
bool BattleSelectView::HasKeyNow() const {
    return PendingBattleEnterAfterKeysPurchase && UtilityMethods::HasKeys();
}

void BattleSelectView::BattleWithoutKeys() {
    // The question is closed before the state changes.
    CloseKeyQuestion();
    ConfirmBattleEnter();
}

// ---- Quick battles ----

bool BattleSelectView::CanQuickBattle() {
    // QuickBattleSelect uses these tables and the map without the battle selection being open, so
    // they must be ready. IsNull is asked first, because the next test already uses the map
    // manager.
    return ChaptersDataTable::Instance()->IsLoaded && !BattlesDataTable::Instance()->Entries.Empty() &&
           !MapManager::IsNull() && MapManager::Instance()->HasPersistentData &&
           FriendlingRollTables::Instance()->IsLoaded;
}

// Returns the node of the player's current story battle, which needn't be in the chapter that the map shows.
const NodeDataTableEntry* BattleSelectView::FindNode(const UserData& user) {
    const NodesDataTable& table = *NodesDataTable::Instance();
    // A node in the player's current chapter is preferred; the search through the whole table is
    // for a battle that lies elsewhere.
    for (const NodeDataTableEntry* node : table.GetNodesForChapter(user.CurrentChapterIndex))
        if (node->BattlePID == user.ccb) return node;
    return table.GetNodeForBattle(user.ccb);
}

int BattleSelectView::NextBattlePID() {
    return BattlesDataTable::GetLatestBattlePID(BattleTier::TierCount);
}

void BattleSelectView::QuickBattleSelect(int battlePIDOverride) {
    UserData& user = *DataLayer::Instance()->UserGameData;
    UseFightingTeam(user);
    const int pid = battlePIDOverride == -1 ? NextBattlePID() : battlePIDOverride;
    const NodeDataTableEntry* place = NodesDataTable::Instance()->GetNodeForBattle(pid);
    // If the way to the battle is barred, the map travels to a node that is open and no battle
    // starts.
    if (place && MapManager::Instance()->IsBarred(place->PID)) return MapManager::Instance()->TravelToUnlockedNode();
    const auto battle = pid == -1 ? nullptr : BattlesDataTable::Instance()->GetEntry(pid);
    // Battles are loaded by chapter, so an entry may be absent although its node is known.
    // `loads_` keeps a second tap from starting another load. The override is passed on as it
    // came, so that -1 still means the next battle.
    if (!battle && place && !loads_) loads_ = Start(LoadQuickBattle(place->Chapter, battlePIDOverride));
    if (!battle) return;
    // The helper of an earlier battle must not come along if no node is found below.
    FriendlingOptionData.reset();
    PendingDifficulty = user.CurrentBattleTier();
    PendingBattle = battle;
    // Rewards depend on this rating. In the battle selection, the visible page provides it.
    TotalDisplayedBattleRating = battle->GetRating(PendingDifficulty);
    if (const NodeDataTableEntry* node = battlePIDOverride == -1 ? place : FindNode(user)) {
        FriendlingOptionData = RollFriendling(*node);
        PendingSubchapter = node->Subsection;
    }
    CheckKeysBeforeBattleEnter();
}

// Loads the battles of a chapter that the map hasn't opened yet. Then the battle starts, unless the player has gone to
// another screen meanwhile.
Routine BattleSelectView::LoadQuickBattle(int chapter, int battlePIDOverride) {
    // Remembered before the first wait, to be compared once loading is done.
    const State::Type screen = StateManager::CurrentState();
    co_await BattlesDataTable::Instance()->LoadGroupForChapter(chapter);
    co_await LocalisationTable::Instance()->LoadDialogueForChapter(chapter);
    // Cleared before QuickBattleSelect is called again, which may need to start another load.
    loads_ = {};
    const bool still_waits = StateManager::CurrentState() == screen && !StateManager::IsChangingState();
    // Looked up again, since the next battle may have changed during the waits.
    const int pid = battlePIDOverride == -1 ? NextBattlePID() : battlePIDOverride;
    // The entry must be there now. Without this test, a load that didn't bring the battle would be
    // started over and over by QuickBattleSelect.
    if (still_waits && BattlesDataTable::Instance()->GetEntry(pid)) QuickBattleSelect(battlePIDOverride);
}

// ---- Raids: rewards without a battle ----

void BattleSelectView::Raid() {
    if (!PendingBattle) return;
    // Stays up until the reply arrives, where it is hidden first of all.
    ServerWait::Show();
    Dispatcher::Send(MBattleRaid::CMsg{.UserID = OrvaneAccounts::UserID(),
                                       .BattleID = PendingBattle->PID,
                                       .DifficultyTier = PendingDifficulty,
                                       .UserDisplayedRating = TotalDisplayedBattleRating});
}

Routine BattleSelectView::Handle(MBattleRaid::SMsg reply) {
    ServerWait::Hide();
    // Applied before the test for a pending battle, so the player receives everything even if the
    // screen has been left meanwhile.
    for (const auto* rewards :
         {&reply.ChestRewards, &reply.CommonRewards, &reply.CurrencyDecrements, &reply.LevelUpRewards})
        RewardReceiver::ApplyRewards(*rewards);
    if (reply.MonsterTokenOnNode) {
        UserData& user = *DataLayer::Instance()->UserGameData;
        // The token is added to a copy, which then replaces the record as a whole. This comes
        // before Refresh, so that the pages find the new count.
        MonsterTokenProgression won = *user.MonsterTokensProgression;
        won.AddMonsterToken(*reply.MonsterTokenOnNode);
        user.MonsterTokensProgression = won;
    }
    // What follows is for reporting and display, and needs both the battle and the screen.
    if (!PendingBattle || !ContentScroller) co_return;
    AnalyticsSystem::TrackBattleRaided(PendingBattle->PID, PendingDifficulty, reply.UsedKey);
    ContentScroller->Refresh();
    if (RaidPopup* popup = ContentScroller->RaidPopup) {
        popup->Show(reply.CommonRewards, reply.ChestRewards, reply.Chest, reply.Lucky,
                    PendingBattle->BattleType == BattleType::Boss);
        // Set after Show, because the popup's chest data is looked at only then; it may be null,
        // for instance when there is no chest to show.
        if (popup->ChestData && reply.UsedKey) popup->ChestData->KeysUsed = 1;
    }
    // These rewards were already applied above; this only presents them, and only if the raid
    // raised the player's level.
    if (!reply.LevelUpRewards.empty())
        co_await ChestSystem::Instance()->ShowRewardsForSets(
            {{.ChestTemplate = "ChestBaseFounders", .Rewards = reply.LevelUpRewards}});
}

}  // namespace game
