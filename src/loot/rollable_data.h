#pragma once
// What a roll can be told from outside: the conditions of a loot table read the player's records.

namespace game {

class IRollableConditionalData {
public:
    virtual ~IRollableConditionalData() = default;
};

}  // namespace game
