#pragma once
// What a battle of the story asks beside the victory: not to lose a creature, to collect so many blocks of fire. Each
// pays once. The fight takes those of its battle, tells them what happens, and reports which were met.
//
// The kinds are in battle_challenge_kinds.cpp.

#include <memory>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"

namespace game {

class CombatantBase;
struct ChallengeTableEntry;

class BattleChallengeBase : public engine::Mortal {
public:
    explicit BattleChallengeBase(const ChallengeTableEntry& entry);

    int ID = 0;
    int OwningBattle = 0;
    int RequiredValue = 0;
    std::string Rewards, PrefixID, SuffixID;  // a reward text; text ids: before the value, and behind it
    int AchievedValue = 0;                    // in this battle
    bool IsComplete = false;                  // before a battle: the player has done it already
    bool StartsComplete = false;              // done until something spoils it

    std::string Task() const { return Describe(PrefixID, RequiredValue, SuffixID); }
    static std::string Describe(const std::string& prefix, int value, const std::string& suffix);

    virtual void Initiliase() {}
    virtual void Reset() { AchievedValue = 0; }
    virtual void ReviveReset() { Reset(); }
    virtual void StartTurn() {}
    virtual void EndTurn() {}
    virtual void AttachToCombatant(CombatantBase* combatant) {}
    virtual void DetachFromCombatant(CombatantBase* combatant) {}
    virtual void JudgeVictory(int fallen) {}  // so many of the player's creatures lie down, also on the bench

    // Null for a type that is none, or that no battle can ask yet.
    static std::unique_ptr<BattleChallengeBase> Make(const ChallengeTableEntry& entry);

protected:
    void CompleteWhenAchieved() { IsComplete = IsComplete || AchievedValue >= RequiredValue; }
};

class BattleChallenges final : public MonoSingleton<BattleChallenges> {
public:
    engine::OrderedMap<int, std::unique_ptr<BattleChallengeBase>> Challenges;  // by id
    int TotalMedals = 0;                                                       // that all of them give together
    bool Initialised = false;

    engine::Routine Initialise();  // once
    void GenerateBattleChallenge(const ChallengeTableEntry& entry);
    std::vector<int> GetChallengePIDsForBattle(int battlePID) const;  // ascending

    DESCRIBE(BattleChallenges)
};

}  // namespace game
