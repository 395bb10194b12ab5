#pragma once
// What developers can do to a battle that runs. In the console there is a command for each; one of them acts so far:
//
//   QueueSelfDmgEffects        when the turn goes over, the side that follows stuns, burns, confuses and frightens

#include "board/core/collection_system_base.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/i_battle_cheats.h"
#include "engine/ui/text.h"

namespace game {

class DropCollectionSystem;

// What does nothing yet, for the console and for the panel.
class BattleCheatCommands {
public:
    void Consumable_HealLow() {}
    void Consumable_HealHigh() {}
    void Consumable_HealFull() {}
    void Consumable_HealTeamHigh() {}
    void Consumable_Shield() {}
    void Consumable_SpecialCharge() {}
    void Consumable_StatBoost() {}
    void Consumable_Cure() {}
    void Consumable_ElementSwap() {}
    void Consumable_NewBoard() {}
    void Consumable_BoardClear() {}
    void MonsterSpecial() {}
    void ProtagonistSpecial() {}
    void EnemySpecial() {}
    void ClearBoard() {}
    void SpawnBlock() {}
    void KillLeftTeam() {}
    void KillRightTeam() {}
    void DangerZone() {}
    void Critical() {}
    void BigHit() {}
    void HealAll() {}
};

class DebugConsoleBattleCheats final : public MonoSingleton<DebugConsoleBattleCheats>, public BattleCheatCommands {
public:
    IBattleCheats* CombatSystem() const;             // null until it was found, and outside of battles
    DropCollectionSystem* CollectionSystem() const;  // the same

    void Initialise() { Start(Init()); }
    void QueueSelfDmgEffects() { Start(AddSelfDmgEffects()); }  // as often as it is given

    void ToggleSpawnMatches() {}
    void ToggleChainMatches() {}
    void ToggleAutoPlay() {}
    void ToggleOpponentCollection() {}
    void SpinToWin() {}
    void LogTouches(bool isEnabled) {}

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

// The same as buttons on a panel, which hides itself as long as they do nothing.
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

    // Each is given the name of its label.
    void ToggleSpawnMatches(std::string label) {}
    void ToggleChainMatches(std::string label) {}
    void ToggleAutoPlay(std::string label) {}
    void ToggleOpponentCollection(std::string label) {}
    void SpinToWin(std::string label) {}
    static void SetToggleText(engine::Text& label, bool isOn);  // "Auto play (on)"

    void OnStart() override { Initialise(); }

    DESCRIBE(BattleCheats, base(engine::Component), fields(CheatsObject),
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
