#pragma once
// Actions that content records ask for, for example when a pop-up opens or closes.

#include <memory>
#include <vector>

#include "engine/data/describe.h"

namespace game {

class GenericActionBase {
public:
    virtual ~GenericActionBase() = default;
    void Execute() const { InternalExecute(); }
    DESCRIBE(GenericActionBase)

protected:
    virtual void InternalExecute() const = 0;
};

class MultiAction final : public GenericActionBase {
public:
    std::vector<std::unique_ptr<GenericActionBase>> actions;
    DESCRIBE(MultiAction, base(GenericActionBase), fields(actions))

protected:
    void InternalExecute() const override {
        for (const auto& action : actions)
            if (action) action->Execute();
    }
};

}  // namespace game
