/*
 * Builds a card for each common reward and one for the chest, and keeps the chest's contents in
 * ChestData until the player claims them. Show replaces whatever an earlier call left behind.
 * Claim hands the set to the chest system, and RaidCompleteEvent is raised through a callback, or
 * at once if there is no chest.
 */
#include "battle/select/raid_popup.h"

#include <algorithm>

#include "battle/select/battle_select_view.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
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
    // Without this, a raid that gives no chest could still open the one of an earlier Show.
    ChestData.reset();
    // A weak battle gives so few mana stones that some kinds have a quantity of 0.
    std::vector<RewardData> common = commonRewards;
    std::erase_if(common, [](const RewardData& reward) { return reward.Quantity < 1; });
    RewardCards = ChestSystem::Instance()->GenerateCardsFromRewards(common, nullptr, {.NonChestReveal = true});
    ChestSystem::PutInOrder(RewardCards);
    for (const engine::Ref<ChestRewardCard>& card : RewardCards)
        card->GetObject()->SetParent(RewardsPanel, engine::Keep::Local);
    if (!chestRewards.empty()) {
        ChestData = SetData{.ChestTemplate = chestName, .Rewards = chestRewards, .ShowAdditonalBanner = lucky};
        if (ChestRewardCard* chest = ChestSystem::Instance()->GenerateChestCard(chestName, RewardsPanel, false)) {
            // The chest joins after PutInOrder, and goes to the front of both the panel and the
            // list, so that the two agree.
            chest->GetObject()->SetSiblingIndex(0);
            RewardCards.insert(RewardCards.begin(), chest);
        }
    }
    // This searches the filtered list, so experience with a quantity of 0 hides the text, just
    // like missing experience.
    const auto experience = std::ranges::find(common, ZXObjectType::PlayerXP, &RewardData::RewardType);
    if (!ExpText) return;
    ExpText->GetObject()->SetActive(experience != common.end());
    if (experience != common.end())
        ExpText->SetContent(
            Localise("LOC_BSELECT_RAID_EXP", UtilityMethods::LocaliseNumberSeperators(experience->Quantity)));
}

void RaidPopup::Clear() {
    for (const engine::Ref<ChestRewardCard>& card : RewardCards)
        if (card) card->GetObject()->Destroy();
    RewardCards.clear();
}

// The cards stay in the hidden panel until Clear destroys them, which the next Show does first.
void RaidPopup::Hide() {
    GetObject()->SetActive(false);
    ChestData.reset();
}

void RaidPopup::Claim() {
    const auto tell = [] {
        // The callback may run long after the claim, when the view no longer exists.
        if (!BattleSelectView::IsNull()) BattleSelectView::Instance()->RaidCompleteEvent.Raise();
    };
    if (ChestData)
        ChestSystem::Instance()->ShowRewardsForSets({*ChestData}, tell);
    else
        tell();
    // Hide resets ChestData, so it has to come after the set has been passed on.
    Hide();
}

}  // namespace game
