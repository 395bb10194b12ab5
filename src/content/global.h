#pragma once
// The configurations that are in force. They start with the values written here and are replaced by the loaded files.

#include <array>
#include <memory>

#include "engine/core/loop.h"

namespace game {

struct ClientConfig {
    // Login calendars: the battle from which on they open by themselves, and the seconds between two claims.
    int DailyCalendarUnlockNodePIDStart = 9;
    double DailyCalendarClaimInterval = 86400;

    // What a hit does to the element of the row when the element of the column strikes, both from light to water.
    std::array<std::array<float, 5>, 5> ElementRelationshipModifers = {{
        {1, 2, 1, 1, 1},     // light
        {2, 1, 1, 1, 1},     // dark
        {1, 1, 1, 0.5f, 2},  // fire
        {1, 1, 2, 1, 0.5f},  // earth
        {1, 1, 0.5f, 2, 1},  // water
    }};
};

// Rules that hold for the player's game and the server alike.
struct GlobalConfig {
    int MaxPlayerLevel = 20;
    int StartingSidePathID = 1000;  // battles beside the story have ids from here on
    // Seconds until something is free again.
    double DailyBonusRefreshTime = 79200;
    double GachaDailyRefreshTime = 79200;
    double GachaWeeklyRefreshTime = 604800;
};

class Global {
public:
    static inline auto CConfig = std::make_shared<ClientConfig>();
    static inline auto GConfig = std::make_shared<GlobalConfig>();

private:
    static inline const bool reset_ = engine::Loop::OnReload([] {
        CConfig = std::make_shared<ClientConfig>();
        GConfig = std::make_shared<GlobalConfig>();
    });
};

}  // namespace game
