#pragma once
// The client's copy of the player's records.

#include <memory>

#include "data/records/base_data_layer.h"
#include "data/records/user_data.h"

namespace game {

class DataLayer final : public BaseDataLayer<DataLayer> {
public:
    static inline bool UserDataInitialised = false;  // the records of the login are there

    std::shared_ptr<UserData> UserGameData;

    DESCRIBE(DataLayer)

private:
    static inline const bool reset_ = engine::Loop::OnReload([] { UserDataInitialised = false; });
};

}  // namespace game
