/*
 * Fills a popup with texts and reward cards, keeps two callbacks, and runs one of them when the
 * player answers. One Populate() turns rollables into rewards and hands them to the other, which
 * does the work. Confirm() and Cancel() differ only in the callback that they pass to Answer(),
 * which then closes the popup. Each Populate() replaces the callbacks and cards of the previous
 * question.
 */
#include "rewards/hud/reward_list_confirmation.h"

#include "core/optional_parts.h"
#include "engine/ui/popup.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"

namespace game {

REGISTER(RewardListConfirmation)

void RewardListConfirmation::Populate(bool showOnPopulated, const std::vector<RewardData>& rewards,
                                      Callback confirmCallback, Callback cancelCallback,
                                      const std::string& titleLocString, const std::string& msgLocString) {
    const auto say = [](const engine::Ref<TextLocaliser>& text, const std::string& id) {
        if (!text || id.empty()) return;
        text->localisedID = id;
        text->LocaliseText();
    };
    say(TitleTextLocaliser, titleLocString);
    say(MsgTextLocaliser, msgLocString);
    ConfirmCallback = std::move(confirmCallback);
    CancelCallback = std::move(cancelCallback);
    // Removes the cards of an earlier question first, or the new ones would be added to them.
    ItemsRoot->DestroyChildren();
    const auto cards =
        ChestSystem::Instance()->GenerateCardsFromRewards(rewards, ItemsRoot.Get(), {.NonChestReveal = true});
    for (const auto& card : cards) card->HideQuantity();
    if (showOnPopulated) GetObject()->SetActive(true);
}

void RewardListConfirmation::Populate(bool showOnPopulated,
                                      const std::vector<std::shared_ptr<RollableObjectBase>>& rollables,
                                      Callback confirmCallback, Callback cancelCallback,
                                      const std::string& titleLocString, const std::string& msgLocString) {
    Populate(showOnPopulated, ChestSystem::GetRewardsFromRollable(rollables, false), std::move(confirmCallback),
             std::move(cancelCallback), titleLocString, msgLocString);
}

void RewardListConfirmation::Confirm() {
    Answer(ConfirmCallback);
}
void RewardListConfirmation::Cancel() {
    Answer(CancelCallback);
}

void RewardListConfirmation::Answer(const Callback& callback) {
    // Calls a copy, because the callback may call Populate(), which assigns to the member that is
    // being run. An empty callback is skipped, and the popup still closes.
    if (const Callback call = callback) call();
    if (auto* popup = Get<engine::Popup>())
        popup->Close();
    else
        GetObject()->SetActive(false);
}

}  // namespace game
