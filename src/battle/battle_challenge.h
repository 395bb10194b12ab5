#pragma once
// What a battle of the story asks beside the victory: not to lose a creature, to collect so many blocks of fire.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/base/ordered_map.h"

namespace game {

class CombatantBase;

class BattleChallengeBase {
public:
    virtual ~BattleChallengeBase() = default;

    int ID = 0;
    int OwningBattle = 0;
    int AchievedValue = 0;        // in this battle
    bool IsComplete = false;      // before a battle: the player has done it already
    bool StartsComplete = false;  // done until something spoils it

    virtual void Initiliase() {}
    virtual void Reset() { AchievedValue = 0; }
    virtual void ReviveReset() { Reset(); }
    virtual void StartTurn() {}
    virtual void EndTurn() {}
    virtual void AttachToCombatant(CombatantBase* combatant) {}
    virtual void DetachFromCombatant(CombatantBase* combatant) {}
};

class BattleChallenges final : public MonoSingleton<BattleChallenges> {
public:
    engine::OrderedMap<int, std::unique_ptr<BattleChallengeBase>> Challenges;  // by id

    DESCRIBE(BattleChallenges)
};

}  // namespace game
