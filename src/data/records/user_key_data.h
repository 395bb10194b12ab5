#pragma once
// The keys that open the chests of battles.

#include "core/record/data_object.h"

namespace game {

class UserKeyData final : public BaseDataObject<UserKeyData> {
public:
    Property<int> keys{this, "keys"};
    Property<int> keyLimit{this, "keyLimit", 5};  // has no effect: the limit is GlobalConfig::KeyCapacity
    Property<std::int64_t> lkrt{this, "lkrt"};    // when the next key began to recharge; server time in whole seconds

    DESCRIBE(UserKeyData, stored(keys, "_keys"), stored(keyLimit, "_key_l"), stored(lkrt, "_lkrt"))
};

}  // namespace game
