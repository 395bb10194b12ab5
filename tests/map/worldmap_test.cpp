// The world map shows how far the player has come, and leads to the places on the map.

#include <map>

#include "engine/draw/painting.h"
#include "engine/ui/canvas.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "map/chapter_map.h"
#include "map/hud/difficulties_panel.h"
#include "map/map_manager.h"
#include "map/worldmap/world_map_chapter.h"
#include "map/worldmap/world_map_layout.h"
#include "map/worldmap/world_map_view.h"

namespace game {
namespace {

class WorldMapTest : public GameTest {
protected:
    // Wins the battles 0 to battle - 1, with medal qualities that cycle through 1, 2 and 3, and
    // then opens the world map. The record is filled before StartGame so that the game starts with
    // it.
    void ComeTo(int battle) {
        for (int won = 0; won < battle; ++won)
            player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality(1 + won % 3));
        player.user->ccb = battle;
        StartGame();
        Open<State::WorldMap>();
        RunUntilCalm();
    }
    // Parts are numbered from 1 but stored from 0, so Part(2, 1) is the first part of chapter 2.
    // The chapter has to be loaded, because the result of Find is dereferenced unchecked.
    static WorldMapSubsection& Part(int chapter, int number) {
        return *(*WorldMapView::Instance()->LoadedChapters.Find(chapter))->ChapterSubsections[size_t(number) - 1];
    }
    // Returns the lit share of the part's main line, from 0 for untouched to 1 for complete: the
    // lengths lit at each mark, added up and divided by the total.
    static float Reached(const WorldMapSubsection& part) {
        float lit = 0;
        for (const auto& mark : part.MainProgressLine->LineNodes) lit += mark->CurrentLength;
        return lit / part.MainProgressLine->LineTotalDistance;
    }
};

TEST_F(WorldMapTest, OpensWhereThePlayerIs) {
    ComeTo(16);  // the second node of the hills
    TakePicture("world_map");
    const WorldMapView& view = *WorldMapView::Instance();
    EXPECT_EQ(view.CurrentStreamerIndex, 2);
    WorldMapSubsection& here = Part(2, 1);
    EXPECT_TRUE(here.IsLatestSubsection);
    EXPECT_TRUE(here.PlayerToken);
    EXPECT_GT(Reached(here), 0);
    EXPECT_LT(Reached(here), 1);
    // A sum of many lengths may miss 1 by a rounding error, hence the tolerance. A part with
    // nothing lit gives exactly 0.
    EXPECT_NEAR(Reached(Part(1, 2)), 1, 1e-4f) << "the previous part should be complete";
    EXPECT_EQ(Reached(Part(2, 2)), 0) << "the next part isn't reached yet";
    EXPECT_FALSE(Part(2, 2).MainProgressLine->LineNodes[0]->NodeForeground->ActiveSelf());
    const auto corners = [](const engine::Component& shown) {
        return shown.Get<engine::RectTransform>()->WorldCorners();
    };
    // The lower edge of the name, at corner 0, has to lie above the upper edge of the
    // difficulties, at corner 2.
    EXPECT_GT(corners(*Part(1, 2).TitleAnimator)[0].y, corners(*view.DifficultySelect)[2].y)
        << "the difficulties cover the name of the previous part";

    // Each chapter starts where the previous one ends: the offset of chapter 2 is that of chapter
    // 1 plus the height of chapter 1. A wrong sum would show as a gap or an overlap.
    for (size_t i = 1; i < view.ChapterOffsets.size(); ++i)
        EXPECT_EQ(view.ChapterOffsets[i], view.ChapterOffsets[i - 1] + view.ChapterData[i - 1]->WorldMapPrefabHeight);
}

TEST_F(WorldMapTest, ATapOnAStretchOpensTheMapThere) {
    ComeTo(16);
    // The player is in chapter 2, so arriving in chapter 1 proves that the tapped stretch decides
    // the place and not the player's progress.
    Part(1, 1).NavSegments[0]->OnClick();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(MapManager::Instance()->LoadedChapter()->ChapterData()->PID, 1);
}

TEST_F(WorldMapTest, TheLastStretchOfAPartIncludesItsLastNode) {
    ComeTo(2);
    // With battles 0 and 1 won, the player stands at node 2, the last of this part. It has to
    // belong to the stretch that ends there, as no further stretch follows.
    EXPECT_TRUE(Part(0, 1).NavSegments.back()->IsCurrentSegment);
    Part(0, 1).NavSegments.back()->OnClick();
    EXPECT_TRUE(
        RunUntil([] { return StateManager::IsState<State::Map>() && MapManager::Instance()->CurrentNodeIndex == 2; }));
}

TEST_F(WorldMapTest, ABattleWithoutMedalsDoesntAddToTheMedalCount) {
    player.user->SetBattleProgressBit(1, BattleTier::Normal, true, MedalQuality::CompletedStarless);
    ComeTo(2);
    // Only the count before the slash is compared, so the test doesn't depend on how many medals
    // the part offers.
    EXPECT_TRUE(Part(0, 1).MedalProgress->Content().starts_with("1/")) << Part(0, 1).MedalProgress->Content();
}

TEST_F(WorldMapTest, SideNodesShowTheirState) {
    // Battles 0 to 28 give 29 bronze medals, which are too few for the 40 that node 1005 requires.
    for (int won = 0; won < 29; ++won)
        player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
    player.user->SetBattleProgressBit(1003, BattleTier::Normal, false, MedalQuality::CompletedStarless);
    player.user->ccb = 28;
    StartGame();
    Open<State::WorldMap>();
    RunUntilCalm();
    std::map<int, WorldMapSideNode::SideNodeState> states;
    // The states are collected by node, and at() throws for a missing one, so a side node that
    // wasn't created fails the test too.
    for (const auto* place : engine::Object::FindAll<WorldMapSideNode>(true)) states[place->SideNodeID] = place->State;
    EXPECT_EQ(states.at(1003), WorldMapSideNode::SideNodeState::Complete);
    EXPECT_EQ(states.at(1004), WorldMapSideNode::SideNodeState::Unlocked);
    EXPECT_EQ(states.at(1005), WorldMapSideNode::SideNodeState::Locked) << "this node requires 40 medals";
}

TEST_F(WorldMapTest, AnotherDifficultyScrollsToThePlayersPlaceThere) {
    player.user->lvl = 20;
    ComeTo(80);
    const WorldMapView& view = *WorldMapView::Instance();
    ASSERT_EQ(view.CurrentStreamerIndex, 6);
    // Joins the names of all tabs that show their selected sprite. If the old tab stayed lit next
    // to the new one, the result would hold two names and the comparison would fail.
    const auto highlighted = [&] {
        std::string tabs;
        for (const auto& tab : view.DifficultySelect->Difficulties)
            if (tab->BG->Sprite() == tab->SelectedSprite) tabs += tab->GetObject()->Name();
        return tabs;
    };
    EXPECT_EQ(highlighted(), "Normal");
    Press("Hard");
    EXPECT_EQ(highlighted(), "Hard");
    // Chapter 0 may not be loaded yet, and Part dereferences it, so Find has to come first in this
    // condition.
    EXPECT_TRUE(RunUntil([&] { return view.LoadedChapters.Find(0) && Part(0, 1).PlayerToken; }));
    EXPECT_EQ(view.CurrentStreamerIndex, 0);
    RunUntilCalm();
    TakePicture("world_map_late");

    // Goes through a real tap at the pin instead of calling a handler, since the question is which
    // of the things lying there receives it.
    ASSERT_TRUE(engine::Finger::Tap(Part(0, 1).PlayerToken->GetObject()->Child("Pin")));
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(MapManager::Instance()->CurrentNodeIndex, 0)
        << "a tap on the player's figure should lead to their node, not to the next stretch";
}

TEST_F(WorldMapTest, ALockedSideNodeSaysWhatItRequires) {
    ComeTo(51);
    const WorldMapSideNode& place = *Part(4, 2).SideNodes[0];
    ASSERT_EQ(place.State, WorldMapSideNode::SideNodeState::Locked);
    // The opacity is the product of the group's alpha and the pose's. It is 0 as soon as one of
    // them hides the sign, and 1 only when both show it fully.
    const auto shown = [&] {
        const engine::Object& sign = *place.Popup->GetObject();
        return sign.Get<engine::CanvasGroup>()->Alpha() * sign.PoseAlpha();
    };
    EXPECT_EQ(shown(), 0);
    ASSERT_TRUE(engine::Finger::Tap(place.Locked));
    ASSERT_TRUE(RunUntil([&] { return shown() == 1; }));
    std::string words;
    // Joins all texts of the sign, so a leftover or additional text would fail the comparison as
    // well.
    for (const auto* text : place.Popup->GetObject()->GetAllInChildren<engine::Text>()) words += text->Content();
    EXPECT_EQ(words, "Battle 54 first");
    engine::Loop::RunFrames(20);
    TakePicture("world_map_needs");

    // Even a short scroll of 60 units has to make the sign disappear.
    WorldMapView::Instance()->ScrollContent->SetAnchoredPosition(
        WorldMapView::Instance()->ScrollContent->AnchoredPosition() - engine::Vec2{0, 60});
    EXPECT_TRUE(RunUntil([&] { return shown() == 0; }));
}

TEST_F(WorldMapTest, ChaptersAreLoadedAndUnloadedDuringScrolling) {
    ComeTo(2);
    WorldMapView& view = *WorldMapView::Instance();
    EXPECT_FALSE(view.LoadedChapters.Find(4));
    // Scrolls by 60 units per frame, so that the view can load and unload on the way. The limit of
    // 400 steps, or 24000 units, ends the loop if chapter 6 is never reached.
    for (int step = 0; step < 400 && view.CurrentStreamerIndex < 6; ++step) {
        view.ScrollContent->SetAnchoredPosition(view.ScrollContent->AnchoredPosition() - engine::Vec2{0, 60});
        engine::Loop::Step();
    }
    // The index can change before loading and unloading are finished, so both are awaited.
    ASSERT_TRUE(RunUntil([&] { return view.LoadedChapters.Find(6) && !view.LoadedChapters.Find(1); }));
    EXPECT_EQ(Part(6, 1).SideNodes[0]->State, WorldMapSideNode::SideNodeState::Undiscovered);
}

TEST(WorldMapLandTest, NeighbouringPartsMeetWithoutASeam) {
    const auto paint = [](int part) {
        const engine::PaintedPicture& land = *engine::FindPainted("world");
        engine::Painting painting(land.width, land.height);
        land.paint(painting, std::to_string(part));
        return painting.Finished();
    };
    const engine::Bitmap lower = paint(3), upper = paint(4);  // they belong to different chapters
    // A picture is taller than the part it stands for, and the surplus is the strip that it shares
    // with its neighbour.
    const int shared_rows = lower.height - int(WorldMapLayout::kPartHeight);
    ASSERT_GT(shared_rows, 0);
    int different = 0;
    for (int y = 0; y < shared_rows; ++y)
        for (int x = 0; x < lower.width; ++x) {
            // The first rows of the lower part lie on the last rows of the upper one. With 40
            // shared rows and a height of 1000, row 0 below would meet row 960 above.
            const engine::Color below = lower.At(x, y), above = upper.At(x, upper.height - shared_rows + y);
            // The comparison adds 1 for a pixel whose three channels together differ by more than
            // 0.1. Fewer than one in a hundred such pixels are tolerated.
            different += std::abs(below.r - above.r) + std::abs(below.g - above.g) + std::abs(below.b - above.b) > 0.1f;
        }
    EXPECT_LT(different, shared_rows * lower.width / 100);
}

TEST(WorldMapLandTest, NamesAndSideNodesStandBesideTheWay) {
    using namespace WorldMapLayout;
    for (int part = 1; part <= 20; ++part) {
        const engine::Vec2 name = NameOf(part);
        // Samples the way every 10 units over the height of the name, because it winds and could
        // touch the name at any height. It must keep 20 units away from the name's side.
        for (float y = name.y - kNameSize.y / 2; y <= name.y + kNameSize.y / 2; y += 10)
            EXPECT_GT(std::abs(WayAt(y) - name.x), kNameSize.x / 2 + 20) << "the name of part " << part;
        for (int i = 0; i < kSideNodes; ++i) {
            const engine::Vec2 node = SideNodeOf(part, i);
            // Points of the way beyond 200 units up or down can't be closer than 75, so this range
            // is enough.
            for (float y = node.y - 200; y <= node.y + 200; y += 10)
                EXPECT_GT(Distance(node, {WayAt(y), y}), 75) << "side node " << i << " of part " << part;
            // Two boxes overlap only if they do so in both directions, so enough distance in one
            // of them will do.
            EXPECT_TRUE(std::abs(node.x - name.x) > kNameSize.x / 2 + 55 || std::abs(node.y - name.y) > 119)
                << "side node " << i << " covers the name of part " << part;
        }
    }
}

}  // namespace
}  // namespace game
