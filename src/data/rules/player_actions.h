#pragma once
// Actions in content records that change something about the player.

#include <string>

#include "content/catalogue/generic_action.h"

namespace game {

// Stores a value for a CompareGenericUserDataValueConditional, for example that a pop-up has been shown.
class WriteGenericUserDataValue final : public GenericActionBase {
public:
    std::string Key, Value;
    DESCRIBE(WriteGenericUserDataValue, base(GenericActionBase), fields(Key, Value))

protected:
    void InternalExecute() const override;
};

}  // namespace game
