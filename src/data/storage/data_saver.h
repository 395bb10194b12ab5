#pragma once
// Keeps what the player has: his records on the server, and files in the folder of this device, each under the digest
// of its path.

#include <string>
#include <string_view>

#include "core/base/singleton.h"
#include "engine/data/reader.h"
#include "engine/platform/files.h"

namespace game {

class DataSaver final : public MonoSingleton<DataSaver> {
public:
    // Both end when the server has it: the player's record of this type, or those of its children that have changed,
    // where null removes one. What can't be written ends the game.
    template <class T>
    engine::Async<void> WriteToSave(const std::string& data) {
        return Write(std::string(engine::TypeOf<T>().Name()), data);
    }
    template <class T>
    engine::Async<void> WriteUpdatesToSave(const engine::Json& children) {
        return WriteUpdates(std::string(engine::TypeOf<T>().Name()), children);
    }

    // Changes in several records, each under its whole path: all of them are stored, or none.
    static engine::Async<void> WriteChangesToSave(engine::Json changesByPath);

    engine::FileStatus SaveJsonData(const std::string& filepath, std::string_view data, bool encrypted);
    std::string LoadJsonData(const std::string& filepath, bool encrypted);  // "": nothing, or nothing that can be read
    engine::FileStatus DeleteData(const std::string& filepath);             // harmless when there is none

    DESCRIBE(DataSaver)

private:
    static engine::Async<void> Write(const std::string& type, const std::string& data);
    static engine::Async<void> WriteUpdates(const std::string& type, const engine::Json& children);
};

}  // namespace game
