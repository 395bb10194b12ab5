// A player who watches an ad after a victory gets some of the rewards twice, and possibly a token.

#include <algorithm>

#include "battle/results/post_battle_screen.h"
#include "content/localisation/localise.h"
#include "content/tables/battle_table_entry.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/reward_receiver.h"
#include "engine/anim/motion.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_reward_card.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

// Preload has registered this screen as the listener for AdPlacementId, so the ad's outcome comes
// back through OnAdFinished.
void PostBattleScreen::ShowAd() {
    Ads::Instance()->ShowAd(AdPlacementId);
}

void PostBattleScreen::OnClickBoostInfoButton() {
    ToolTipManager::Instance()->Show("COMBAT_BATTLE_DOUBLEREWARDS_INFO", InfoButtonTransform.Get(), {}, true,
                                     RootCanvas);
}

void PostBattleScreen::OnAdFinished(AdFinishedResult result, const std::string&) {
    if (WatchAdButton) WatchAdButton->GetObject()->SetActive(false);
    // Stays false until the server's reply reaches Handle; SetSkipButtonText reads it to choose
    // its words.
    AdsMessageReturned = false;
    for (const engine::Ref<ChestRewardCard>& card : CommonRewardCards)
        if (card) card->ShowAdEffect(false);  // only one ad per victory
    // A finished ad alone isn't enough: the request names the battle, so without BattleData the ad
    // is treated like one that was broken off.
    if (result == AdFinishedResult::Finished && BattleData) {
        // Handle hides this again when the reply arrives.
        ServerWait::Show();
        if (SkipButton) SkipButton->SetInteractable(false);  // until the rewards have arrived
        MBattleRewardAd::CMsg request = {.BattleID = BattleData->PID,
                                         .DifficultyTier = DifficultyTier,
                                         .UserDisplayedRating = BattleData->UserDisplayedRating,
                                         .CanGetMonsterToken = CanGetMonsterTokenFromAd,
                                         .CanDoubleManaStone = CanDoubleManaStoneFromBooster};
        request.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(request));
        // The steps below are for an ad that brings nothing. Here the cards keep their state until
        // Handle knows what the server grants.
        return;
    }
    SetShown(RewardBoostInfo, false);
    if (SkipButton) SkipButton->SetInteractable(true);
    for (const auto& card : ManaStoneRewardCards) card->SetState(CardState::reward_card_token_not_received);
    TakeAwayToken();
}

// Called when no ad can bring a token any more.
void PostBattleScreen::TakeAwayToken() {
    if (!MonsterTokenRewardCard) return;
    MonsterTokenRewardCard->SetState(CardState::reward_card_token_not_received);
    // A quantity of 0 means that the card was made only for the chance of an ad, so it goes. A
    // card with a token from the battle stays.
    if (MonsterTokenRewardCard->Reward.Quantity == 0) engine::Motion::Leave(MonsterTokenRewardCard);
}

engine::Routine PostBattleScreen::Handle(MBattleRewardAd::SMsg reply) {
    SetShown(RewardBoostInfo, false);
    // A refused request applies no rewards, but the steps after it run in either case, since the
    // wait has to end and the exit has to open again.
    if (reply.Success) ShowAdRewards(reply.BattleAdRewards);
    // AdResultHandled reads AdRewards, so they are stored before it is called.
    AdRewards = reply.BattleAdRewards;
    AdsMessageReturned = true;
    ServerWait::Hide();
    AdResultHandled();
    co_return;
}

void PostBattleScreen::ShowAdRewards(const std::vector<RewardData>& rewards) {
    const auto token = std::ranges::find(rewards, int(ZXObjectType::MonsterToken), &RewardData::RewardType);
    const bool has_token = token != rewards.end();
    if (has_token && MonsterTokenRewardCard && MonsterTokenRewardCard->Desc)
        MonsterTokenRewardCard->Desc->SetContent(UtilityMethods::LocaliseNumberSeperators(token->Quantity));
    // If the battle itself has dropped a token, CanGetMonsterTokenFromAd is false and the card
    // keeps its state.
    if (MonsterTokenRewardCard && CanGetMonsterTokenFromAd) {
        SetShown(NoTokenText, !has_token);
        if (has_token) {
            MonsterTokenRewardCard->SetState(CardState::reward_card_token_received);
            ZXAudioManager::PlayOneShot(SoundEvent::RewardPop);
        } else {
            TakeAwayToken();
        }
    }
    // Here the rewards enter the player's records. AdResultHandled afterwards only shows them and
    // doesn't apply them again.
    RewardReceiver::ApplyRewards(rewards);
    if (!RewardsDoubledText.empty() && SkipButtonText) SkipButtonText->SetContent(Localise(RewardsDoubledText));
    for (const auto& card : ManaStoneRewardCards) card->SetState(CardState::reward_card_boosted);
    if (!ManaStoneRewardCards.empty()) ZXAudioManager::PlayOneShot(SoundEvent::RewardPop);
}

void PostBattleScreen::AdResultHandled() {
    if (SkipButton) SkipButton->SetInteractable(true);
    ZXAudioManager::PlayOneShot(SoundEvent::UIAdd);
    // Rewards for which there is no card, for instance a token, are shown on panels of their own.
    std::vector<RewardData> others, gained;
    // The merge takes its vector over, so it gets clones and AdRewards keeps its own entries.
    for (const RewardData& reward : AdRewards) gained.push_back(reward.Clone());
    for (const RewardData& more : RewardReceiver::MergeRewardsByObjectID(std::move(gained))) {
        // A card must match in type and object. A reward whose type has a card, but with another
        // ObjectId, finds none and goes to a panel.
        const auto card = std::ranges::find_if(CommonRewardCards, [&](const engine::Ref<ChestRewardCard>& each) {
            return each && each->Reward.RewardType == more.RewardType && each->Reward.ObjectId == more.ObjectId;
        });
        if (card == CommonRewardCards.end()) {
            others.push_back(more);
        } else {
            (*card)->UpdateQuantity(more.Quantity);
            engine::Motion::Punch(*card, 0.2f);
        }
    }
    if (!others.empty()) ShopUserInterface::Instance()->ShowRewardPanels(others, 0.9f, true, 0);
}

}  // namespace game
