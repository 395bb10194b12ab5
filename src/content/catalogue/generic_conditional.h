#pragma once
// Rules in content records: whether something is there for this player, now. A rule is a small tree of conditions that
// looks at the client's records each time it is asked.
//
//   if (event.Conditional.CheckCondition()) ...
//
// In files each condition names its kind: { "$type": "PlayerLevelConditional", "Level": 5 }. Kinds that look at the
// player are in data/rules/player_conditionals.h; register new ones.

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
    virtual void CollectData() const {}  // finds what the test looks at
    virtual bool InternalCheckCondition() const = 0;
};

class MultiConditional final : public GenericConditionalBase {
public:
    enum class Mode { AND, OR, XOR };  // all, some, exactly one of them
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
