#include "rewards/chests/chest_system.h"

#include "engine/base/not_built.h"
#include "rewards/chests/chest_reward_card.h"

namespace game {

SYSTEM(ChestSystem)

ChestSystem::Cards ChestSystem::GenerateCardsFromRewards(const std::vector<RewardData>&, engine::Object*, CardOptions) {
    NOT_BUILT("cards for rewards");
    return {};
}

ChestSystem::Cards ChestSystem::GenerateCardsFromRollables(const std::vector<std::shared_ptr<RollableObjectBase>>&,
                                                           engine::Object*, CardOptions, bool) {
    NOT_BUILT("cards for what a table can give");
    return {};
}

std::vector<RewardData> ChestSystem::GetRewardsFromRollable(const std::vector<std::shared_ptr<RollableObjectBase>>&,
                                                            bool) {
    NOT_BUILT("what a table can give");
    return {};
}

ChestRewardCard* ChestSystem::GenerateChestCard(const std::string&, engine::Object*, bool) {
    NOT_BUILT("cards of chests");
    return nullptr;
}

engine::Sprite ChestSystem::GetChestIcon(const std::string&) const {
    NOT_BUILT("the pictures of chests");
    return {};
}

void ChestSystem::Initialise() {
    NOT_BUILT("chests");
}

engine::Async<void> ChestSystem::ShowRewards(std::string, std::vector<RewardData>) {
    NOT_BUILT("chests");
    return engine::Arrived();
}

engine::Async<void> ChestSystem::ShowRewardsForSets(std::vector<SetData>, std::function<void()>) {
    NOT_BUILT("chests");
    return engine::Arrived();
}

void ChestSystem::CleanUp() {}

MonsterInfoPanel* ChestSystem::MonsterInfo() const {
    return nullptr;
}
Chests* ChestSystem::ChestsRef() const {
    return nullptr;
}

}  // namespace game
