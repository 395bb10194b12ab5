// What the nodes of the map show: their names and numbers, the coin for tokens, padlocks, and what a gate requires.

#include "content/localisation/localise.h"
#include "content/types/states.h"
#include "data/rules/lookup.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "navigation/screen_transition.h"

namespace game {
namespace {

class SignsTest : public GameTest {
protected:
    static engine::Rect OnScreen(const engine::RectTransform& part) {
        const engine::Rect area = part.Area();
        const engine::Vec2 low = part.ScreenPoint({area.x, area.y}),
                           high = part.ScreenPoint({area.x + area.width, area.y + area.height});
        return {std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x), std::abs(high.y - low.y)};
    }
    // Returns the share of `area` that `cover` hides.
    static float HiddenShare(const engine::Rect& area, const engine::Rect& cover) {
        const float width = std::min(cover.x + cover.width, area.x + area.width) - std::max(cover.x, area.x),
                    height = std::min(cover.y + cover.height, area.y + area.height) - std::max(cover.y, area.y);
        return width > 0 && height > 0 ? width * height / (area.width * area.height) : 0;
    }
};

TEST_F(SignsTest, NoSignHidesTheNumberOfAnotherNode) {
    for (int won = 0; won < 84; ++won) player.user->BattleProgressT1.SetBattleMedal(won, MedalQuality::Gold);
    player.user->InferMedalCounts();
    StartGame();
    MapManager& map = *MapManager::Instance();
    for (const auto& [chapter, data] : map.PersistentChapterData)
        for (const auto& [place, node] : data->PersistentNodeData) {
            SCOPED_TRACE("node " + std::to_string(place));
            map.TravelToNode(place);
            const engine::RectTransform* sign = nullptr;
            ASSERT_TRUE(RunUntil([&, place = place] {
                const Node* here = map.LoadedChapter() ? map.LoadedChapter()->FindNode(place) : nullptr;
                sign = here ? &here->GetObject()->Part<engine::RectTransform>("UI/Sign") : nullptr;
                return sign && sign->GetObject()->ActiveInHierarchy() &&
                       !ScreenTransition::Instance()->IsTransitionActive();
            }));
            // Short names have small signs, so only a long one shows whether there is room in every language.
            sign->GetObject()->Part<engine::Text>("Name").SetContent("Sleepwalkers Crossing Twice");
            engine::Loop::RunFrames(10);
            if (const engine::Object* latest = engine::Object::Find("Latest"))
                EXPECT_EQ(HiddenShare(OnScreen(sign->GetObject()->Part<engine::RectTransform>("Go")),
                                      OnScreen(*engine::RectTransform::Of(latest))),
                          0)
                    << "the sign's button touches the one that leads back";
            for (const auto& other : map.LoadedChapter()->Nodes) {
                const auto& number = other->GetObject()->Part<engine::RectTransform>("UI/Number");
                if (other->PID() == place || !number.GetObject()->ActiveInHierarchy()) continue;
                EXPECT_LT(HiddenShare(OnScreen(number), OnScreen(*sign)), 0.1f)
                    << "the sign hides the number of node " << other->PID();
            }
        }
}

// Medals of all difficulties count. So at a higher difficulty, the player can have enough of them for a gate, but may
// still have to win another battle there.
TEST_F(SignsTest, AGateNamesTheBattleThatItWaitsFor) {
    constexpr int kPlace = 1005;
    for (int won = 0; won < 84; ++won) player.user->BattleProgressT1.SetBattleMedal(won, MedalQuality::Gold);
    constexpr int kBattlesNeeded = 25;
    for (int won = 0; won < kBattlesNeeded; ++won)
        player.user->BattleProgressT2.SetBattleMedal(won, MedalQuality::Gold);
    player.user->SetCurrentBattleTier(BattleTier::Hard);
    player.user->InferMedalCounts();
    StartGame();
    MapManager::Instance()->TravelToNode(kPlace);
    const engine::Object* toll = nullptr;
    ASSERT_TRUE(RunUntil(
        [&] { return (toll = engine::Object::Find("Toll")) && !ScreenTransition::Instance()->IsTransitionActive(); }));
    engine::Loop::RunFrames(60);  // until the sign is opaque
    TakePicture("gate_waits_for_battle");
    EXPECT_EQ(TextOf("Toll"), Localise("WMAP_NODE_REQ_MSG", kBattlesNeeded + 1));
    EXPECT_FALSE(toll->Child("Star")->ActiveSelf());
}

// With a raid ticket, the player can win the last token while the map is loaded.
TEST_F(SignsTest, TheCoinDisappearsWithTheLastToken) {
    constexpr int kPlace = 17;
    player = TestPlayer::Experienced();
    StartGame();
    MapManager& map = *MapManager::Instance();
    const auto look_at = [&](int place) {
        map.TravelToNode(place);
        ASSERT_TRUE(RunUntil([&] { return map.IsCalm() && map.CurrentNodeIndex == place; }));
        engine::Loop::RunFrames(5);
    };
    look_at(kPlace + 1);
    const engine::Object& coin = *map.LoadedChapter()->FindNode(kPlace)->GetObject()->Child("UI/Coin");
    EXPECT_TRUE(coin.ActiveInHierarchy());
    UtilityMethods::User()->MonsterTokensProgression->AddMonsterToken({BattleTier::Normal, kPlace, 99});
    look_at(kPlace);
    look_at(kPlace + 1);
    EXPECT_FALSE(coin.ActiveInHierarchy());
}

// From a lost battle, the player can go straight to the page of a creature. The map is then loaded behind it.
TEST_F(SignsTest, OpenNodesHaveNoPadlockWhenTheMapWasLoadedBehindAnotherScreen) {
    constexpr int kSideNode = 1002;
    player = TestPlayer::Experienced();
    StartGame();
    MapManager& map = *MapManager::Instance();
    EnterBattle();
    map.SetTargetNode(kSideNode, false);
    StateManager::ChangeState(State::Enhance(), State::Map());
    ASSERT_TRUE(RunUntil([&] { return map.CurrentNodeIndex == kSideNode; }));
    engine::Loop::RunFrames(5);
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([&] { return map.IsCalm(); }));
    for (const auto& place : map.LoadedChapter()->Nodes)
        if (place->PersistentData->State >= NodeState::Unlocked)
            EXPECT_FALSE(place->GetObject()->Child("UI/Lock")->ActiveInHierarchy())
                << "there is still a padlock on node " << place->PID();
}

}  // namespace
}  // namespace game
