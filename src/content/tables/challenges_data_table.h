#pragma once
// Additional goals in battles, such as a victory without a defeated creature, or collecting a number of blocks.

#include "content/tables/data_table.h"

namespace game {

DESCRIBED_ENUM(ChallengeType, Damage, BattleDamage, Orbs, DarkOrbs, LightOrbs, FireOrbs, WaterOrbs, EarthOrbs, NoDamage,
               NoKO, WinBattle, PickUpItems, NoItems, PickUpStar, TeamDark, TeamLight, TeamFire, TeamWater, TeamEarth,
               Medal, Invalid)

struct ChallengeTableEntry : DataTableEntryBase {
    int BattlePID = 0;
    std::string Rewards;  // such as "HardCurrency,5"
    std::string owning_battle;
    std::string challenge_type;  // a ChallengeType
    int challenge_value = 0;
    std::string prefix_id, suffix_id;  // text ids: the words before and after the value

    DESCRIBE(ChallengeTableEntry, base(DataTableEntryBase),
             fields(BattlePID, Rewards, owning_battle, challenge_type, challenge_value, prefix_id, suffix_id))
};

class ChallengesDataTable final : public DataTableBase<ChallengesDataTable, ChallengeTableEntry> {
public:
    DESCRIBE(ChallengesDataTable)

protected:
    std::string ManifestFilePath() const override { return "config/challenges/battle_challenges.manifest"; }
};

}  // namespace game
