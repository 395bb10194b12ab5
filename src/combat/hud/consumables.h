#pragma once
// What the player can do with a consumable, wherever it is shown.

#include <functional>

#include "engine/core/life.h"

namespace game {

class ContentConsumableData;

namespace consumables {

int Held(unsigned pid);      // how many the player has
bool CanHelp(unsigned pid);  // false if it would be wasted now, such as healing for a healthy creature
// Uses up one consumable of this kind, and applies its effect to the battle. If that wouldn't help now, only tells the
// player why. Does nothing while consumables are disabled, or while another one is at work.
void Use(unsigned pid);
// Asks the player whether to buy the consumable. If they agree, calls `on_buy` and sends the purchase to the shop,
// which answers with Shop::TransactionComplete.
void AskToBuy(const engine::RefTarget* owner, const ContentConsumableData& item, bool with_description,
              std::function<void()> on_buy = {});

}  // namespace consumables
}  // namespace game
