#pragma once
// Which deeds bring an errand further.

#include "data/vocabulary.h"
#include "engine/base/ordered_map.h"
#include "meta/stats.h"

namespace game {

struct QuestObjectiveConstants {
    static const engine::OrderedMap<QuestType, StatType> StatMapping;
};

}  // namespace game
