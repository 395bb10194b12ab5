/*
 * Puts a player with a team of three into a story battle and drives the battle frame by frame from
 * a test. A test calls Enter first, because Fight, Ours and Theirs dereference the running battle
 * without a check. It then changes health or blocks, taps columns or ends the move, and waits with
 * RunUntil on one of the yes-or-no helpers.
 */
#pragma once
// A fixture for tests that play story battles, with the content that ships.

#include <array>

#include "battle/results/post_battle_screen.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/tables/battles_data_table.h"
#include "game_test.h"

namespace game {

class StoryBattleTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        player.AddMonster(2, 6);
        player.AddMonster(9, 4);
        player.user->UserTeamData.Teams = {{{0, 1, 2}}};
    }

    static TagTeamCombatSystem& Fight() { return *TagTeamCombatSystem::TypedInstance(); }
    static PlayerTagTeam& Ours() { return *Fight().PlayerTeam; }
    static AITagTeam& Theirs() { return *Fight().OpponentTeam; }
    // A change of state that is still running doesn't count, so a wait on this ends only when the
    // map has been reached.
    static bool IsOnMap() { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }
    static bool IsLost() { return engine::Object::Find("Defeat") != nullptr; }
    // Finding the screen isn't enough, because it can exist while its root is still hidden.
    static bool IsWon() {
        const auto* screen = engine::Object::FindFirst<PostBattleScreen>();
        return screen && screen->Root && screen->Root->ActiveSelf();
    }
    // The null checks come first, so this can be polled before the board or its input exists.
    static bool IsPlayersMove() {
        const auto* board = DropCollectionSystem::TypedInstance();
        return board && board->InputController && board->InputController->IsEnabled() &&
               Fight().TypedCombatFlow->WaitForPlayerCollectionProcess;
    }

    // Enters a battle with this many rounds, and waits for the player's first move.
    void Enter(size_t rounds) {
        StartGame();
        ASSERT_TRUE(RunUntil([] { return !BattlesDataTable::Instance()->Entries.Empty(); }));
        const auto battle = BattlesDataTable::Instance()->Entries.begin()->second;
        // Changes the table's entry itself, so it must happen before EnterBattle. Surplus rounds
        // are cut off and missing ones become copies of the first: two rounds and Enter(3) give
        // first, second, first.
        battle->Rounds.resize(rounds, battle->Rounds.front());
        EnterBattle();
        ASSERT_TRUE(RunUntil(IsPlayersMove));
        engine::Loop::RunFrames(10);
    }
    static void KnockOut(TagTeam& team) {
        for (const auto& combatant : team.Combatants) combatant->SetCurrentHealth(0);
    }
    static unsigned ItemWith(EffectType effect) {
        // The first match wins. Without one the test is marked as failed but runs on with id 0.
        for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentConsumableData>())
            if (item->CombatEffect == effect) return pid;
        ADD_FAILURE() << "no item has this effect";
        return 0;
    }
    // Replaces all blocks on the board. The first row is the top one; board/text_board.h explains the letters.
    static void Lay(const std::vector<std::string>& rows) {
        DropGameBoard& board = *DropCollectionSystem::TypedInstance()->GameBoardInstance;
        for (DropColumnContainer* column : board.Columns) {
            for (GameBoardTile* tile : column->GetOccupiedTiles()) {
                DropBlock* block = tile->OccupyingItem();
                tile->SetOccupyingItem(nullptr);
                block->SetBlockType(BlockType::Inactive);
            }
            // Rows are aligned to the end of the column: if TotalRows is 8, three rows go to
            // indexes 6, 7 and 8.
            for (size_t row = 0; row < rows.size(); ++row) {
                const char letter = rows[row][size_t(column->ColumnIndex)];
                if (letter == '.') continue;
                board.Start(board.InitialBlockSpawn(1));
                DropBlock* block = board.RequestInactiveBlock();
                // A letter's position in the string is the number of its block type, so F is 1 and
                // H is 10. The later dots only fill gaps, and a letter that isn't listed has no
                // valid type.
                block->SetBlockType(BlockType(std::string_view(".FEWLDCR..H").find(letter)));
                (*column)[column->TotalRows - int(rows.size() - row) + 1]->SetOccupyingItem(block);
                block->GetObject()->SetLocalPosition({});
            }
        }
        engine::Loop::Step();
    }
    static void TapColumn(int column) {
        DropCollectionSystem::TypedInstance()->GameBoardInstance->Columns[size_t(column)]->InvokeTappedEvent();
        engine::Loop::RunFrames(30);
    }
    // Three taps make up one move, with 30 frames after each.
    static void Move(const std::array<int, 3>& columns) { std::ranges::for_each(columns, &TapColumn); }
    // Ends the player's move without moving any block, as a special does.
    static void EndMove() { Fight().ForceProcess(); }
};

}  // namespace game
