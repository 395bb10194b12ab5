#pragma once
// Saves the player's records in the cloud, and files in the data folder of this device. Each file is named after the
// MD5 sum of its path.

#include <string>
#include <string_view>

#include "core/base/singleton.h"
#include "engine/data/reader.h"
#include "engine/platform/files.h"

namespace game {

class DataSaver final : public MonoSingleton<DataSaver> {
public:
    // These write the player's record of a type: all of it, or only the children that have changed, where null removes
    // a child. They finish when the cloud has stored the data. If all retries fail, the game ends with an error.
    template <class T>
    engine::Async<void> WriteToSave(const std::string& data) {
        return Write(std::string(engine::TypeOf<T>().Name()), data);
    }
    template <class T>
    engine::Async<void> WriteUpdatesToSave(const engine::Json& children) {
        return WriteUpdates(std::string(engine::TypeOf<T>().Name()), children);
    }

    // Writes changes in several records, each under its full path. Either all of them are stored, or none.
    static engine::Async<void> WriteChangesToSave(engine::Json changesByPath);

    engine::FileStatus SaveJsonData(const std::string& filepath, std::string_view data, bool encrypted);
    std::string LoadJsonData(const std::string& filepath, bool encrypted);  // empty if it is missing or can't be read
    engine::FileStatus DeleteData(const std::string& filepath);             // no-op if there is none

    DESCRIBE(DataSaver)

private:
    static engine::Async<void> Write(const std::string& type, const std::string& data);
    static engine::Async<void> WriteUpdates(const std::string& type, const engine::Json& children);
};

}  // namespace game
