/*
 * Asks what becomes of the runes when creatures leave, and explains the criteria of a task. The
 * question gathers the runes in AllRunes, which holds them until the player decides. Both answers
 * go to TeamBuildingSystemSelect::Submit(), but keeping the runes first checks that the fee can be
 * paid.
 */
#include "teams/drafts/farewell.h"

#include <algorithm>

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "engine/ui/popup.h"
#include "rewards/hud/presents.h"
#include "shop/missing_money.h"
#include "teams/drafts/draft_rules.h"
#include "teams/team_building_system_select.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(DraftingDonationConfirm)
REGISTER(DraftHelpPopup)

void DraftingDonationConfirm::Show(const std::vector<std::shared_ptr<MonsterData>>& monsters) {
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
    AllRunes.clear();
    for (const auto& monster : monsters)
        for (const ContentRuneData* rune : monster->Runes())
            if (rune) AllRunes.push_back(rune);
    // The rarest runes come first, so they are the ones shown when places are short; equal ones
    // keep the order of the creatures. Six runes with four places show four, and the overflow
    // reads "2+".
    std::ranges::stable_sort(AllRunes, std::greater(), &ContentRuneData::Rarity);
    const int runes = int(AllRunes.size());
    SetWords(Title, LocaliseForm("LOC_FAREWELL_RUNES", runes));
    KeepButton->Part<engine::Text>("Price/Words").SetContent(LocaliseForm("LOC_FAREWELL_KEEP", runes));
    LoseButton->Part<engine::Text>("Label").SetContent(LocaliseForm("LOC_FAREWELL_LOSE", runes));
    std::vector<RewardData> shown;
    for (const ContentRuneData* rune : AllRunes)
        if (int(shown.size()) < RunePlaces)
            shown.push_back({.RewardType = ZXObjectType::Rune, .Quantity = 1, .ObjectId = rune->PID});
    if (DonateRunes) DonateRunes->Show(shown);
    const size_t more = AllRunes.size() - shown.size();
    SetShown(OverflowRunes, more > 0);
    SetWords(OverflowRunesText, std::to_string(more) + "+");
    // The currency is that of the first rune, while Fee() adds up all costs, so the runes must
    // share one currency. front() also needs a list with at least one rune.
    SetPicture(DonateCostIcon, CurrencyIconTable::Instance()->GetCurrencyIcon(AllRunes.front()->_RemovalCostType, 0));
    SetWords(DonateCostText, UtilityMethods::LocaliseNumberSeperators(Fee()));
}

int DraftingDonationConfirm::Fee() const {
    int fee = 0;
    for (const ContentRuneData* rune : AllRunes) fee += rune->RemovalCostValue;
    return fee;
}

void DraftingDonationConfirm::Cancel() {
    // An empty list makes a later DonateKeepRunes() do nothing, for example when the player
    // cancels before the missing money arrives.
    AllRunes.clear();
    if (GetObject()->ActiveSelf()) Get<engine::Popup>()->Close();
}

void DraftingDonationConfirm::DonateLoseRunes() {
    TeamBuildingSystemSelect::Instance()->Submit(DonationOption::DestroyRunes);
}

void DraftingDonationConfirm::DonateKeepRunes() {
    if (AllRunes.empty()) return;
    const PriceTag fee{AllRunes.front()->_RemovalCostType, Fee()};
    // The callback starts again from the top, so the list and the fee are checked anew. If nothing
    // is missing, the answer is sent at once.
    if (!OfferMissingCurrency(fee, this, [this] { DonateKeepRunes(); })) DonateKeepRunesConfirmed();
}

void DraftingDonationConfirm::DonateKeepRunesConfirmed() {
    TeamBuildingSystemSelect::Instance()->Submit(DonationOption::KeepRunes);
}

// ---- Help ----

void DraftHelpPopup::Show(const ContentTBChallengeData& challenge, const ContentTBDraftData&,
                          std::shared_ptr<PlayerTBDraftData> held) {
    std::string criteria;
    // A blank line parts the hints, with none before the first.
    for (const auto& criterion : challenge._Parameters)
        criteria += (criteria.empty() ? "" : "\n\n") + TeamBuildingSystemUtils::GetCriteriaHint(criterion);
    SetWords(InfoText, Localise("LOC_DRAFT_HELP_CRITERIA", criteria));
    // The reward is worked out from the player's record; without one, Rewards is left as it is.
    if (Rewards && held) Rewards->Show(TeamBuildingSystemUtils::GetChallengeReward(challenge, *held).Rewards);
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
}

void DraftHelpPopup::Hide() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
    Get<engine::Popup>()->Close();
}

}  // namespace game
