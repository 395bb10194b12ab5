// Single parts of the display: bars, tabs, icons of modifiers, specials and banners.

#include <gtest/gtest.h>

#include "arena/arena_screen_transition.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/effects/sparring.h"
#include "combat/hud/arena_banner.h"
#include "combat/hud/arena_header.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "data/layer/pvp_battle_data.h"
#include "data/messages/player.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_pvp_data.h"
#include "engine/core/engine_test.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "monsters/view/monster_collection_item.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;

// Tests single parts of the display that are mostly put together by hand from empty objects, with
// just the fields a test needs. Make and Mark supply these pieces, and a test then calls the part
// directly and reads the texts, marks and buttons it has changed. Fixtures for tabs and for icons
// of modifiers build on this one and add what those parts need around them: a board, or a fight
// whose creatures can carry modifiers. The arena has a fixture of its own with a full game,
// because its parts come from templates and read the data of two players.
class HudPartsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        SignIn();
    }
    // Returns the new component. Its object is otherwise empty, so a test has to fill in the
    // fields that the part will use.
    template <class T>
    static T* Make(const char* name = "Part") {
        return Object::Create(name)->Add<T>();
    }
    // Marks start hidden, so one that is visible later has been switched on by the part under
    // test.
    static engine::Ref<Object> Mark(const char* name) { return Object::CreateInactive(name); }
};

// ---- Bars ----

TEST_F(HudPartsTest, BarShowsItsValueAndMarks) {
    auto* bar = Make<AttributeBar>();
    bar->Value = Make<engine::Text>();
    bar->HPBar = Make<engine::Slider>();
    bar->FullBarIndicator = Mark("Full");
    bar->LowBarIndicator = Mark("Low");
    bar->DeathIndicatorAnim = Mark("Danger");

    // Values outside the range are cut off: 130 of 100 shows as 100, and -5 as 0. A maximum of 0
    // gives an empty bar instead of a division by zero. The marks depend on the fraction: 0.2 is
    // still danger, 0.25 and 0.5 are low, 0.51 has no mark, and 1 is full.
    const struct {
        int current, max;
        const char* text;
        float fraction;
        std::string marks;
    } cases[] = {
        {25, 100, "25/100", 0.25f, "low"},   {130, 100, "100/100", 1, "full"}, {-5, 100, "0/100", 0, "danger"},
        {0, 0, "0/0", 0, "danger"},          {50, 100, "50/100", 0.5f, "low"}, {51, 100, "51/100", 0.51f, ""},
        {20, 100, "20/100", 0.2f, "danger"},
    };
    // The same bar goes through all cases, so each one also checks that the mark of the case
    // before has been switched off.
    for (const auto& bar_case : cases) {
        bar->Initialise(bar_case.current, bar_case.max);
        EXPECT_EQ(bar->Value->Content(), bar_case.text);
        EXPECT_FLOAT_EQ(bar->HPBar->Value(), bar_case.fraction);
        // The names are joined, so two marks at the same time, such as "lowdanger", would fail as
        // well.
        const std::string marks = std::string(bar->FullBarIndicator->ActiveSelf() ? "full" : "") +
                                  (bar->LowBarIndicator->ActiveSelf() ? "low" : "") +
                                  (bar->DeathIndicatorAnim->ActiveSelf() ? "danger" : "");
        EXPECT_EQ(marks, bar_case.marks) << bar_case.text;
    }
}

// ---- Tabs ----

class TabTest : public HudPartsTest {
protected:
    void SetUp() override {
        HudPartsTest::SetUp();
        tab = Make<CombatTagTab>("Tab");
        tab->Button = Make<engine::Button>("Button");
        // The button starts locked, so a tab that can be tapped has unlocked it itself.
        tab->Button->SetInteractable(false);
        for (auto* mark : {&tab->SpecialReady, &tab->KnockedOut, &tab->HighlightObj}) *mark = Mark("Mark");
        tab->ElementAdvantage = Object::Create("Advantage")->Add<engine::Image>();
        board = Make<DropCollectionSystem>("Board");
        controller = Make<DropController>("Controller");
        // The tab gets no pointer to the board. It has to find it on its own, and through it the
        // controller with the banked items.
        board->InputController = controller;
    }
    CombatTagTab* tab;
    DropCollectionSystem* board;
    DropController* controller;
};

TEST_F(TabTest, CanBeTappedOnlyWhenThePlayerCanTag) {
    // Switching the tab off and on makes it decide again whether its button can be tapped.
    // Changing the board alone isn't expected to do that.
    const auto can_tap = [&] {
        tab->Disable();
        tab->Enable();
        return tab->Button->Interactable();
    };
    EXPECT_TRUE(can_tap());
    board->AutoPlay = true;
    EXPECT_FALSE(can_tap());
    // Each obstacle is removed before the next one is set, so each is shown to lock the button
    // alone.
    board->AutoPlay = false;
    controller->BankedItems = 1;
    EXPECT_FALSE(can_tap());
    controller->BankedItems = 0;
    tab->CombatantKO();
    EXPECT_FALSE(can_tap());
    tab->CombatantRevive();
    // Read directly and not through can_tap, because the revival itself has to unlock the button.
    EXPECT_TRUE(tab->Button->Interactable());
}

TEST_F(TabTest, ShowsNoMarksOfAFallenCreature) {
    tab->EnableSpecialReady(true);
    tab->EnableHighlight(true);
    // The fall must remove the marks set before it. The calls after it try to set them again and
    // must be ignored.
    tab->CombatantKO();
    EXPECT_TRUE(tab->KnockedOut->ActiveSelf());
    tab->EnableSpecialReady(true);
    tab->EnableElementalAdvantage(true);
    tab->EnableHighlight(true);
    for (const Object* mark : {tab->SpecialReady.Get(), tab->HighlightObj.Get(), tab->ElementAdvantage->GetObject()})
        EXPECT_FALSE(mark->ActiveSelf()) << mark->Name();
}

TEST_F(TabTest, SlidesOutOnceAndTasksDontWaitForItWhenHidden) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    tab->Animator = tab->GetObject()->Add<engine::Animator>();
    tab->Animator->SetClips("battle_tab");
    for (const char* state : {"In", "Out"}) tab->GetObject()->Add<TagTabAnimationEvents>()->state = state;
    Loop::RunFrames(2);

    // The board runs the routines of the tab, so they don't depend on the tab's object staying
    // active. This matters below, where the tab is hidden in the middle of its slide.
    engine::TaskHandle out = board->Start(tab->TransitionOut());
    EXPECT_EQ(tab->AnimState, TagTabState::Transition);
    // An empty handle means that the routine has ended at once. The second call must neither
    // restart the animation nor wait for it.
    EXPECT_FALSE(board->Start(tab->TransitionOut())) << "the tab is already sliding out";
    ASSERT_TRUE(RunUntil([&] { return !out; }));
    EXPECT_TRUE(tab->Animator->IsIn("Out"));
    EXPECT_EQ(tab->AnimState, TagTabState::Idle);

    engine::TaskHandle in = board->Start(tab->TransitionIn());
    // One step, so that the slide has begun but not finished when the tab is hidden. Its animation
    // can't reach the end then, and a routine that waits for this would hold up the battle.
    Loop::Step();
    tab->GetObject()->SetActive(false);
    Loop::RunFrames(2);
    EXPECT_FALSE(in);
    EXPECT_TRUE(tab->Button->Interactable());
}

TEST_F(TabTest, HealingAddsUpWhileItsNumberIsVisible) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    auto* heal = Make<TagTabHealNumbers>();
    tab->HealFX = heal;
    heal->HealNumber.TextBox = Make<engine::Text>("Number");
    heal->HealNumber.Anim = heal->HealNumber.TextBox->GetObject()->Add<engine::Animator>();
    heal->HealNumber.Anim->SetClips("battle_heal");
    Loop::RunFrames(2);
    // Healing by nothing must not show a "0".
    tab->ShowHealFX(0);
    Loop::RunFrames(2);
    EXPECT_EQ(heal->HealNumber.TextBox->Content(), "");
    tab->ShowHealFX(30);
    Loop::RunFrames(2);
    // The 30 is still visible, so 12 is added to it. After the animation is back in "Idle", the
    // sum starts again, and the next number is 5 and not 47.
    tab->ShowHealFX(12);
    EXPECT_EQ(heal->HealNumber.TextBox->Content(), "42");
    ASSERT_TRUE(RunUntil([&] { return heal->HealNumber.Anim->IsIn("Idle"); }));
    tab->ShowHealFX(5);
    EXPECT_EQ(heal->HealNumber.TextBox->Content(), "5");
}

// ---- Icons of modifiers ----

class ModifierIconsTest : public HudPartsTest {
protected:
    void SetUp() override {
        HudPartsTest::SetUp();
        fight.emplace();
        icons = Make<CombatModifierIconControl>("Signs");
    }
    // Makes the icon a child of the control and also enters it in its list. The control works with
    // the list, while Shown reads the children.
    CombatModifierIcon* AddIcon(std::vector<ModifierType> kinds) {
        auto* icon = Object::Create("Sign", icons->GetObject())->Add<CombatModifierIcon>();
        icon->Modifiers = std::move(kinds);
        icon->LifetimeText = Object::Create("Turns", icon->GetObject())->Add<engine::Text>();
        icons->Icons.push_back(icon);
        return icon;
    }
    // Adds a lasting modifier, and returns it. `turns`: -1 means the whole battle.
    const ICombatModifierBase& Lasting(ModifierType kind, int turns, float value = 1) {
        // Writes an effect with a single modifier for the creature itself. The effect's name is
        // merely the next free one: the first call with Attack and 3 turns defines "Stun" as an
        // effect that changes the attack. Don't conclude anything from the names.
        const std::string record = R"({"EffectTypeName":")" + std::string(engine::EnumName(next_)) +
                                   R"(","Modifiers":[{"Type":")" + std::string(engine::EnumName(kind)) +
                                   R"(","Scope":"self","Levels":[{"Value":)" + std::to_string(value) +
                                   R"(,"Lifetime":)" + std::to_string(turns) + "}]}]}";
        Sparring::Effects(record);
        Sparring::Add(next_);
        // A new effect type for each call, so that a record doesn't meet one that an earlier call
        // has added.
        next_ = EffectType(int(next_) + 1);
        // Searches by type and returns the first match. A second modifier of the same type would
        // therefore give back the earlier one.
        const auto all = CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(fight->friends[0]);
        for (const ICombatModifierBase* modifier : all)
            if (modifier->InstanceEnumType == kind) return *modifier;
        ADD_FAILURE() << "the creature has no modifier of the type " << engine::EnumName(kind);
        // ADD_FAILURE doesn't leave the function, and a reference can't be empty. With no modifier
        // at all, at() throws instead of reading past the end.
        return *all.at(0);
    }
    // Reads the active icons in the order of the children, which is their order on the screen.
    // Each one adds its turns and a space, so an active icon without text would show up as an
    // extra space.
    std::string Shown() const {
        std::string turns;
        for (const Object* icon : icons->GetObject()->Children())
            if (icon->ActiveSelf()) turns += icon->Get<CombatModifierIcon>()->LifetimeText->Content() + " ";
        return turns;
    }
    std::optional<Sparring> fight;
    CombatModifierIconControl* icons;
    EffectType next_ = EffectType::Stun;
};

TEST_F(ModifierIconsTest, ModifiersThatEndSoonerComeFirst) {
    // The turns are out of order on purpose: an icon that stayed where it was created would be
    // noticed. The modifier for the whole battle, -1, isn't among those shown.
    const std::pair<ModifierType, int> modifiers[] = {{ModifierType::Attack, 3}, {ModifierType::Damage, 2},
                                                      {ModifierType::Stun, -1},  {ModifierType::Confuse, 4},
                                                      {ModifierType::Fear, 6},   {ModifierType::Ability, 5}};
    for (const auto& [kind, turns] : modifiers) AddIcon({kind});
    // The icons have all been created before, as the control can only activate icons it has in its
    // list.
    for (const auto& [kind, turns] : modifiers) icons->ActivateIcon(Lasting(kind, turns));
    EXPECT_EQ(Shown(), "2 3 4 5 6 ");
    // This only hides the icon. The creature still has the modifier, so the update below brings it
    // back in its old place.
    icons->DeactivateIcon(ModifierType::Damage);
    EXPECT_EQ(Shown(), "3 4 5 6 ");
    icons->UpdateFromCombatant(fight->friends[0]);
    EXPECT_EQ(Shown(), "2 3 4 5 6 ");
    icons->Reset();
    EXPECT_EQ(Shown(), "");
}

TEST_F(ModifierIconsTest, OneIconCanStandForSeveralTypes) {
    CombatModifierIcon* icon = AddIcon({ModifierType::Attack, ModifierType::Ability});
    icon->IconImage = icon->GetObject()->Add<engine::Image>();
    icon->BuffSprite = engine::Sprite::Parse("emoji:👍");
    icon->DebuffSprite = engine::Sprite::Parse("emoji:👎");
    // The values 2 and 0 lie on either side of 1, the default of Lasting. The higher one counts as
    // a help and the lower one as a harm.
    icons->ActivateIcon(Lasting(ModifierType::Attack, 3, 2));
    EXPECT_EQ(icon->IconImage->Sprite(), icon->BuffSprite);
    icons->ActivateIcon(Lasting(ModifierType::Ability, 7, 0));
    EXPECT_EQ(icon->IconImage->Sprite(), icon->DebuffSprite);
    // The icon shows the modifier that was activated last: 7 turns, not 3 and not both.
    EXPECT_EQ(Shown(), "7 ");
    // One of its types is enough to hide the icon, even though the other was activated later.
    icons->DeactivateIcon(ModifierType::Attack);
    EXPECT_EQ(Shown(), "");
}

// ---- Specials ----

TEST_F(HudPartsTest, OnlyAReadySpecialCanBeUsed) {
    auto* specials = Make<BattleSpecials>();
    specials->SpecialButton = Make<engine::Button>();
    specials->ActivateFx();
    // Neither the effect nor an unlocked button is enough as long as no special has been set.
    specials->SetButtonInteractable(true);
    EXPECT_FALSE(specials->CanActivateSpecial()) << "no special has been set yet";
    specials->SetSpecial(SpecialType::Protagonist, nullptr, false, true);
    EXPECT_TRUE(specials->CanActivateSpecial());
    specials->DeactivateFx();
    EXPECT_FALSE(specials->CanActivateSpecial());
    // The special survives the pause: it can be used again without another SetSpecial.
    specials->ActivateFx();
    EXPECT_TRUE(specials->CanActivateSpecial());
    specials->SetSpecial(SpecialType::Inactive, nullptr, false, true);
    // For an inactive special, the same call must leave the button locked, and Activate hides the
    // whole part.
    specials->ActivateFx();
    EXPECT_FALSE(specials->SpecialButton->Interactable());
    specials->Activate();
    EXPECT_FALSE(specials->GetObject()->ActiveSelf());
}

// ---- Banners ----

TEST_F(HudPartsTest, BannerIsHiddenAfterItsExit) {
    auto* banner = Make<RoundsBanner>("Banner");
    banner->RoundsIndicator = Make<engine::Text>();
    banner->MaxRoundsText = Make<engine::Text>();
    banner->SetRoundNumber(2, 3);
    // The first text has the complete count, the second only the total with its slash. Which of
    // them is visible is up to the layout.
    EXPECT_EQ(banner->RoundsIndicator->Content(), "2 / 3");
    EXPECT_EQ(banner->MaxRoundsText->Content(), "/3");

    banner->GetObject()->SetActive(false);
    auto* battle = Make<engine::Text>("Battle");  // any component that can run routines
    EXPECT_FALSE(battle->Start(banner->PlayBannerExitAnimation())) << "there is no visible banner to wait for";
    engine::TaskHandle shown = battle->Start(banner->PlayRoundBanner(false, "", false));
    ASSERT_TRUE(RunUntil([&] { return !shown; }));
    // Playing the banner leaves it visible. Hiding it is the task of the exit.
    EXPECT_TRUE(banner->GetObject()->ActiveSelf());
    engine::TaskHandle exit = battle->Start(banner->PlayBannerExitAnimation());
    ASSERT_TRUE(RunUntil([&] { return !exit; })) << "the exit must end even without a clip";
    EXPECT_FALSE(banner->GetObject()->ActiveSelf());
}

// As when the player fells an enemy.
TEST_F(HudPartsTest, TurnSignFadesOutWithoutShowingTheOtherOne) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    const Object* signs = engine::Copy(engine::Template::Load("battle/turn_sign"), Object::Create("Battle"));
    auto* turn = signs->Get<TurnIndicator>();
    turn->SetPlayerTurn();
    // Gives the player's sign time to appear fully before it vanishes.
    Loop::RunFrames(30);
    turn->Vanish();
    // Looks at each frame, because the other sign could flash up briefly and be gone again at the
    // end.
    for (int frame = 0; frame < 10; ++frame) {
        Loop::Step();
        ASSERT_EQ(signs->Child("Theirs")->PoseAlpha(), 0) << "frame " << frame;
    }
    EXPECT_EQ(signs->Child("Yours")->PoseAlpha(), 0);
}

TEST_F(HudPartsTest, BannerShowsTheHeadOfTheRightHouse) {
    auto* banner = Make<RoundsBanner>("Banner");
    banner->EnemyImage = Make<engine::Image>();
    banner->TrainerData = {{"vs_ai_mercury", engine::Sprite::Parse("emoji:👵"), "x"},
                           {"vs_ai_jasper", engine::Sprite::Parse("emoji:🤵"), "y"}};
    // The picture is read right after Start, without a step of the loop. So the banner has to
    // choose it before the routine waits for the first time.
    const auto enemy = [&](unsigned faction, const char* key) {
        DataLayer::Instance()->UserGameData->faction = faction;
        banner->Start(banner->PlayRoundBanner(true, key, false));
        return banner->EnemyImage->Sprite().Name();
    };
    // For kA, the leader of the own house is the first picture, and for kB the second. The keys
    // with "opp" mean the other house, so the two pictures change places.
    constexpr unsigned kA = 3659754258, kB = 1126841000;
    EXPECT_EQ(enemy(kA, "vs_ai_faction_leader"), "emoji:👵");
    EXPECT_EQ(enemy(kB, "vs_ai_faction_leader"), "emoji:🤵");
    EXPECT_EQ(enemy(kA, "vs_ai_opp_faction_leader"), "emoji:🤵");
    EXPECT_EQ(enemy(kB, "vs_ai_opp_faction_leader"), "emoji:👵");
    // The picture that this returns is of no interest: for an unknown key only the flag counts.
    enemy(kB, "somebody");
    EXPECT_FALSE(banner->IsAI) << "an unknown opponent can't be introduced";
}

// ---- The arena ----

class ArenaDisplayTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        canvas = Object::Create("Battle");
        canvas->Add<engine::Canvas>()->SetSortingOrder(500);
        engine::Copy(engine::Template::Load("start/lake"), canvas);

        UserPvPData& own = *DataLayer::Instance()->PvPData;
        own.Name = "Wren";
        own.Trophies = 1234;
        own.Region = "Lucky";
        own.Avatar = "Claudia";
        // -1 is an empty place in the middle of the team, whose tile has to be hidden while its
        // neighbours stay.
        own.PvPTeamData.GetTeamData(0)->Members = {4, -1, 7};
        // The tags in this name make it possible to see whether a part passes it on unchanged.
        PlayerRequestResponse other{.PlayerName = "<b>Crumb</b>",
                                    .PlayerRegion = "Nowhere",
                                    .PlayerAvatar = "Jasper",
                                    .Trophies = 987,
                                    .IsRealPlayer = true,
                                    .Teams = {}};
        Team team;
        for (const int id : {1, 2, 3})
            team.MonsterDataList.push_back(MonsterCollection::Instance()->GetMonsterData(id)->InitData);
        // The teams are filled in before SetData, and SetData comes before any part is shown,
        // since the parts read both players from there.
        other.Teams = {team};
        PvPBattleData::Instance()->SetData(other);
    }
    template <class T>
    T& Show(const char* part) {
        Object* object = engine::Copy(engine::Template::Load(part), canvas);
        object->SetActive(true);
        return *object->Get<T>();
    }
    Object* canvas = nullptr;
};

TEST_F(ArenaDisplayTest, ShowsBothPlayersAndTheirTeams) {
    auto& header = Show<BattleArenaAvatar>("battle/arena_header");
    header.Initialize(true);
    header.PlayerInfo->UpdateRoundUI(1);
    EXPECT_EQ(TextOf("Player"), "Wren");
    EXPECT_TRUE(header.PlayerInfo->Region->Enabled());
    // The opponent's region, "Nowhere", has nothing to display, so its part is off, while that of
    // the player is on.
    EXPECT_FALSE(header.OpponentInfo->Region->Enabled());

    auto& banner = Show<PvPRoundsBanner>("battle/arena_rounds");
    banner.SetRoundNumber(1, 3);
    const engine::TaskHandle shown = header.Start(banner.PlayRoundBanner(false, "", false));
    // There is nothing to wait for: the routine has ended within Start.
    EXPECT_FALSE(shown);
    RunUntilCalm();
    EXPECT_FALSE(banner.PlayerTeams->TeamMonsters[1]->GetObject()->ActiveSelf())
        << "the tile of an empty place is hidden";
    TakePicture("arena_rounds");
    const engine::TaskHandle exit = header.Start(banner.PlayBannerExitAnimation());
    ASSERT_TRUE(RunUntil([&] { return !exit; }));
    EXPECT_FALSE(banner.GetObject()->ActiveSelf());

    auto& status = Show<PvPRoundStatus>("battle/arena_status");
    // From here on, animations take their normal time, so the picture below catches the status
    // while it is visible.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    status.SetPlayerAvatar("Claudia", "Wren");
    status.SetEnemyAvatar("Jasper", "<b>Crumb</b>");
    // The second win comes first, while no mark is set yet. Win number n belongs to mark n - 1, so
    // the first win lights mark 0.
    status.ShowPlayerWinStatus(2);
    EXPECT_FALSE(status.PlayerRoundWins[1]->ActiveSelf()) << "the win that ends the battle has no mark";
    status.ShowPlayerWinStatus(1);
    EXPECT_TRUE(status.PlayerRoundWins[0]->ActiveSelf());
    Loop::RunFrames(25);
    TakePicture("arena_status");
}

TEST_F(ArenaDisplayTest, CurtainClosesOnceAndOpensAgain) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    auto& curtain = *ArenaScreenTransition::Instance();
    auto* runner = canvas->Get<engine::Canvas>();  // any component that can run routines
    engine::TaskHandle down = runner->Start(curtain.StartIntro());
    // The transition counts as active from the call on, before a frame has passed. This is what
    // turns away the second call.
    EXPECT_TRUE(curtain.IsTransitionActive());
    EXPECT_FALSE(runner->Start(curtain.StartIntro())) << "a transition is already active";
    Loop::RunFrames(30);
    TakePicture("arena_curtain");
    ASSERT_TRUE(RunUntil([&] { return !down; }));
    engine::TaskHandle up = runner->Start(curtain.StartOutro());
    ASSERT_TRUE(RunUntil([&] { return !up; }));
    EXPECT_FALSE(curtain.IsTransitionActive());
}

TEST_F(ArenaDisplayTest, NameCanBeReportedOnlyOnce) {
    // The reply has to be in place before the button is pressed. `reports` then also collects the
    // requests that were sent.
    auto& reports = ReplyWith(MReportProfaneName::SMsg{});
    auto& header = Show<BattleArenaAvatar>("battle/arena_header");
    header.Initialize(false);
    BattleArenaInfo& opponent = *header.OpponentInfo;
    Press("PlayerReportButton");
    EXPECT_TRUE(opponent.ReportButtonGroup->ActiveSelf());
    RunUntilCalm();
    TakePicture("arena_report");
    // Pressing and releasing are two frames apart, so the display sees both. The question must
    // close without sending a report.
    engine::Input::Press({5, 5});  // outside of the question whether to report the name
    Loop::RunFrames(2);
    engine::Input::Release({5, 5});
    Loop::RunFrames(2);
    EXPECT_FALSE(opponent.ReportButtonGroup->ActiveSelf());
    Press("PlayerReportButton");
    Press("ReportButton");
    EXPECT_FALSE(opponent.ReportButtonGroup->ActiveSelf());
    // Calls the report directly, past the buttons, so the second report must be refused by the
    // code itself and not just by a hidden button.
    opponent.ReportUser();
    // Leaves time for a second request, which would otherwise be missed by the count.
    Loop::RunFrames(5);
    ASSERT_EQ(reports.Requests.size(), 1u);
    // The report has the name with its tags, exactly as the opponent's data has it.
    EXPECT_EQ(reports.Requests[0].ProfaneName, "<b>Crumb</b>");
}
