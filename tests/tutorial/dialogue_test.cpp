// The dialogues of the story, with the content that ships.

#include "battle/battle_loader.h"
#include "battle/select/battle_select_view.h"
#include "combat/system/combat_system_base.h"
#include "content/localisation/localisation_table.h"
#include "core/input_gate.h"
#include "engine/platform/device.h"
#include "engine/scene/template.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "tutorial/actions/text_actions.h"
#include "tutorial/dialogue/dialogue_data_table.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/spotlight.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"

namespace game {
namespace {

// Plays dialogues through the running game and checks how taps, the back key and skipping move
// them on, where their boxes stand and whether the input gate opens again afterwards. Most tests
// start a dialogue, run frames until Box() or WaitsForTap() reports the wanted state, and then
// send the next input. The last suite runs no dialogue: it writes the statements straight into the
// boxes and measures them. DialogueSystem is a singleton, so its delay is set anew before each
// test.
class DialogueTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The tests send the input that continues a statement themselves, so this differs from the
        // 4 with which the nightfall test lets its dialogue run on alone.
        DialogueSystem::AutoContinueDelay = -1;
    }
    static DialogueSystem& Dialogues() { return *DialogueSystem::Instance(); }
    static StatementBox* Box() {
        Statement* statement = Dialogues().CurrentStatement();
        // Null between dialogues and while no statement is current, so callers test Box() before
        // they look at its text.
        return Dialogues().IsRunning() && statement ? statement->StatementBox.Get() : nullptr;
    }
    static bool WaitsForTap() {
        return Dialogues().CurrentStatement() && Dialogues().CurrentStatement()->WaitingForInput;
    }
};

TEST_F(DialogueTest, TapsAndTheBackKeyContinueADialogue) {
    StartGame();
    Open<State::Map>();
    Dialogues().StartDialogue("shallows");
    // Catches the first statement half typed for the picture; the next wait lasts until its text
    // is complete.
    ASSERT_TRUE(RunUntil([] { return Box() && Box()->TextComponent->MaxVisibleCharacters() > 5; }));
    TakePicture("talk_1");
    ASSERT_TRUE(RunUntil(WaitsForTap));
    TakePicture("talk_2");
    Press("StatementButton");
    ASSERT_TRUE(RunUntil(WaitsForTap));
    TakePicture("talk_3");
    Dialogues().BackButtonPressed();
    ASSERT_TRUE(RunUntil(WaitsForTap));
    // "shallows" has three statements: a tap ended the first, the back key the second, and this
    // tap ends the third and with it the dialogue.
    Press("StatementButton");
    EXPECT_TRUE(RunUntil([] { return !Dialogues().IsRunning(); }));
}

TEST_F(DialogueTest, TextStaysInsideItsBoxOnBothSides) {
    StartGame();
    const auto on_screen = [](const engine::Object& object) {
        const auto& place = *object.Get<engine::RectTransform>();
        const engine::Rect area = place.Area();
        // Both edges are converted and then sorted, because a mirrored box swaps them: edges that
        // land at 300 and 200 are returned as (200, 300).
        const float edge = place.ScreenPoint({area.x, area.y}).x;
        const float opposite = place.ScreenPoint({area.x + area.width, area.y}).x;
        return std::pair(std::min(edge, opposite), std::max(edge, opposite));
    };
    for (const char* name : {"box", "battle_box", "tale_box"})
        for (const auto side : {StatementOrientation::Left, StatementOrientation::Right}) {
            SCOPED_TRACE(std::string(name) + " " + std::string(engine::EnumName(side)));
            engine::Object* object = engine::Copy(engine::Template::Load(std::string("dialogue/") + name));
            object->GetAllInChildren<StatementBox>(true).at(0)->SetOrientation(side);
            engine::Loop::RunFrames(2);
            const auto paper = on_screen(*engine::Object::Find("Paper")),
                       words = on_screen(*engine::Object::Find("Words"));
            EXPECT_GE(words.first, paper.first);
            EXPECT_LE(words.second, paper.second);
            // The next pass looks up "Paper" and "Words" by name, so the old box has to be gone
            // before another is made.
            object->Destroy();
            engine::Loop::Step();
        }
}

TEST_F(DialogueTest, ARepeatedDialogueIsTypedAgain) {
    StartGame();
    // The second round would fail if the statements kept their finished text from the first.
    for (int time = 0; time < 2; ++time) {
        Dialogues().StartDialogue("shallows");
        ASSERT_TRUE(RunUntil([] { return Box() && Box()->TextComponent->MaxVisibleCharacters() > 3; }));
        EXPECT_LT(Box()->TextComponent->MaxVisibleCharacters(), 12) << "the text is typed, and doesn't appear at once";
        // This press comes while the text is being typed, so it only completes the text. The three
        // statements are then left by the three back keys below.
        Press("StatementButton");
        ASSERT_TRUE(RunUntil(WaitsForTap));
        for (int line = 0; line < 3; ++line) {
            ASSERT_TRUE(RunUntil(WaitsForTap));
            Dialogues().BackButtonPressed();
        }
        ASSERT_TRUE(RunUntil([] { return !Dialogues().IsRunning(); }));
    }
}

TEST_F(DialogueTest, TappingAllTheTimeLeadsThroughADialogue) {
    StartGame();
    Dialogues().StartDialogue("shallows");
    for (int frame = 0; frame < 600; ++frame) {
        // The result is ignored, since in many frames there may be no button to tap.
        engine::Finger::Tap("StatementButton");
        Dialogues().BackButtonPressed();
        engine::Loop::Step();
    }
    EXPECT_FALSE(Dialogues().IsRunning());
    // However the inputs fell, no box may be left over and the gate must let through a name that
    // no dialogue knows.
    EXPECT_TRUE(Dialogues().DialogueBoxAnchor->Children().empty());
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Anything"));
}

// A tap this soon may be the second half of a double tap, or meant for the previous statement.
TEST_F(DialogueTest, ATapRightAfterTheLastLetterDoesntSkipTheStatement) {
    StartGame();
    // The double tap time is shared by the whole program. The destructor sets it back to 0 even
    // when a failed ASSERT leaves the test early.
    struct AsInWindow {
        AsInWindow() { engine::Input::double_tap_time = 0.4; }
        ~AsInWindow() { engine::Input::double_tap_time = 0; }
    } as_in_window;
    Dialogues().StartDialogue("shallows");
    const auto words = [] { return Box() ? Box()->TextComponent->Content() : ""; };
    const auto tap = [] { return engine::Finger::Tap("StatementButton"); };
    ASSERT_TRUE(RunUntil(WaitsForTap));
    const std::string first = words();
    tap();
    // Three frames are well within the 0.4 set above, whereas the 60 frames that follow are long
    // enough for a tap to count.
    engine::Loop::RunFrames(3);
    EXPECT_EQ(words(), first) << "the text was only just complete";
    engine::Loop::RunFrames(60);
    tap();
    // Waits until the second statement is partly typed, so that the next tap meets unfinished
    // text.
    ASSERT_TRUE(
        RunUntil([&] { return Box() && words() != first && Box()->TextComponent->MaxVisibleCharacters() > 3; }));
    EXPECT_FALSE(WaitsForTap());
    tap();
    ASSERT_TRUE(RunUntil(WaitsForTap)) << "a tap completes the text";
    const std::string second = words();
    Dialogues().BackButtonPressed();
    engine::Loop::RunFrames(3);
    EXPECT_EQ(words(), second) << "the back key must not skip the statement, either";
    engine::Loop::RunFrames(30);
    Dialogues().BackButtonPressed();
    EXPECT_TRUE(RunUntil([&] { return words() != second; }));
}

// Adds a dialogue that the player may skip as a whole.
void MakeLongTale() {
    DialogueData tale;
    tale.ID = "long_tale";
    tale.AllowSkipAll = true;
    tale.VerticalOffset = 100;
    // The first statement has offset 0 and the text LOC_MAP, the second has 50 and LOC_ARENA. Both
    // differ from the 100 of the dialogue, which shows whose offset is applied.
    for (const float offset : {0.0f, 50.0f}) {
        StatementData line;
        line.CharacterName = "ferryman";
        line.StringID = offset > 0 ? "LOC_ARENA" : "LOC_MAP";
        line.VerticalOffset = offset;
        tale.Statements.push_back(line);
    }
    DialogueDataTable::Instance()->CreateDialogues({.Dialogues = {tale}});
}

TEST_F(DialogueTest, ALongDialogueCanBeSkippedAsAWhole) {
    StartGame();
    MakeLongTale();
    std::vector<std::string> events;
    // Declared after the list of events, so it is destroyed first and the handlers' owner never
    // outlives what they write to.
    const engine::SubscriptionOwner owner;
    Dialogues().DialogueStartedEvent.Add(&owner, [&](const auto& e) { events.push_back("begins " + e.DialogueID); });
    Dialogues().DialogueCompleteEvent.Add(&owner, [&](const auto& e) { events.push_back("ends " + e.DialogueID); });
    // Read before the start: the first statement has offset 0, so the anchor must still be here,
    // and not 100 away, once its box is open.
    const float place = Dialogues().DialogueBoxAnchor->LocalPosition().y;

    engine::Object* caller = engine::Object::Create("Caller");
    bool has_returned = false;
    // A coroutine needs a component to run on. A local class can't use the variables of the test,
    // so the flag comes in as a pointer.
    struct Waiting final : engine::Component {
        engine::Routine Listen(bool* has_returned) {
            co_await Dialogues().StartDialogueCoroutine("long_tale");
            *has_returned = true;
        }
    };
    auto* listener = caller->Add<Waiting>();
    listener->Start(listener->Listen(&has_returned));
    Dialogues().StartDialogue("shallows");  // ignored while another dialogue is running
    ASSERT_TRUE(RunUntil([] { return Box() != nullptr; }));
    EXPECT_EQ(Dialogues().DialogueBoxAnchor->LocalPosition().y, place)
        << "the offset of the statement replaces that of the dialogue";
    // A weak handle: it turns false once the box is destroyed, which is checked after the skip.
    const engine::Ref<StatementBox> box = Box();

    Press("SkipAllButton");
    // Skipping must also resume a coroutine that waits for the dialogue, or its caller would hang.
    EXPECT_TRUE(RunUntil([&] { return has_returned; }));
    EXPECT_FALSE(box);
    EXPECT_FALSE(Dialogues().IsRunning());
    EXPECT_FALSE(Dialogues().InputBlocker->ActiveSelf());
    // A skipped dialogue still reports one start and one end, and the ignored "shallows" leaves no
    // trace.
    EXPECT_EQ(events, (std::vector<std::string>{"begins long_tale", "ends long_tale"}));
    // "None" stands for no dialogue, so the list of events keeps its two entries.
    Dialogues().StartDialogue("None");
    engine::Loop::RunFrames(5);
    EXPECT_EQ(events.size(), 2u);
}

TEST_F(DialogueTest, TheBoxLeavesTheBoardFreeInABattle) {
    const engine::Async<bool> fight = TestPlayer::Experienced().StartGame(State::Battle());
    ASSERT_TRUE(RunUntil([&] { return fight.IsDone(); }));
    RunUntilCalm();
    Dialogues().StartDialogue("arena_closed");
    ASSERT_TRUE(RunUntil(WaitsForTap));
    TakePicture("talk_in_fight");
    const auto& box = *engine::Object::Find("Paper")->Get<engine::RectTransform>();
    const auto& column = *engine::Object::Find("Column1")->Get<engine::RectTransform>();
    // Compares the lower edge of the box with the upper edge of the column in screen points, where
    // y grows upwards.
    EXPECT_GT(box.ScreenPoint({0, box.Area().y}).y, column.ScreenPoint({0, column.Area().Top()}).y);
    Press("InputBlocker");
    ASSERT_TRUE(RunUntil(WaitsForTap));
    TakePicture("talk_in_fight_2");
}

TEST_F(DialogueTest, ABattleOfTheStoryStartsAfterItsDialogue) {
    player.AddMonster(1);
    // Battle 0 is recorded as won, so that the player stands before battle 1, which is selected
    // below.
    player.user->SetBattleProgressBit(0, BattleTier::Normal, true, MedalQuality::Gold);
    player.user->starter_pid = 1;
    StartGame();
    BattleSelectView::Instance()->QuickBattleSelect(1);
    ASSERT_TRUE(RunUntil([] {
        // Repeated in each frame, because the combat system comes into being at some point during
        // this wait.
        if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->OnFocus(false);
        return WaitsForTap();
    })) << "a window without focus must not keep the dialogue from starting";
    TakePicture("talk_opening");
    EXPECT_TRUE(StateManager::IsState<State::Battle>());
    // The battle is already the current state, but its columns stay locked until the three
    // statements have been tapped away.
    EXPECT_FALSE(EventSystemSingleton::PermitInput("Column1"));
    for (int line = 0; line < 3; ++line) {
        ASSERT_TRUE(RunUntil(WaitsForTap));
        Press("InputBlocker");
    }
    EXPECT_TRUE(RunUntil([] { return BattleLoader::Instance()->IsPostBattleInitialized; }));
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Column1"));
}

TEST_F(DialogueTest, ASpotlightLeavesNoCanvasOnItsButton) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::Map>();
    Dialogues().StartDialogue("arena_closed");
    ASSERT_TRUE(RunUntil(WaitsForTap));
    engine::Object* button = engine::Object::Find("World");
    ASSERT_TRUE(button);
    Spotlight::Highlight(button, true);
    RunUntilCalm();
    TakePicture("talk_spotlight");
    Spotlight::Highlight(button, false);
    // The canvas may take some frames to disappear, so the test waits for it instead of looking at
    // once.
    EXPECT_TRUE(RunUntil([&] { return !button->Get<engine::Canvas>(); }));
    TakePicture("talk_spotlight_off");
}

// Expects that a box shows the whole text of a statement, with nothing cut off.
void ExpectWordsToFit(Statement& line, const char* box_name) {
    engine::Object* made = engine::Copy(engine::Template::Load(std::string("dialogue/") + box_name));
    StatementBox& box = *made->Get<StatementBox>();
    // The statement writes into whichever box it was given last, so each call hands it a new one
    // before any text is written.
    line.SetStatementBox(&box);
    // Other kinds of action are passed over. The size is measured once, after the last text has
    // been written.
    for (const auto& action : line.Actions)
        if (const auto* words = dynamic_cast<const DisplayTextAction*>(action.get()))
            line.WriteFormatTextToTextBox(words->TextToDisplay, words->FormatIndex, words->PageIndex);
    // Brings the layout up to date without running a frame; the sizes read below depend on it.
    engine::Canvas::UpdateAll();
    const engine::Text& text = *box.TextComponent;
    const engine::Vec2 room = text.GetRect()->Size(), taken = text.RenderedSize();
    EXPECT_TRUE(taken.x <= room.x && taken.y <= room.y && !text.IsTruncated())
        << line.OwningDialogue->ID << ", " << box_name << " has no room for: " << text.Content();
    made->Destroy();
}

class DialogueTextTest : public DialogueTest, public testing::WithParamInterface<const char*> {};

TEST_P(DialogueTextTest, EveryStatementFitsIntoItsBoxes) {
    // Set before the game starts, so that its texts are loaded in this language.
    engine::Device().language = GetParam();
    StartGame();
    int lines = 0;
    for (int chapter = 1; chapter <= 6; ++chapter) {
        const engine::TaskHandle loading = LocalisationTable::Instance()->LoadDialogueForChapter(chapter);
        // The handle turns false when loading has finished; before that, the table may lack
        // statements of this chapter.
        ASSERT_TRUE(RunUntil([&] { return !loading; }));
        for (const auto& [id, dialogue] : DialogueDataTable::Instance()->Dialogues)
            for (const auto& line : dialogue->Statements) {
                // Without actions there is no text to write, so such a statement is neither
                // measured nor counted.
                if (line->Actions.empty()) continue;
                ++lines;
                for (const char* box : {"box", "battle_box"}) ExpectWordsToFit(*line, box);
            }
    }
    // Keeps the test from passing when the tables are empty and nothing was measured.
    EXPECT_GT(lines, 50);
}
INSTANTIATE_TEST_SUITE_P(Languages, DialogueTextTest, testing::Values("English", "German"));

}  // namespace
}  // namespace game
