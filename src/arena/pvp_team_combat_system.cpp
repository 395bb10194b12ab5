#include "arena/pvp_team_combat_system.h"

#include "battle/pvp_battle_loader.h"

namespace game {

bool PvPTeamCombatSystem::IsLoaded() const {
    return PvPBattleLoader::IsNull() || PvPBattleLoader::Instance()->IsPostBattleInitialized;
}

}  // namespace game
