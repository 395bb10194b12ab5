#pragma once
// The keys that open the chests of battles.

#include "core/record/data_object.h"

namespace game {

class UserKeyData final : public BaseDataObject<UserKeyData> {
public:
    Property<int> keys{this, "keys"};
    Property<int> keyLimit{this, "keyLimit", 5};
    Property<std::int64_t> lkrt{this, "lkrt"};  // when keys were last recharged; server time in whole seconds

    DESCRIBE(UserKeyData, stored(keys, "_keys"), stored(keyLimit, "_key_l"), stored(lkrt, "_lkrt"))
};

}  // namespace game
