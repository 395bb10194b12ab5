#pragma once
// Events of a few weeks: those of the season, and challenges.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class ContentSeasonalEventData;

class SeasonalEventSystem final : public MonoSingleton<SeasonalEventSystem> {
public:
    const ContentSeasonalEventData* ActiveSeasonalEventData = nullptr;  // none between two seasons
    bool HasActiveSeasonalEvent() const { return ActiveSeasonalEventData; }

    engine::Routine Setup() {
        NOT_BUILT("seasonal events");
        co_return;
    }

    DESCRIBE(SeasonalEventSystem)
};

class ChallengeEventSystem final : public MonoSingleton<ChallengeEventSystem> {
public:
    engine::Routine Setup() {
        NOT_BUILT("challenges");
        co_return;
    }

    DESCRIBE(ChallengeEventSystem)
};

}  // namespace game
