/*
 * Holds which rune is to be crafted, keeps the smithy's screen in step with that choice and asks
 * the server to craft. LoadStateData fetches the screen and OnEnterState picks a tab; after that,
 * taps arrive through SetState, SetRarity and Craft. A new selection redraws the cells before the
 * crafting panel. Craft only sends a request: the player's runes change when the reply reaches
 * Handle, which applies the results and redraws.
 */
#include "monsters/crafting/crafting_system.h"

#include <algorithm>

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/records/user_currency_data.h"
#include "data/rules/stats.h"
#include "engine/anim/motion.h"
#include "monsters/crafting/crafting_content.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(CraftingSystem)

namespace {

// The order decides ties: GetRuneType returns the first of these kinds that has enough runes, so
// an earlier kind is opened in preference to a later one.
constexpr RuneType kTypes[] = {RuneType::RuneSpecialCharge, RuneType::RuneHealingSpawn, RuneType::RuneSpecialEffect,
                               RuneType::RuneElementSpawn};
// The strengths that can be improved, the highest first. Nothing is stronger than a mythical rune.
constexpr ContentRarity kSources[] = {ContentRarity::Legendary, ContentRarity::Rare, ContentRarity::Uncommon,
                                      ContentRarity::Common};

int Held(unsigned rune) {
    return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::Rune, rune);
}

bool HasEnough(RuneType type, ContentRarity rarity) {
    return DataLayer::Instance()->UserCurrencyData->GetRuneCount(type, rarity) >= CraftingSystem::MinCraftCost;
}

engine::Sprite PictureOf(unsigned rune) {
    return CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Rune, 1, rune);
}

}  // namespace

CraftingSystem::CraftingSystem() : CurrentType(RuneType::RuneElementSpawn), CurrentRarity(ContentRarity::Uncommon) {}

// ---- What can be crafted ----

unsigned CraftingSystem::GetDesiredPID() const {
    return ContentRuneData::GetRunePID(CurrentType, CurrentRarity);
}

unsigned CraftingSystem::GetSourcePID() const {
    // Invalid is passed on as it is, since one less than it would no longer stand for "none
    // selected". For a Rare rune the source is Uncommon.
    const bool none = CurrentRarity == ContentRarity::Invalid;
    return ContentRuneData::GetRunePID(CurrentType, none ? CurrentRarity : ContentRarity(int(CurrentRarity) - 1));
}

bool CraftingSystem::HasEnoughRuneToCraft() const {
    return std::ranges::any_of(kTypes, [this](RuneType type) { return CraftRuneAvailabilityCount(type) > 0; });
}

int CraftingSystem::CraftRuneAvailabilityCount(RuneType runeType) const {
    // A strength counts once, however many runes there are: with 3 Common, 2 Uncommon and 7 Rare
    // runes the result is 2.
    return int(std::ranges::count_if(kSources, [&](ContentRarity rarity) { return HasEnough(runeType, rarity); }));
}

RuneType CraftingSystem::GetRuneType(ContentRarity rarity) const {
    const auto* type = std::ranges::find_if(kTypes, [&](RuneType each) { return HasEnough(each, rarity); });
    return type == std::end(kTypes) ? RuneType::Invalid : *type;
}

// ---- The screen ----

Routine CraftingSystem::LoadStateData() {
    ContentComponent = ScreenContent<CraftingContent>(State::Crafting());
    // The screen stays hidden until ShowCraftingUI activates it.
    if (ContentComponent) ContentComponent->GetObject()->SetActive(false);
    // A claimed stash can change the rune counts while the screen is open. The listener is
    // registered under this object, and UnloadStateData removes it by the same key.
    StashClaimed.Add(this, [this] {
        if (!ContentComponent || !ContentComponent->GetObject()->ActiveSelf()) return;  // the screen isn't open
        // Refreshes the cells first, because ShowHighestCraftableItem reads what they remember.
        ShowCraftingUI();
        // Nothing is selected, usually because there were too few runes. The new ones may be enough.
        if (CurrentRarity == ContentRarity::Invalid) ContentComponent->ShowHighestCraftableItem();
        for (const auto& tab : ContentComponent->RuneTabs) tab->GetRuneType(tab->Type != CurrentType);
    });
    co_return;
}

Routine CraftingSystem::UnloadStateData() {
    StashClaimed.RemoveAll(this);
    ContentComponent = nullptr;
    co_return;
}

// Opens the tab in which the strongest rune can be crafted, or the first tab if the player has too few runes.
void CraftingSystem::OnEnterState(State::Crafting, State::Type) {
    if (!ContentComponent) return;
    RuneType first = RuneType::Invalid;
    // Strength goes before kind: enough Rare healing runes win over enough Common charge runes.
    // Once a kind is found, the remaining rounds change nothing.
    for (const ContentRarity rarity : kSources)
        if (first == RuneType::Invalid) first = GetRuneType(rarity);
    if (first == RuneType::Invalid) first = RuneType::RuneSpecialCharge;
    SetState(first);
    ShowCraftingUI();
    for (const auto& tab : ContentComponent->RuneTabs) tab->GetRuneType(tab->Type != first);
    // Comes last, because SetState deselects everything and the cells must have been refreshed for
    // the new kind.
    ContentComponent->ShowHighestCraftableItem();
}

void CraftingSystem::OnExitState(State::Crafting, State::Type) {
    if (!ContentComponent) return;
    // Forgets which badges were seen, so that they can appear again on the next visit.
    for (const auto& cell : ContentComponent->RuneInventoryItems) cell->Reset();
    ContentComponent->GetObject()->SetActive(false);
}

void CraftingSystem::SetState(RuneType type) {
    CurrentType = type;
    // The reset has to come before SetRarity. Its refresh would otherwise withhold the new kind's
    // badges from cells that were tapped under the old one.
    if (ContentComponent)
        for (const auto& cell : ContentComponent->RuneInventoryItems) cell->Reset();
    SetRarity(ContentRarity::Invalid);
}

void CraftingSystem::SetRarity(ContentRarity rarity) {
    CurrentRarity = rarity;
    // A selection counts as the player's own unless SelectDefault sets the flag afterwards.
    IsSuggestion = false;
    // The cells read their rune counts here, and UpdateCrafting then hands the cost to a cell that
    // compares it with its count. In the reverse order it would compare with an old count.
    UpdateRunes();
    UpdateCrafting();
}

void CraftingSystem::ShowCraftingUI() {
    if (!ContentComponent) return;
    ContentComponent->GetObject()->SetActive(true);
    UpdateRunes();
    UpdateCrafting();
}

void CraftingSystem::UpdateRunes() {
    if (!ContentComponent) return;
    for (const auto& tab : ContentComponent->RuneTabs) tab->PopulateFromState();
    for (const auto& cell : ContentComponent->RuneInventoryItems) cell->PopulateFromState();
}

void CraftingSystem::UpdateCrafting() {
    // A redraw goes back to one rune, even when the screen isn't loaded.
    CurrentDesiredCount = 1;
    if (!ContentComponent) return;
    CraftingContent& content = *ContentComponent;
    // A PID of 0 means that no strength is selected.
    const bool is_chosen = GetDesiredPID() != 0;
    const int held = is_chosen ? Held(GetSourcePID()) : 0;
    for (size_t i = 0; i < content.SourceRuneImages.size(); ++i) {
        const auto& image = content.SourceRuneImages[i];
        SetShown(image, is_chosen);
        if (is_chosen) image->SetSprite(PictureOf(GetSourcePID()));
        // Shows how many source runes are there: with 2 held, the first two pictures are opaque
        // and the rest are faded to 0.3.
        engine::Motion::SetFade(image, int(i) < held ? 1 : 0.3f);
    }
    for (const auto& image : content.DesiredRuneImages) {
        SetShown(image, is_chosen);
        if (is_chosen) image->SetSprite(PictureOf(GetDesiredPID()));
    }
    SetShown(content.EmptyRuneContainer, !is_chosen);
    SetShown(content.InformationPanel, is_chosen);
    if (is_chosen) content.SetCraftInformation();
    UpdateCost();
}

void CraftingSystem::UpdateCost() {
    if (!ContentComponent) return;
    CraftingContent& content = *ContentComponent;
    const int cost = CurrentDesiredCount * MinCraftCost;
    // WhyNotCraftRune yields a reason if crafting is impossible, so an empty result means that it
    // can be done. One of the two buttons below is shown, the other hidden.
    const bool can = !UtilityMethods::WhyNotCraftRune(CurrentType, CurrentRarity, CurrentDesiredCount,
                                                      *DataLayer::Instance()->UserCurrencyData);
    SetShown(content.CraftButton, can);
    SetShown(content.CraftButtonDisabled, !can);
    SetWords(content.CurrentSourceCount,
             std::to_string(CurrentRarity == ContentRarity::Invalid ? 0 : Held(GetSourcePID())));
    for (const auto& text : {content.RuneCostText, content.RuneCostDisabledText})
        SetWords(text, UtilityMethods::LocaliseNumberSeperators(cost));
    SetWords(content.DesiredRuneCount, WriteAmount(CurrentDesiredCount));
    SetShown(content.DesiredRuneCount, false);  // runes are crafted one at a time
    for (const auto& button : {content.DecrementButton, content.IncrementButton}) SetShown(button, false);
    // The cost is written on the cell whose runes are used up, one strength below the chosen one.
    // If there is no such cell, nothing is written.
    if (CurrentRarity != ContentRarity::Invalid)
        if (RuneInventoryItem* source = content.CellOf(ContentRarity(int(CurrentRarity) - 1))) source->SetCost(cost);
}

void CraftingSystem::IncrementDesiredAmount() {
    // Limited by the runes held: with 7 runes at a cost of 3, 7 / 3 = 2 is the most. With 2 runes
    // the division gives 0, and the outer max keeps the amount at 1.
    CurrentDesiredCount = std::max(1, std::min(CurrentDesiredCount + 1, Held(GetSourcePID()) / MinCraftCost));
    UpdateCost();
}
void CraftingSystem::DecrementDesiredAmount() {
    CurrentDesiredCount = std::max(1, CurrentDesiredCount - 1);
    UpdateCost();
}

// ---- Crafting ----

void CraftingSystem::Craft() {
    const auto& purse = *DataLayer::Instance()->UserCurrencyData;
    // While the wait is showing, another press doesn't send a second request.
    if (ServerWait::Showing()) return;
    // The conditions are checked again here, so the request doesn't depend on which button was
    // shown.
    if (UtilityMethods::WhyNotCraftRune(CurrentType, CurrentRarity, CurrentDesiredCount, purse))
        return CraftUnavailable();
    // Stays up until Handle hides it.
    ServerWait::Show();
    Dispatcher::Send(MCraftRune::CMsg{.UserID = OrvaneAccounts::UserID(),
                                      .DesiredType = CurrentType,
                                      .DesiredRarity = CurrentRarity,
                                      .DesiredQuantity = CurrentDesiredCount});
}

void CraftingSystem::CraftUnavailable() {
    // Having nothing selected gets its own message; any other failure is reported as too few
    // runes.
    if (CurrentRarity == ContentRarity::Invalid)
        return InformationPopUp::ShowInfoPopUp("LOC_NO_RUNE_CHOSEN_HEADER", "LOC_NO_RUNE_CHOSEN_BODY",
                                               InformationType::Negative);
    InformationPopUp::ShowInfoPopUp("LOC_NOT_ENOUGH_RUNES_HEADER", "LOC_NOT_ENOUGH_RUNES_BODY",
                                    InformationType::Negative);
}

Routine CraftingSystem::Handle(MCraftRune::SMsg reply) {
    ServerWait::Hide();
    Stats::LogStat(OrvaneAccounts::UserID(), StatType::CraftRune, 1);
    // Applied before the check of the screen, so the results count even if the player has left it.
    RewardReceiver::ApplyRewards(reply.Results);
    if (!ContentComponent || !StateManager::IsState<State::Crafting>()) co_return;
    RuneInventoryItem* crafted = ContentComponent->CellOf(CurrentRarity);
    // Above the strongest rune there is no cell, and next is null.
    RuneInventoryItem* next = ContentComponent->CellOf(ContentRarity(int(CurrentRarity) + 1));
    // Has to be read before ShowCraftingUI, whose refresh overwrites it with the new state.
    const bool was_craftable = next && next->WasCraftable();
    ShowCraftingUI();
    if (crafted) crafted->PlayIncrementRuneCountEffect();
    // Highlights only a change: if the crafted rune brings the Uncommon count from 2 to 3, Rare
    // has just become craftable. With 3 or more before, it already was.
    if (next && !was_craftable) next->SetCraftState();
    if (ContentComponent->CraftedRuneAnimator) ContentComponent->CraftedRuneAnimator->Trigger("Craft");
    ZXAudioManager::PlayOneShot(SoundEvent::UpgradeRune);
}

}  // namespace game
