#pragma once
// Which deeds bring an errand further.

#include "data/util/stats.h"
#include "data/vocabulary.h"
#include "engine/base/ordered_map.h"

namespace game {

struct QuestObjectiveConstants {
    static const engine::OrderedMap<QuestType, StatType> StatMapping;
};

}  // namespace game
