// The notice board as the player uses it, with the real server and the shipped content.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "devtools/console/debug_console.h"
#include "engine/base/contains.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "loot/reward_rollables.h"
#include "loot/rollable_managers.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/view/monster_collection_item.h"
#include "monsters/view/monster_info_panel.h"
#include "teams/drafts/draft_rules.h"
#include "teams/drafts/drafts_view.h"
#include "teams/drafts/farewell.h"
#include "teams/drafts/letter.h"
#include "teams/team_building_system_select.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

using engine::DateTime;
using engine::Object;

// Plays on the real board with a small, known set of creatures. Helpers that contain ASSERT_TRUE
// only leave themselves when it fails, and the test goes on after them.
class NoticeBoardTest : public GameTest {
protected:
    static constexpr unsigned kAshpullet = 3, kScorchwick = 4, kMerrowdeep = 12;

    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        // The experienced player's own creatures are dropped, so that the ids count up from 0 and
        // the tests can name creatures by number. Further creatures must be added before
        // StartGame(), which takes over the player.
        player.monsters = {};
        for (int i = 0; i < 5; ++i) player.AddMonster(kAshpullet);
        player.AddMonster(kScorchwick, 3);
    }
    // Opens the board on a Monday, when the notice "oven" is up.
    void OpenBoard() {
        StartGame();
        // The date is set before the board opens, because the notices depend on the day.
        AdvanceTo(DateTime::From(2027, 1, 4, 12));
        ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
        Open<State::TeamBuildingDrafts>();
        RunUntilCalm();
    }
    // Waits first, since a tool tip that is still about to appear couldn't be closed yet.
    static void CloseToolTip() {
        RunUntilCalm();
        ToolTipManager::Instance()->CloseIfShowing();
        RunUntilCalm();
    }
    static TeamBuildingSystemSelect& Letter() { return *TeamBuildingSystemSelect::Instance(); }
    // Finds a notice by its tracking id: "oven" stands for "oven_name". It throws if the notice
    // isn't on the board, which some tests use to check that a notice is gone.
    static DraftPanel& Draft(const std::string& name) {
        for (const auto& panel : TeamBuildingSystemDrafts::Instance()->ContentComponent->Drafts)
            if (panel->DraftContent->TrackingID == name + "_name") return *panel;
        throw std::runtime_error("no notice " + name);
    }
    // An object that exists but is hidden, itself or through a parent, doesn't count as seen.
    static bool IsSeen(std::string_view name) {
        const Object* found = Object::Find(name);
        return found && found->ActiveInHierarchy();
    }
    static void Tap(int id) { Press("Monster" + std::to_string(id) + "Button"); }
    // Empty places hold null, so the size of the list would count them too.
    static int Chosen() {
        return int(
            std::ranges::count_if(Letter().SelectedMonsters, [](const auto& monster) { return monster != nullptr; }));
    }
    // Opens the chests with the reward, until the player is back at the board.
    static void OpenChests() {
        // The condition also acts: each time it is asked, it taps whichever button is visible, and
        // then checks whether the board is back. It only ends at the board, so it doesn't suit
        // rewards that lead to another screen.
        ASSERT_TRUE(RunUntil([] {
            for (const char* next : {"OpenChestButton", "SkipChestButton"})
                if (IsSeen(next)) engine::Finger::Tap(next);
            return IsAt(State::TeamBuildingDrafts());
        }));
    }
    // The new state can already be current while the transition still runs, so both are checked.
    static bool IsAt(State::Type screen) {
        return StateManager::CurrentState() == screen && !StateManager::IsChangingState();
    }
    void OpenLetter(const std::string& draft) {
        Draft(draft).OpenLetter();
        ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));
        RunUntilCalm();
    }
    // Chooses the first creatures that fit, beside those that are already chosen. Returns false if nobody fits.
    static bool ChooseTeam(int place = 0) {
        // Tries the places one after the other and goes back when a choice leads nowhere. Once all
        // places are filled, the letter itself decides whether the team is valid. With two places,
        // each partner is tried for the first creature before the first place gets its next
        // candidate.
        if (place == int(Letter().SelectedMonsters.size())) return Letter().IsTeamValid();
        // A place that is already filled is left as it is, also when the search goes back.
        if (Letter().GetMonsterData(place)) return ChooseTeam(place + 1);
        // A copy, so that the loop doesn't depend on the letter's own list while the choice
        // changes.
        const auto ready = Letter().ReadyMonsters;
        for (const auto& monster : ready) {
            // Placing a creature that already has a place would swap the two places instead of
            // adding somebody.
            if (Letter().GetMonsterIndex(monster->MUID) >= 0) continue;
            Letter().SetMonster(monster->MUID, place);
            if (ChooseTeam(place + 1)) return true;
        }
        // -1 empties the place again, so that the caller tries its next candidate with this place
        // free.
        Letter().SetMonster(-1, place);
        return false;
    }
    // Writes the lock straight into the record, and the letter isn't told. A test that needs the
    // letter to notice calls OnLockChanged() itself.
    static void Lock(int id) { MonsterCollection::Instance()->GetMonsterData(id)->InitData->IsLocked = true; }
};

TEST_F(NoticeBoardTest, SentCreaturesLeaveForGoodAndThePlayerIsRewarded) {
    OpenBoard();
    TakePicture("notice_board");
    DraftView& board = *TeamBuildingSystemDrafts::Instance()->ContentComponent;
    EXPECT_EQ(Draft("oven").Banner->Sprite(), Draft("oven").Normal);
    EXPECT_EQ(Draft("counting_down").Banner->Sprite(), Draft("counting_down").Timed)
        << "this notice is only up for some days";
    // Scrolls to the bottom, as 1 is the top. The position must not survive the visit to the map.
    board.DraftScroll->SetNormalizedPosition({0, 0});
    Open<State::Map>();
    Open<State::TeamBuildingDrafts>();
    EXPECT_FLOAT_EQ(board.DraftScroll->NormalizedPosition().y, 1) << "the board must open at its top";
    OpenLetter("oven");
    TakePicture("notice_letter");
    EXPECT_FALSE(IsSeen("Now"));
    EXPECT_FALSE(IsSeen("Cross")) << "a cross would say that fire creatures aren't wanted";
    Press("Choose");
    RunUntilCalm();

    // A tap chooses a creature, and another tap removes it.
    const auto ready = Letter().ReadyMonsters;
    // Two creatures fill the letter, and a third one is needed to tap when it is full.
    ASSERT_GE(ready.size(), 3u);
    Tap(ready[0]->MUID);
    Tap(ready[0]->MUID);
    RunUntilCalm();
    EXPECT_EQ(Chosen(), 0);
    // Now the two quick taps count as one double tap. The time is set back to 0 afterwards, so
    // that later taps count singly again.
    engine::Input::double_tap_time = 0.4;
    Tap(ready[1]->MUID);
    Tap(ready[1]->MUID);
    engine::Input::double_tap_time = 0;
    EXPECT_EQ(Chosen(), 1) << "a double tap chooses the creature, and must not remove it again";
    Tap(ready[0]->MUID);
    // Both places are taken by now, so this tap must not add anybody or push out ready[0], which
    // is expected to be sent below.
    Tap(ready[2]->MUID);
    CloseToolTip();
    EXPECT_EQ(Chosen(), 2);
    TakePicture("notice_choice");
    Press("Agree");
    RunUntilCalm();
    EXPECT_EQ(TextOf("Who"), LocaliseForm("LOC_DRAFT_THEY_GO", 2));
    // Both values are read before the answer is sent, and compared after the reply.
    const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency,
              monsters = UtilityMethods::User()->monster_count;
    Press("Now");
    Letter().Submit(DonationOption::NoRunes);  // a second request before the reply must be ignored
    // The count drops by exactly the two creatures of the first request.
    ASSERT_TRUE(RunUntil([&] { return UtilityMethods::User()->monster_count == monsters - 2; }));
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, gems + 15);
    EXPECT_FALSE(MonsterCollection::Instance()->MonsterInCollection(ready[0]->MUID));
    OpenChests();
    RunUntilCalm();
    TakePicture("notice_taken");
    EXPECT_TRUE(Draft("oven").CompletedOverlay->ActiveSelf());
    // The board must show the finished notice without loading everything again.
    EXPECT_FALSE(TeamBuildingSystemDrafts::Instance()->NeedsRefresh());
}

TEST_F(NoticeBoardTest, TeamMembersAndLockedCreaturesAreNotOffered) {
    OpenBoard();
    const std::vector<int> kept = {0, 1, 2, 3};  // the first one is in the player's team
    // Each of the kept creatures has a different reason to stay: the player's first team, another
    // place in the teams, the PvP team, and a lock. Two of the six remain free, so the list below
    // can't be empty.
    UtilityMethods::User()->UserTeamData.AddTeamMember(kept[1], 1, 1, false);
    DataLayer::Instance()->PvPData->PvPTeamData.AddTeamMember(kept[2], 0, 0, false);
    Lock(kept[3]);
    OpenLetter("oven");
    EXPECT_FALSE(Letter().ReadyMonsters.empty());
    for (const auto& monster : Letter().ReadyMonsters) EXPECT_FALSE(engine::Contains(kept, *monster->MUID));
}

TEST_F(NoticeBoardTest, CreatureThatIsLockedAfterTheChoiceIsNotSent) {
    OpenBoard();
    OpenLetter("oven");
    ASSERT_TRUE(ChooseTeam());
    RunUntilCalm();
    ASSERT_TRUE(Letter().IsTeamValid());
    // The letter has already accepted the team, so the lock has to be noticed when the answer is
    // submitted.
    Lock(Letter().SelectedMonsters[0]->MUID);
    Letter().Submit(DonationOption::NoRunes);
    RunUntilCalm();
    // Only the locked creature loses its place. The other one stays chosen, and the letter stays
    // open.
    EXPECT_EQ(Chosen(), 1);
    EXPECT_TRUE(IsAt(State::TeamBuildingSelect()));
}

TEST_F(NoticeBoardTest, LockedCreatureCanBeUnlockedAndChosen) {
    constexpr int kLockedMonster = 3;
    OpenBoard();
    Lock(kLockedMonster);
    OpenLetter("oven");
    Press("Choose");
    RunUntilCalm();
    // A tap on a locked creature doesn't choose it, but leads to its details, where it can be
    // unlocked.
    Tap(kLockedMonster);
    RunUntilCalm();
    Press("Info");
    RunUntilCalm();
    Press("Lock");  // in the creature's details
    GlobalMonsterInfo::Panel()->Hide();
    RunUntilCalm();
    Tap(kLockedMonster);
    RunUntilCalm();
    // The index is the creature's place in the letter, and is negative if it has none.
    EXPECT_GE(Letter().GetMonsterIndex(kLockedMonster), 0);

    // Takes the creature out again, so that the second way of unlocking starts from the same
    // point.
    Tap(kLockedMonster);
    Lock(kLockedMonster);
    // Needed because Lock() only changes the record.
    Letter().OnLockChanged();
    RunUntilCalm();
    Tap(kLockedMonster);
    RunUntilCalm();
    TakePicture("notice_locked");
    // The second way: unlocking beside the choice, without opening the details.
    Press("Unlock");
    RunUntilCalm();
    Tap(kLockedMonster);
    RunUntilCalm();
    EXPECT_GE(Letter().GetMonsterIndex(kLockedMonster), 0);
}

TEST_F(NoticeBoardTest, CreaturesCanBeDraggedIntoTheLetter) {
    OpenBoard();
    OpenLetter("oven");
    Press("Choose");
    RunUntilCalm();
    const auto first = Letter().ReadyMonsters[0], second = Letter().ReadyMonsters[1];
    // Drags from the middle of one object to the middle of another. The finger takes the way as an
    // offset, hence the difference of both points.
    const auto carry = [](const std::string& from, const std::string& to) {
        const auto middle = [](const std::string& name) {
            const auto* rect = engine::RectTransform::Of(Object::Find(name));
            return rect ? rect->ScreenPoint(rect->Area().Center()) : engine::Vec2();
        };
        EXPECT_TRUE(engine::Finger::Drag(from, middle(to) - middle(from), 12)) << from;
        RunUntilCalm();
    };
    using Team = TeamBuildingSystemSelect::Monsters;
    carry("Monster" + std::to_string(*first->MUID) + "Button", "TeamPanelButton2");
    // The buttons count from 1 and the places from 0, so "TeamPanelButton2" fills the second place
    // and leaves the first one empty.
    EXPECT_EQ(Letter().SelectedMonsters, (Team{nullptr, first}));
    carry("Monster" + std::to_string(*second->MUID) + "Button", "TeamPanelButton1");
    // The letter holds {second, first} at this point. Dragging one member onto the other swaps
    // them.
    carry("TeamPanelButton1", "TeamPanelButton2");
    EXPECT_EQ(Letter().SelectedMonsters, (Team{first, second}));
    TakePicture("notice_carried");
    EXPECT_FALSE(IsSeen("Comparison"));
    Press("TeamPanelButton1");  // a tap removes the creature again
    EXPECT_EQ(Letter().SelectedMonsters, (Team{nullptr, second}));
    Press("Back");
    EXPECT_TRUE(IsAt(State::TeamBuildingSelect())) << "'Back' only leads from the choice to the letter";
}

TEST_F(NoticeBoardTest, NoticeWithThreeTasksIsAnsweredTaskByTask) {
    OpenBoard();
    for (size_t task = 0; task < 3; ++task) {
        OpenLetter("archive");  // opens at a task that is still open
        // One task is completed in each round, so the count is 0, 1 and 2 when the letter opens.
        EXPECT_EQ(Letter().PlayerDraft()->CompletedPIDS->size(), task);
        EXPECT_EQ(Letter().IsLastTask(), task == 2);
        if (task == 2) {
            // Remembered because going back changes the current task, and the last round still has
            // to answer this one.
            const auto* open = Letter().CurrentChallenge;
            Letter().GoToPreviousChallenge();
            RunUntilCalm();
            TakePicture("notice_filled");
            EXPECT_TRUE(IsSeen("Filled"));
            // A task that is already answered can be read, but offers nothing to send or choose.
            EXPECT_FALSE(IsSeen("Now") || IsSeen("Not") || IsSeen("Choose"));
            // The open task must be shown again before a team is chosen, since the choice goes to
            // the task on display.
            Letter().ShowChallenge(*open);
            RunUntilCalm();
        }
        ASSERT_TRUE(ChooseTeam());
        RunUntilCalm();
        Letter().Submit(DonationOption::NoRunes);
        // Ends at the board, from where the next round opens the letter again.
        OpenChests();
        RunUntilCalm();
    }
    EXPECT_TRUE(Draft("archive").CompletedOverlay->ActiveSelf());
    EXPECT_EQ(UtilityMethods::User()->CompletedDrafts->size(), 1u);
}

TEST_F(NoticeBoardTest, CreaturesWithoutAnElementAreNotOfferedForElementTasks) {
    constexpr unsigned kTidewright = 11, kDoorstop = 30;
    // Two creatures of water make the task possible, while the third newcomer is the one that must
    // not be offered.
    for (const unsigned species : {kDoorstop, kTidewright, kTidewright}) player.AddMonster(species);
    OpenBoard();
    Draft("ferry_crew").Challenges.at(0)->Choose();  // asks for two creatures of water
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));
    RunUntilCalm();
    // Without this check an empty list would let the loop below pass without testing anything.
    ASSERT_FALSE(Letter().ReadyMonsters.empty());
    for (const auto& monster : Letter().ReadyMonsters) EXPECT_EQ(*monster->Element, ElementType::Water);
}

TEST_F(NoticeBoardTest, CreatureThatHasToGrowFirstCanBeRaisedFromTheLetter) {
    OpenBoard();
    Draft("ferry_crew").Challenges.at(2)->Choose();  // asks for healers of level 5 or higher
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));
    RunUntilCalm();
    Press("Choose");
    RunUntilCalm();
    ASSERT_FALSE(Letter().CompatibleMonsters.empty());
    // The id is kept rather than the creature, as it is compared on another screen and tapped
    // again after the return.
    const int growing = Letter().CompatibleMonsters.front()->MUID;
    Tap(growing);
    RunUntilCalm();
    TakePicture("notice_nearly");
    // The creature can't be used yet, so raising it is offered instead.
    EXPECT_FALSE(IsSeen("Use"));
    Press("Raise");
    ASSERT_TRUE(RunUntil([] { return IsAt(State::Enhance()); }));
    EXPECT_EQ(EnhanceSystem::Instance()->TargetMonster->MUID, growing);
    // The level comes from the task, so the player doesn't have to remember it.
    EXPECT_EQ(EnhanceSystem::Instance()->TargetLevel, 5);
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));
    RunUntilCalm();
    TakePicture("notice_grown");
    // The player returns to the choice of creatures and not to the start of the letter.
    EXPECT_TRUE(Letter().Content->IsChoosing());

    Tap(growing);
    RunUntilCalm();
    Press("Info");
    RunUntilCalm();
    // The way through the details must carry the same target level as the button in the letter.
    Press("Raise");  // in the creature's details
    ASSERT_TRUE(RunUntil([] { return IsAt(State::Enhance()); }));
    EXPECT_EQ(EnhanceSystem::Instance()->TargetLevel, 5);
}

TEST_F(NoticeBoardTest, LetterScreenWithoutALetterReturnsToTheBoard) {
    OpenBoard();
    // Changes the state directly, so no notice has been picked and the letter has nothing to show.
    StateManager::ChangeState<State::TeamBuildingSelect>();
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));
    EXPECT_FALSE(IsSeen("Choose"));
    // Nothing is pressed here: the screen has to find the way back by itself.
    EXPECT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingDrafts()); }));
}

// The task asks for healers of level 5 or higher.
TEST_F(NoticeBoardTest, SendingACreatureAboveTheAskedLevelNeedsConfirmation) {
    OpenBoard();
    Draft("ferry_crew").Challenges.at(2)->Choose();
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));
    RunUntilCalm();
    auto healers = Letter().ReadyMonsters;
    std::erase_if(healers, [](const auto& monster) { return monster->BaseData->Class != MonsterClass::Healer; });
    // The highest level comes first, so that healers[0] is the creature that calls for the
    // confirmation.
    std::ranges::stable_sort(healers, std::greater(), [](const auto& monster) { return *monster->Level; });
    ASSERT_GE(healers.size(), 2u);
    // At exactly level 5 the creature would only just meet the task, and the question wouldn't be
    // tested.
    ASSERT_GT(healers[0]->Level, 5);
    Letter().SetMonster(healers[0]->MUID, 0);
    Letter().SetMonster(healers[1]->MUID, 1);
    RunUntilCalm();
    TakePicture("notice_healers");
    Press("Now");
    RunUntilCalm();
    TakePicture("notice_can_more");
    // Read after "Now" was pressed. If that had already sent the creatures, the count couldn't
    // drop by another two after the confirmation.
    const int monsters = UtilityMethods::User()->monster_count;
    Press("Confirm");
    EXPECT_TRUE(RunUntil([&] { return UtilityMethods::User()->monster_count == monsters - 2; }));
}

TEST_F(NoticeBoardTest, RunesOfSentCreaturesCanBeKeptForAFee) {
    OpenBoard();
    // Which rune it is doesn't matter, so the first one of the table is used.
    const unsigned rune = ContentLayer::GetTableContents<ContentRuneData>().begin()->first;
    OpenLetter("oven");
    EXPECT_TRUE(ChooseTeam());
    RunUntilCalm();
    // Fills all three rune slots of both creatures, which makes the six runes expected below.
    for (const auto& monster : Letter().SelectedMonsters) {
        monster->InitData->rune_1 = rune;
        monster->InitData->rune_2 = rune;
        monster->InitData->rune_3 = rune;
    }
    Press("Now");
    RunUntilCalm();
    EXPECT_TRUE(IsSeen("Keep") && IsSeen("Lose"));
    // Keeping or losing the runes is already an answer, so no plain confirmation is shown beside
    // them.
    EXPECT_FALSE(IsSeen("Confirm"));
    const DraftingDonationConfirm& question = *Letter().Content->SubmitConfirm;
    EXPECT_EQ(question.AllRunes.size(), 6u);
    EXPECT_EQ(question.OverflowRunesText->Content(), "2+");
    // Six equal runes cost 1,200 together, which is 200 for each.
    EXPECT_EQ(question.DonateCostText->Content(), "1,200");
    TakePicture("notice_runes");
    // If the player can't afford to keep the runes, no creature leaves.
    DataLayer::Instance()->UserCurrencyData->SoftCurrency = 5;
    Press("Keep");
    RunUntilCalm();
    TakePicture("notice_poor");
    // Both creatures still have their places, so the player can choose again.
    EXPECT_EQ(Chosen(), 2);
}

// Each task keeps its chosen creatures, even while the player is on another screen.
TEST_F(NoticeBoardTest, LetterRemembersTheCreaturesChosenForEachTask) {
    OpenBoard();
    // The reference is used until the end of the test, so the board has to keep this panel while
    // the letter is open.
    DraftPanel& ferry = Draft("ferry_crew");
    TeamBuildingSystemDrafts::Instance()->ContentComponent->OnDraftPressed(ferry, false);
    EXPECT_TRUE(ferry.DraftChallenges->ActiveSelf());
    RunUntilCalm();
    TakePicture("notice_unfolded");
    ferry.Challenges.at(0)->Choose();
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));
    RunUntilCalm();
    const auto* rowers = Letter().CurrentChallenge;
    EXPECT_TRUE(ChooseTeam());
    // A copy of the choice, to compare with after the letter has shown another task in between.
    const auto team = Letter().SelectedMonsters;
    Letter().GoToNextChallenge();
    Letter().GoToNextChallenge();  // ignored, because the first change is still in progress
    RunUntilCalm();
    TakePicture("notice_tasks");
    // The second task and not the third, which shows that only one of the two calls counted.
    EXPECT_EQ(Letter().CurrentChallenge->PID, Letter().CurrentDraft->ChallengePIDS.at(1));
    EXPECT_EQ(Chosen(), 0);
    Letter().GoToPreviousChallenge();
    RunUntilCalm();
    EXPECT_EQ(Letter().CurrentChallenge, rowers);
    EXPECT_EQ(Letter().SelectedMonsters, team);
    // Choosing a member for the other place swaps the two.
    Letter().SetMonster(team[0]->MUID, 1);
    // From here on the letter remembers the pair in reverse order, which decides which place is
    // emptied at the end.
    EXPECT_EQ(Letter().SelectedMonsters, (std::vector{team[1], team[0]}));
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingDrafts()); }));
    EXPECT_TRUE(ferry.DraftChallenges->ActiveSelf()) << "the notice must still be unfolded";

    // One of the chosen creatures has left since then, and a new one has its id.
    const auto newcomer = UtilityMethods::GenerateMonsterInitialistionData(kMerrowdeep, 1, 0, false);
    // The newcomer takes over the id of team[0]. The old creature is removed before the new one is
    // added, so the id never belongs to two creatures.
    newcomer->mid = *team[0]->MUID;
    MonsterCollection::Instance()->RemoveMonsterData(newcomer->mid);
    MonsterCollection::Instance()->AddMonsterData(newcomer);
    ferry.Challenges.at(0)->Choose();
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));
    RunUntilCalm();
    // After the swap team[0] was in the second place. That place is empty now, because the letter
    // must not mistake the newcomer for the creature that was chosen.
    EXPECT_EQ(Letter().SelectedMonsters, (std::vector<std::shared_ptr<MonsterData>>{team[1], nullptr}));
}

// At midnight, while the player looks at the board, the daily notices change.
TEST_F(NoticeBoardTest, BoardChangesItsNoticesWithTheDay) {
    const engine::TimeZoneOverride zone("UTC");  // the last day of a notice ends at midnight in local time
    OpenBoard();
    // The clock was set to noon and has run on a little since, so slightly less than three and a
    // half days remain, shown as 3d 11h.
    EXPECT_EQ(Draft("counting_down").SubText->Content(), "3d 11h");
    EXPECT_TRUE(Draft("counting_down").SubText->GetObject()->ActiveInHierarchy());
    EXPECT_TRUE(Draft("oven").PlayerDraftData);
    AdvanceTo(DateTime::From(2027, 1, 5, 0, 1));
    // Waits for the start of the reload and then for its end. The second wait alone could pass
    // before the reload has begun.
    ASSERT_TRUE(RunUntil([] { return TeamBuildingSystemDrafts::Instance()->ReloadTriggered; }));
    ASSERT_TRUE(RunUntil([] { return !TeamBuildingSystemDrafts::Instance()->ReloadTriggered; }));
    EXPECT_TRUE(Draft("wet_crew").PlayerDraftData);
    EXPECT_ANY_THROW(Draft("oven"));

    // The next dates are set while the player is on the map, so the board meets each new day when
    // it opens.
    Open<State::Map>();
    for (const auto& [day, is_up] :
         {std::pair(DateTime::From(2027, 7, 1), false), {DateTime::From(2029, 1, 1), true}}) {
        AdvanceTo(day);
        Open<State::TeamBuildingDrafts>();
        RunUntilCalm();
        ASSERT_TRUE(RunUntil([] { return !TeamBuildingSystemDrafts::Instance()->ReloadTriggered; }));
        if (is_up)
            EXPECT_LT(Draft("counting_down").GetObject()->SiblingIndex(), Draft("choir").GetObject()->SiblingIndex())
                << "this notice returns every year, and is listed first";
        else
            EXPECT_ANY_THROW(Draft("counting_down"));
        Open<State::Map>();
    }
}

// A new day, or the way back from a letter, can interrupt the board while it still loads the pictures of its notices.
TEST_F(NoticeBoardTest, BoardCanBeClearedWhileItsNoticesAreLoading) {
    OpenBoard();
    DraftView& board = *TeamBuildingSystemDrafts::Instance()->ContentComponent;
    // The number of notices on a fully loaded board, which the interrupted one has to reach again.
    const size_t drafts = board.Drafts.size();
    for (int i = 0; i < 2; ++i) {
        board.Cleanup();
        // Starts loading without waiting for it. After a single step some notices are still
        // missing, so the second round clears the board in the middle of loading.
        TeamBuildingSystemDrafts::Instance()->Start(board.Initialise());
        engine::Loop::Step();
        EXPECT_LT(board.Drafts.size(), drafts);
    }
    RunUntilCalm();
    // Equal and not just at least as many: notices from the interrupted rounds must not turn up
    // beside the new ones.
    EXPECT_EQ(board.Drafts.size(), drafts);
}

// The player opens the letter in time, but sends the answer a minute after midnight, when the board has new notices.
TEST_F(NoticeBoardTest, AnswerJustAfterMidnightIsStillRewarded) {
    OpenBoard();
    // The letter opens on the notice's own day. The clock passes midnight only after the team is
    // chosen.
    AdvanceTo(DateTime::From(2027, 1, 4, 23, 59));
    OpenLetter("oven");
    EXPECT_TRUE(ChooseTeam());
    RunUntilCalm();
    AdvanceTo(DateTime::From(2027, 1, 5, 0, 1));
    const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    Letter().Submit(DonationOption::NoRunes);
    OpenChests();
    RunUntilCalm();
    // The late answer earns the same 15 gems as one sent on the day itself.
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, gems + 15);
    // The board has moved on to the new day, even though the old answer was still accepted.
    EXPECT_ANY_THROW(Draft("oven"));
    Draft("wet_crew").OpenLetter();
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingSelect()); }));

    // This notice is removed while the player reads its letter.
    RunUntilCalm();
    EXPECT_TRUE(ChooseTeam());
    RunUntilCalm();
    const int monsters = UtilityMethods::User()->monster_count;
    // Takes the player's notices away behind the letter's back, so that sending the answer finds
    // none.
    DataLayer::Instance()->PlayerDrafts.Clear();
    Press("Now");
    ASSERT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingDrafts()); }));
    engine::Loop::RunFrames(2);
    EXPECT_EQ(TextOf("(singleton) InformationPopUp"), "The notice is gone");
    // No creature may leave for a notice that is gone.
    EXPECT_EQ(UtilityMethods::User()->monster_count, monsters);
    // The notice has its record again after the return, so it can still be answered.
    EXPECT_TRUE(Draft("wet_crew").PlayerDraftData);
}

// The reward of "night_watch" is a creature here. It is shown on the notice, and arrives on the hatching screen, with
// the id of one of the creatures that were sent.
TEST_F(NoticeBoardTest, CreatureAsARewardIsShownOnTheNoticeAndHatches) {
    StartGame();
    // The player will send these two. They have the highest ids, so the reward gets the id of one of them.
    bool are_here = false;
    // The command finishes later and reports through the callback. The flag has to outlive it,
    // which the wait below ensures.
    DebugConsole::Instance()->Run("creature lampfool D 2", [&] { are_here = true; });
    ASSERT_TRUE(RunUntil([&] { return are_here; }));
    const auto candle = std::make_shared<MonsterRollableObject>();
    candle->PID = kScorchwick;
    // Makes the reward certain, so the test doesn't depend on luck.
    candle->AlwaysDrop = true;
    const auto table = std::make_shared<RollableTable>();
    table->AddRollable(candle);
    // The table may only be replaced once the manager is ready. This happens before the day
    // changes and the board opens, so the notice is already built with the creature as its reward.
    ASSERT_TRUE(RunUntil([] { return TeamBuildingRollableManager::Instance()->IsInitialised; }));
    TeamBuildingRollableManager::Instance()->RollableTables["draft_of_the_day"] = table;
    AdvanceTo(DateTime::From(2027, 1, 8, 12));  // a Friday
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    Open<State::TeamBuildingDrafts>();
    RunUntilCalm();
    TakePicture("notice_somebody");
    EXPECT_TRUE(Draft("night_watch").RewardMonster->GetObject()->ActiveInHierarchy());
    // Another notice on the same board shows that the creature only appears where it is the
    // reward.
    EXPECT_FALSE(Draft("archive").RewardMonster->GetObject()->ActiveInHierarchy());
    Draft("night_watch").ShowRewards();
    RunUntilCalm();
    TakePicture("notice_who_comes");
    GlobalMonsterInfo::Panel()->Hide();
    RunUntilCalm();

    OpenLetter("night_watch");
    TakePicture("notice_somebody_letter");
    // The ids count up from 0 without gaps here, so the two newest creatures have the ids monsters
    // - 1 and monsters - 2.
    const int monsters = UtilityMethods::User()->monster_count;
    Letter().SetMonster(monsters - 1, 0);
    Letter().SetMonster(monsters - 2, 1);
    Letter().Submit(DonationOption::NoRunes);
    // OpenChests() would wait for the board, but this reward leads to the hatching screen first.
    ASSERT_TRUE(RunUntil([] {
        for (const char* next : {"OpenChestButton", "SkipChestButton"})
            if (IsSeen(next)) engine::Finger::Tap(next);
        return IsAt(State::Hatch());
    }));
    // Two creatures have left and one has arrived.
    EXPECT_EQ(UtilityMethods::User()->monster_count, monsters - 1);
    // The reused id is where the client and the server could come to disagree about who left and
    // who arrived.
    ExpectServerInSync();
    ASSERT_TRUE(RunUntil([] { return IsSeen("Onwards"); }));
    TakePicture("notice_newcomer");
    Press("Onwards");
    // Hatching leads back to the board from which the letter was opened, and not to the map.
    EXPECT_TRUE(RunUntil([] { return IsAt(State::TeamBuildingDrafts()); }));
}

}  // namespace game
