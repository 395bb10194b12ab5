#pragma once
// The two teams of a fight in the arena. They fight as those of the story do; each round brings others.

#include "combat/team/ai_tag_team.h"
#include "combat/team/player_tag_team.h"

namespace game {

using PvPTeam = TagTeam;
using PvPTeamCombatant = TagTeamCombatant;

// The player's: for each round the arena team of that number.
class PlayerPvPTeam final : public PlayerTagTeam {
public:
    engine::Routine PopulateTeam() override { co_return; }  // its members come round by round
    engine::Routine PopulateTeamAtRound(int round) override;

    DESCRIBE(PlayerPvPTeam, base(PlayerTagTeam))

private:
    float SpecialFactor(ElementType own, ElementType opposing) const override { return ElementFactor(opposing, own); }
};

// Those of PvPBattleData. They play the board as well as is usual in the league of their Keeper.
class AIPvPTeam final : public AITagTeam {
public:
    engine::Routine PopulateTeamAtRound(int round) override;
    void AddInitialCombatEffects() override { AddAbilities(); }

    DESCRIBE(AIPvPTeam, base(AITagTeam))

private:
    float SpecialFactor(ElementType own, ElementType opposing) const override { return ElementFactor(opposing, own); }
};

}  // namespace game
