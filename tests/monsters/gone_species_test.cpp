// A species is taken out of the game. Whoever has some of it plays on with his others.
#include "battle/select/company.h"
#include "content/types/states.h"
#include "game_test.h"

namespace game {
namespace {

constexpr unsigned kGone = 200;  // no creature has this number

TEST_F(GameTest, ATeamFightsWithoutThoseWhoseSpeciesIsGone) {
    for (const unsigned species : {kGone, 0u, 1u}) player.AddCreature(species, 5);
    player.user->UserTeamData.Teams = {{{0, 1, 2}}};
    AddCount(player.purse->MonsterTokens, kGone, 30);
    StartGame();
    EXPECT_EQ(DataLayer::Instance()->UserGameData->UserTeamData.GetTeamMembersCount(0), (TeamData::Count{2, 3}));
    Open<State::MonsterCollection>();
    EnterBattle();
    EXPECT_TRUE(StateManager::IsState<State::Battle>());
    Restart();
    ExpectSameOnServer();
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsterInitData.Count(), 3) << "they would come back with their species";
}

TEST_F(GameTest, ATeamWhoseSpeciesAreAllGoneDoesntFight) {
    for (const unsigned species : {kGone, kGone, kGone, 0u}) player.AddCreature(species, 5);
    player.user->UserTeamData.Teams = {{{0, 1, 2}}};
    StartGame();
    EXPECT_FALSE(HasFighters(*DataLayer::Instance()->UserGameData)) << "the player is asked for others";
}

}  // namespace
}  // namespace game
