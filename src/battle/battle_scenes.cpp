/*
 * Holds the steps that surround a battle: loading and unloading its scenes, telling when the
 * waiting for both systems is over, and giving the first move. The loading and unloading functions
 * are asynchronous and can be awaited, whereas IsBattleReady is a plain check to be asked
 * repeatedly.
 */
#include "battle/battle_scenes.h"

#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"
#include "content/tables/player_effects_data_table.h"
#include "engine/ui/toggle.h"
#include "persistence/server_wait.h"
#include "start/kernel.h"

namespace game {

engine::Async<engine::Ref<engine::Scene>> LoadBattleScene(std::string name) {
    // If two scenes load side by side, the one that finishes last stays the active one.
    const engine::Ref<engine::Scene> scene = co_await engine::Scene::Load(std::move(name));
    engine::Scene::SetActive(scene);
    co_await engine::NextFrame();
    co_return scene;
}

engine::Async<void> UnloadBattleScene(engine::Ref<engine::Scene> scene) {
    // For a null or unloaded scene the result is already complete, so callers can await it without
    // a check of their own.
    return scene && scene->IsLoaded() ? engine::Scene::Unload(scene) : engine::Arrived();
}

// On a small device that takes long. Whoever waits for it may be stopped, but the player's taps come back.
engine::Async<void> UnloadBoardScene(engine::Ref<engine::Scene> scene) {
    // Kept in a variable, so that Show and Hide are either both called or both left out.
    const bool takes_long = Kernel::MemoryLevel() <= DeviceMemoryLevel::Low;
    if (takes_long) ServerWait::Show();
    co_await UnloadBattleScene(scene);
    if (takes_long) ServerWait::Hide();
}

// True means that waiting is over, not that the battle can begin. A missing system counts as ready
// because it would otherwise be waited for without end.
bool IsBattleReady() {
    if (CombatSystemBase::IsNull() || CollectionSystemBase::IsNull()) return true;
    const CombatSystemBase& fight = *CombatSystemBase::Instance();
    return fight.CantBeFought || (fight.Initialised && CollectionSystemBase::Instance()->Initialised &&
                                  PlayerEffectsDataTable::Instance()->IsLoaded);
}

void GiveFirstMove() {
    CombatSystemBase& combat = *CombatSystemBase::Instance();
    if (!CollectionSystemBase::IsNull()) {
        CollectionSystemBase& board = *CollectionSystemBase::Instance();
        DropCollectionSystem* drop_board = DropCollectionSystem::TypedInstance();
        // Auto play needs a drop board. With any other board the player gets the move, even if
        // auto play is enabled.
        if (combat.AutoPlayEnable() && drop_board) {
            board.EnableUserInteraction();
            if (combat.AutoPlayToggle)
                combat.AutoPlayToggle->SetIsOn(true);
            else
                drop_board->ToggleAutoPlay();
        } else {
            board.ReadyPlayerCollect();
        }
    }
    // Stands outside the check for the board, so the speed is set even when the board is gone.
    if (combat.SpeedUpToggle) combat.SpeedUpToggle->SetIsOn(combat.SpeedUpEnable());
}

}  // namespace game
