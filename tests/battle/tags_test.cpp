// Tagging teammates in story battles, also when a defeated creature has to be replaced.

#include <set>

#include "battle/story_battle_test.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"

namespace game {
namespace {

class TagsTest : public StoryBattleTest {};

// The request for a replacement must stay until a teammate who can still fight is chosen; neither
// the fallen creature nor a special may close it.
TEST_F(TagsTest, DefeatedCreatureMustBeReplaced) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
    const engine::Ref<CombatantBase> fallen = Ours().CurrentCombatant;
    fallen->SetCurrentHealth(0);
    EndMove();
    const engine::Ref<engine::Object> request = Ours().FullScreenTagTabObject;
    ASSERT_TRUE(RunUntil([&] { return request->ActiveSelf(); }));
    // Choosing the fallen creature itself must change nothing, even after 100 frames.
    Ours().TagMember(fallen, false);
    engine::Loop::RunFrames(100);
    EXPECT_TRUE(request->ActiveSelf());
    Fight().SpecialActivated();  // ignored, because it isn't the player's turn
    engine::Loop::RunFrames(100);
    // The ignored special must not have locked the tabs, or the player could no longer answer the
    // request.
    EXPECT_TRUE(Ours().Combatants[1]->TagTab->Button->Interactable());
    Ours().TagMember(1, false);
    EXPECT_TRUE(RunUntil([&] { return IsPlayersMove() && !request->ActiveSelf(); }));
}

TEST_F(TagsTest, CreatureDefeatedBeforeItsMoveIsReplacedFirst) {
    Enter(1);
    Ours().CurrentCombatant->SetCurrentHealth(0);
    // No frame has run since the health was set, so the request has to open at once, without
    // waiting for the end of the move.
    EXPECT_TRUE(Ours().FullScreenTagTabObject->ActiveSelf());
    Ours().TagMember(1, false);
    EXPECT_TRUE(RunUntil([] { return IsPlayersMove() && !Ours().FullScreenTagTabObject->ActiveSelf(); }));
}

TEST_F(TagsTest, HeldBlockGoesBackBeforeADefeatedCreatureIsReplaced) {
    Enter(1);
    // The first tap picks up a block, which is still held when the creature falls.
    TapColumn(0);
    Ours().CurrentCombatant->SetCurrentHealth(0);
    Press("LeftTabButton0");
    EXPECT_TRUE(RunUntil([] { return IsPlayersMove() && !Ours().CurrentCombatant->IsKnockedOut(); }));
}

TEST_F(TagsTest, CreatureDefeatedWhileItIsTaggedOutNeedsNoReplacement) {
    Enter(1);
    // Keeps hold of the creature that leaves, because CurrentCombatant will name another one after
    // the tag.
    const engine::Ref<CombatantBase> front = Ours().CurrentCombatant;
    Ours().TagMember(1, false);
    // The tag has already begun, so a replacement is on its way. The banner shows immediately but
    // must be gone once the switch is over.
    front->SetCurrentHealth(0);
    EXPECT_TRUE(Ours().KOBanner->Showing);
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching(); }));
    EXPECT_NE(Ours().CurrentCombatant, front);
    EXPECT_FALSE(Ours().KOBanner->Showing);
}

// Otherwise two creatures would share a tab, and one of them couldn't be tagged in any more.
TEST_F(TagsTest, SecondTagIsIgnoredDuringATag) {
    Enter(1);
    Ours().TagMember(1, false);
    // Tagging is allowed again while the first switch still runs, so only that running switch can
    // be the reason to turn down the second tag.
    Ours().EnableTagging(true);  // the next turn begins
    Ours().TagMember(2, false);
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching(); }));
    // A set keeps equal pointers once, so three creatures with a tab each give 3, and two that
    // share one would give 2.
    std::set<const CombatTagTab*> tabs;
    for (const auto& combatant : Ours().Combatants) tabs.insert(combatant->TagTab.Get());
    EXPECT_EQ(tabs.size(), 3u);
    EXPECT_EQ(Ours().CurrentCombatant, Ours().Combatants[1]);
}

TEST_F(TagsTest, AllTagTabsAreHiddenAndShownTogether) {
    Enter(1);
    // The state alone isn't enough: the animation must be idle too, so that hiding has finished
    // before showing begins.
    const auto are_all = [](TagTabState state) {
        return std::ranges::all_of(Ours().Combatants, [&](const auto& combatant) {
            return combatant->TagTab->CurrentState == state && combatant->TagTab->AnimState == TagTabState::Idle;
        });
    };
    Fight().TypedCombatFlow->HideAllTagTabs();
    EXPECT_TRUE(RunUntil([&] { return are_all(TagTabState::Out); }));
    Fight().TypedCombatFlow->ShowAllTagTabs();
    EXPECT_TRUE(RunUntil([&] { return are_all(TagTabState::In); }));
}

TEST_F(TagsTest, TagWhileBlocksFallAllowsNoSecondMove) {
    Enter(1);
    const DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    ASSERT_TRUE(RunUntil([&] { return board.IsAtRest(); }));
    // Taps directly instead of through Move, whose 30 frames after each tap would give the blocks
    // time to settle before the tag.
    for (const int column : {0, 1, 2}) board.GameBoardInstance->Columns[size_t(column)]->InvokeTappedEvent();
    ASSERT_TRUE(RunUntil([&] { return !board.IsMoveAwaited(); }));
    Ours().TagMember(1, false);
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching(); }));
    // The finished tag must not hand the move back. If the board already awaited the next move,
    // enabled input would be right and the check below would prove nothing.
    ASSERT_FALSE(board.IsMoveAwaited());
    EXPECT_FALSE(board.InputController->IsEnabled());
}

}  // namespace
}  // namespace game
