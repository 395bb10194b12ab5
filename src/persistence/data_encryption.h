#pragma once
// Keeps what travels to the server from being read on the way.

#include <cstdint>
#include <vector>

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class DataEncryption final : public MonoSingleton<DataEncryption> {
public:
    std::vector<std::uint8_t> Encrypt(const std::string& toEncrypt) const {
        NOT_BUILT("encryption: nothing is sent");
        return {};
    }

    DESCRIBE(DataEncryption)
};

}  // namespace game
