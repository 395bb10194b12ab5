/*
 * Turns tokens into creatures through a round trip to the server. Each view's Refresh works out a
 * summon count from the MonsterTokens functions and stores it; the summon button sends that stored
 * count, so Refresh has to run whenever holdings change. ServerWait covers the time until the
 * reply, whose rewards are first put into the player's data and then shown as cards. If tokens are
 * lacking, the species panel instead looks for a battle that gives them and either goes there or
 * explains the obstacle.
 */
#include "monsters/view/monster_tokens.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/base/text.h"
#include "engine/ui/popup.h"
#include "map/farming.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Routine;

SYSTEM(MonsterTokenInfoPanel)
REGISTER(NoResourceAvailablePopup)
REGISTER(WildTokenSummonItem)
REGISTER(WildTokenSummonPopup)

namespace MonsterTokens {

// The rules hang on rarity alone, so two species of the same rarity need the same number of
// tokens.
const ContentTokensData* RulesOf(ContentRarity rarity) {
    return UtilityMethods::FirstRecord<ContentTokensData>(
        [rarity](const ContentTokensData& rules) { return rules.RarityEnum == rarity; });
}

// Tokens are a currency with a sub-key: a species' PID for its own tokens, or the PID that
// HeldWild derives from a rarity.
int Held(unsigned pid) {
    return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::MonsterToken, pid);
}
int HeldWild(ContentRarity rarity) {
    return Held(UserCurrencyData::GetWCTokenPID(rarity));
}

int SummonCount(int tokens, int required) {
    constexpr int kMaxSummonedAtOnce = 10;
    // A requirement of 0 is what the callers pass when a rarity has no rules. Leaving here also
    // keeps the division below from dividing by zero.
    if (required <= 0 || tokens < required) return 0;
    const int room = UtilityMethods::GetMonsterCollectionSpace();
    // With 250 tokens, 20 required and room for 7, the limits are 12, 7 and 10, so the result is
    // 7.
    return room == 0 ? 1 : std::min({tokens / required, room, kMaxSummonedAtOnce});
}

}  // namespace MonsterTokens

namespace {

// In a full collection SummonCount still returns 1, so the room is checked again here to keep a
// number off the label.
std::string SummonWords(int count) {
    return count == 0 || UtilityMethods::GetMonsterCollectionSpace() == 0
               ? Localise("LOC_COL_SUMMON_BUTTON")
               : Localise("LOC_COL_SUMMON_BUTTON_MULTI", WriteAmount(count));
}

// The rewards enter the player's data before the filtered list is updated, so that the list can
// take in the new creatures.
void TakeGains(const std::vector<RewardData>& rewards) {
    RewardReceiver::ApplyRewards(rewards);
    ZXAudioManager::PlayOneShot(SoundEvent::SummonMonster);
    MonsterCollectionSystem::Instance()->UpdateFilteredList();
}

// Shows the new creatures, card by card.
Routine ShowGains(std::vector<RewardData> rewards) {
    // TakeGains has already applied the whole list, so dropping entries without a positive
    // quantity affects only which cards appear.
    std::erase_if(rewards, [](const RewardData& reward) { return reward.Quantity <= 0; });
    co_await ChestSystem::Instance()->ShowRewards("ChestBaseRare", std::move(rewards));
}

}  // namespace

// ---- Tokens of one species ----

void MonsterTokenInfoPanel::ShowMonsterTokenInfo(const ContentMonsterData& species) {
    // Only the address is kept, so the species record must outlive its use in this panel.
    Species = &species;
    if (Coin) Coin->SetMonster(species);
    const ContentTokensData* rules = MonsterTokens::RulesOf(species.Rarity);
    // Without rules the requirement is 0, which gives a count of 0 and so shows the button for
    // getting tokens.
    maxTokenRequiredToSummon = rules ? rules->TokenRequiredToSummon : 0;
    SetActive(true);
    Refresh();
}

// Reads the holdings afresh and does nothing until a species is set. A count of 0 shows the button
// for getting tokens, a higher one the summon button.
void MonsterTokenInfoPanel::Refresh() {
    if (!Species) return;
    monsterTokens = MonsterTokens::Held(Species->PID);
    MonsterSummonCount = MonsterTokens::SummonCount(monsterTokens, maxTokenRequiredToSummon);
    if (GetTokensButton) GetTokensButton->GetObject()->SetActive(MonsterSummonCount == 0);
    if (SummonButton) SummonButton->GetObject()->SetActive(MonsterSummonCount > 0);
    if (SummonLabel) SummonLabel->SetContent(SummonWords(MonsterSummonCount));
    if (ProgressText)
        ProgressText->SetContent(
            Localise("LOC_COL_SUMMON_PROGRESS", WriteCount(monsterTokens), maxTokenRequiredToSummon));
    // The divisor is at least 1, in case there are no rules. 45 of 60 tokens fill the bar to 0.75,
    // and 150 of 60 are cut to 1.
    if (ProgressBar)
        ProgressBar->SetValue(engine::Clamp01(float(monsterTokens) / float(std::max(maxTokenRequiredToSummon, 1))));
}

void MonsterTokenInfoPanel::OnClickSummonButton() {
    // A full collection still leaves a count of 1 and an active button, so the refusal has to come
    // from this check, before anything is sent.
    if (!Species || !MonsterCollectionSystem::Instance()->CanAddMonster(true, MonsterSummonCount)) return;
    ServerWait::Show();
    Dispatcher::Send(MSummonMonsterFromToken::CMsg{.UserID = OrvaneAccounts::UserID(),
                                                   .MonsterPID = Species->PID,
                                                   .MonsterRarity = std::string(engine::EnumName(Species->Rarity)),
                                                   .Count = MonsterSummonCount});
}

Routine MonsterTokenInfoPanel::Handle(MSummonMonsterFromToken::SMsg reply) {
    // The wait ends before the check for rewards, so an empty reply releases the screen too.
    ServerWait::Hide();
    if (reply.Rewards.empty()) co_return;
    // This must come before ShowGains, which takes the rewards by move and leaves the reply's list
    // unusable.
    TakeGains(reply.Rewards);
    Refresh();
    co_await ShowGains(std::move(reply.Rewards));
    if (!IsTutorialRunning()) co_return;
    // The panel is looked up only after the cards are done, since it may have changed during the
    // wait. Outside the tutorial the player stays where they are.
    if (MonsterInfoPanel* panel = GlobalMonsterInfo::Panel()) panel->Hide();
    MonsterCollectionSystem::Instance()->SetState(CollectionState::OwnedMonsters, true);
}

namespace {

// The key is built from the enum's name: Hard becomes LOC_DIFFICULTY_HARD.
std::string NameOf(BattleTier tier) {
    return Localise("LOC_DIFFICULTY_" + engine::ToUpper(engine::EnumName(tier)));
}

}  // namespace

// The pop-up is reused, so the two lines that the other overload may have filled are hidden here.
void NoResourceAvailablePopup::SetLocalisations(const std::string& lockedNodeText) {
    SetShown(FirstDifficultyText, false);
    SetShown(SecondDifficultyText, false);
    SetWords(LockedNodeText, lockedNodeText);
}

void NoResourceAvailablePopup::SetLocalisations(const MonsterData& targetMonster,
                                                const engine::OrderedMap<BattleTier, ResourceNodeData>& tierToNode) {
    const std::string& name = targetMonster.BaseData->InterfaceName;
    const BattleTier present = UtilityMethods::User()->CurrentBattleTier();
    const ResourceNodeData* here = tierToNode.Find(present);
    SetWords(LockedNodeText, here ? Localise("LOC_FUTURE_TOKEN", here->NodeDisplayName, name)
                                  : Localise("LOC_NO_TOKENS_THIS_DIFFICULTY", name, NameOf(present)));
    const auto lines = {&FirstDifficultyText, &SecondDifficultyText};
    auto next = lines.begin();
    // Leaving out the present tier leaves two tiers for two lines: in Hard, the first line is for
    // Normal and the second for Extreme. A tier without a battle still uses up its line, which is
    // hidden.
    for (const BattleTier tier : {BattleTier::Normal, BattleTier::Hard, BattleTier::Extreme}) {
        if (tier == present || next == lines.end()) continue;
        const engine::Ref<engine::Text>& text = **next++;
        const ResourceNodeData* node = tierToNode.Find(tier);
        SetShown(text, node);
        if (node) SetWords(text, Localise("LOC_DIFFICULTY_TOKENS", name, node->NodeDisplayName, NameOf(tier)));
    }
}

void NoResourceAvailablePopup::Show() {
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
}

void NoResourceAvailablePopup::Close() {
    Get<engine::Popup>()->Close();
}

// The lookup has three outcomes: no result, a result with a battle to go to, or a tier without a
// battle, which is explained by its unlock level.
void MonsterTokenInfoPanel::OnClickGetTokenButton() {
    if (!Species) return;
    // NoTokens is optional, so the general information pop-up stands in for it. The lambda holds
    // its own copy of the reference and can be copied into the callback below.
    const auto say = [popup = NoTokens](const std::string& words) {
        if (!popup) return InformationPopUp::ShowInfoPopUp("LOC_TOKENS", words, InformationType::Neutral);
        popup->SetLocalisations(words);
        popup->Show();
    };
    const std::string& name = Species->InterfaceName;
    const auto node =
        UtilityMethods::NodeAvailableForResource(Species->PID, UtilityMethods::User()->CurrentBattleTier());
    if (!node) return say(Localise("LOC_TOKEN_COLLECTED", name));
    if (node->Node) {
        const ResourceNodeData place = *node->Node;
        // The page is saved before it may be overwritten, so the callback can put it back. That
        // callback captures copies of the place, the name and the tier, because it may run after
        // this method has returned.
        const int page = StateManager::Page();
        if (MonsterCollectionSystem::Instance()->State == CollectionState::MonsterDex)
            StateManager::SetPage(int(Species->PID));  // "back" leads to this species in the register
        return UtilityMethods::SetTier(node->Tier, place, [=, tier = node->Tier] {
            StateManager::SetPage(page);  // the player stays here
            // A battle without a display name is shown by its number.
            const std::string where =
                place.NodeDisplayName.empty() ? std::to_string(place.NodePID) : place.NodeDisplayName;
            say(Localise("LOC_FUTURE_TOKEN_B", where, name, NameOf(tier)));
        });
    }
    // Only Hard and Extreme have an unlock level to name, so Normal ends without a message.
    if (node->Tier == BattleTier::Normal) return;
    const int level = node->Tier == BattleTier::Hard ? FeatureController::HardModeUnlockLevel
                                                     : FeatureController::ExtremeModeUnlockLevel;
    say(Localise("LOC_FUTURE_TOKEN_MODE_UNLOCK", NameOf(node->Tier), level, name));
}

void MonsterTokenInfoPanel::OnClickTokenInfoButton() {
    if (Species)
        ToolTipManager::Instance()->Show(Localise("LOC_COL_SUMMON_INFO", Species->InterfaceName), InfoButton.Get(), {},
                                         false);
}

// ---- Wild tokens ----

void WildTokenSummonItem::Initialise(ContentRarity rarity) {
    // The rarity must be stored first, because Refresh looks up both holdings and rules by it.
    Rarity = rarity;
    if (Coin) Coin->SetRarity(rarity);
    Refresh();
}

void WildTokenSummonItem::Refresh() {
    const int held = MonsterTokens::HeldWild(Rarity);
    const ContentTokensData* rules = MonsterTokens::RulesOf(Rarity);
    if (Count) Count->SetContent(WriteShortly(held));
    // This compares tokens only, so the mark also appears when the collection has no room.
    if (Notification) Notification->SetActive(rules && held >= rules->TokenRequiredToSummon);
}

void WildTokenSummonItem::OnTap() {
    MonsterCollectionSystem::Instance()->ShowWildTokenSummonPopup(int(Rarity));
}

void WildTokenSummonPopup::Show(ContentRarity rarity) {
    Rarity = rarity;
    GetObject()->SetActive(true);
    if (Animator) Animator->SetBool("Enter", true);
    if (Item) Item->Initialise(rarity);
    // The text key follows the enum's name, so a rarity named Rare needs
    // LOC_MONSTERDEX_WILD_RARE_BODY.
    if (Body) Body->SetContent(Localise("LOC_MONSTERDEX_WILD_" + engine::ToUpper(engine::EnumName(rarity)) + "_BODY"));
    Refresh();
}

void WildTokenSummonPopup::Refresh() {
    const int held = MonsterTokens::HeldWild(Rarity);
    const ContentTokensData* rules = MonsterTokens::RulesOf(Rarity);
    const int required = rules ? rules->TokenRequiredToSummon : 0;
    MonsterSummonCount = MonsterTokens::SummonCount(held, required);
    // The button is set before the return for missing rules, so it is disabled even when the texts
    // below keep their old content.
    if (SummonButton) SummonButton->SetInteractable(MonsterSummonCount > 0);
    if (!rules) return;
    if (Requirement) Requirement->SetContent(StringUtil::BuildStringFormat("{0}/{1}", WriteShortly(held), required));
    if (SummonLabel) SummonLabel->SetContent(SummonWords(MonsterSummonCount));
    if (Progress) Progress->SetValue(engine::Clamp01(float(held) / float(std::max(required, 1))));
}

void WildTokenSummonPopup::OnSummon() {
    if (!MonsterCollectionSystem::Instance()->CanAddMonster(true, MonsterSummonCount)) return;
    ServerWait::Show();
    Dispatcher::Send(MSummonMonsterFromWildToken::CMsg{
        .UserID = OrvaneAccounts::UserID(), .TokenRarity = Rarity, .Count = MonsterSummonCount});
}

// An empty reply leaves the pop-up open. After a summon it closes once the cards have been shown,
// so its numbers aren't refreshed here.
Routine WildTokenSummonPopup::Handle(MSummonMonsterFromWildToken::SMsg reply) {
    ServerWait::Hide();
    if (reply.Rewards.empty()) co_return;
    TakeGains(reply.Rewards);
    co_await ShowGains(std::move(reply.Rewards));
    Close();
}

void WildTokenSummonPopup::Hide() {
    if (Animator) Animator->SetBool("Enter", false);
    Close();
}

void WildTokenSummonPopup::OnClickTokenInfoButton() {
    // The text lookup is given the rarity's number plus one, so value 2 asks for text 3.
    ToolTipManager::Instance()->Show(
        Localise("TOOLTIP_REWARD_MONSTERTOKEN_RARITY", MonsterFactory::GetMonsterRarityText(int(Rarity) + 1)),
        InfoButton.Get(), {}, false);
}

}  // namespace game
