/*
 * Keeps the basket of eggs and the nest widgets of this screen in step with the player's data.
 * RefreshEggCollection walks the egg kinds of the catalogue, compares each with the player's
 * currency, and adds, updates or removes one widget per kind. Taps and buttons change nothing
 * here: they go to IncubatorSystem, whose EggSellMode decides both what a tap on an egg means and
 * which parts of the screen are shown.
 */
#include "monsters/incubation/incubator_content.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/feature_controller.h"
#include "data/rules/reward_strings.h"
#include "engine/scene/template.h"
#include "monsters/incubation/egg_popups.h"
#include "monsters/incubation/incubator.h"
#include "monsters/progression/incubator_system.h"
#include "navigation/state_manager.h"
#include "rewards/chests/chest_system.h"
#include "shop/shop_item_base.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(EggCollectionItem, EggBundleShopInterface, IncubatorContent, IncubatorAnimationEventReceiver)
SYSTEM(EggSpriteReference)

// ---- One kind of egg ----

void EggCollectionItem::SetEggType(unsigned eggPID, int order) {
    // Must run before UpdateEggCount, which works out the hatching time from EggPID.
    EggPID = eggPID;
    Order = order;
    const std::string number = engine::ToText(eggPID);
    GetObject()->SetName("EggCollectionItem-" + number);
    if (SelectionButton) SelectionButton->GetObject()->SetName("EggButton-" + number);
    SetPicture(ImageComponent, UtilityMethods::GetSubCurrencyIcon(eggPID));
    // A negative rarity turns into a huge size_t, so the one bound check below rejects it as well.
    // Without a border for the rarity, or without a ChestSystem, the template's own frame stays.
    const size_t rarity = size_t(UtilityMethods::GetRarity(ZXObjectType::Egg, eggPID));
    if (!ChestSystem::IsNull() && rarity < ChestSystem::Instance()->CardBorders.size())
        SetPicture(IconFrame, ChestSystem::Instance()->CardBorders[rarity]);
}

void EggCollectionItem::UpdateEggCount(int count) {
    SetWords(Count, WriteAmount(count));
    // Worked out anew at each refresh, because it depends on the player's boosters as well as on
    // the kind of egg.
    const double time = UtilityMethods::GetHatchingTime(EggPID, *DataLayer::Instance()->UserBoosterData);
    SetWords(Time, UtilityMethods::LocaliseTimeSpan(engine::TimeSpan::FromSeconds(time), false));
}

void EggCollectionItem::Tap() {
    IncubatorSystem& system = *IncubatorSystem::Instance();
    // Outside sell mode the tap ends here, without the sound that is played for a selection to
    // sell.
    if (!system.EggSellMode) return system.EggSelected(EggPID);
    system.EggSellSelected(EggPID);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
}

// ---- Eggs to buy, and how eggs look ----

void EggBundleShopInterface::Setup() {
    // Emptied first, so that a second Setup doesn't list the same children twice.
    ShopItems.clear();
    for (ShopItemBase* item : GetObject()->GetAllInChildren<ShopItemBase>(true)) ShopItems.emplace_back(item);
    // Two passes: every item has been asked for its data before the first one is set up.
    for (const auto& item : ShopItems) item->GetShopItemData();
    for (const auto& item : ShopItems) item->Setup();
}

engine::Sprite EggSpriteReference::GetEggSprite(ElementType element, int rarity) const {
    const std::vector<engine::Sprite>* eggs = element == ElementType::Light   ? &LightEggs
                                              : element == ElementType::Dark  ? &DarkEggs
                                              : element == ElementType::Fire  ? &FireEggs
                                              : element == ElementType::Earth ? &EarthEggs
                                              : element == ElementType::Water ? &WaterEggs
                                                                              : nullptr;
    // Rarities start at 1 and places at 0. With limits of 1 and 5, rarity 3 gives place 2, 0 gives
    // place 0, and 9 gives place 4.
    const size_t place = size_t(std::clamp(rarity, Global::GConfig->RarityMin, Global::GConfig->RarityMax) - 1);
    // The size is checked too, since a list filled in the template may hold fewer pictures than
    // there are rarities.
    return eggs && place < eggs->size() ? (*eggs)[place] : engine::Sprite();
}

// ---- The screen ----

Incubator* IncubatorContent::WidgetOf(int incubatorID) const {
    // Data is null for a nest that the player doesn't own, so it is tested before its ID is read.
    const auto widget =
        std::ranges::find_if(Incubators, [&](const auto& each) { return each->Data && each->Data->ID == incubatorID; });
    return widget == Incubators.end() ? nullptr : widget->Get();
}

void IncubatorContent::RefreshEggCollection() {
    std::vector<const ContentSubCurrencyData*> eggs;
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentSubCurrencyData>())
        if (item->SubCurrencyType == SubCurrencyType::Egg) eggs.push_back(&*item);
    // The rarest come first; kinds of equal rarity stay in the order in which the table gave them.
    std::ranges::stable_sort(eggs, std::greater(), &ContentSubCurrencyData::Rarity);

    // The order counts kinds without eggs too. If A, B and C are sorted so and the player has only
    // A and C, they get 0 and 2, and B fits between them later without renumbering.
    for (size_t order = 0; order < eggs.size(); ++order) {
        const unsigned pid = eggs[order]->PID;
        const int count = DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::Egg, pid);
        // Searched again for each kind, because adding or erasing a widget in an earlier round
        // makes old iterators invalid.
        const auto item = std::ranges::find_if(EggCollections, [&](const auto& each) { return each->EggPID == pid; });
        if (count > 0 && item != EggCollections.end()) {
            (*item)->UpdateEggCount(count);
        } else if (count > 0) {
            // The list only holds kinds with at least one egg, so a widget is made when the count
            // rises from zero.
            EggCollectionItem* added = engine::Copy(EggItemTemplate, EggCollectionRoot.Get());
            added->SetEggType(pid, int(order));
            added->UpdateEggCount(count);
            EggCollections.emplace_back(added);
        } else if (item != EggCollections.end()) {
            (*item)->GetObject()->Destroy();
            // The reference must leave the list together with its object, or the loops below would
            // use a destroyed widget.
            EggCollections.erase(item);
        }
    }
    // New widgets were added at the end of the list. Sorting lets the sibling indices be given in
    // rising order, so that a later move doesn't push aside one already placed.
    std::ranges::stable_sort(EggCollections, {}, [](const auto& item) { return item->Order; });
    for (const auto& item : EggCollections) item->SetSiblingIndex();
    SetShown(NoEggToIncubate, EggCollections.empty() && !IncubatorSystem::Instance()->EggSellMode);
    for (const auto& incubator : Incubators) incubator->SetInviting(!EggCollections.empty());
    SetShown(SellModeButton, !EggCollections.empty() && !IncubatorSystem::Instance()->EggSellMode);
}

void IncubatorContent::PreviousPage() {
    IncubatorSystem::Instance()->PreviousPage();
}
void IncubatorContent::NextPage() {
    IncubatorSystem::Instance()->NextPage();
}
void IncubatorContent::GotoSellMode() {
    IncubatorSystem::Instance()->GotoSellMode();
}
void IncubatorContent::LeaveSellMode() {
    IncubatorSystem::Instance()->LeaveSellMode();
}
void IncubatorContent::RefreshIncubators() {
    IncubatorSystem::Instance()->PopulateIncubators();
}
void IncubatorContent::GoToGacha() {
    // While the place is closed, the button does nothing.
    if (FeatureController::IsPlaceOpen(State::Gacha())) StateManager::ChangeState<State::Gacha>();
}

void IncubatorAnimationEventReceiver::PopulateIncubators() {
    IncubatorSystem::Instance()->PopulateIncubators();
}

}  // namespace game
