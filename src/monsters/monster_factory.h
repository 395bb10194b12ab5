#pragma once
// Works out creatures from what is stored of them.

#include "core/base/singleton.h"
#include "monsters/monster_data.h"

namespace game {

class MonsterFactory final : public MonoSingleton<MonsterFactory> {
public:
    engine::Routine Initialise() { co_return; }
    bool IsInitialised() const { return true; }

    // Null when there is no such species. The second form is for those who are as strong as a battle wants them.
    std::shared_ptr<MonsterData> GenerateMonsterData(std::shared_ptr<MonsterInitData> initData) const;
    std::shared_ptr<MonsterData> GenerateMonsterData(std::shared_ptr<MonsterInitData> initData, int rating) const;

    // How strong a creature is, all in all; the second form never gives less than 1.
    static int CalculateMonsterRating(const MonsterInitData& monster);
    static int CalculateMonsterRating(const ContentMonsterData& content, int level, MonsterGrade grade, bool isPlus);
    static int CalculateAttack(const ContentMonsterData& content, const MonsterInitData& monster, int rating);
    static int CalculateHealth(const ContentMonsterData& content, const MonsterInitData& monster, int rating);
    static float CalculateAbility(const ContentMonsterData& content, const MonsterInitData& monster, int rating);

    static std::string GetMonsterRarityText(int rarity);  // as the player reads it

    DESCRIBE(MonsterFactory)
};

}  // namespace game
