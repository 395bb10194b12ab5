/*
 * Teams are read from texts such as "5,7,-1|9,-1,-1", changed, and written back for comparison.
 * Bars separate teams, commas separate slots, and -1 is an empty slot. The fixture fills the
 * shared data layer with four creatures, because filter bits, ratings and member counts depend on
 * what the player owns. An Owner attached to the teams counts how often a change asks to be
 * stored.
 */
#include "data/records/team_data.h"

#include "data/monsters/monster_collection.h"
#include "data/records/arena_team_data.h"
#include "data/rules/rules_test.h"

using namespace game;

namespace {

struct Owner final : ISerializedTeam {
    // Counts just the calls that ask for a notification, since false adds 0.
    void SerializeTeams(bool notify) override { writes += notify; }
    void DeserializeTeams() override {}
    int writes = 0;
};

class TeamDataTest : public RulesTest {
protected:
    TeamDataTest() {
        for (const int muid : {5, 6, 7, 9}) {
            auto monster = std::make_shared<MonsterData>();
            // The rating equals the MUID, which keeps the sums below easy to check, and the TID is
            // 100 higher, so the two ids can't be confused.
            monster->MUID = muid;
            monster->TID = unsigned(muid) + 100;
            monster->Rating = muid;
            data.PlayerMonsters.Add(muid, monster);
        }
        teams.SerializedTeamData = &owner;
    }
    std::string After(std::string_view text, const std::function<void()>& change) {
        // Each case starts from its own text. The count of writes is reset after loading, so it
        // covers the change alone.
        teams.Teams.clear();
        teams.AddTeams(text);
        owner.writes = 0;
        change();
        return teams.ToText();
    }
    bool Has(int muid, std::uint64_t bit) const { return data.PlayerMonsters[muid]->FilterBits & bit; }

    DataLayer& data = *DataLayer::Instance();
    Owner owner;
    TeamData teams;
    const std::uint64_t kStory = UtilityMethods::GetTeamBitAsFilter(), kArena = UtilityMethods::GetPvPTeamBitAsFilter();
};

}  // namespace

TEST_F(TeamDataTest, NewMemberReplacesTheOldOneOrSwapsWithIt) {
    const struct {
        const char* before;
        int muid, slot;
        const char* after;
        int writes;
    } cases[] = {
        {"5,7,-1", 7, 0, "7,5,-1", 1}, {"7,5,-1", 7, 2, "-1,5,7", 1}, {"7,5,-1", 9, 1, "7,9,-1", 1},
        {"7,5,-1", 7, 0, "7,5,-1", 0}, {"7,5,-1", 9, 3, "7,5,-1", 0}, {"7,5,-1", 9, -1, "7,5,-1", 0},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(After(test.before, [&] { teams.AddTeamMember(test.muid, 0, test.slot, false); }), test.after);
        EXPECT_EQ(owner.writes, test.writes) << test.before << " + " << test.muid;
    }
    EXPECT_EQ(After("5,7,-1", [&] { teams.RemoveTeamMember(5, 0, 0); }), "-1,7,-1");
    EXPECT_EQ(After("5,7,-1", [&] { teams.SwapMonstersInCurrentTeam(0, 2); }), "-1,7,5");
    EXPECT_EQ(After("5,7,-1|9,-1,-1", [&] { teams.ResetTeamData(1); }), "5,7,-1|-1,-1,-1");
    EXPECT_EQ(owner.writes, 0) << "a reset doesn't store the teams: the caller does that afterwards";
}

TEST_F(TeamDataTest, NewLeaderFillsTheEmptyFirstSlotsOfOtherTeams) {
    // In the second team 5 moves from slot 1 to the front and isn't doubled. The third keeps its
    // leader 9. Two teams have changed, and two writes are counted.
    EXPECT_EQ(After("-1,6,-1|-1,5,-1|9,-1,-1", [&] { teams.AddTeamMember(5, 0, 0, true); }), "5,6,-1|5,-1,-1|9,-1,-1");
    EXPECT_EQ(owner.writes, 2);
}

TEST_F(TeamDataTest, MembersHaveTheFilterBitsOfTheirTeams) {
    After("5,-1,-1", [&] { teams.AddTeamMember(9, 0, 0, false); });
    EXPECT_TRUE(Has(9, kStory));
    EXPECT_FALSE(Has(9, kArena));
    // 7 takes the slot of 9, and with it 9 loses the bit of its team.
    teams.AddTeamMember(7, 0, 0, false);
    EXPECT_FALSE(Has(9, kStory));

    ArenaTeamData arena;
    // Adds one empty team, so that there is a slot to put 7 into.
    arena.AddTeams("-1,-1,-1");
    arena.AddTeamMember(7, 0, 1, false);
    EXPECT_TRUE(Has(7, kStory) && Has(7, kArena));
    // The two kinds of team have separate bits: leaving the arena team must not clear the other
    // one.
    arena.RemoveTeamMember(7, 0, 1);
    EXPECT_TRUE(Has(7, kStory) && !Has(7, kArena));
}

TEST_F(TeamDataTest, NextAndPreviousMemberWrapAround) {
    teams.AddTeams("5,-1,7|5,-1,-1");
    EXPECT_EQ(teams.NextMonsterInTeam(5, 0), 7);
    EXPECT_EQ(teams.NextMonsterInTeam(7, 0), 5);
    EXPECT_EQ(teams.PrevMonsterInTeam(5, 0), 7);
    // No neighbour is found for a creature alone in its team, for one that isn't a member, or in a
    // team that doesn't exist.
    for (const auto& [muid, team] : {std::pair(5, 1), {9, 0}, {5, 7}}) {
        EXPECT_EQ(teams.NextMonsterInTeam(muid, team), -1);
        EXPECT_EQ(teams.PrevMonsterInTeam(muid, team), -1);
    }
    EXPECT_EQ(teams.GetTeamMember(0, 2), 7);
    EXPECT_EQ(teams.GetTeamMember(0, 3), -1);
    EXPECT_EQ(teams.GetTeamMemberData(0, 2)->MUID, 7);
    EXPECT_EQ(teams.GetTeamMemberData(0, 1), nullptr);
    EXPECT_EQ(teams.GetTeamMembers(0), (std::vector{5, 7}));
    // The type of the argument chooses the meaning: 107u is a TID and belongs to creature 7, while
    // the plain 9 is a MUID.
    EXPECT_TRUE(teams.MonsterInAnyTeam(107u) && !teams.MonsterInAnyTeam(109u) && !teams.MonsterInAnyTeam(9));
}

TEST_F(TeamDataTest, OnlyOwnedCreaturesCountTowardsRatingAndSize) {
    EXPECT_EQ(teams.GetTotalTeamRating(), 0);
    teams.AddTeams("5,6,-1|88,-1,-1|7,-1,-1");   // the player doesn't own 88
    EXPECT_EQ(teams.GetCurrentTeamRating(), 4);  // 11 / 3
    // The sums of the teams are 11, 0 and 7, so 18 / 3 = 6. Without the last team it is 11 / 2 =
    // 5.5.
    EXPECT_EQ(teams.GetTotalTeamRating(), 6);
    teams.Teams.pop_back();
    EXPECT_EQ(teams.GetTotalTeamRating(), 6) << "5.5 is rounded to the even number";
    // The pair is owned members and slots: 5 and 6 out of two teams with three slots each. 88
    // isn't counted, and a team that doesn't exist gives -1 and 0.
    EXPECT_EQ(teams.GetTeamMembersCount(), (TeamData::Count{2, 6}));
    EXPECT_EQ(teams.GetTeamMembersCount(1), (TeamData::Count{0, 3}));
    EXPECT_EQ(teams.GetTeamMembersCount(5), (TeamData::Count{-1, 0}));
}
