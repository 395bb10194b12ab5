#pragma once
// What developers can do to a running battle. The console has a command for each; only one of them does something so
// far:
//
//   QueueSelfDmgEffects   when the turn ends, the next side poisons its opponent, and may stun, confuse and frighten it

#include "board/core/collection_system_base.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/i_battle_cheats.h"
#include "engine/ui/text.h"

namespace game {

class DropCollectionSystem;

// Commands without any effect so far, for the console and for the panel. They only tell the developer so.
class BattleCheatCommands {
public:
    void Consumable_HealLow() { Nothing(); }
    void Consumable_HealHigh() { Nothing(); }
    void Consumable_HealFull() { Nothing(); }
    void Consumable_HealTeamHigh() { Nothing(); }
    void Consumable_Shield() { Nothing(); }
    void Consumable_SpecialCharge() { Nothing(); }
    void Consumable_StatBoost() { Nothing(); }
    void Consumable_Cure() { Nothing(); }
    void Consumable_ElementSwap() { Nothing(); }
    void Consumable_NewBoard() { Nothing(); }
    void Consumable_BoardClear() { Nothing(); }
    void MonsterSpecial() { Nothing(); }
    void ProtagonistSpecial() { Nothing(); }
    void EnemySpecial() { Nothing(); }
    void ClearBoard() { Nothing(); }
    void SpawnBlock() { Nothing(); }
    void KillLeftTeam() { Nothing(); }
    void KillRightTeam() { Nothing(); }
    void DangerZone() { Nothing(); }
    void Critical() { Nothing(); }
    void BigHit() { Nothing(); }
    void HealAll() { Nothing(); }

protected:
    static void Nothing();  // tells the developer that the command has no effect yet
};

class DebugConsoleBattleCheats final : public MonoSingleton<DebugConsoleBattleCheats>, public BattleCheatCommands {
public:
    IBattleCheats* CombatSystem() const;             // null outside of battles, and until the system is found
    DropCollectionSystem* CollectionSystem() const;  // null in the same cases

    void Initialise() { Start(Init()); }
    void QueueSelfDmgEffects() { Start(AddSelfDmgEffects()); }  // each call adds the effects once more

    void ToggleSpawnMatches() { Nothing(); }
    void ToggleChainMatches() { Nothing(); }
    void ToggleAutoPlay() { Nothing(); }
    void ToggleOpponentCollection() { Nothing(); }
    void SpinToWin() { Nothing(); }
    void LogTouches(bool isEnabled) { Nothing(); }

    void Awake() override;

    DESCRIBE(DebugConsoleBattleCheats, base(engine::Component),
             method(Consumable_HealLow, Consumable_HealHigh, Consumable_HealFull, Consumable_HealTeamHigh,
                    Consumable_Shield, Consumable_SpecialCharge, Consumable_StatBoost, Consumable_Cure,
                    Consumable_ElementSwap, Consumable_NewBoard, Consumable_BoardClear, MonsterSpecial,
                    ProtagonistSpecial, EnemySpecial, ClearBoard, SpawnBlock, KillLeftTeam, KillRightTeam, DangerZone,
                    Critical, BigHit, HealAll, ToggleSpawnMatches, ToggleChainMatches, ToggleAutoPlay,
                    ToggleOpponentCollection, SpinToWin, QueueSelfDmgEffects, LogTouches))

protected:
    void OnSingletonDestroy() override;

private:
    engine::Routine Init();
    engine::Routine AddSelfDmgEffects();

    engine::Ref<CombatSystemBase> combat_;
    engine::Ref<CollectionSystemBase> collection_;
};

// The same commands as buttons on a panel, which stays hidden as long as they do nothing.
class BattleCheats final : public MonoSingleton<BattleCheats>, public BattleCheatCommands {
public:
    engine::Ref<CombatSystemBase> CombatSystem;
    engine::Ref<CollectionSystemBase> CollectionSystem;
    engine::Ref<engine::Object> CheatsObject;

    void Initialise() { Start(Init()); }
    void ShowCheats(bool show) { GetObject()->SetActive(false); }
    void EnableCheats(bool enable) {}
    void QueueSelfDmgEffects() {}
    void RemoveReferences();

    // These don't do anything, either. `label` is meant to name the text that says whether the cheat is on.
    void ToggleSpawnMatches(std::string label) {}
    void ToggleChainMatches(std::string label) {}
    void ToggleAutoPlay(std::string label) {}
    void ToggleOpponentCollection(std::string label) {}
    void SpinToWin(std::string label) {}
    static void SetToggleText(engine::Text& label, bool isOn);  // "Auto play (on)"

    void OnStart() override { Initialise(); }

    DESCRIBE(BattleCheats, base(engine::Component), optional(CheatsObject),
             method(Consumable_HealLow, Consumable_HealHigh, Consumable_HealFull, Consumable_HealTeamHigh,
                    Consumable_Shield, Consumable_SpecialCharge, Consumable_StatBoost, Consumable_Cure,
                    Consumable_ElementSwap, Consumable_NewBoard, Consumable_BoardClear, MonsterSpecial,
                    ProtagonistSpecial, EnemySpecial, ClearBoard, SpawnBlock, KillLeftTeam, KillRightTeam, DangerZone,
                    Critical, BigHit, HealAll, ToggleSpawnMatches, ToggleChainMatches, ToggleAutoPlay,
                    ToggleOpponentCollection, SpinToWin, QueueSelfDmgEffects, EnableCheats, ShowCheats))

protected:
    void OnSingletonDestroy() override;

private:
    engine::Routine Init();
};

}  // namespace game
