// The display around a fight, with two made-up teams.

#include "combat/hud/battle_hud.h"

#include "board/system/drop_collection_system.h"
#include "combat/effects/sparring.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise.h"
#include "data/monsters/monster_collection.h"
#include "engine/anim/animator.h"
#include "engine/platform/device.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "ui/popups/tool_tip_manager.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;

// Checks the whole battle display as the player sees it, with a Sparring fight behind it instead
// of a battle that is really played. SetUp starts the game, builds the fight and copies the
// display, and Meet then ties three creatures to the tabs of each side, so it needs both the fight
// and the display. The tests change creatures, effects or parts by hand, let frames run, and look
// at what is on the screen. They share `battle`, through which they reach most parts, and `hud`,
// the copied display.
class BattleHudTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        fight.emplace();
        battle = CombatSystemBase::Instance();
        Object* canvas = Object::Create("Battle");
        canvas->Add<engine::Canvas>()->SetSortingOrder(500);
        engine::Copy(engine::Template::Load("start/lake"), canvas);
        hud = engine::Copy(engine::Template::Load("battle/hud"), canvas);
        // A fatal failure here ends SetUp, and GoogleTest then skips the test itself, so nothing
        // below works with a null `hud`.
        ASSERT_TRUE(hud);
        hud->SetName("Hud");
        // The friends take the player's creatures 0 to 2 and the enemies 3 to 5, so the two teams
        // don't share the same index.
        Meet(0, Left(), fight->friends);
        Meet(3, Right(), fight->enemies);
        Loop::RunFrames(5);
    }

    CombatTagTab* Left() const { return &hud->Part<CombatTagTab>("Top/Left/LeftTab"); }
    CombatTagTab* Right() const { return &hud->Part<CombatTagTab>("Top/Right/RightTab"); }

    // Gives the team three of the player's creatures, from index `first` on, and their tabs.
    void Meet(int first, CombatTagTab* front, Sparring::Team& team) {
        // The side follows from the tab: whatever isn't the left front tab is treated as the right
        // side.
        const bool left = front == Left();
        Object* bench = hud->Part<engine::RectTransform>(left ? "Top/Left/Bench" : "Top/Right/Bench").GetObject();
        for (int i = 0; i < 3; ++i) {
            SparringPartner* combatant = team[size_t(i)];
            combatant->MonsterData = MonsterCollection::Instance()->GetMonsterDataByIndex(first + i);
            combatant->CombatantElement = combatant->MonsterData->Element;
            CombatTagTab* tab = front;
            // The leader uses the front tab that is already part of the display. The two others
            // get a copy of the bench tab of their side.
            if (i > 0) {
                tab = engine::Copy(engine::Template::Load(left ? "battle/bench_tab" : "battle/bench_tab_right"), bench)
                          ->Get<CombatTagTab>();
                auto* rect = engine::RectTransform::Of(tab->GetObject());
                // The second creature sits at 0 and the third one tab further: at 122 on the left,
                // at -122 on the right. So the two benches grow in opposite directions.
                rect->SetAnchoredPosition({float(left ? 122 : -122) * float(i - 1), 0});
            }
            tab->SetCombatant(combatant);
            // The three tabs get different bars: health 1000, 570 and 140 of 1000, special 0, 20
            // and 40 of 40. These numbers go straight to the bars. The creatures themselves keep
            // the values of SparringPartner.
            tab->Health->Initialise(1000 - 430 * i, 1000);
            tab->Special->Initialise(20 * i, 40);
            // A tab may come without a shield bar.
            if (tab->Shield) tab->Shield->Initialise(0, 0);
        }
    }

    // Gives all status effects to the creatures on the field of both teams.
    void AddAllStatusEffects() {
        // The turn passes to the other team after each effect, so the second effect comes from the
        // other side. Without this, both would come from the same team. After two passes, the turn
        // is back where it began.
        for (CombatTagTab* tab : {Right(), Left()}) {
            Sparring::Add(EffectType::StatusAll);
            fight->TakeTurns();
            // SparringPartner only writes down what happens to its modifiers and tells no tab
            // about it, so the icons have to be updated by hand.
            tab->IconControl->UpdateFromCombatant(tab->Combatant);
        }
    }
    // Opens the panel for a creature, and returns the lines about its modifiers.
    std::vector<ModifierDescription*> Explain(const CombatantBase& combatant) const {
        // The lines are collected last, when the panel has been filled and shown.
        // InactiveModifiersSayWhy relies on a later call replacing the lines of an earlier one, so
        // fetch the lines again after a change.
        battle->CurrentModifierPanel->AddModifierDescriptions(
            CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(&combatant));
        battle->CurrentModifierPanel->ShowPanel(true);
        return battle->CurrentModifierPanel->GetObject()->GetAllInChildren<ModifierDescription>();
    }

    // Optional, because the fight can only be built in SetUp, after the game has started, and not
    // together with the fixture.
    std::optional<Sparring> fight;
    CombatSystemBase* battle = nullptr;
    Object* hud = nullptr;
};

TEST_F(BattleHudTest, CountOfRoundsIsHiddenIfThereIsOnlyOne) {
    auto* banner = hud->GetInChildren<RoundsBanner>(true);
    // Three rounds come first, so the pass with one round also shows that the word is hidden again
    // after it has been visible.
    for (const int rounds : {3, 1}) {
        banner->SetRoundNumber(1, rounds);
        battle->Start(banner->PlayRoundBanner(false, "", false));
        RunUntilCalm();
        TakePicture("hud_rounds_" + std::to_string(rounds));
        // A null from Find counts as hidden here.
        EXPECT_EQ(Object::Find("Of") != nullptr, rounds > 1) << rounds;
    }
}

TEST_F(BattleHudTest, NoPartLacksAPicture) {
    // Waits until the display is calm before looking, so that a part which is still moving or
    // fading in isn't judged too early. The name marks both the picture and the failure.
    const auto look = [](const char* name) {
        RunUntilCalm();
        TakePicture(name);
        EXPECT_EQ(BlankImages(), "") << name;
    };
    battle->TurnIndicator->SetPlayerTurn();
    battle->Specials->SetSpecial(SpecialType::Monster, fight->friends[0], false, true);
    fight->friends[0]->SetCurrentSpecial(26);
    battle->CombatFlow->LeftTeam->CurrentCombatant = fight->friends[0];
    AddAllStatusEffects();
    battle->ConsumableActivationPanel->Initialise();
    look("hud");

    // The second look takes states that the first one didn't have: an advantage on the left, a
    // fallen creature on the right, the enemy's turn and the open panel.
    Left()->EnableElementalAdvantage(true);
    Right()->CombatantKO();
    battle->TurnIndicator->SetEnemyTurn(true);
    battle->CurrentModifierPanel->SetCombatant(fight->friends[0]->MonsterData, true);
    Explain(*fight->friends[0]);
    look("hud_modifiers");
    battle->CurrentModifierPanel->ShowPanel(false);

    // The element type of this list is deduced from the first pair, which is why only that one is
    // spelled out. It stores the name as a plain pointer, so names of different lengths fit. Each
    // screen is switched off again before the next one, or it would still be in the next picture.
    for (const auto& [part, name] : {std::pair(battle->GameHelp, "hud_help"), {battle->PauseScreen, "hud_pause"}}) {
        part->SetActive(true);
        look(name);
        part->SetActive(false);
    }
    battle->ConsumableSelectPopup->Initialise();
    battle->ConsumableSelectPopup->Show();
    look("hud_bag");
    battle->ConsumableSelectPopup->GetObject()->SetActive(false);

    auto* fallen = hud->GetInChildren<KnockedOutBanner>();
    fallen->ShowKOBanner("Tindersnap");
    look("hud_fallen");
    fallen->HideKOBanner();
    auto* banner = hud->GetInChildren<RoundsBanner>(true);
    banner->SetRoundNumber(2, 3);
    battle->Start(banner->PlayRoundBanner(true, "vs_ai_mercury", true));
    look("hud_keepers");
}

TEST_F(BattleHudTest, ModifierIconsOfFrontTabsOverlapNothingElse) {
    AddAllStatusEffects();
    RunUntilCalm();
    TakePicture("hud_signs");
    // Takes corners 0 and 2 as the lowest and the highest coordinates of an upright rectangle. The
    // comparisons are strict, so parts that merely share an edge don't overlap: with x from 0 to
    // 10 and from 10 to 20, 10 < 10 is false.
    const auto touch = [](const engine::Component& first, const engine::Component& second) {
        const auto a = first.Get<engine::RectTransform>()->WorldCorners(),
                   b = second.Get<engine::RectTransform>()->WorldCorners();
        return a[0].x < b[2].x && b[0].x < a[2].x && a[0].y < b[2].y && b[0].y < a[2].y;
    };
    // A std::string, because the paths below are put together with +.
    for (const std::string side : {"Left", "Right"}) {
        std::vector<const engine::Component*> others = {&hud->Part<engine::RectTransform>("Top/Turn")};
        const Object* bench = hud->Part<engine::RectTransform>("Top/" + side + "/Bench").GetObject();
        for (const Object* tab : bench->Children())
            for (const char* part : {"Button", "Element"}) others.push_back(&tab->Part<engine::Image>(part));
        const Object* front = hud->Part<engine::RectTransform>("Top/" + side + "/" + side + "Tab").GetObject();
        const auto icons = front->GetAllInChildren<CombatModifierIcon>();
        // Without this count, a tab with no icons would pass, as the loops below would have
        // nothing to compare.
        EXPECT_EQ(icons.size(), 5u) << side;
        for (const CombatModifierIcon* icon : icons)
            for (const engine::Component* other : others)
                EXPECT_FALSE(touch(*icon, *other))
                    << icon->GetObject()->Name() << " overlaps " << other->GetObject()->Name();
    }
}

// While the player holds a block, the tabs of waiting creatures are out of sight.
TEST_F(BattleHudTest, HiddenTabDoesntOpenTheModifierPanel) {
    auto* tab = hud->Part<engine::RectTransform>("Top/Right/Bench").GetObject()->GetInChildren<CombatTagTab>();
    const engine::Object& papers = *battle->CurrentModifierPanel->GetObject();
    // The hidden tab has to come first. After the other case the panel is open, and a tap without
    // effect could no longer be told from one that opens it.
    for (const bool is_there : {false, true}) {
        tab->CurrentState = is_there ? CombatTagTab::State::In : CombatTagTab::State::Out;
        tab->ShowMonsterInfo();
        RunUntilCalm();
        EXPECT_EQ(papers.ActiveInHierarchy(), is_there);
    }
}

TEST_F(BattleHudTest, InactiveModifiersSayWhy) {
    SparringPartner& wearer = *fight->friends[0];
    wearer.CombatantCategory = MonsterCategory::Beast;
    // Gives the creature a rune of the same type as the effect below. If several runes have this
    // type, the last one found stays.
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
        if (rune->_Type == RuneType::RuneSpecialCharge) wearer.MonsterData->InitData->rune_1 = unsigned(pid);
    Sparring::Add(EffectType::RuneSpecialCharge);
    auto lines = Explain(wearer);
    ASSERT_EQ(lines.size(), 2u);
    // The expected word comes from the same texts as the panel, so the test doesn't depend on the
    // wording or the language.
    const std::string spirits = Localise("ICON_DESC_SPIRIT");
    // The creature is still a beast. Only the second modifier asks for a spirit, so only its line
    // may give this reason.
    EXPECT_FALSE(engine::Contains(lines[0]->Text->Content(), spirits));
    EXPECT_TRUE(engine::Contains(lines[1]->Text->Content(), spirits)) << lines[1]->Text->Content();
    EXPECT_TRUE(engine::Contains(lines[1]->IconDescriptionString, spirits)) << "a tap explains the icon, too";

    wearer.CombatantCategory = MonsterCategory::Spirit;
    // Lets the lasting modifiers act once with the new category before the panel is read again.
    Sparring::Turn(&wearer);
    EXPECT_FALSE(engine::Contains(Explain(wearer)[1]->Text->Content(), spirits));

    SparringPartner& enemy = *fight->enemies[0];
    // There is no TakeTurns between the two, so both stuns hit the same enemy. The first one
    // counts, and the second must say that it doesn't add to it.
    for (int i = 0; i < 2; ++i) Sparring::Add(EffectType::Stun);
    lines = Explain(enemy);
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_FALSE(engine::Contains(lines[0]->Text->Content(), Localise("LOC_BATTLE_ONE_COUNTS")));
    EXPECT_TRUE(engine::Contains(lines[1]->Text->Content(), Localise("LOC_BATTLE_ONE_COUNTS")));

    // The panel can only explain these conditions. For a new one, it needs another text.
    for (const auto& [type, effect] : CombatEffectsDataTable::Instance()->CombatEffects)
        for (const CombatModifierInstanceData& modifier : effect.Modifiers) {
            // Skips modifiers for the board and those that don't last. Only 0 is skipped, because
            // a lifetime of -1 means the whole battle and needs an explanation too. The first
            // level stands for the others, so a modifier needs at least one level.
            if (modifier.ScopeType == ModifierScope::DropCollection || modifier.Levels.front().Lifetime == 0) continue;
            for (const CombatModifierMatchData& match : modifier.Matches)
                EXPECT_TRUE(match.ModifierMatchScope == "Self" &&
                            (match.ModiferMatchType == "Rune" || match.ModiferMatchType == "Category"))
                    << effect.EffectTypeName;
        }
}

TEST_F(BattleHudTest, BigHitShakesTheBarsUntilItsAnimationEnds) {
    // The test counts frames, so the shake has to take its normal time.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    auto* bars = hud->Child("Top")->Get<engine::Animator>();
    battle->ShakeAnimators = {bars};
    battle->PlayBigHitEffects();
    Loop::RunFrames(2);
    // Looks at eight frames in a row, because a shake that is cut short or restarted would be
    // missed by a single look. Afterwards the bars must come to rest by themselves.
    for (int frame = 0; frame < 8; ++frame) {
        EXPECT_TRUE(bars->IsIn("CriticalHit")) << frame;
        Loop::Step();
    }
    EXPECT_TRUE(RunUntil([&] { return bars->IsIn("Still"); }));
}

TEST_F(BattleHudTest, ToolTipClosesWhenACreatureFalls) {
    auto* fallen = hud->GetInChildren<KnockedOutBanner>();
    for (const int frames : {2, 60}) {  // while the tooltip opens, and when it is open
        ToolTipManager::Instance()->Show("COMBAT_MISS", fallen);
        Loop::RunFrames(frames);
        fallen->ShowKOBanner("Tindersnap");
        // Leaves the tooltip time to close, also if the banner has interrupted it while it was
        // opening.
        Loop::RunFrames(60);
        EXPECT_FALSE(ToolTipManager::Instance()->IsShowing) << frames;
        fallen->HideKOBanner();
    }
}

TEST_F(BattleHudTest, ElementGuideHighlightsElementsWithAnAdvantage) {
    battle->CombatFlow->LeftTeam->CurrentCombatant = fight->friends[0];
    using enum ElementType;
    // Fire is lit whether our creature or the enemy has it. Light and Dark are both lit against
    // each other, and Light against Fire lights nothing. The expected names must be in the order
    // of the loop below, since the lists are compared as they are.
    const std::tuple<ElementType, ElementType, std::vector<std::string>> cases[] = {
        {Fire, Earth, {"Fire"}}, {Earth, Fire, {"Fire"}}, {Light, Dark, {"Light", "Dark"}}, {Light, Fire, {}}};
    for (const auto& [ours, theirs, expected] : cases) {
        fight->friends[0]->CombatantElement = ours;
        fight->enemies[0]->CombatantElement = theirs;
        // The elements are set before the guide opens, and the guide is closed after each case, so
        // each case opens it anew.
        battle->ShowElementGuidePopup();
        std::vector<std::string> lit;
        for (const char* element : {"Light", "Dark", "Fire", "Earth", "Water"})
            if (Object::Find("Wheel")->Child(element)->Child("Ring")->ActiveSelf()) lit.emplace_back(element);
        EXPECT_EQ(lit, expected);
        RunUntilCalm();
        TakePicture("hud_guide_" + std::to_string(int(ours)) + std::to_string(int(theirs)));
        battle->HideElementGuidePopup();
    }
}

// A player who taps all over the board to hurry the enemy may still be tapping when the battle is lost. These taps must
// neither buy a revival nor leave the battle.
TEST_F(BattleHudTest, HastyTapsDontAnswerTheDefeatScreen) {
    Object* defeat = engine::Copy(engine::Template::Load("battle/defeat"), hud->Parent());
    // Counts the clicks on both buttons together, so 0 means that neither was answered.
    int answers = 0;
    for (const char* path : {"Offer/Revive", "Ways/Leave"}) {
        auto* button = defeat->Child(path)->Get<engine::Button>();
        button->Clicked.Add(button, [&answers] { ++answers; });
    }
    engine::Input::double_tap_time = 0.4;
    const engine::Vec2 screen = engine::Device().screen_size;
    for (int taps = 0; taps < 40; ++taps) {
        if (taps == 10) defeat->SetActive(true);
        // The taps step through four columns from 0.2 to 0.8 of the width and five rows from 0.1
        // to 0.3 of the height. As 4 and 5 have no common divisor, the places repeat only after 20
        // taps. The 30 taps from the moment the screen appears therefore reach each place at least
        // once.
        const engine::Vec2 place = screen * engine::Vec2{0.2f + 0.2f * float(taps % 4), 0.1f + 0.05f * float(taps % 5)};
        engine::Input::Press(place);
        engine::Input::Release(place);
        // Waits in real time, not in frames, as the rhythm of a finger doesn't depend on the frame
        // rate. The end is computed once, before the first step.
        for (const double next = engine::Clock::RealNow() + 0.4; engine::Clock::RealNow() < next;) Loop::Step();
    }
    EXPECT_EQ(answers, 0);
    // Lets the screen settle without taps before the places of its buttons are read. They are
    // kept, since the taps below also fall on them while the screen is hidden.
    Loop::RunFrames(60);

    // Another player taps slowly, but on and on, where the button will be.
    const engine::Vec2 revive = *engine::Finger::FindPlace(Object::Find("Revive")),
                       leave = *engine::Finger::FindPlace(Object::Find("Leave"));
    // Two taps come before the screen, the third at the moment it appears, and the others one
    // rhythm apart. At 0.7 seconds they fall 0, 0.7, 1.4 and 2.1 seconds after it appears. From
    // 1.6 seconds on, the loop ends after the tap that follows the first one on the open screen.
    for (const double rhythm : {0.7, 0.85, 1.0, 1.3, 1.6, 2.0}) {
        defeat->SetActive(false);
        for (int taps = 0; taps < 6; ++taps) {
            if (taps == 2) defeat->SetActive(true);
            engine::Input::Press(revive);
            engine::Input::Release(revive);
            Loop::Step();
            if (taps > 2 && rhythm > 1.5) break;  // by now, the player has seen that there is a choice
            for (const double next = engine::Clock::RealNow() + rhythm; engine::Clock::RealNow() < next;) Loop::Step();
        }
        EXPECT_EQ(answers, 0) << "a tap every " << rhythm << " seconds";
    }

    // A third player hasn't tapped for a while, and makes the next move before they notice the defeat.
    defeat->SetActive(false);
    // The first pass waits three seconds without the screen and then shows it. The second waits
    // 1.3 seconds with the screen already open, so the next tap comes 1.3 seconds after the
    // defeat.
    for (const double wait : {3.0, 1.3}) {
        for (const double next = engine::Clock::RealNow() + wait; engine::Clock::RealNow() < next;) Loop::Step();
        defeat->SetActive(true);
    }
    for (const engine::Vec2 place : {leave, revive}) {
        engine::Input::Press(place);
        engine::Input::Release(place);
        Loop::Step();
        EXPECT_EQ(answers, 0);
    }
    Loop::RunFrames(60);
    for (const char* name : {"Revive", "Leave"}) {
        EXPECT_TRUE(engine::Finger::Tap(name)) << "after a pause, the player can choose";
        Loop::RunFrames(2);
    }
    // Exactly two: each button has answered once, and none of the earlier taps has been counted
    // late.
    EXPECT_EQ(answers, 2);
    // This setting is static and would otherwise stay in force for later tests.
    engine::Input::double_tap_time = 0;
}
