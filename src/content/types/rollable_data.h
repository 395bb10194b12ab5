#pragma once
// Data that can be passed to a roll. The conditions of a loot table can read the player's records, and the size of
// rewards can depend on a battle.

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
