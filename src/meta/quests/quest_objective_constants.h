#pragma once
// The stat that each type of quest counts.

#include "content/types/quest_type.h"
#include "content/types/vocabulary.h"
#include "data/rules/stats.h"
#include "engine/base/ordered_map.h"

namespace game {

struct QuestObjectiveConstants {
    static const engine::OrderedMap<QuestType, StatType> StatMapping;
};

}  // namespace game
