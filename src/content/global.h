#pragma once
// The configurations that are in force. They start with the values written here and are replaced by the loaded files.

#include <array>
#include <memory>

#include "engine/core/loop.h"

namespace game {

struct ClientConfig {
    // What a hit does to the element of the row when the element of the column strikes, both from light to water.
    std::array<std::array<float, 5>, 5> ElementRelationshipModifers = {{
        {1, 2, 1, 1, 1},     // light
        {2, 1, 1, 1, 1},     // dark
        {1, 1, 1, 0.5f, 2},  // fire
        {1, 1, 2, 1, 0.5f},  // earth
        {1, 1, 0.5f, 2, 1},  // water
    }};
};

class Global {
public:
    static inline std::shared_ptr<ClientConfig> CConfig = std::make_shared<ClientConfig>();

private:
    static inline const bool reset_ = engine::Loop::OnReload([] { CConfig = std::make_shared<ClientConfig>(); });
};

}  // namespace game
