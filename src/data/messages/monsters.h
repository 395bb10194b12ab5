#pragma once
// Messages about creatures that the player raises, gives away, summons and hatches. A MonsterID or MID is one of the
// player's creatures, a MonsterPID is a species.

#include <memory>

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"
#include "data/records/auto_upgrade_monster.h"
#include "data/records/incubation_end_time.h"
#include "engine/base/ordered_map.h"

namespace game {

enum class RuneType;

// clang-format off

// Where NewInitData is a string, it holds the creature's record as JSON.
MESSAGE(MLevelUp,
    REQUEST(int MonsterID = 0, CurrentLevel = 0, DesiredLevel = 0; ContentRarity Rarity = {}; int Grade = 0;)
    REPLY(std::string NewInitData; std::vector<RewardData> Results;))
MESSAGE(MUpgrade,
    REQUEST(int MonsterID = 0; std::vector<int> MaterialMIDs;)
    REPLY(
        std::shared_ptr<MonsterInitData> NewInitData;
        MonsterAttribute AttributeBoosted = MonsterAttribute::Max;  // Max: none
        std::vector<RewardData> Results;
        std::vector<int> RemovedMonsterIDs;
        bool WasBoostAttempt = false;))
MESSAGE(MAutoUpgrade,
    REQUEST(engine::OrderedMap<int, std::vector<int>> MonstersToUpgrade;)  // each creature with those given up for it
    REPLY(
        std::vector<AutoUpgradeMonster> NewMonsters;
        std::vector<RewardData> Results;
        std::vector<int> RemovedMonsterIDs;))

MESSAGE(MEquipRune,
    REQUEST(int MonsterID = 0; unsigned DesiredRune = 0; int RuneIndex = 0; bool KeepRune = false;
            unsigned BrokenRune = 0;)  // without KeepRune, the rune that is lost; fails if the slot has another one
    REPLY(std::string NewInitData; std::vector<RewardData> Results; unsigned EquippedRune = 0;))
MESSAGE(MCraftRune,
    REQUEST(RuneType DesiredType = {}; ContentRarity DesiredRarity = {}; int DesiredQuantity = 0;)
    REPLY(std::vector<RewardData> Results;))

MESSAGE(MLockMonster, REQUEST(int MonsterID = 0; bool LockedState = false;))
MESSAGE(MConvertMonsters,  // gives creatures to the player's house, for reputation and tokens
    REQUEST(std::vector<int> MonsterIDs; DonationOption Option = {};)
    REPLY(std::vector<int> RemovedMonsterIDs; std::vector<RewardData> Results; DonationOption Option = {};
          int RunesDestroyed = 0;))

// Tokens belong to one species. Wild tokens summon a random creature of their rarity.
MESSAGE(MSummonMonsterFromToken,
    REQUEST(unsigned MonsterPID = 0; std::string MonsterRarity; int Count = 0;)
    REPLY(std::vector<RewardData> Rewards;))
MESSAGE(MSummonMonsterFromWildToken,
    REQUEST(ContentRarity TokenRarity = {}; int Count = 0;)
    REPLY(std::vector<RewardData> Rewards;))

// ---- Eggs ----

MESSAGE(MBeginIncubation,
    REQUEST(int IncubatorID = 0; unsigned EggPID = 0;)
    REPLY(int IncubatorID = 0; unsigned EggPID = 0; std::vector<RewardData> Results; double StartTime = 0, EndTime = 0;))
MESSAGE(MEndIncubation,
    REQUEST(int IncubatorID = 0;)
    REPLY(std::vector<RewardData> Results; int IncubatorID = 0; std::string NewInitData;))
MESSAGE(MSkipIncubation,  // pays to skip the remaining time
    REQUEST(int IncubatorID = 0;)
    REPLY(std::vector<RewardData> Results; int IncubatorID = 0;))
MESSAGE(MInstantHatching,  // hatches an egg immediately, without an incubator
    REQUEST(unsigned EggPID = 0; bool TutorialSkip = false;)
    REPLY(std::vector<RewardData> Results; std::string NewInitData; unsigned EggPID = 0;))
MESSAGE(MIncubationHatchery2xBooster,
    REQUEST(bool IsBoosterActivated = false;)
    REPLY(std::vector<IncubationEndTime> Incubators;))
MESSAGE(MSellEggs, REQUEST(unsigned EggPID = 0; int EggCount = 0;) REPLY(std::vector<RewardData> Rewards;))

// clang-format on

}  // namespace game
