#include "battle/select/raid_popup.h"

#include <algorithm>

#include "battle/select/battle_select_view.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(RaidPopup)

void RaidPopup::Show(const std::vector<RewardData>& commonRewards, const std::vector<RewardData>& chestRewards,
                     const std::string& chestName, bool lucky, bool) {
    GetObject()->SetActive(true);
    ZXAudioManager::PlayOneShot(SoundEvent::PopupInfo);
    Clear();
    common_.clear();
    ChestData.reset();
    Add(commonRewards, chestRewards, chestName, lucky);
}

void RaidPopup::Add(const std::vector<RewardData>& commonRewards, const std::vector<RewardData>& chestRewards,
                    const std::string& chestName, bool lucky) {
    const auto add = [](std::vector<RewardData>& all, const std::vector<RewardData>& more) {
        all.insert(all.end(), more.begin(), more.end());
        const std::vector<RewardData> parts = all;
        all = RewardReceiver::MergeRewardsByObjectID(std::move(all));
        // Merging drops the booster, but the amounts that it has raised have a color of their own.
        for (const RewardData& part : parts)
            for (RewardData& sum : all)
                if (part.AppliedBoosterType != BoosterType::None && part.RewardType == sum.RewardType &&
                    part.ObjectId == sum.ObjectId)
                    sum.AppliedBoosterType = part.AppliedBoosterType;
    };
    add(common_, commonRewards);
    // A weak battle gives so few mana stones that some kinds have a quantity of 0.
    std::erase_if(common_, [](const RewardData& reward) { return reward.Quantity < 1; });
    if (!chestRewards.empty()) {
        if (!ChestData) ChestData = SetData{.ChestTemplate = chestName};
        if (lucky) ChestData->ChestTemplate = chestName;
        add(ChestData->Rewards, chestRewards);
        ChestData->ShowAdditonalBanner |= lucky;
    }
    Refresh();
}

void RaidPopup::Refresh() {
    Clear();
    RewardCards = ChestSystem::Instance()->GenerateCardsFromRewards(common_, nullptr, {.NonChestReveal = true});
    ChestSystem::PutInOrder(RewardCards);
    for (const engine::Ref<ChestRewardCard>& card : RewardCards)
        card->GetObject()->SetParent(RewardsPanel, engine::Keep::Local);
    if (ChestRewardCard* chest =
            ChestData ? ChestSystem::Instance()->GenerateChestCard(ChestData->ChestTemplate, RewardsPanel, false)
                      : nullptr) {
        chest->GetObject()->SetSiblingIndex(0);
        RewardCards.insert(RewardCards.begin(), chest);
    }
    if (MoreButton) {
        const int times = TicketsAtOnce();
        MoreButton->SetActive(times > 0);
        MoreButton->Part<engine::Text>("Label").SetContent(LocaliseCount("LOC_BSELECT_RAID_MORE", times));
        for (const char* price : {"Keys/Count", "Tickets/Count"})
            MoreButton->Part<engine::Text>(price).SetContent(std::to_string(times));
        MoreButton->Child("Keys")->SetActive(!AreKeysFree());
    }

    const auto experience = std::ranges::find(common_, ZXObjectType::PlayerXP, &RewardData::RewardType);
    if (!ExpText) return;
    ExpText->GetObject()->SetActive(experience != common_.end());
    if (experience != common_.end())
        ExpText->SetContent(
            Localise("LOC_BSELECT_RAID_EXP", UtilityMethods::LocaliseNumberSeperators(experience->Quantity)));
}

bool RaidPopup::AreKeysFree() {
    return DataLayer::Instance()->UserBoosterData->IsBoosterActivated(BoosterType::EndlessKeys);
}

int RaidPopup::TicketsAtOnce() {
    constexpr int kMost = 5;
    const DataLayer& data = *DataLayer::Instance();
    return std::min(
        {kMost, int(data.UserCurrencyData->RaidTicket), AreKeysFree() ? kMost : int(data.UserKeyData->keys)});
}

void RaidPopup::More() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    if (TicketsAtOnce() > 0) BattleSelectView::Instance()->RaidAgain(TicketsAtOnce());
}

void RaidPopup::Clear() {
    for (const engine::Ref<ChestRewardCard>& card : RewardCards)
        if (card) card->GetObject()->Destroy();
    RewardCards.clear();
}

void RaidPopup::Hide() {
    GetObject()->SetActive(false);
    ChestData.reset();
}

void RaidPopup::Claim() {
    const auto tell = [] {
        if (!BattleSelectView::IsNull()) BattleSelectView::Instance()->RaidCompleteEvent.Raise();
    };
    if (ChestData)
        ChestSystem::Instance()->ShowRewardsForSets({*ChestData}, tell);
    else
        tell();
    Hide();
}

}  // namespace game
