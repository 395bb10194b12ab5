/*
 * These dialogue actions set up the collection and the player's teams, and type a team member's
 * name into a text. Sorting and filtering go to MonsterCollectionSystem, while the team actions
 * work on the UserTeamData inside UserGameData. There a team's Members hold creature IDs (MUID),
 * and -1 marks a free place.
 */
#include "tutorial/actions/team_actions.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "monsters/progression/enhance_system.h"
#include "teams/team_panels.h"

using engine::Routine;

namespace game {

STATEMENT_ACTIONS(MonsterSortAction, MonsterFilterAction, WaitForTeamMonsterLoadAction, ClearTeamAction, JoinTeamAction,
                  LevelUpPresetAction)

MonsterSortAction::MonsterSortAction(StatementBase* statement, std::string_view tag) : StatementActionBase(statement) {
    const std::vector<std::string> names = ActionUtilities::ActionStringToList(tag);
    // Both names are needed, or the defaults stay. With two parts, each name is parsed with its
    // own default as the fallback.
    if (names.size() < 2) return;
    Sort = engine::ParseEnum(names[0], Sorting::Rating);
    SortOrder = engine::ParseEnum(names[1], SortingOrder::Descending);
}

Routine MonsterSortAction::PerformAction() {
    MonsterCollectionSystem::Instance()->SetSorting(Sort, false);
    MonsterCollectionSystem::Instance()->SetSortingOrder(SortOrder, true);
    co_return;
}

Routine MonsterFilterAction::PerformAction() {
    // Replaces the whole filter, so bits from an earlier filter don't stay. A filter of 0 hides
    // nothing.
    MonsterCollectionSystem::Instance()->PersistentFilter = Filter;
    co_return;
}

Routine WaitForTeamMonsterLoadAction::PerformAction() {
    co_await engine::Until([] {
        // The panel is looked up at each poll, and a missing one ends the wait, so closing the
        // screen can't hold up the dialogue.
        const auto& teams = MonsterCollectionSystem::Instance()->TeamsPanelComponent;
        return !teams || !teams->TeamPanel || teams->TeamPanel->Initialised;
    });
}

Routine ClearTeamAction::PerformAction() {
    UserData& user = *DataLayer::Instance()->UserGameData;
    user.UserTeamData.Teams.clear();
    // Three teams are separated by "|", with three places each: creature 0 comes first and the
    // other eight places are free. The text is set silently because the team data must be rebuilt
    // from it before Notify() tells the listeners.
    user.teams.SetSilently("0,-1,-1|-1,-1,-1|-1,-1,-1");
    user.DeserializeTeams();
    user.teams.Notify();  // updates the screens that show the teams
    co_return;
}

Routine JoinTeamAction::PerformAction() {
    TeamData& teams = DataLayer::Instance()->UserGameData->UserTeamData;
    const UserTeamData* team = teams.GetCurrentTeamData();
    const auto newcomer = MonsterCollection::Instance()->GetFirstMonsterWithTID(Kind);
    // Nothing changes if there is no current team, the player has no such creature, or it is
    // already in this team.
    if (!team || !newcomer || teams.MonsterInTeam(newcomer->MUID, teams.CurrentTeamIndex)) co_return;
    // With members 5, -1, -1 the first free place is index 1, and the newcomer goes there. A full
    // team stays as it is.
    const auto free = std::ranges::find(team->Members, -1);
    if (free != team->Members.end())
        teams.AddTeamMemberToCurrentTeam(newcomer->MUID, int(free - team->Members.begin()), false);
}

Routine LevelUpPresetAction::PerformAction() {
    EnhanceSystem::Instance()->CurrentProjectedLevelIncrementOverride = Increment;
    co_return;
}

Routine TeamMonsterAction::PerformAction() {
    const UserTeamData* team = DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData();
    // TeamIndex counts from 1: in a team of three, 1 to 3 pass and 0 or 4 type nothing. Index 2
    // reads Members[1].
    if (!team || TeamIndex < 1 || TeamIndex > int(team->Members.size())) co_return;
    const auto monster = MonsterCollection::Instance()->GetMonsterData(team->Members[size_t(TeamIndex - 1)]);
    const ContentMonsterData* species = monster ? monster->BaseData : nullptr;
    if (species) co_await Type(species->InterfaceName, false);
}

}  // namespace game
