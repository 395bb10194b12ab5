/*
 * Draws the smithy's screen and turns taps into changes of the CraftingSystem's selection. Cells
 * and tabs read the open kind and the chosen strength from the system, which calls their
 * PopulateFromState when either changes. A tap on a cell ends in SetRarity and a tap on a tab in
 * SetState, and both lead back to a refresh of the screen. A cell remembers its rune count and
 * whether it can be crafted from its last refresh, so SetCost and ShowHighestCraftableItem need
 * that refresh first.
 */
#include "monsters/crafting/crafting_content.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/rune_effect.h"
#include "data/records/user_currency_data.h"
#include "engine/base/text.h"
#include "engine/ui/deliberate.h"
#include "monsters/crafting/crafting_system.h"
#include "notify/ig_notification_badge.h"
#include "notify/ig_notification_system.h"
#include "rewards/chests/chest_system.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(RuneInventoryItem, RuneTab, CraftingContent)

namespace {

CraftingSystem& Crafting() {
    return *CraftingSystem::Instance();
}

// Each of the four kinds has a badge, and each strength except the lowest, which can't be crafted.
IGNType BadgeOf(RuneType type) {
    // Relies on the four badges following each other in the order of the rune types: the charge
    // rune has offset 0 and gets CraftChargeRuneAvailable, the next type gets the badge after it.
    return IGNType(int(IGNType::CraftChargeRuneAvailable) + int(type) - int(RuneType::RuneSpecialCharge));
}
IGNType BadgeOf(ContentRarity rarity) {
    // Uncommon is 1, so it gets the first of these badges and Rare the one after. The badges must
    // stay in the order of the strengths.
    return rarity == ContentRarity::Common ? IGNType::Invalid
                                           : IGNType(int(IGNType::CraftUncommonRuneAvailable) + int(rarity) - 1);
}

}  // namespace

// ---- The runes of one strength ----

void RuneInventoryItem::PopulateFromState() {
    const CraftingSystem& crafting = Crafting();
    const unsigned pid = ContentRuneData::GetRunePID(crafting.CurrentType, Rarity);
    SetPicture(RuneIcon, CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Rune, 1, pid));
    if (const auto* rune = ContentLayer::GetDataObject<ContentRuneData>(pid))
        SetPicture(RuneAffinityIcon, MonsterFactory::Instance()->GetMonsterCategoryIcon(rune->_Affinty, false));
    if (!ChestSystem::IsNull() && size_t(Rarity) < ChestSystem::Instance()->CardBorders.size())
        SetPicture(IconFrame, ChestSystem::Instance()->CardBorders[size_t(Rarity)]);
    _runeCount = DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::Rune, pid);
    SetWords(Count, std::to_string(_runeCount));
    // The cost belongs to the runes that are used up, one strength below the chosen one: with Rare
    // chosen, it appears on the Uncommon cell.
    SetShown(CraftingCost, int(crafting.CurrentRarity) == int(Rarity) + 1);
    SetShown(Selected, crafting.CurrentRarity == Rarity);

    // The badge is cleared first and set again only if it still applies, so it doesn't outlast a
    // change of tab or count.
    ClearNotification();
    _isCraftable = CheckIfCraftable();
    const engine::Color color = _isCraftable ? engine::Color() : UnCraftColor;
    for (const auto& part : {RuneIcon, IconFrame, IconBGRarity})
        if (part) part->SetColor(color);
    if (_isCraftable && !_sawNotification) SetNotification();
}

bool RuneInventoryItem::CheckIfCraftable() const {
    return !UtilityMethods::WhyNotCraftRune(Crafting().CurrentType, Rarity, 1,
                                            *DataLayer::Instance()->UserCurrencyData);
}

void RuneInventoryItem::Select() {
    // A tap on a suggested strength doesn't take it back. It makes the suggestion the player's own
    // choice, and a later tap deselects it.
    const bool is_taken_back = Crafting().CurrentRarity == Rarity && !Crafting().IsSuggestion;
    // The second tap of a double tap would undo the first, so it is ignored.
    if (is_taken_back && engine::Input::IsDoubleTap()) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    Crafting().SetRarity(is_taken_back ? ContentRarity::Invalid : Rarity);
    // SetRarity refreshes this cell too, which may set the badge again while _sawNotification is
    // still false. So the badge is cleared only afterwards.
    ClearNotification();
    _sawNotification = true;
}

void RuneInventoryItem::SelectDefault() {
    if (auto* button = GetObject()->GetInChildren<engine::Button>(true)) button->Click();
    // Set after the click, because a selection made through SetRarity puts the flag back to false.
    Crafting().IsSuggestion = true;
}

void RuneInventoryItem::SelectNonCraftRune() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    InformationPopUp::ShowInfoPopUp("LOC_RUNE_WARNING", "LOC_RUNE_ERROR", InformationType::Negative);
}

void RuneInventoryItem::SetCost(int cost) {
    // Uses the count from the last refresh. With a cost of 3, a count of 3 gives "-3" and a count
    // of 2 gives an empty text.
    SetWords(CraftingCost, _runeCount >= 1 && _runeCount >= cost ? "-" + std::to_string(cost) : "");
}

// Highlights this strength if it can be crafted now. The caller has checked that it couldn't be before.
void RuneInventoryItem::SetCraftState() {
    _isCraftable = CheckIfCraftable();
    if (!_isCraftable) return;
    SetShown(CraftReadyEffect, true);
    InvokeLater(0.5f, [this] { HideEffect(); });
    // Lets later refreshes keep the badge until the player taps the cell or the rune can't be
    // crafted any more.
    _sawNotification = false;
    SetNotification();
}

void RuneInventoryItem::HideEffect() {
    SetShown(CraftReadyEffect, false);
}

void RuneInventoryItem::PlayIncrementRuneCountEffect() {
    if (Animator) Animator->Play("Rune_Increase");
}

void RuneInventoryItem::SetNotification() const {
    if (Rarity != ContentRarity::Common)
        IGNotificationSystem::Instance()->Notify(BadgeOf(Rarity), {}, {}, IGNotificationBadge::GreenBgColor);
}

void RuneInventoryItem::ClearNotification() const {
    if (Rarity != ContentRarity::Common) IGNotificationSystem::Instance()->Clear(BadgeOf(Rarity));
}

// ---- The tab of one kind ----

void RuneTab::PopulateFromState() {
    const bool is_open = Type == Crafting().CurrentType;
    SetPicture(BG, is_open ? SelectedSprite : UnselectedSprite);
    if (Text) Text->SetColor(is_open ? SelectedFontColor : UnselectedFontColor);
}

// Opens this tab and, as when the screen opens, suggests a rune to craft.
void RuneTab::SetType() {
    // SetState deselects the old strength and refreshes the cells for the new kind, so
    // ShowHighestCraftableItem below reads current values.
    Crafting().SetState(Type);
    ClearNotification();
    if (const auto& content = Crafting().ContentComponent) content->ShowHighestCraftableItem();
}

void RuneTab::GetRuneType(bool isDefaultRuneTypeSet) {
    // Counts strengths, not runes. It has to come before SendNotification, which passes this
    // number to the badge.
    _craftableRuneCounts = Crafting().CraftRuneAvailabilityCount(Type);
    if (isDefaultRuneTypeSet && _craftableRuneCounts > 0)
        SendNotification(Type);
    else
        ClearNotification();
}

void RuneTab::SendNotification(RuneType runeType) const {
    IGNotificationSystem::Instance()->Notify(BadgeOf(runeType), {}, {}, IGNotificationBadge::GreenBgColor,
                                             _craftableRuneCounts);
}

void RuneTab::ClearNotification() const {
    IGNotificationSystem::Instance()->Clear(BadgeOf(Type));
}

// ---- The screen ----

RuneInventoryItem* CraftingContent::CellOf(ContentRarity rarity) const {
    const auto cell =
        std::ranges::find_if(RuneInventoryItems, [&](const auto& each) { return each->Rarity == rarity; });
    return cell == RuneInventoryItems.end() ? nullptr : cell->Get();
}

// Describes the rune that would be crafted.
void CraftingContent::SetCraftInformation() {
    const CraftingSystem& crafting = Crafting();
    const auto* rune = ContentLayer::GetDataObject<ContentRuneData>(crafting.GetDesiredPID());
    const auto tab =
        std::ranges::find_if(RuneTabs, [&](const auto& each) { return each->Type == crafting.CurrentType; });
    // Without a rune or its tab, the previous texts stay as they are.
    if (!rune || tab == RuneTabs.end()) return;
    // An Uncommon rune has strength 2. If its tab's LocalizationId is 3, ChargeRarityText joins
    // the texts of LOC_RUNE_UNCOMMON_3 and LOC_RUNE_INFO_RARITY_2.
    const std::string kind = std::to_string((*tab)->LocalizationId), strength = std::to_string(int(rune->Rarity) + 1);

    SetPicture(MonsterAffinityImage, MonsterFactory::Instance()->GetMonsterCategoryIcon(rune->_Affinty, true));
    SetWords(RuneInfoText, rune->_Type == RuneType::RuneSpecialCharge
                               ? UtilityMethods::DescribeRune(*rune)
                               : Localise("LOC_RUNE_INFO_" + kind, UtilityMethods::GetRuneEffect(*rune).value));
    SetWords(ChargeRarityText, Localise("LOC_RUNE_" + engine::ToUpper(engine::EnumName(rune->Rarity)) + "_" + kind) +
                                   Localise("LOC_RUNE_INFO_RARITY_" + strength));
    SetWords(AffinityBonusText, UtilityMethods::DescribeRuneAffinity(*rune));
}

// Suggests the strongest rune of the open tab that can be crafted, if there is one.
void CraftingContent::ShowHighestCraftableItem() {
    // With five cells, i runs from 4 down to 1. Index 0, the weakest, is left out, and an empty
    // list ends the loop at once.
    for (size_t i = RuneInventoryItems.size(); i-- > 1;)
        if (RuneInventoryItems[i]->IsCraftable()) return RuneInventoryItems[i]->SelectDefault();
}

void CraftingContent::CraftPressed() {
    Crafting().Craft();
}
void CraftingContent::CraftUnavailable() {
    Crafting().CraftUnavailable();
}
void CraftingContent::IncrementPressed() {
    Crafting().IncrementDesiredAmount();
}
void CraftingContent::DecrementPressed() {
    Crafting().DecrementDesiredAmount();
}

}  // namespace game
