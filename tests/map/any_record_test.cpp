// However old or odd a player's record is, the player can still go on and win every node of the map.

#include <random>

#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "game_test.h"
#include "map/map_manager.h"

namespace game {
namespace {

class AnyRecord : public GameTest {
protected:
    UserData& user() { return *DataLayer::Instance()->UserGameData; }

    // Derives the state of all nodes from the current record.
    void ReadMap() {
        chapters.Clear();
        for (const auto& [pid, row] : ChaptersDataTable::Instance()->Data)
            (chapters[pid] = std::make_shared<ChapterMetaData>())->Initialise(pid);
    }
    NodeMetaData* Find(int node) {
        for (const auto& [pid, chapter] : chapters)
            if (NodeMetaData* found = chapter->FindNode(node)) return found;
        return nullptr;
    }
    void Win(const NodeMetaData& node) {
        const bool is_main = ExtensionMethods::IsMainNode(node.NodeData->NodeType);
        user().SetBattleProgressBit(node.NodeData->BattlePID, user().CurrentBattleTier(), is_main, MedalQuality::Gold);
    }

    engine::OrderedMap<int, std::shared_ptr<ChapterMetaData>> chapters;
};

TEST_F(AnyRecord, AllowsThePlayerToWinEveryNode) {
    StartGame();
    std::mt19937 chance(7);
    const auto any = [&](int from, int to) { return std::uniform_int_distribution(from, to)(chance); };
    for (int record = 0; record < 60; ++record) {
        UserData& player = *(DataLayer::Instance()->UserGameData = std::make_shared<UserData>());
        player.CurrentBattleTierID = std::array{0, 0, 1, 2, 3, -1, 77}[size_t(any(0, 6))];
        player.CurrentChapterIndex = any(-3, 12);
        // Some players have won everything up to a point, some have left out battles, and a few have also won a battle
        // that the game doesn't have.
        const int reached = any(-1, 84), holes = any(0, 3);
        for (TierProgressArray* progress :
             {&player.BattleProgressT1, &player.BattleProgressT2, &player.BattleProgressT3})
            for (int battle = 0; battle <= reached; ++battle)
                if (any(0, 9) >= holes) progress->SetBattleMedal(battle, MedalQuality(any(1, 4)));
        if (any(0, 5) == 0) player.BattleProgressT1.SetBattleMedal(any(90, 500), MedalQuality::Bronze);
        for (int battle = 0; battle < 18; ++battle)
            if (any(0, 2) == 0) player.SidePathProgressT1.SetBattleMedal(battle, MedalQuality::Silver);
        player.InferMedalCounts();
        SCOPED_TRACE("record " + std::to_string(record) + ", difficulty " +
                     std::to_string(*player.CurrentBattleTierID) + ", won up to " + std::to_string(reached));

        // The player wins every open battle, until none is left.
        for (bool more = true; more;) {
            ReadMap();
            more = false;
            for (const auto& [pid, chapter] : chapters)
                for (const auto& [node, state] : chapter->PersistentNodeData)
                    if (state->State == NodeState::Unlocked) Win(*state), more = true;
        }
        for (const auto& [pid, chapter] : chapters)
            for (const auto& [node, state] : chapter->PersistentNodeData)
                EXPECT_GE(state->State, NodeState::Passed) << "the player can't win node " << node;
    }
}

}  // namespace
}  // namespace game
