#pragma once
// Challenges are optional goals of a story battle, such as losing no creature or collecting 20 fire blocks. Each pays
// its reward once. The combat system picks those of its battle, tells them what happens, and reports which were met.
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

class BattleChallengeBase : public engine::RefTarget {
public:
    explicit BattleChallengeBase(const ChallengeTableEntry& entry);

    int ID = 0;
    int OwningBattle = 0;
    int RequiredValue = 0;
    std::string Rewards, PrefixID, SuffixID;  // rewards as text; ids of the words before and after the value
    int AchievedValue = 0;                    // so far in this battle; a revival of the team resets it
    bool IsComplete = false;                  // met in this battle or an earlier one; updated when the battle begins
    bool StartsComplete = false;              // counts as met until the player fails it

    std::string Task() const { return Describe(PrefixID, RequiredValue, SuffixID); }
    static std::string Describe(const std::string& prefix, int value, const std::string& suffix);

    virtual void Initiliase() {}
    virtual void Reset() { AchievedValue = 0; }
    virtual void ReviveReset() { Reset(); }
    virtual void StartTurn() {}
    virtual void EndTurn() {}
    virtual void AttachToCombatant(CombatantBase* combatant) {}
    virtual void DetachFromCombatant(CombatantBase* combatant) {}
    virtual void JudgeVictory(int fallen) {}  // fallen: defeated creatures in the player's team

    // Returns null for an unknown type, and for one that isn't implemented.
    static std::unique_ptr<BattleChallengeBase> Make(const ChallengeTableEntry& entry);

protected:
    void CompleteWhenAchieved() { IsComplete = IsComplete || AchievedValue >= RequiredValue; }
};

class BattleChallenges final : public MonoSingleton<BattleChallenges> {
public:
    engine::OrderedMap<int, std::unique_ptr<BattleChallengeBase>> Challenges;  // by id
    int TotalMedals = 0;                                                       // sum of the medals of all challenges
    bool Initialised = false;

    engine::Routine Initialise();  // waits for the player's record and the table
    void GenerateBattleChallenge(const ChallengeTableEntry& entry);
    std::vector<int> GetChallengePIDsForBattle(int battlePID) const;  // ascending

    DESCRIBE(BattleChallenges)
};

}  // namespace game
