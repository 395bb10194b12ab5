#pragma once
// Writes files of the player's folder, each under the digest of its path.

#include <string>
#include <string_view>

#include "core/base/singleton.h"
#include "engine/platform/files.h"

namespace game {

class DataSaver final : public MonoSingleton<DataSaver> {
public:
    engine::FileStatus SaveJsonData(const std::string& filepath, std::string_view data, bool encrypted);
    engine::FileStatus DeleteData(const std::string& filepath);  // harmless when there is none

    DESCRIBE(DataSaver)
};

}  // namespace game
