#pragma once
// What a roll can be told from outside. The conditions of a loot table read the player's records; the sizes of its
// rewards can follow a battle.

namespace game {

class IRollableConditionalData {
public:
    virtual ~IRollableConditionalData() = default;
};

class IRollableValueData {
public:
    virtual ~IRollableValueData() = default;
};

}  // namespace game
