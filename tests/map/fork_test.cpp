// At a branch of the main path, a swipe must lead to the side path that begins there.

#include "game_test.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "map/path/directional_path_selector.h"
#include "map/path/path_manager.h"
#include "map/path/scrollable_path_controller.h"
#include "navigation/screen_transition.h"

namespace game {
namespace {

class ForkTest : public GameTest {};

TEST_F(ForkTest, EachBranchLeadsToTheSidePathThatBeginsThere) {
    // The medal qualities cycle through 1, 2 and 3. With 84 victories recorded before the start,
    // the test can travel to each chapter in turn.
    for (int won = 0; won < 84; ++won) player.user->BattleProgressT1.SetBattleMedal(won, MedalQuality(1 + won % 3));
    player.user->InferMedalCounts();
    StartGame();
    MapManager& map = *MapManager::Instance();
    const auto& chapters = map.PersistentChapterData;
    for (size_t i = 0; i < chapters.Size(); ++i) {
        const auto& [pid, data] = chapters.At(i);
        SCOPED_TRACE("chapter " + std::to_string(pid));
        // Goes to the fifth node, or to the last one if the chapter has fewer than five.
        map.TravelToNode(data->PersistentNodeData.At(std::min<size_t>(data->PersistentNodeData.Size() - 1, 4)).first);
        // The previous chapter can still be loaded at first, so the PID has to match as well.
        ASSERT_TRUE(RunUntil([&, pid = pid] {
            return map.LoadedChapter() && map.Initialised && map.LoadedChapter()->ChapterData()->PID == pid;
        }));
        ASSERT_TRUE(RunUntil([] { return !ScreenTransition::Instance()->IsTransitionActive(); }));
        auto* road = dynamic_cast<ScrollablePathController*>(PathManager::Instance()->GetPathController(0));
        ASSERT_TRUE(road);
        // Index 0 is the main path and stays in place; the others are reversed. The old links are
        // cleared first, so that Initialise() has to find each side path again and can't pass with
        // leftovers.
        if (i % 2 == 1) {  // the scene may list the side paths in any order
            auto& paths = PathManager::Instance()->PathControllers;
            std::reverse(paths.begin() + 1, paths.end());
            for (const auto& fork : road->BranchSelectors) fork->BranchSpline = nullptr;
            road->BranchSelectors.clear();
            road->Initialise();
        }
        // Counts from index 1 until there is no further controller.
        int side_paths = 0;
        while (PathManager::Instance()->GetPathController(side_paths + 1)) ++side_paths;
        EXPECT_EQ(int(road->BranchSelectors.size()), side_paths);
        for (const auto& fork : road->BranchSelectors) {
            // Reports the missing link and goes on, so the other branches are still checked.
            if (!fork->BranchSpline) {
                ADD_FAILURE() << "the branch has no side path";
                continue;
            }
            const engine::Vec3 here = fork->GetObject()->Position(), start = fork->BranchSpline->AtFraction(0);
            EXPECT_LT(Length(here - start), 2) << here.x << "," << here.z << " leads to " << start.x << "," << start.z;
        }
    }
}

}  // namespace
}  // namespace game
