#pragma once
// Conditions in content records. They decide whether something is available to this player at the moment. Conditions
// can contain others (MultiConditional). Those about the player read the client's records each time they are checked.
//
//   if (event.Conditional.CheckCondition()) ...
//
// In files, a condition inside another one names its kind: { "$type": "PlayerLevelConditional", "Level": 5 }. Most
// kinds are in data/rules/player_conditionals.h. New kinds must be registered.

#include <memory>
#include <vector>

#include "engine/data/describe.h"

namespace game {

class GenericConditionalBase {
public:
    virtual ~GenericConditionalBase() = default;
    bool CheckCondition() const {
        CollectData();
        return InternalCheckCondition();
    }
    DESCRIBE(GenericConditionalBase)

protected:
    virtual void CollectData() const {}  // override to find the records that the check needs
    virtual bool InternalCheckCondition() const = 0;
};

class MultiConditional final : public GenericConditionalBase {
public:
    enum class Mode { AND, OR, XOR };  // all conditions hold, at least one, exactly one
    Mode mode = Mode::AND;
    std::vector<std::shared_ptr<GenericConditionalBase>> conditionals;

    DESCRIBE(MultiConditional, base(GenericConditionalBase), fields(mode, conditionals))

protected:
    bool InternalCheckCondition() const override;
};
DESCRIBE_ENUM(MultiConditional::Mode, AND, OR, XOR)

class NotConditional final : public GenericConditionalBase {
public:
    std::unique_ptr<GenericConditionalBase> Target;
    DESCRIBE(NotConditional, base(GenericConditionalBase), fields(Target))

protected:
    bool InternalCheckCondition() const override;
};

}  // namespace game
