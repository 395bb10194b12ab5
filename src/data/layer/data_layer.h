#pragma once
// The client's copy of the player's records.

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "data/records/base_data_layer.h"
#include "data/records/observable_dictionary.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_data.h"

namespace game {

class DataLayer final : public BaseDataLayer<DataLayer> {
public:
    static inline bool UserDataInitialised = false;  // the records of the login are there

    std::shared_ptr<UserData> UserGameData;
    ObservableDictionary<unsigned, PlayerQuestData> PlayerQuests;

    // How far the loading of one type of records is.
    struct DataLoadMetaData {
        bool DataRecieved = false;  // the answer to the latest request is there,
        bool Finished = false;      // and all of them
    };
    std::unordered_map<std::type_index, DataLoadMetaData> LoadMetaData;
    template <class T>
    bool DataLoadFinished() const {
        const auto found = LoadMetaData.find(typeid(T));
        return found != LoadMetaData.end() && found->second.Finished;
    }

    DESCRIBE(DataLayer)

private:
    static inline const bool reset_ = engine::Loop::OnReload([] { UserDataInitialised = false; });
};

}  // namespace game
