/*
 * Runs the screen where creatures are upgraded or boosted. It splits the player's creatures into
 * those that can rise now and the rest, gathers the helpers for a selected one, sends the request
 * and applies the reply. A visit goes from the list to a selected creature, through EnterState,
 * then by DoUpgrade and its reply to the animation, which returns through GoOnAfterUpgrade. Marks
 * for the tiles are stored on the shared MonsterData itself: RefreshSelectedMonsterGrid sets them,
 * UpdateSelected reads them, and they must be cleared when a selection ends. The lists are
 * computed again when the collection changes, but only once for a whole reply.
 */
#include "monsters/upgrade/upgrade_system.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/auto_upgrade.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/promotion.h"
#include "data/rules/descriptions.h"
#include "data/rules/loss.h"
#include "engine/anim/motion.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "engine/ui/deliberate.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/upgrade/auto_upgrade_popup.h"
#include "monsters/upgrade/upgrade_content.h"
#include "monsters/upgrade/upgrade_result.h"
#include "navigation/state_manager.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "ui/monster_tile.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Routine;
using Monster = std::shared_ptr<MonsterData>;
using Monsters = UpgradeSystem::Monsters;

SYSTEM(UpgradeSystem)

namespace {

const std::vector<Monster>& Owned() {
    return DataLayer::Instance()->PlayerMonsters.List();
}
const MonsterUpgradeDataTable& Upgrades() {
    return *MonsterUpgradeDataTable::Instance();
}

// An index outside the list gives null. The negative case is tested before the cast, which would
// turn it into a huge number.
Monster At(const Monsters& list, int index) {
    return index >= 0 && size_t(index) < list.size() ? list[size_t(index)] : nullptr;
}

// Looks only at the creature itself, not at whether there are helpers for it. The record is tested
// first because it is dereferenced right after.
bool CanRise(const MonsterData& monster) {
    return monster.InitData && UtilityMethods::CanRise(*monster.InitData, *monster.BaseData);
}

// Returns the sort key and the tie-breaker, for ascending order. The tie-breaker always puts higher values first.
std::pair<int, int> SortingKeys(const MonsterData& monster, const ICollectionGuest::ListOrder& order) {
    // The sign turns the order round for the main key only. In descending order, ratings of 900
    // and 700 become -900 and -700, so 900 comes first; with equal ratings, grade 5 (-5) comes
    // before grade 3 (-3).
    const int sign = order.CurrentSortingOrder == SortingOrder::Ascending ? 1 : -1;
    switch (order.CurrentSorting) {
        case Sorting::Rating:
            return {sign * monster.Rating, -int(*monster.Grade)};
        case Sorting::Grade:
            return {sign * int(*monster.Grade), -monster.Rating};
        case Sorting::Rarity:
            return {sign * int(*monster.Rarity), -monster.Level};
        case Sorting::Level:
            return {sign * monster.Level, -int(*monster.Rarity)};
    }
    // An unknown kind of sorting makes all keys equal, and the stable sort then keeps the order of
    // the collection.
    return {};
}

}  // namespace

// ---- Opening and closing ----

void UpgradeSystem::Initialise() {
    // Removing the listener first means that a second call doesn't subscribe twice.
    DataLayer::Instance()->PlayerMonsters.CollectionChanged.RemoveAll(this);
    DataLayer::Instance()->PlayerMonsters.CollectionChanged.Add(this, &UpgradeSystem::MonsterCollectionChanged);
    CalculateUpgradableMonster();
    Initialised = true;
}

void UpgradeSystem::OnSingletonDestroy() {
    ListenerHandlerSingleton::OnSingletonDestroy();
    // The data layer may be destroyed before this system, so it is tested first.
    if (!DataLayer::IsNull()) DataLayer::Instance()->PlayerMonsters.CollectionChanged.RemoveAll(this);
}

// The target is used up by the next OnEnterState and takes precedence over the target of the
// collection screen.
void UpgradeSystem::SetTargetMonster(Monster target) {
    OnEnterTargetMonster = std::move(target);
}

Routine UpgradeSystem::LoadStateData() {
    MonsterCollectionSystem& collection = *MonsterCollectionSystem::Instance();
    // The content is looked up in the collection's own component, so the collection has to be
    // ready first.
    co_await engine::Until([&collection] { return collection.Initialised; });
    if (collection.ContentComponent)
        Content = collection.ContentComponent->GetObject()->GetInChildren<UpgradeContent>(true);
    MonsterCollection::Instance()->JoinedEvent.Add(this, [this] {  // the new creature may be upgraded, or help
        if (CurrentState == UpgradeState::ListView) UpdateFilteredList();
        // Entering the state again rebuilds the grid and clears the ticks. That is done only while
        // no helper is chosen, so that a new arrival doesn't undo the player's choice.
        if (CurrentState == UpgradeState::MonsterSelected && Content->GetCurrentMaterialData().empty())
            EnterState(CurrentState);
    });
}

Routine UpgradeSystem::UnloadStateData() {
    if (!MonsterCollection::IsNull()) MonsterCollection::Instance()->JoinedEvent.RemoveAll(this);
    Content = nullptr;
    co_return;
}

void UpgradeSystem::OnEnterState(State::Upgrade, State::Type previousState) {
    MonsterCollectionSystem& collection = *MonsterCollectionSystem::Instance();
    collection.SetGuest(this);
    // The lists depend on this order, so it is reset before they are computed.
    CurrentOrder = {};
    CalculateUpgradableMonster();  // teams and locks may have changed
    if (collection.ContentComponent && collection.ContentComponent->MonsterFilterBar)
        collection.ContentComponent->MonsterFilterBar->Refresh(0);
    if (Content) Content->Open();
    UpdateFilteredList();
    // The player may have come from a creature's tile, a team or the screen for levels. That creature is selected, but
    // its record may have been replaced since.
    Monster sent = std::exchange(collection.Target, nullptr);
    // Both targets are emptied here, even if only one is used. Otherwise the next visit would
    // select the same creature again.
    if (OnEnterTargetMonster) sent = std::exchange(OnEnterTargetMonster, nullptr);
    SelectedMonster = sent ? MonsterCollection::Instance()->GetMonsterData(sent->MUID) : nullptr;
    // The previous state is kept only if a creature is selected directly. The back button then
    // leads there and not to the list.
    DirectSelectPreviousState = SelectedMonster ? previousState : State::Type();
    EnterState(SelectedMonster ? UpgradeState::MonsterSelected : UpgradeState::ListView);
}

void UpgradeSystem::OnExitState(State::Upgrade, State::Type) {
    if (Content) Content->Close();
    // The marks sit on the player's own creatures, so other screens would see them if they stayed.
    ClearMonsterDataUpgradeFlags();
    SelectedMonsterMaterials.clear();
    SelectedMonster = nullptr;
    CurrentState = UpgradeState::Invalid;
    MonsterCollectionSystem::Instance()->SetGuest(nullptr);
    // Leaving the screen can only take the badge away, not set it.
    if (!CanOneOfTheBestRise()) SetBadge(IGNType::MonsterUpgradeable, false);
}

// ---- Which creatures can be upgraded, and which could help ----

Monsters UpgradeSystem::GetUpgradeMaterials(const MonsterData* data) const {
    Monsters materials;
    if (!data) return materials;
    const Promotable target(*data);
    std::ranges::copy_if(Owned(), std::back_inserter(materials), [&](const Monster& monster) {
        // The creature with MUID 0 is never offered. GetStayReason isn't asked here: creatures
        // that have to stay are dealt with in RefreshSelectedMonsterGrid and refused in
        // MonsterTapped.
        return monster->MUID != 0 && UtilityMethods::CanHelp(Promotable(*monster), target);
    });
    return materials;
}

bool UpgradeSystem::IsUpgradable(const MonsterData* data) const {
    if (!data || !CanRise(*data)) return false;
    const UpgradeData& step = Upgrades().ConfigData.UpgradeDataByGrade.at(data->Grade);
    // A step that accepts any helper is a boost, so it counts only if the creature can still be
    // boosted. The last test includes helpers that are locked or in a team, which CanRiseNow
    // leaves out.
    if (step.CostType == UpgradeCostType::Any && !Upgrades().CanBeBoosted(*data->InitData, data->Rarity)) return false;
    return UtilityMethods::HasHelpers(*data, Helpers::All);
}

bool UpgradeSystem::CanRiseNow(const MonsterData& monster) const {
    return UtilityMethods::CanRiseNow(monster);
}

bool UpgradeSystem::CanOneOfTheBestRise() const {
    constexpr size_t kBestMonsters = 10;
    // Sorts a copy, so the collection keeps its own order.
    Monsters all = Owned();
    std::ranges::stable_sort(all, std::greater(), [](const Monster& monster) { return *monster->Rating; });
    for (size_t i = 0; i < all.size(); ++i) {
        const MonsterData& monster = *all[i];
        // The ten highest ratings count, and members of a team at any place. The creature in place
        // 14 is looked at only if it is in a team. Boosts at the highest grade don't count.
        const bool counts = i < kBestMonsters || UtilityMethods::IsMonsterInAnyTeam(monster.MUID);
        if (counts && !monster.IsAtMaxGrade() && CanRiseNow(monster)) return true;
    }
    return false;
}

void UpgradeSystem::CalculateUpgradableMonster() {
    UpgradeableMonsters.clear();
    NonUpgradeableMonsters.clear();
    rising_.clear();
    // A player has many creatures of the same kind, so each answer is computed once for a kind. The answer also depends
    // on whether the creature would count as a helper for others, since it can't help itself. The player's first
    // creature never counts as a helper. For CanRiseNow, creatures that are locked or in a team don't count either.
    using Kind = std::tuple<unsigned, MonsterGrade, bool, bool, bool>;
    std::map<Kind, bool> answers;
    std::map<std::pair<Kind, bool>, bool> answers_now;
    for (const Monster& monster : Owned()) {
        const bool can_rise = CanRise(*monster);
        const bool tries_for_boost = can_rise && Upgrades().CanBeBoosted(*monster->InitData, monster->Rarity);
        const Kind kind{monster->TID, monster->Grade, can_rise, tries_for_boost, monster->MUID == 0};
        // The computation runs only when the kind is new. Forty creatures of one kind cost one
        // call of IsUpgradable and at most two of CanRiseNow, one for those that could help others
        // and one for those that couldn't.
        const auto [answer, is_new] = answers.try_emplace(kind);
        if (is_new) answer->second = IsUpgradable(monster.get());
        monster->CanUpgrade = answer->second;
        const auto [now, is_first] = answers_now.try_emplace(
            {kind, monster->CanUpgrade && UtilityMethods::GetStayReason(*monster) == StayReason::None});
        if (is_first) now->second = CanRiseNow(*monster);
        // Counted before the filter is applied, so the number for each element doesn't depend on
        // the filter that is set.
        if (now->second) ++rising_[monster->Element];
        // A bit that is set in the order hides the creatures that carry it. A single common bit is
        // enough, and 0 hides nothing.
        if (monster->FilterBits & CurrentOrder.ExclusionFilterBits) continue;
        (now->second ? UpgradeableMonsters : NonUpgradeableMonsters).push_back(monster);
    }
    for (Monsters* list : {&UpgradeableMonsters, &NonUpgradeableMonsters})
        std::ranges::stable_sort(*list, {},
                                 [&](const Monster& monster) { return SortingKeys(*monster, CurrentOrder); });
}

// Uses the counts of the last CalculateUpgradableMonster. If one element has 2 and another 3, All
// gives 5. An element without an entry gives 0.
int UpgradeSystem::CountMonstersThatCanRiseNow(ElementType element) const {
    int count = 0;
    for (const auto& [type, rising] : rising_) count += element == ElementType::All || element == type ? rising : 0;
    return count;
}

void UpgradeSystem::MonsterCollectionChanged(const CollectionChange<int, MonsterData>&) {
    // A reply removes and replaces creatures one by one. Working on each change would be slow and
    // would see a half-changed collection, so the handlers block this and call it once at the end.
    if (is_changing_collection_) return;
    CalculateUpgradableMonster();
    if (!Content) return;
    Content->RefreshMonsterCount();
    const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent;
    if (collection && collection->MonsterFilterBar) collection->MonsterFilterBar->RefreshElementCount();
}

void UpgradeSystem::UpdateFilteredList() {
    CalculateUpgradableMonster();
    if (Content) Content->ShowLists();
}

// If no creature of the filtered element can be upgraded now, resets the filter to all elements.
void UpgradeSystem::ClearFilterIfCurrentIsEmpty() {
    const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent;
    MonsterFilterBar* filter = collection ? collection->MonsterFilterBar.Get() : nullptr;
    // Does nothing if the player is on another screen or already sees all elements.
    if (!StateManager::IsState<State::Upgrade>() || !filter || filter->CurrentFilter == ElementType::All) return;
    if (CountMonstersThatCanRiseNow(filter->CurrentFilter) > 0) return;
    // The order must be cleared before UpdateFilteredList, which computes the lists from it.
    CurrentOrder.ExclusionFilterBits = 0;
    filter->Refresh(0);
    UpdateFilteredList();
}

// ---- The states of the screen ----

void UpgradeSystem::EnterState(UpgradeState state) {
    // The state is set before anything is shown, because UpdateSelected reads it. Entering the
    // same state again is allowed and serves as a refresh.
    CurrentState = state;
    if (state == UpgradeState::ListView) {
        SelectedMonster = nullptr;
        DirectSelectPreviousState = {};  // from now on, "back" leads to the list
        ClearMonsterDataUpgradeFlags();
        SelectedMonsterMaterials.clear();
    }
    // The grid has to be complete before Content shows it.
    if (state == UpgradeState::MonsterSelected) RefreshSelectedMonsterGrid();
    if (Content) Content->Show(state);
}

void UpgradeSystem::ClearMonsterDataUpgradeFlags() {
    // Goes through the whole collection and not just the last helpers, so marks from an earlier
    // selection disappear too.
    for (const Monster& monster : Owned()) {
        monster->SelectedTick = monster->IsUpgradeMaterial = monster->SelectedHighlight = false;
        monster->SortingPriorityOverride = monster->UpgradeBoostContribution = 0;
    }
}

void UpgradeSystem::RefreshSelectedMonsterGrid() {
    ClearMonsterDataUpgradeFlags();
    if (!SelectedMonster) return;
    SelectedMonster->SelectedHighlight = true;
    const UpgradeData& step = Upgrades().ConfigData.UpgradeDataByGrade.at(SelectedMonster->Grade);
    SelectedMonsterMaterials = GetUpgradeMaterials(SelectedMonster.get());
    for (const Monster& material : SelectedMonsterMaterials) {
        material->IsUpgradeMaterial = true;
        // Only a boost has a contribution, in whole percent: 0.15 becomes 15. For other steps it
        // stays at the 0 set above.
        if (step.CostType == UpgradeCostType::Any)
            material->UpgradeBoostContribution =
                engine::RoundToInt(Upgrades().CalculateBoostPercentage(*SelectedMonster, *material) * 100);
        const StayReason reason = UtilityMethods::GetStayReason(*material);
        // Values below 10 mean that the creature has to stay: 1 for a team, 2 for a lock. The
        // others get 10 plus their contribution, so 15 percent gives 25. UpdateSelected and the
        // sort below rely on this limit of 10.
        material->SortingPriorityOverride = reason == StayReason::Team     ? 1
                                            : reason == StayReason::Locked ? 2
                                                                           : 10 + material->UpgradeBoostContribution;
    }
    std::ranges::stable_sort(SelectedMonsterMaterials, {}, [](const Monster& monster) {
        // False sorts before true, so the creatures that can go come first. Among them the
        // smallest loss leads, and with equal loss the higher grade.
        return std::tuple(monster->SortingPriorityOverride < 10,  // last: creatures that the player can't give up
                          UtilityMethods::GetLoss(*monster), -int(*monster->Grade));
    });
    // The selected creature is put in front after sorting, so it is at index 0 and its helpers
    // start at 1. Code that goes through this list must expect it there.
    SelectedMonsterMaterials.insert(SelectedMonsterMaterials.begin(), SelectedMonster);
}

Monster UpgradeSystem::GetMonster(MonsterCollectionItem::DataSource source, int index) {
    using enum MonsterCollectionItem::DataSource;
    if (source == Upgradeable) return At(UpgradeableMonsters, index);
    if (source == NonUpgradeable) return At(NonUpgradeableMonsters, index);
    // The enum value of the same name hides the member here, so the list needs this->.
    return source == SelectedMonsterMaterials ? At(this->SelectedMonsterMaterials, index) : nullptr;
}

void UpgradeSystem::UpdateSelected(MonsterCollectionItem& item) {
    using enum MonsterCollectionItem::eItemState;
    const MonsterData& monster = *item.ItemData;
    const bool is_choice =
        CurrentState == UpgradeState::MonsterSelected && engine::Contains(SelectedMonsterMaterials, item.ItemData);
    item.Highlight(is_choice && monster.SelectedHighlight);
    // The selected creature also has a priority below 10, namely 0, but it isn't marked as a
    // helper and so isn't dimmed.
    const bool stays = is_choice && monster.IsUpgradeMaterial && monster.SortingPriorityOverride < 10;
    // The order of the tests decides: a tick wins over the highlight, and both win over being
    // disabled.
    item.SetItemState(!is_choice                  ? Idle
                      : monster.SelectedTick      ? Selected
                      : monster.SelectedHighlight ? Highlighted
                      : stays                     ? Disabled
                                                  : Idle);
    if (is_choice) {
        engine::Motion::SetFade(item.Tile, stays ? 0.45f : 1);
        item.SetBoostContribution();
    }
}

// ---- Taps ----

bool UpgradeSystem::OnTap(MonsterCollectionItem& item) {
    MonsterTapped(item);
    return true;
}

void UpgradeSystem::MonsterTapped(MonsterCollectionItem& item) {
    const Monster monster = item.ItemData;
    // The second tap of a double tap is dropped, since it could undo the first: a tap on the
    // selected creature leads back to the list.
    if (!Content || !monster || engine::Input::IsDoubleTap()) return;
    // Empty words give only the sound, without a tooltip.
    const auto refuse = [&item](const std::string& words) {
        ZXAudioManager::PlayOneShot(SoundEvent::TapInvalid);
        if (!words.empty()) ToolTipManager::Instance()->Show(words, &item, {}, false);
    };
    if (CurrentState == UpgradeState::ListView) {
        const MonsterGrade highest = Upgrades().GetMaximumGradeForRatity(monster->Rarity);
        // Only creatures that can rise no further are refused. One that merely lacks helpers can
        // still be opened.
        if (!CanRise(*monster))
            return refuse(Localise("LOC_UPGRADE_COMMON_INFO",
                                   MonsterFactory::GetMonsterRarityText(int(*monster->Rarity) + 1),
                                   UtilityMethods::GetMonsterGradeLoc(highest)));
        SelectedMonster = monster;
        ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
        return EnterState(UpgradeState::MonsterSelected);
    }
    if (CurrentState != UpgradeState::MonsterSelected) return;
    // This must come before the test for helpers, because the selected creature is in that list
    // too.
    if (monster == SelectedMonster) {
        ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
        return EnterState(UpgradeState::ListView);
    }
    if (!engine::Contains(SelectedMonsterMaterials, monster)) return refuse("");
    // The reason is asked for again instead of being read from the sorting priority, so a lock or
    // team changed since the grid was built counts.
    const StayReason reason = UtilityMethods::GetStayReason(*monster);
    if (reason == StayReason::Team) return refuse(Localise("LOC_UPGRADE_LOCKED_TEAM"));
    if (reason == StayReason::Locked) return refuse(Localise("LOC_UPGRADE_LOCKED_MON"));
    Content->HandleMaterialMonsterTap(item);
}

// False leaves the step back to the caller, which happens only in the list. During the animation
// the result is true although nothing happens, so the player can't leave halfway.
bool UpgradeSystem::OnBack() {
    if (CurrentState == UpgradeState::ListView) return false;
    OnSubStateBackButtonPressed();
    return true;
}

void UpgradeSystem::OnSubStateBackButtonPressed() {
    if (CurrentState == UpgradeState::UpgradeConfirmation || CurrentState == UpgradeState::BoostConfirmation)
        return EnterState(UpgradeState::MonsterSelected);
    if (CurrentState != UpgradeState::MonsterSelected) return;
    // Set only if the player came straight to this creature from another screen and hasn't been to
    // the list since.
    if (DirectSelectPreviousState)
        StateManager::ChangeState<State::Previous>();
    else
        EnterState(UpgradeState::ListView);
}

// Shows the lists if the selected creature can be neither upgraded nor boosted further.
void UpgradeSystem::GoOnAfterUpgrade() {
    // SelectedMonster is already the new record here, since the reply handler stored it before the
    // animation.
    EnterState(SelectedMonster && CanRise(*SelectedMonster) ? UpgradeState::MonsterSelected : UpgradeState::ListView);
}

// ---- Requests ----

void UpgradeSystem::DoUpgrade() {
    // While the animation runs, the helpers of the last request must not be sent again.
    if (!Content || !SelectedMonster || CurrentState == UpgradeState::MonsterUpgradeAnim) return;
    const Monsters helpers = Content->GetCurrentMaterialData();
    if (helpers.empty()) return;
    // Only the numbers of the creatures are sent. Which attribute was boosted, if any, comes back
    // with the reply.
    MUpgrade::CMsg request{.UserID = OrvaneAccounts::UserID(), .MonsterID = SelectedMonster->MUID};
    for (const Monster& helper : helpers) request.MaterialMIDs.push_back(helper->MUID);
    // The animation needs the state before the upgrade, so it is taken before the request goes
    // out.
    if (Content->Moment) Content->Moment->SetInitialData(*SelectedMonster, helpers);
    ServerWait::Show();
    Dispatcher::Send(std::move(request));
}

Routine UpgradeSystem::Handle(MUpgrade::SMsg reply) {
    ServerWait::Hide();
    MonsterCollection& collection = *MonsterCollection::Instance();
    // The old type and grade have to be read before the record is replaced below.
    if (const Monster before = collection.GetMonsterData(reply.NewInitData->mid))
        AnalyticsSystem::TrackUpgrade(before->TID, before->Grade);
    RewardReceiver::ApplyRewards(reply.Results);
    is_changing_collection_ = true;
    const int muid = collection.ReplaceMonsterData(reply.NewInitData);
    for (const int removed : reply.RemovedMonsterIDs) collection.RemoveMonsterData(removed);
    is_changing_collection_ = false;
    MonsterCollectionChanged({});
    // Looked up again by its number, because pointers from before the reply may show the old
    // record.
    const Monster monster = collection.GetMonsterData(muid);
    // The player will go back to that screen, which would otherwise still hold the creature as it
    // was.
    if (DirectSelectPreviousState == State::Enhance()) EnhanceSystem::Instance()->SetTargetMonster(monster, true);
    // The player may have left in the meantime. The collection is up to date by now, so only the
    // animation is dropped.
    if (!Content || !StateManager::IsState<State::Upgrade>() || !monster) co_return;
    SelectedMonster = monster;
    EnterState(UpgradeState::MonsterUpgradeAnim);
    if (!Content->Moment) co_return EnterState(UpgradeState::ListView);
    // Max alone isn't a failure, since an ordinary upgrade boosts no attribute either. It has
    // failed only if a boost was tried as well.
    const bool has_failed = reply.WasBoostAttempt && reply.AttributeBoosted == MonsterAttribute::Max;
    Content->Moment->TriggerUpgradeAnimation(monster, reply.AttributeBoosted, has_failed);
}

void UpgradeSystem::DoAutoUpgrade(engine::OrderedMap<int, std::vector<int>> monsters) {
    // Nothing is sent for an empty map, so the wait isn't shown either.
    if (monsters.Empty()) return;
    ServerWait::Show();
    Dispatcher::Send(MAutoUpgrade::CMsg{.UserID = OrvaneAccounts::UserID(), .MonstersToUpgrade = std::move(monsters)});
}

Routine UpgradeSystem::Handle(MAutoUpgrade::SMsg reply) {
    ServerWait::Hide();
    RewardReceiver::ApplyRewards(reply.Results);
    MonsterCollection& collection = *MonsterCollection::Instance();
    is_changing_collection_ = true;
    for (const int removed : reply.RemovedMonsterIDs) collection.RemoveMonsterData(removed);
    // Collects the numbers that the collection returns for the replaced creatures. The result
    // popup gets them together with the count of helpers that have left.
    std::vector<int> risen;
    for (const AutoUpgradeMonster& monster : reply.NewMonsters)
        risen.push_back(collection.ReplaceMonsterData(monster.NewInitData));
    // Notifications are allowed again before the call below, which would otherwise return at once.
    is_changing_collection_ = false;
    MonsterCollectionChanged({});
    if (!Content || !StateManager::IsState<State::Upgrade>()) co_return;
    // The list is entered first, which drops the old selection and its marks, and the result is
    // shown afterwards.
    EnterState(UpgradeState::ListView);
    if (Content->UpgradeResult)
        Content->UpgradeResult->ShowResult(std::move(risen), int(reply.RemovedMonsterIDs.size()));
}

}  // namespace game
