#pragma once
// Badges on buttons: something behind them is new. And banners that say what.

#include "core/base/singleton.h"
#include "engine/base/math.h"
#include "engine/base/not_built.h"

namespace game {

enum class IGNType {
    Invalid = -1,
    NewMonsterAvailable = 2,
    StashedReward = 4,
    NewMessage = 5,
    HardDifficultyUnlocked = 18,
    ExtremeDifficultyUnlocked = 19,
    BoosterAdded = 35
};

class IGNotificationSystem final : public MonoSingleton<IGNotificationSystem> {
public:
    void Initialise() { NOT_BUILT("badges"); }

    // A header brings a banner, too. Without a colour and a number the badge looks as usual.
    void Notify(IGNType type, const std::string& bannerHeader = {}, const std::string& bannerMessage = {},
                engine::Color bgColor = {0, 0, 0, 0}, int number = 0) {
        NOT_BUILT("badges");
    }
    void Clear(IGNType type) { std::erase(ActiveTypes, type); }
    std::vector<IGNType> ActiveTypes;  // those that show

    DESCRIBE(IGNotificationSystem)
};

}  // namespace game
