/*
 * Checks the rules that send a player to battles where tokens of a monster can still be won. The
 * fixture registers one species with a token limit for its rarity, puts nodes into MapManager's
 * ResourceToNode, and records victories in the user data. The rules under test combine these three
 * sources, so most tests change one of them and ask again. Within a test the order matters,
 * because later expectations build on earlier victories.
 */
#include "map/farming.h"

#include "content/catalogue/monsters.h"
#include "data/rules/feature_controller.h"
#include "data/rules/rules_test.h"
#include "map/map_manager.h"

using namespace game;
using namespace game::UtilityMethods;
using enum BattleTier;

namespace {

constexpr unsigned kCat = 7;

class Farming : public RulesTest {
protected:
    // The species and the token limits are linked by the rarity "Rare". The limit for Extreme
    // isn't set here, and the tests count on it being 0.
    Farming() {
        AddSpecies(kCat, ContentRarity::Rare);
        tokens = &Add<ContentTokensData>(1);
        tokens->Rarity = "Rare";
        tokens->NormalModeTokensCount = 2;
        tokens->HardModeTokensCount = 4;
    }
    // Adds nodes with tokens; their PIDs are those of their battles.
    void Place(BattleTier tier, const std::vector<int>& battles) {
        for (int battle : battles)
            MapManager::Instance()->ResourceToNode[kCat].NodeIDsByBattleTier[tier].push_back({battle, "", battle});
    }
    // Tokens and medals are recorded separately, so a battle can be won with 0 tokens. The
    // parameter hides the field of the same name.
    void Win(BattleTier tier, int battle, int tokens) {
        user().MonsterTokensProgression->AddMonsterToken({tier, battle, tokens});
        user().SetBattleProgressBit(battle, tier, true, MedalQuality::Gold);
    }
    ContentTokensData* tokens;

    // Returns where the player can find tokens: "Normal 12" (at this node), "Hard" (once they have unlocked that
    // difficulty), or "nowhere".
    static std::string From(BattleTier tier) {
        const auto found = NodeAvailableForResource(kCat, tier);
        if (!found) return "nowhere";
        return std::string(engine::EnumName(found->Tier)) +
               (found->Node ? " " + std::to_string(found->Node->NodePID) : "");
    }
};

}  // namespace

TEST_F(Farming, FindsTheFirstNodeWithTokensLeft) {
    EXPECT_EQ(From(Normal), "nowhere");
    Place(Normal, {12, 15});
    Place(Hard, {12});
    EXPECT_EQ(From(Normal), "Normal 12");
    // Two tokens are the limit for a normal battle with this rarity, so node 12 is exhausted and
    // the search moves on to node 15.
    Win(Normal, 12, 2);
    EXPECT_EQ(From(Normal), "Normal 15");
    EXPECT_EQ(From(Hard), "Hard 12");
    EXPECT_EQ(From(Extreme), "Hard 12");
    Win(Normal, 15, 2);
    // The level is still too low for Hard, so a search that starts at Normal names the tier
    // without a node. The search that started at Hard did get node 12 at the same level.
    EXPECT_EQ(From(Normal), "Hard");
    user().lvl = FeatureController::HardModeUnlockLevel;
    EXPECT_EQ(From(Normal), "Hard 12");
    Win(Hard, 12, 4);
    EXPECT_EQ(From(Normal), "Extreme");
    EXPECT_EQ(From(Hard), "Extreme");
    EXPECT_EQ(From(Extreme), "nowhere");

    user().lvl = FeatureController::ExtremeModeUnlockLevel;
    // The level now suffices for Extreme, but that tier has neither a node nor a token limit above
    // 0, so there is nothing to name.
    EXPECT_EQ(From(Hard), "nowhere");
    tokens->ExtremeModeTokensCount = 1;
    Place(Extreme, {15});
    EXPECT_EQ(From(Normal), "Extreme 15");
    EXPECT_EQ(From(Hard), "Extreme 15");
}

TEST_F(Farming, TokensOfABattleDependOnDifficultyAndRarity) {
    EXPECT_EQ(GetMaxMonsterTokenOnNode(Normal, "Rare"), 2);
    EXPECT_EQ(GetMaxMonsterTokenOnNode(Hard, "Rare"), 4);
    EXPECT_EQ(GetMaxMonsterTokenOnNode(Extreme, "Rare"), 0);
    // A rarity without a row of limits is an error, unlike a tier whose limit is 0.
    EXPECT_THROW(GetMaxMonsterTokenOnNode(Normal, "Common"), std::out_of_range);
}

TEST_F(Farming, FindsTheLastNodeThatThePlayerHasReached) {
    engine::OrderedMap<BattleTier, ResourceNodeData> nodes;
    EXPECT_FALSE(IsNodeAvailableForResource(kCat, Normal, nodes));
    Place(Normal, {12, 15, 20});
    // The answer is false, but the call still fills in a node that can be shown.
    EXPECT_FALSE(IsNodeAvailableForResource(kCat, Normal, nodes));
    EXPECT_EQ(nodes.at(Normal).NodePID, 12) << "the player must be shown the first node that they haven't won yet";

    Win(Normal, 12, 0);
    Win(Normal, 15, 0);
    // Without this, the entry for node 12 from the previous call could be mistaken for the new
    // result.
    nodes.Clear();
    EXPECT_TRUE(IsNodeAvailableForResource(kCat, Normal, nodes));
    EXPECT_EQ(nodes.at(Normal).NodePID, 15);
    EXPECT_FALSE(IsNodeAvailableForResource(kCat, Hard, nodes));
}

TEST_F(Farming, OnlyLeadsToBattlesThatThePlayerHasReached) {
    Win(Hard, 12, 0);
    MapManager& map = *MapManager::Instance();
    map.RefreshOnEnterMap = true;
    bool refused = false;
    // Node 12 matches the victory but battle 20 doesn't, so the refusal must go by the battle. The
    // next call swaps the two numbers and is accepted.
    SetTier(Hard, {.NodePID = 12, .BattlePID = 20}, [&] { refused = true; });
    EXPECT_TRUE(refused);
    EXPECT_EQ(user().CurrentBattleTier(), Normal);

    SetTier(Hard, {.NodePID = 20, .BattlePID = 12});
    EXPECT_EQ(user().CurrentBattleTier(), Hard);
    EXPECT_EQ(map.TargetNodeID, 20);
    EXPECT_TRUE(map.ShowSelectAtNode);
    EXPECT_TRUE(map.RefreshOnEnterMap) << "the map still has to show the player's progress";
}

TEST_F(Farming, UnlockedNodesAreRecognisedByTheirState) {
    const auto chapter = MapManager::Instance()->PersistentChapterData[2] = std::make_shared<ChapterMetaData>();
    const auto node = chapter->PersistentNodeData[5] = std::make_shared<NodeMetaData>();
    for (const auto& [state, open] : {std::pair(NodeState::Locked, false),
                                      {NodeState::MedalLocked, false},
                                      {NodeState::Unlocked, true},
                                      {NodeState::Cleared, true}}) {
        node->State = state;
        EXPECT_EQ(IsNodeUnlockedInChapter(2, 5), open);
    }
    // An unknown node or chapter counts as locked and must not cause an error.
    EXPECT_FALSE(IsNodeUnlockedInChapter(2, 6) || IsNodeUnlockedInChapter(3, 5));
}
