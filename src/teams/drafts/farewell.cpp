#include "teams/drafts/farewell.h"

#include <algorithm>

#include "content/catalogue/creatures.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/loss.h"
#include "engine/ui/popup.h"
#include "monsters/view/monster_info_panel.h"
#include "rewards/hud/presents.h"
#include "shop/missing_money.h"
#include "teams/drafts/draft_rules.h"
#include "teams/team_building_system_select.h"
#include "ui/creature_tile.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(DraftingDonationConfirm)
REGISTER(DraftHelpPopup)

void DraftingDonationConfirm::Show(const std::vector<std::shared_ptr<MonsterData>>& monsters,
                                   const std::vector<RewardData>& rewards) {
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
    const std::string key = monsters.size() == 1 ? "LOC_FAREWELL_ONE" : "LOC_FAREWELL";
    SetWords(Title, Localise(key));
    const auto dearest = std::ranges::max(
        monsters, {}, [](const auto& monster) { return UtilityMethods::GetLoss(*monster, FateOfRunes::Lost); });
    SetWords(Message, UtilityMethods::IsPrecious(*dearest->InitData, FateOfRunes::Lost)
                          ? Localise("LOC_FAREWELL_RARE", dearest->BaseData->InterfaceName)
                          : Localise(key + "_INFO"));
    monsters_ = monsters;
    for (size_t i = 0; i < Creatures.size(); ++i) {
        Creatures[i]->GetObject()->Parent()->SetActive(i < monsters.size());
        if (i < monsters.size()) Creatures[i]->Show(*monsters[i]);
    }
    if (Rewards) Rewards->Show(rewards);

    AllRunes.clear();
    for (const auto& monster : monsters)
        for (const ContentRuneData* rune : monster->Runes())
            if (rune) AllRunes.push_back(rune);
    std::ranges::stable_sort(AllRunes, std::greater(), &ContentRuneData::Rarity);
    const bool has_runes = !AllRunes.empty();
    SetShown(RunesSection, has_runes);
    SetShown(FarewellButton, !has_runes);
    SetShown(KeepButton, has_runes);
    SetShown(LoseButton, has_runes);
    if (!has_runes) return;
    const int runes = int(AllRunes.size());
    RunesSection->Part<engine::Text>("Words").SetContent(LocaliseForm("LOC_FAREWELL_RUNES", runes));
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
    SetPicture(DonateCostIcon, CurrencyIconTable::Instance()->GetCurrencyIcon(AllRunes.front()->_RemovalCostType, 0));
    SetWords(DonateCostText, UtilityMethods::LocaliseNumberSeperators(Fee()));
}

int DraftingDonationConfirm::Fee() const {
    int fee = 0;
    for (const ContentRuneData* rune : AllRunes) fee += rune->RemovalCostValue;
    return fee;
}

void DraftingDonationConfirm::ShowPapers(int index) {
    MonsterInfoPanel* info = GlobalMonsterInfo::Panel();
    if (info && size_t(index) < monsters_.size())
        info->Show(monsters_[size_t(index)], MonsterInfoPanel::InfoState::MonsterCollection,
                   InfoRuneSlot::SlotMode::FakeMonster, false, nullptr);
}

void DraftingDonationConfirm::Cancel() {
    AllRunes.clear();
    if (GetObject()->ActiveSelf()) Get<engine::Popup>()->Close();
}

void DraftingDonationConfirm::Donate() {
    TeamBuildingSystemSelect::Instance()->Submit(DonationOption::NoRunes);
}

void DraftingDonationConfirm::DonateLoseRunes() {
    TeamBuildingSystemSelect::Instance()->Submit(DonationOption::DestroyRunes);
}

void DraftingDonationConfirm::DonateKeepRunes() {
    if (AllRunes.empty()) return;
    const PriceTag fee{AllRunes.front()->_RemovalCostType, Fee()};
    if (!OfferMissingCurrency(fee, this, [this] { DonateKeepRunes(); })) DonateKeepRunesConfirmed();
}

void DraftingDonationConfirm::DonateKeepRunesConfirmed() {
    TeamBuildingSystemSelect::Instance()->Submit(DonationOption::KeepRunes);
}

// ---- Help ----

void DraftHelpPopup::Show(const ContentTBChallengeData& challenge, const ContentTBDraftData&,
                          std::shared_ptr<PlayerTBDraftData> held) {
    std::string wishes;
    for (const auto& criterion : challenge._Parameters)
        wishes += (wishes.empty() ? "" : "\n\n") + TeamBuildingSystemUtils::GetCriteriaHint(criterion);
    SetWords(InfoText, Localise("LOC_DRAFT_HELP_CRITERIA", wishes));
    if (Rewards && held) Rewards->Show(TeamBuildingSystemUtils::GetChallengeReward(challenge, *held).Rewards);
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
}

void DraftHelpPopup::Hide() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
    Get<engine::Popup>()->Close();
}

}  // namespace game
