/*
 * Runs a screen that shows either two lists of creatures or one selected creature with slots for
 * its helpers. UpgradeSystem holds the state, the selection and the lists; buttons ask it to enter
 * a state, and Show turns a state into visible objects, pop-ups and content. A chosen helper is
 * recorded twice, in its slot and in its SelectedTick, so PutInto and Empty change both, and tiles
 * and buttons are refreshed afterwards. Costs come from Step, which needs a selected creature. The
 * creature's model loads in a coroutine, and ClearMonster has to end that before another load
 * starts.
 */
#include "monsters/upgrade/upgrade_content.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise_count.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/auto_upgrade.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/promotion.h"
#include "data/records/user_data.h"
#include "data/rules/descriptions.h"
#include "engine/anim/motion.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/ui/popup.h"
#include "frame/nav_bar_view.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/upgrade/auto_upgrade_popup.h"
#include "monsters/upgrade/upgrade_confirmation.h"
#include "monsters/upgrade/upgrade_result.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/state_manager.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(UpgradeContent)

using engine::Ref;
using engine::Routine;
using Slot = MonsterUpgradeMaterial;
using Monster = std::shared_ptr<MonsterData>;

namespace {

// Returns the text that says why the creature can't be upgraded now: its helpers are in a team or locked, there are too
// few, they are all too rare, or there are none.
const char* WhyNotNow(const MonsterData& monster) {
    // The checks go from the nearest obstacle to the farthest, so their order matters.
    // PopulateSelectedMonsterData sets this text whichever button shows, so CanUpgrade may well be
    // true here.
    if (monster.CanUpgrade) return "LOC_UPGRADE_BUSY";
    if (!UpgradeSystem::Instance()->GetUpgradeMaterials(&monster).empty()) return "LOC_UPGRADE_TOO_FEW";
    // Tests whether rarity alone is in the way: the creature's requirements are tried again as if
    // it were Mythical. Only this local description is changed, not the creature.
    Promotable rarer(monster);
    rarer.rarity = ContentRarity::Mythical;
    const auto& owned = DataLayer::Instance()->PlayerMonsters.List();
    const bool suits_rarer = std::ranges::any_of(owned, [&](const Monster& helper) {
        return helper->MUID != 0 && UtilityMethods::CanHelp(Promotable(*helper), rarer);
    });
    return suits_rarer ? "LOC_UPGRADE_TOO_RARE" : "LOC_UPGRADE_NOBODY";
}

}  // namespace

// ---- Opening, closing, and the states of the screen ----

void UpgradeContent::Open() {
    GetObject()->SetActive(true);
    // Close brings back Top only; ScrollView and the back bar stay as they are set here.
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent) {
        SetShown(collection->Top, false);
        SetShown(collection->ScrollView, false);
    }
    if (!NavBarView::IsNull()) NavBarView::Instance()->ShowBackBar(false);
}

void UpgradeContent::Close() {
    // This also sets shown_ to null, so selecting the same creature after reopening loads its
    // model again.
    ClearMonster();
    if (Moment) Moment->Leave();
    SetShown(UpgradeInfoPopup, false);
    SetShown(UpgradeConfirmationPopup, false);
    SetShown(BoostConfirmationPopup, false);
    SetShown(AutoUpgradePopUp, false);
    SetShown(UpgradeResult, false);
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent) SetShown(collection->Top, true);
    GetObject()->SetActive(false);
}

void UpgradeContent::Show(UpgradeSystem::UpgradeState state) {
    using enum UpgradeSystem::UpgradeState;
    // Each state but ListView shows the creature's view, so the confirmations appear together with
    // it.
    const bool is_list = state == ListView;
    SetShown(UpgradeListView, is_list);
    SetShown(UpgradeMonsterView, !is_list);
    SetShown(InfoButton, is_list);
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent)
        SetShown(collection->FilterBarAnchor, is_list);
    // UpgradeConfirmation means the state here, not the class, because of the using enum above.
    // The pop-up that belongs to the new state receives the creature and the helpers now in the
    // slots; the other one is closed, but only if it is open.
    for (const auto& [popup, own_state] :
         {std::pair(UpgradeConfirmationPopup, UpgradeConfirmation), {BoostConfirmationPopup, BoostConfirmation}}) {
        if (!popup) continue;
        if (state == own_state)
            popup->SetMonster(System().SelectedMonster, GetCurrentMaterialData());
        else if (popup->GetObject()->ActiveSelf())
            popup->Get<engine::Popup>()->Close();
    }
    if (is_list) {
        ClearMonster();
        ShowLists();
        SetShown(AutoUpgradeButton, AutoUpgradePopUp && !UtilityMethods::GetAutoUpgradeMonsters().Materials.Empty());
    }
    // Entering this state empties the slots, through ResetUpgradeMaterials. The confirmation
    // states skip this block, which is why the chosen helpers are still there for the pop-up to
    // read.
    if (state == MonsterSelected) {
        PopulateSelectedMonsterData();
        if (SelectedMonsterMaterialsGrid) {
            SelectedMonsterMaterialsGrid->Initialise(int(System().SelectedMonsterMaterials.size()));
            SelectedMonsterMaterialsGrid->ResetConveyor();
        }
        // Coming back to the same creature, for example from a confirmation, keeps its model.
        // Pointers are compared, so another MonsterData object counts as another creature.
        if (shown_ != System().SelectedMonster) {
            ClearMonster();
            model_ = Start(LoadSelectedMonster());
        }
    }
}

// ---- The lists: creatures that can be upgraded now, and below them the others ----

void UpgradeContent::ShowLists() {
    RefreshMonsterCount();
    // The count above is refreshed in any case, but the layout only while the list view is active.
    // Show therefore activates UpgradeListView before it calls this.
    if (!Lists || !UpgradableGrid || !NonUpgradableGrid || !UpgradeListView->ActiveSelf()) return;
    Lists->StopMovement();
    constexpr float kHeader = 76;
    float down = 0;
    // Stacks one header and its grid below what is already placed; down is the height used so far.
    // If the grids are 300 and 200 high, the first header is at 0 and its grid at -76, the second
    // header at -376 and its grid at -452, and down ends at 652. An empty list is hidden and takes
    // no room, and a missing header adds no height.
    const auto place = [&down](const Ref<engine::Object>& header, ConveyorGrid& grid, size_t count) {
        SetShown(header, count > 0);
        SetShown(Ref(&grid), count > 0);
        if (count == 0) return;
        if (auto* rect = header ? engine::RectTransform::Of(header.Get()) : nullptr) {
            rect->SetAnchoredPosition({rect->AnchoredPosition().x, -down});
            down += kHeader;
        }
        grid.GetRect()->SetAnchoredPosition({0, -down});
        grid.TotalItems = int(count);
        if (!grid.Initialised()) grid.Initialise(int(count));
        grid.RefreshContent();
        // The height is read after the new number of items has been applied, since the next list
        // starts where this one ends.
        down += grid.GetRect()->Size().y;
    };
    if (Lists->Content()) Lists->Content()->SetAnchoredPosition({0, 0});
    place(UpgradeSelectMonsterHeader, *UpgradableGrid, System().UpgradeableMonsters.size());
    place(NonUpgradeSelectMonsterHeader, *NonUpgradableGrid, System().NonUpgradeableMonsters.size());
    // With down at 652 the content becomes 692 high, which leaves 40 below the last grid.
    if (Lists->Content()) Lists->Content()->SetSizeDelta({Lists->Content()->SizeDelta().x, down + 40});
    UpgradableGrid->ResetConveyor();
    NonUpgradableGrid->ResetConveyor();
}

void UpgradeContent::RefreshMonsterCount() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    SetWords(MonsterCount,
             StringUtil::BuildStringFormat("{0}/{1}", *user.monster_count, Global::GConfig->MonsterStorageLimit));
}

void UpgradeContent::Back() {
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent) collection->Back();
}

void UpgradeContent::OpenInfoPopup() {
    SetShown(UpgradeInfoPopup, true);
}

void UpgradeContent::OpenAutoUpgrade() {
    // The proposal is worked out anew at each tap, not kept from when the button was shown.
    if (AutoUpgradePopUp) AutoUpgradePopUp->Show(UtilityMethods::GetAutoUpgradeMonsters());
}

// ---- The selected creature ----

const UpgradeData& UpgradeContent::Step() const {
    // The row is found by the grade the creature has now, not by the one it will reach.
    // SelectedMonster isn't checked, so callers must make sure that there is one.
    return MonsterUpgradeDataTable::Instance()->ConfigData.UpgradeDataByGrade.at(System().SelectedMonster->Grade);
}

bool UpgradeContent::IsBoost() const {
    const MonsterData& monster = *System().SelectedMonster;
    return MonsterUpgradeDataTable::Instance()->CanBeBoosted(*monster.InitData, monster.Rarity);
}

void UpgradeContent::PopulateSelectedMonsterData() {
    const MonsterData& monster = *System().SelectedMonster;
    MonsterFactory& factory = *MonsterFactory::Instance();
    const bool is_boost = IsBoost();
    SetWords(MonsterName, monster.BaseData->InterfaceName);
    SetPicture(MonsterElement, monster.ElementIcon());
    if (MonsterRarity) MonsterRarity->Setup(int(*monster.Rarity));
    if (MonsterRarityTooltip)
        MonsterRarityTooltip->MessageKey = "TOOLTIP_RARITY_" + engine::ToUpper(engine::EnumName(*monster.Rarity));
    // A boost leaves the grade as it is, so NextGrade is hidden below. Otherwise the next grade is
    // the enum value plus one, which relies on the grades being numbered without gaps.
    const MonsterGrade next = is_boost ? *monster.Grade : MonsterGrade(int(*monster.Grade) + 1);
    SetPicture(MonsterGradeNow, monster.GradeIcon());
    SetWords(GradeNow, UtilityMethods::GetMonsterGradeLoc(monster.Grade));
    SetShown(NextGrade, !is_boost);
    SetPicture(MonsterGradeNext, factory.GetGradeIcon(next));
    SetWords(GradeNext, UtilityMethods::GetMonsterGradeLoc(next));
    if (Changes) Changes->Show(monster, *UpgradeChanges::AfterUpgrade(monster));

    const int count = Step().CostAmount;
    const std::string grade = UtilityMethods::GetMonsterGradeLoc(Step().CostGrade);
    const auto plural = [&](const std::string& key, const std::string& kind) {
        return LocaliseCount(key, count, grade, kind);
    };
    // CostType has one value, so at most one of these three conditions holds. The text for Any is
    // given neither the number nor the grade.
    if (Step().CostType == UpgradeCostType::Any) SetWords(UpgradeRequirement, Localise("LOC_UPGRADE_REQ_S_PLUS"));
    if (Step().CostType == UpgradeCostType::SameElement)
        SetWords(UpgradeRequirement, plural("LOC_UPGRADE_REQ_ELE",
                                            Localise("FILTER_" + engine::ToUpper(engine::EnumName(*monster.Element)))));
    if (Step().CostType == UpgradeCostType::SameMonster)
        SetWords(UpgradeRequirement, plural("LOC_UPGRADE_REQ_SPEC", monster.BaseData->InterfaceName));

    // The order matters: RefreshButtons reads both the slots and SuggestedMonsterButtonUsable, so
    // the slots have to be emptied and the flag set before it runs.
    ResetUpgradeMaterials();
    SuggestedMonsterButtonUsable = CanSuggestButtonBeUsed();
    if (UpgradeButtonDisabled) UpgradeButtonDisabled->Get<engine::Text>()->SetContent(Localise(WhyNotNow(monster)));
    RefreshButtons();
}

void UpgradeContent::ResetUpgradeMaterials() {
    const MonsterData& monster = *System().SelectedMonster;
    for (size_t i = 0; i < UpgradeMaterials.size(); ++i) {
        // With a CostAmount of 2, slots 0 and 1 are shown and prepared. The others are only hidden
        // and keep what they held, so read the slots through Slots, which leaves them out.
        const bool counts = int(i) < Step().CostAmount;
        SetShown(UpgradeMaterials[i], counts);
        if (counts) UpgradeMaterials[i]->Initialise(monster, Step().CostType);
    }
}

// Opens the creature's page, where its runes can't be changed.
void UpgradeContent::ShowMonsterInfo() {
    MonsterInfoPanel* panel = GlobalMonsterInfo::Panel();
    if (panel && System().SelectedMonster)
        panel->Show(System().SelectedMonster, MonsterInfoPanel::InfoState::MonsterCollection,
                    InfoRuneSlot::SlotMode::FakeMonster, false, nullptr);
}

void UpgradeContent::ChooseAnother() {
    // Does nothing while a confirmation is open, so the creature can't be swapped behind the
    // pop-up.
    if (System().CurrentState != UpgradeSystem::UpgradeState::MonsterSelected) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
    System().EnterState(UpgradeSystem::UpgradeState::ListView);
}

Routine UpgradeContent::LoadSelectedMonster() {
    // The local pointer keeps this creature alive during the load, even if another is selected
    // meanwhile. Setting shown_ before the wait lets Show see that this creature is already being
    // handled.
    const Monster monster = shown_ = System().SelectedMonster;
    if (!monster || !MonsterContainer) co_return;
    SetShown(MonsterLoadingWidget, true);
    // Each model gets a parent of its own. ClearMonster destroys it, so that a model which loads too late isn't shown.
    place_ = engine::Object::Create("Place", MonsterContainer.Get());
    place_->Add<engine::RectTransform>();
    // By the end of the wait place_ may belong to a newer load; the local reference still means
    // this load's own parent.
    const Ref<engine::Object> place = place_;
    const Ref<engine::Object> model = co_await MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(
        monster, place, {.scaleFactor = 320, .dynamicScale = true});
    // Without its parent this load is outdated. It must leave LoadedMonster and the loading widget
    // alone, as a newer load may be using them.
    if (!place) co_return;
    LoadedMonster = model;
    SetShown(MonsterLoadingWidget, false);
}

void UpgradeContent::ClearMonster() {
    // The routine is stopped first, so that it can't store a model after the clean-up. The model
    // is then unloaded before its parent is destroyed, because it sits below that parent.
    model_.Stop();
    shown_ = nullptr;
    if (LoadedMonster && !MonsterFactory::IsNull())
        MonsterFactory::Instance()->UnloadMonsterModel(LoadedMonster.Get(), true);
    LoadedMonster = nullptr;
    if (place_) place_->Destroy();
}

// ---- Helpers ----

std::vector<Slot*> UpgradeContent::Slots() const {
    std::vector<Slot*> slots;
    // Step would dereference a null creature, so without a selection the result is empty.
    if (!System().SelectedMonster) return slots;
    for (const auto& slot : UpgradeMaterials)
        if (slot && int(slots.size()) < Step().CostAmount) slots.push_back(slot.Get());
    return slots;
}

UpgradeContent::Monsters UpgradeContent::GetCurrentMaterialData() const {
    Monsters helpers;
    // Empty slots are left out, so the result can be shorter than CostAmount. A boost's chance is
    // worked out from such a partial set too.
    for (const Slot* slot : Slots())
        if (!slot->IsEmpty()) helpers.push_back(slot->Monster);
    return helpers;
}

bool UpgradeContent::IsMaterialCostFulfilled() const {
    // This is also true when no slots are in use, because none_of holds for an empty range.
    return std::ranges::none_of(Slots(), &Slot::IsEmpty);
}

bool UpgradeContent::CanSuggestButtonBeUsed() const {
    if (Step().CostType == UpgradeCostType::Any) return false;
    const auto& all = System().SelectedMonsterMaterials;
    // Counts the helpers that nothing holds back. If 3 are needed and the list has 5, among them
    // the selected creature and one with a reason to stay, 3 remain and the answer is true. Ticks
    // are ignored, so filling slots doesn't change the result and it can be kept in
    // SuggestedMonsterButtonUsable.
    return std::ranges::count_if(all, [&](const Monster& helper) {
               return helper != System().SelectedMonster && UtilityMethods::GetStayReason(*helper) == StayReason::None;
           }) >= Step().CostAmount;
}

void UpgradeContent::OnSuggestUpgrade() {
    Monsters free = System().SelectedMonsterMaterials;  // the smallest loss comes first
    // Works on a copy, so the system's list stays whole. Ticked helpers are dropped as well, or
    // one that is already in a slot could be put into a second.
    std::erase_if(free, [&](const Monster& helper) {
        return helper == System().SelectedMonster || helper->SelectedTick ||
               UtilityMethods::GetStayReason(*helper) != StayReason::None;
    });
    auto next = free.begin();
    // Filled slots keep the player's choice. If A is in the first of three slots and B and C are
    // free, B goes into the second and C into the third. If the helpers run out, the remaining
    // slots stay empty.
    for (Slot* slot : Slots())
        if (slot->IsEmpty() && next != free.end()) PutInto(*slot, *next++);
    RefreshTiles();
    RefreshButtons();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void UpgradeContent::PutInto(Slot& slot, Monster monster) {
    // The tick has to be set before the move, which leaves the pointer null. Callers refresh tiles
    // and buttons themselves, so that several helpers can be added with one refresh.
    monster->SelectedTick = true;
    slot.AddMonster(std::move(monster), true);
    engine::Motion::Punch(&slot, 0.12f);
}

void UpgradeContent::Empty(Slot& slot) {
    // Needs a filled slot. The tick is cleared first, because RemoveMonster drops the slot's
    // pointer to the helper.
    slot.Monster->SelectedTick = false;
    slot.RemoveMonster();
    RefreshTiles();
    RefreshButtons();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
}

void UpgradeContent::HandleMaterialMonsterTap(MonsterCollectionItem& item) {
    const auto slots = Slots();
    // A second tap takes a helper out again. This comes before the search for a free slot, so it
    // works even when all slots are full.
    const auto own = std::ranges::find(slots, item.ItemData, &Slot::Monster);
    if (own != slots.end()) return Empty(**own);
    const auto free = std::ranges::find_if(slots, &Slot::IsEmpty);
    if (free == slots.end()) {
        ToolTipManager::Instance()->Show("LOC_TOOLTIP_MAT_FULL", &item);
        ZXAudioManager::PlayOneShot(SoundEvent::TapInvalid);
        return;
    }
    PutInto(**free, item.ItemData);
    RefreshTiles();
    RefreshButtons();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void UpgradeContent::HandleMaterialTap(Slot& slot) {
    if (!slot.IsEmpty()) return Empty(slot);
    ToolTipManager::Instance()->Show(GetLocalisedMaterialTooltipMsg(), &slot, {}, false);
}

std::string UpgradeContent::GetLocalisedMaterialTooltipMsg() const {
    const MonsterData& monster = *System().SelectedMonster;
    const std::string grade = UtilityMethods::GetMonsterGradeLoc(Step().CostGrade);
    switch (Step().CostType) {
        case UpgradeCostType::SameMonster:
            return Localise("LOC_UPGRADE_REQ_SPECIFIC", grade, monster.BaseData->InterfaceName);
        case UpgradeCostType::SameElement:
            return Localise("LOC_UPGRADE_REQ_ELEMENT", grade,
                            Localise("FILTER_" + engine::ToUpper(engine::EnumName(*monster.Element))));
        case UpgradeCostType::Any:
            return Localise("LOC_UPGRADE_REQ_S_PLUS");
    }
    // Reached only if CostType is none of the three values above.
    return {};
}

void UpgradeContent::RefreshTiles() const {
    if (!SelectedMonsterMaterialsGrid) return;
    // Tiles of another type and inactive ones are passed over.
    for (const auto& item : SelectedMonsterMaterialsGrid->ViewableListItems())
        if (auto* tile = dynamic_cast<MonsterCollectionItem*>(item.Get()); tile && tile->GetObject()->ActiveSelf())
            tile->UpdateSelected();
}

// Shows one of the buttons at the lower edge, or a text in their place.
void UpgradeContent::RefreshButtons() {
    const MonsterData& monster = *System().SelectedMonster;
    // Of the five buttons exactly one shows: is_full is false for a boost, and each pair below
    // splits on a single condition.
    const bool is_boost = IsBoost(), is_full = !is_boost && IsMaterialCostFulfilled();
    const float chance =
        is_boost ? MonsterUpgradeDataTable::Instance()->CalculateBoostPercentage(monster, GetCurrentMaterialData()) : 0;
    SetShown(UpgradeButton, is_full);
    SetShown(UpgradeButtonSuggest, !is_boost && !is_full && SuggestedMonsterButtonUsable);
    SetShown(UpgradeButtonDisabled, !is_boost && !is_full && !SuggestedMonsterButtonUsable);
    SetShown(BoostButton, is_boost && chance > 0);
    SetShown(BoostButtonDisabled, is_boost && chance <= 0);
    SetShown(BoostChance, is_boost);
    // The text is rounded but the buttons use the exact chance: 0.35 reads as 35, while 0.004
    // reads as 0 and still shows BoostButton.
    SetWords(BoostChance, Localise("LOC_BOOST_PERCENTAGE", engine::RoundToInt(chance * 100)));
}

}  // namespace game
