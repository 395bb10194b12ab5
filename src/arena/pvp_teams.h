#pragma once
// The two teams of a battle in the arena. They fight as in the story, but have other members in each round.

#include "combat/team/ai_tag_team.h"
#include "combat/team/player_tag_team.h"

namespace game {

using PvPTeam = TagTeam;
using PvPTeamCombatant = TagTeamCombatant;

// The player's side. In each round, the arena team with that number fights.
class PlayerPvPTeam final : public PlayerTagTeam {
public:
    engine::Routine PopulateTeam() override { co_return; }  // the members are added for each round
    engine::Routine PopulateTeamAtRound(int round) override;

    DESCRIBE(PlayerPvPTeam, base(PlayerTagTeam))

private:
    float SpecialFactor(ElementType own, ElementType opposing) const override { return ElementFactor(opposing, own); }
};

// The opponent's side, from PvPBattleData. The opponent's league decides how well they play the board.
class AIPvPTeam final : public AITagTeam {
public:
    engine::Routine PopulateTeamAtRound(int round) override;
    void AddInitialCombatEffects() override { AddAbilities(); }

    DESCRIBE(AIPvPTeam, base(AITagTeam))

private:
    float SpecialFactor(ElementType own, ElementType opposing) const override { return ElementFactor(opposing, own); }
};

}  // namespace game
