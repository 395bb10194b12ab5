#pragma once
// The fight of an arena battle: the player's team against that of another player.

#include "combat/system/combat_system_base.h"

namespace game {

class PvPTeamCombatSystem : public CombatSystemBase {
public:
    // Null in the story, and outside of battles.
    static PvPTeamCombatSystem* TypedInstance() {
        return IsNull() ? nullptr : dynamic_cast<PvPTeamCombatSystem*>(Instance());
    }

    virtual void AddInitialCombatEffects() = 0;  // the player's team first
    virtual engine::Routine PlayBannerExit() = 0;
    virtual void TearDownTeams() = 0;

    bool IsLoaded() const override;
};

}  // namespace game
