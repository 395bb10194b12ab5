#pragma once
// The base of most conditions: those that need data from the caller of the roll, such as the player or the battle.
// The base of all conditions is in rollable_object.h, the game's own ones are in game_conditionals.h.

#include "loot/rollable_object.h"
#include "loot/rollable_table_group.h"

namespace game {

template <class T>
class RollableConditionalExternalData : public RollableConditionalBase {
protected:
    virtual bool HoldsFor(const T& data) const = 0;

    std::optional<bool> Holds(const RollableObjectBase& rollable) const final {
        const auto group = rollable.OwningGroup ? rollable.OwningGroup : RollableTableGroup::CurrentGroup();
        if (!group) {
            engine::LogError("RollableTableGroup.CurrentGroup is not set");
            return std::nullopt;
        }
        const std::shared_ptr<const T> data = group->template GetConditionalData<T>();
        return data ? std::optional(HoldsFor(*data)) : std::nullopt;
    }
};

}  // namespace game
