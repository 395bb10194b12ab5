#pragma once
// Works out creatures from what is stored of them.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "monsters/monster_data.h"

namespace game {

class ContentMonsterData;

class MonsterFactory final : public MonoSingleton<MonsterFactory> {
public:
    engine::Routine Initialise() { co_return; }
    bool IsInitialised() const { return true; }
    // Null when there is no such species.
    std::shared_ptr<MonsterData> GenerateMonsterData(std::shared_ptr<MonsterInitData> initData) const {
        NOT_BUILT("the strength of creatures");
        auto monster = std::make_shared<MonsterData>();
        monster->MUID = initData->mid;
        monster->TID = initData->tid;
        monster->Level = initData->lvl;
        monster->Grade = MonsterGrade(*initData->grd);
        monster->InitData = std::move(initData);
        return monster;
    }

    // How strong a creature of the species is, at least 1.
    static int CalculateMonsterRating(const ContentMonsterData& content, int level, MonsterGrade grade, bool isPlus) {
        NOT_BUILT("the strength of creatures");
        return 1;
    }
    static std::string GetMonsterRarityText(int rarity);  // as the player reads it

    DESCRIBE(MonsterFactory)
};

}  // namespace game
