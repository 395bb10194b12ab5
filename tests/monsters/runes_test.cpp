// Runes that creatures wear, and the screens that show them.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "engine/ui/canvas.h"
#include "engine/ui/finger.h"
#include "engine/ui/long_list.h"
#include "frame/nav_bar_view.h"
#include "game_test.h"
#include "monsters/progression/enhance_content.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/runes/rune_panel.h"
#include "monsters/view/monster_info_panel.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

// These tests put runes on creatures through the rune panel, or write them straight into a
// creature's record, and then compare what the screens show. The panel counts places from 0, while
// the record calls them rune_1 and rune_2. Wearing and taking off end with a change in the record,
// so the tests wait for that change before they go on. Each test prepares its player before
// StartGame and waits until the collection has loaded before it looks for a creature.
class RunesTest : public GameTest {
protected:
    static constexpr unsigned kKettle = 5;  // a spirit: whistle runes suit it

    static unsigned RuneOf(RuneType type) { return ContentRuneData::GetRunePID(type, ContentRarity::Common); }
    static int Held(unsigned rune) {
        return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::Rune, rune);
    }
    // Id 1 belongs to the second creature added, which is why the tests add one of kind 0 first.
    // It is looked up on each call, because the collection may hold a newer record than one
    // fetched earlier.
    static std::shared_ptr<MonsterData> Wearer() { return MonsterCollection::Instance()->GetMonsterData(1); }
};

TEST_F(RunesTest, ARuneCanBePutOnAndTakenOffForAPrice) {
    player = TestPlayer::Experienced();
    player.AddMonster(0);
    player.AddMonster(kKettle, 12, MonsterGrade::B);
    player.purse->SoftCurrency = 10000;
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    const unsigned whistle = RuneOf(RuneType::RuneSpecialCharge);
    const int held = Held(whistle);
    ASSERT_GT(held, 0);
    EnhanceSystem::Instance()->SetTargetMonster(Wearer(), true);
    Open<State::Enhance>();
    RunUntilCalm();
    TakePicture("growth_runes");
    EnhanceRunePanel& panel = *GlobalRunePopup::Panel();
    panel.Show(0, Wearer(), {});
    RunUntilCalm();
    TakePicture("runes");
    // Nobody has chosen a rune yet: the panel itself proposes one that suits the creature.
    EXPECT_EQ(panel.Selected->_Type, RuneType::RuneSpecialCharge);
    // Kept now, since the selection may change once the rune is worn.
    const unsigned chosen = panel.Selected->PID;
    Press("Wear");
    ASSERT_TRUE(RunUntil([&] { return Wearer()->InitData->rune_1 == chosen; }));
    RunUntilCalm();
    TakePicture("runes_worn");
    int value, bonus;
    bool is_percentage;
    panel.Equipped()->GetEffectInfo(value, bonus, is_percentage);
    const auto& place = EnhanceSystem::Instance()->ContentComponent->RuneSlots[0];
    // With a value of 10 and a bonus of 5 the place must show "+15%".
    EXPECT_EQ(place->EffectString->Content(), "+" + std::to_string(value + bonus) + "%")
        << "the rune suits the creature, which adds the bonus";
    // The place already has a rune, so a tap on another one in the list must explain this instead
    // of replacing it.
    ASSERT_TRUE(engine::Finger::Tap(engine::Object::Find("Drawer")->GetInChildren<engine::LongList>()->RowAt(0)));
    EXPECT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; }))
        << "a tool tip says that the place is taken";
    RunUntilCalm();
    TakePicture("runes_taken");
    ToolTipManager::Instance()->Close();
    RunUntilCalm();
    Press("TakeOff");
    RunUntilCalm();
    TakePicture("runes_off");
    // Read while the question about taking off the rune is open, when the bar with the coins must
    // lie in front.
    const auto& purse = *NavBarView::Instance()->GetObject()->Child("Top")->Get<engine::Canvas>();
    EXPECT_EQ(purse.SortingLayer(), "Foreground") << "the player must see their coins beside the price";
    Press("Break");
    ASSERT_TRUE(RunUntil([&] { return Wearer()->InitData->rune_1 == 0u; }));
    RunUntilCalm();

    panel.Show(1, Wearer(), {});
    // Read after the first rune was taken off, so the comparison at the end sees only the price of
    // the second removal.
    const int coins = DataLayer::Instance()->UserCurrencyData->SoftCurrency;
    const unsigned next = panel.Selected->PID;
    // Counted before the rune is put on. "Keep" must bring it back, so wearing it and taking it
    // off leaves this number as it was.
    const int before = Held(next);
    Press("Wear");
    ASSERT_TRUE(RunUntil([&] { return Wearer()->InitData->rune_2 == next; }));
    RunUntilCalm();
    Press("TakeOff");
    RunUntilCalm();
    Press("Keep");
    ASSERT_TRUE(RunUntil([&] { return Wearer()->InitData->rune_2 == 0u; }));
    EXPECT_EQ(Held(next), before);
    EXPECT_LT(DataLayer::Instance()->UserCurrencyData->SoftCurrency, coins);
}

TEST_F(RunesTest, ARuneIsShownEvenIfAListHasAnOlderRecord) {
    player = TestPlayer::Experienced();
    player.AddMonster(0);
    player.AddMonster(kKettle, 12, MonsterGrade::B);
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    // This record was fetched before the rune was put on. It plays the part of a list that hasn't
    // been updated.
    const auto before = Wearer();
    EnhanceRunePanel& panel = *GlobalRunePopup::Panel();
    panel.Show(0, before, {});
    Press("Wear");
    ASSERT_TRUE(RunUntil([] { return Wearer()->InitData->rune_1 != 0u; }));
    panel.Hide();

    using Info = MonsterInfoPanel;
    GlobalMonsterInfo::Panel()->Show(before, Info::InfoState::MonsterCollection, InfoRuneSlot::SlotMode::OwnedMonster,
                                     false, nullptr);
    // The panel must look up the current record instead of showing the one it was given.
    EXPECT_EQ(GlobalMonsterInfo::Panel()->MonsterData, Wearer());
    panel.Show(0, before, {});
    // The rune panel gets the old record too, and must still find the rune in place 0.
    EXPECT_TRUE(panel.Equipped());
    Open<State::Shop>();  // the player may have to get gems there to pay the price
    EXPECT_FALSE(panel.GetObject()->ActiveInHierarchy());
}

// A rune for blocks adds blocks of its wearer's element to the board. There are no blocks for inert creatures.
TEST_F(RunesTest, AnInertCreatureCantWearARuneForBlocks) {
    constexpr unsigned kQuarrel = 32;
    player = TestPlayer::Experienced();
    player.AddMonster(0);
    player.AddMonster(kQuarrel, 12, MonsterGrade::B);
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    EnhanceRunePanel& panel = *GlobalRunePopup::Panel();
    panel.Show(0, Wearer(), {});
    EXPECT_NE(panel.Selected->_Type, RuneType::RuneElementSpawn);
    // Sets the selection directly, past the panel's own proposal, so that OnEquip itself has to
    // refuse the rune.
    panel.Selected = ContentLayer::GetDataObject<ContentRuneData>(RuneOf(RuneType::RuneElementSpawn));
    panel.OnEquip();
    // Gives a request sent by mistake the time to arrive. Without the wait, the check below could
    // pass too early.
    RunUntilCalm();
    TakePicture("runes_inert");
    EXPECT_EQ(Wearer()->InitData->rune_1, 0u);
}

TEST_F(RunesTest, ACommonCreatureHasOnlyOnePlaceForRunes) {
    constexpr unsigned kScorchwick = 4;  // a common creature; rarer ones have two places at this grade
    player = TestPlayer::Experienced();
    player.AddMonster(0);
    player.AddMonster(kScorchwick, 12, MonsterGrade::B);
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    const auto scorchwick = MonsterCollection::Instance()->GetMonsterData(1);
    EXPECT_EQ(scorchwick->CurrentRuneSlots(), 1);
    // Written straight into the record: one rune is enough to fill the only place, whatever the
    // grade would allow rarer creatures.
    scorchwick->InitData->rune_1 = RuneOf(RuneType::RuneSpecialCharge);
    EXPECT_FALSE(scorchwick->HasOpenRuneSlot());
}

// Three screens show what a rune adds in a battle, and a tick if it suits the creature.
TEST_F(RunesTest, TheEffectOfARuneIsTheSameOnAllScreens) {
    constexpr unsigned kBellows = 6;  // a machine: thunder runes suit it, herb runes don't
    player = TestPlayer::Experienced();
    player.AddMonster(0);
    player.AddMonster(kBellows, 32, MonsterGrade::A_Plus);
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    const auto bellows = MonsterCollection::Instance()->GetMonsterData(1);
    // The first rune is uncommon and suits the machine, the second is common and doesn't, so one
    // creature covers both cases of the tick.
    bellows->InitData->rune_1 = ContentRuneData::GetRunePID(RuneType::RuneSpecialEffect, ContentRarity::Uncommon);
    bellows->InitData->rune_2 = RuneOf(RuneType::RuneHealingSpawn);
    // The first rune adds 36 + 18 = 54 to 500, which is 10.8 percent and is shown as 11. The
    // second gets no bonus, so its tick must be hidden.
    const auto expect_effects = [](const InfoRuneSlot& thunder, const InfoRuneSlot& herb) {
        EXPECT_EQ(thunder.EffectString->Content(), "+" + Localise("LOC_ITEM_PCT_OFF", 11))
            << "the special has 500, to which the rune adds 36, and 18 more for machines";
        EXPECT_EQ(herb.EffectString->Content(), "+" + Localise("LOC_ITEM_PCT_OFF", 10));
        EXPECT_TRUE(thunder.ActiveAffinity->ActiveInHierarchy());
        EXPECT_FALSE(herb.ActiveAffinity->ActiveInHierarchy());
    };

    EnhanceSystem::Instance()->SetTargetMonster(bellows, true);
    Open<State::Enhance>();
    RunUntilCalm();
    TakePicture("growth_runes_worn");
    const auto& places = EnhanceSystem::Instance()->ContentComponent->RuneSlots;
    expect_effects(*places[0], *places[1]);

    GlobalMonsterInfo::Panel()->Show(bellows, MonsterInfoPanel::InfoState::MonsterCollection,
                                     InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
    RunUntilCalm();
    TakePicture("info_runes");
    const engine::Object& page = *GlobalMonsterInfo::Panel()->GetObject()->Child("Panel/Window/Runes");
    // The children of the page are named from 1, while RuneSlots above counts from 0. The
    // reference is kept to read the same place again after "Max".
    const InfoRuneSlot& thunder = *page.Child("1")->Get<InfoRuneSlot>();
    expect_effects(thunder, *page.Child("2")->Get<InfoRuneSlot>());
    Press("Max");
    // The same 54 is a smaller part of a stronger special: of 540, for example, it would be 10
    // percent.
    EXPECT_EQ(thunder.EffectString->Content(), "+" + Localise("LOC_ITEM_PCT_OFF", 10))
        << "the special is stronger now, but the rune isn't";
    GlobalMonsterInfo::Panel()->Close();

    EnhanceRunePanel& panel = *GlobalRunePopup::Panel();
    panel.Show(0, bellows, {});
    RunUntilCalm();
    TakePicture("runes_suit");
    // The panel keeps this object when the place changes, so the last check reads the same tick
    // after ChoosePlace has turned to the herb rune.
    const engine::Object& chosen = *panel.GetObject()->Child("Content/Chosen");
    EXPECT_NE(chosen.Part<engine::Text>("Words").Content().find(Localise("LOC_ITEM_PCT_OFF", 11)), std::string::npos);
    EXPECT_TRUE(chosen.Child("Kind/Fits")->ActiveInHierarchy());
    panel.ChoosePlace(1);
    EXPECT_FALSE(chosen.Child("Kind/Fits")->ActiveInHierarchy());
    RunUntilCalm();
    TakePicture("runes_dont_suit");
}

}  // namespace game
