#include "rewards/chests/chest_reward_card.h"

#include "engine/base/not_built.h"

namespace game {

void ChestRewardCard::PopulateRewardCard(const RewardData&, bool, bool) {
    NOT_BUILT("cards for rewards");
}
void ChestRewardCard::PopulateMonsterRewardCard(const MonsterInitData&, const RewardData&, bool) {
    NOT_BUILT("cards for creatures");
}
void ChestRewardCard::SetReward(const RewardData& r, bool) {
    Reward = r;
}
void ChestRewardCard::ShowAdEffect(bool enable) {
    if (AdCard) AdCard->SetActive(enable);
}
void ChestRewardCard::UpdateQuantity(int) {
    NOT_BUILT("cards for rewards");
}
void ChestRewardCard::OnClick() {
    if (AddAnotherOnClickMethod) return;
    NOT_BUILT("what a card says");
}
void ChestRewardCard::OnClick(std::function<void()> callback) {
    if (!RewardButton) return;
    RewardButton->Clicked.RemoveAll();
    RewardButton->Clicked.Add(this, [callback = std::move(callback)] { callback(); });
    AddAnotherOnClickMethod = true;
}
void RewardCardGenericAnimation::SetState(CardState state) {
    currentState = state;
    if (CardAnimator) CardAnimator->SetInt("State", int(state));
}
void RewardCardGenericAnimation::SetTrigger(const std::string& trigger) {
    SetState(CardState::reward_card_idle);
    if (CardAnimator) CardAnimator->Trigger(trigger);
}

}  // namespace game
