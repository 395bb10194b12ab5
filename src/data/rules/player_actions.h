#pragma once
// Steps of content records that change something about the player.

#include <string>

#include "content/catalogue/generic_action.h"

namespace game {

// Notes something down for a CompareGenericUserDataValueConditional: that a pop-up has been shown, for one.
class WriteGenericUserDataValue final : public GenericActionBase {
public:
    std::string Key, Value;
    DESCRIBE(WriteGenericUserDataValue, base(GenericActionBase), fields(Key, Value))

protected:
    void InternalExecute() const override;
};

}  // namespace game
