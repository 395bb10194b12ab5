#pragma once
// What the player can do with a consumable, wherever one is shown.

#include <functional>

#include "engine/core/life.h"

namespace game {

class ContentConsumableData;

namespace consumables {

int Held(unsigned pid);      // by the player
bool CanHelp(unsigned pid);  // in the battle as it stands; else it stays in the bag
// Uses one up, and gives its effect to the battle.
void Use(unsigned pid);
// The same for a tap on its picture, which doesn't say what it does: the first of a kind tells that, and asks.
void UseKnown(const engine::Mortal* who, const ContentConsumableData& item);
// Asks the player; a yes buys it, after `on_buy`. The answer of the shop comes as Shop::TransactionComplete.
void AskToBuy(const engine::Mortal* who, const ContentConsumableData& item, bool with_description,
              std::function<void()> on_buy = {});

}  // namespace consumables
}  // namespace game
