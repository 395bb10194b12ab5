/*
 * Connects the developer console to the running battle and keeps the labels of a cheat panel. The
 * console's object registers itself in Awake, and Init then finds the combat and collection
 * systems that the other methods rely on. Init gives up at once if there is no combat system, so
 * Initialise has to be called when one exists.
 */
#include "devtools/battle_cheats.h"

#include "arena/pvp_team_combat_system.h"
#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/global.h"
#include "devtools/console/debug_console.h"
#include "engine/base/text.h"

using engine::Routine;

namespace game {

SYSTEM(DebugConsoleBattleCheats)
SYSTEM(BattleCheats)

void BattleCheatCommands::Nothing() {
    DebugConsole::Instance()->Write("This command does nothing yet. One that works in a fight: QueueSelfDmgEffects");
}

// ---- In the console ----

void DebugConsoleBattleCheats::Awake() {
    DebugConsole::Instance()->Register(this);
}

void DebugConsoleBattleCheats::OnSingletonDestroy() {
    // Asks for the console's instance only while there is one, as it may be destroyed first.
    if (!DebugConsole::IsNull()) DebugConsole::Instance()->Unregister(this);
    combat_ = nullptr;
    collection_ = nullptr;
    MonoSingleton::OnSingletonDestroy();
}

IBattleCheats* DebugConsoleBattleCheats::CombatSystem() const {
    // Gives null both without a system and with one that doesn't implement the interface.
    return dynamic_cast<IBattleCheats*>(combat_.Get());
}
DropCollectionSystem* DebugConsoleBattleCheats::CollectionSystem() const {
    return dynamic_cast<DropCollectionSystem*>(collection_.Get());
}

Routine DebugConsoleBattleCheats::Init() {
    const auto is_over = [] { return CombatSystemBase::IsNull(); };
    co_await engine::Until([&] { return is_over() || CombatSystemBase::Instance()->Initialised; });
    // The wait also ends when the battle disappears, so this has to be checked again before using
    // the instance.
    if (is_over()) co_return;
    const bool in_arena = Global::BattleMode == BattleModeType::PvP;
    combat_ = in_arena ? static_cast<CombatSystemBase*>(PvPTeamCombatSystem::TypedInstance())
                       : TagTeamCombatSystem::TypedInstance();
    if (!CollectionSystemBase::IsNull()) collection_ = CollectionSystemBase::Instance();
}

Routine DebugConsoleBattleCheats::AddSelfDmgEffects() {
    // Looked up anew at each use, because the battle may end during the wait below.
    const auto flow = [this] { return combat_ ? combat_->CombatFlow.Get() : nullptr; };
    if (!flow()) co_return;
    const int team = flow()->ActiveTeamIndex;
    // If team 0 is active at the call, this waits until another team is. Effects added earlier
    // would fall into the wrong turn.
    co_await engine::Until([&] { return !flow() || flow()->ActiveTeamIndex != team; });
    if (!flow()) co_return;
    for (const EffectType effect : {EffectType::Stun, EffectType::DoT, EffectType::Confuse, EffectType::Fear})
        CombatEffectResolver::Instance()->AddCombatEffect(effect, 0, 1, -1);
}

// ---- The panel ----

Routine BattleCheats::Init() {
    GetObject()->SetActive(false);
    co_return;
}

void BattleCheats::RemoveReferences() {
    CombatSystem = nullptr;
    CollectionSystem = nullptr;
}

void BattleCheats::OnSingletonDestroy() {
    RemoveReferences();
    MonoSingleton::OnSingletonDestroy();
}

void BattleCheats::SetToggleText(engine::Text& label, bool isOn) {
    const std::string now = isOn ? " (on)" : " (off)";
    // Swaps an existing mark instead of adding a second: "Auto play (off)" becomes "Auto play
    // (on)". A label without a mark gets one at its end.
    for (const char* before : {" (on)", " (off)"})
        if (engine::Contains(label.Content(), before))
            return label.SetContent(engine::Replace(label.Content(), before, now));
    label.SetContent(label.Content() + now);
}

}  // namespace game
