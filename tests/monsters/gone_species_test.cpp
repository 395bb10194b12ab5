// A species was removed from the content. Players who own creatures of it keep playing with their others.
#include "battle/select/company.h"
#include "content/types/states.h"
#include "game_test.h"

namespace game {
namespace {

constexpr unsigned kUnknownSpecies = 200;  // no species has this PID

TEST_F(GameTest, ATeamFightsWithoutCreaturesOfARemovedSpecies) {
    for (const unsigned species : {kUnknownSpecies, 0u, 1u}) player.AddMonster(species, 5);
    player.user->UserTeamData.Teams = {{{0, 1, 2}}};
    AddCount(player.purse->MonsterTokens, kUnknownSpecies, 30);
    StartGame();
    EXPECT_EQ(DataLayer::Instance()->UserGameData->UserTeamData.GetTeamMembersCount(0), (TeamData::Count{2, 3}));
    Open<State::MonsterCollection>();
    EnterBattle();
    EXPECT_TRUE(StateManager::IsState<State::Battle>());
    Restart();
    ExpectServerInSync();
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsterInitData.Count(), 3)
        << "the creature's record is kept, in case its species returns";
}

TEST_F(GameTest, ATeamOfOnlyRemovedSpeciesCantFight) {
    for (const unsigned species : {kUnknownSpecies, kUnknownSpecies, kUnknownSpecies, 0u})
        player.AddMonster(species, 5);
    player.user->UserTeamData.Teams = {{{0, 1, 2}}};
    StartGame();
    EXPECT_FALSE(HasFighters(*DataLayer::Instance()->UserGameData)) << "the player must choose other creatures";
}

}  // namespace
}  // namespace game
