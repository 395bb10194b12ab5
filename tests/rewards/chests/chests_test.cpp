/*
 * Opens chests through ChestSystem and checks what the player gets to see and touch. Most tests
 * take the same path: ShowRewards returns a pending result, a closed chest appears,
 * OpenChestButton deals the cards, SkipChestButton closes the chest, and then the result is done.
 * ChestsRef leads to the stage with the chest and its cards while it is open, and is empty
 * afterwards, so cards have to be examined before the last button is pressed. A few tests need no
 * chest and look at single cards or at the reading of a reward's data.
 */
#include "rewards/chests/chests.h"

#include <map>
#include <set>

#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_key_data.h"
#include "engine/anim/animated.h"
#include "engine/anim/animator.h"
#include "engine/core/clock.h"
#include "engine/data/formats.h"
#include "engine/scene/template.h"
#include "engine/ui/finger.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "monsters/view/monster_info_panel.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "rewards/hud/currency_fly_up.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {
namespace {

using Kind = ZXObjectType;

// The player is chosen here, but each test starts the game itself, because some get by with the
// engine alone and others change the data right after the start.
class ChestsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
    }
    static ChestSystem& System() { return *ChestSystem::Instance(); }
    // Looks for the chest by the name of its template, so it works just for "ChestBaseCommon". It
    // waits for the button as well, since the chest alone can't be opened yet.
    static bool ChestWaits() {
        return RunUntil(
            [] { return engine::Object::Find("ChestBaseCommon") && engine::Object::Find("OpenChestButton"); });
    }
};

TEST_F(ChestsTest, EachRewardHasItsCard) {
    StartGame();
    MonsterInitData monster;
    monster.tid = 2;
    monster.lvl = 3;
    const std::string json = engine::ToJson(monster);
    const std::vector<RewardData> rewards = {
        {.RewardType = Kind::SoftCurrency, .Quantity = 1250000},
        {.RewardType = Kind::Bundle, .Quantity = 1},  // has no card
        {.RewardType = Kind::Monster,
         .Quantity = 3,
         .RewardMetaData = "{\"DataList\":[" + json + "," + json + "," + json + "]}"},
        {.RewardType = Kind::MonsterToken, .Quantity = 4, .ObjectId = ~3u},
        {.RewardType = Kind::NewGachaTicket, .Quantity = 2, .ObjectId = 903748323}};
    const auto cards = System().GenerateCardsFromRewards(rewards, nullptr, {});
    // Five rewards make six cards: one for the coins, none for the bundle, three for the creatures
    // in the list, one for the token and one for the ticket. The creatures therefore have the
    // indices 1 to 3, the token 4 and the ticket 5.
    ASSERT_EQ(cards.size(), 6u);
    EXPECT_EQ(cards[0]->Desc->Content(), "1,250,000");
    EXPECT_EQ(cards[0]->Rarity, 0);
    ASSERT_TRUE(cards[3]->Monster);
    EXPECT_EQ(*cards[3]->Monster->Level, 3);
    // A wild token has the bitwise complement of a rarity in place of a creature's id, so ~3u
    // gives rarity 3.
    EXPECT_EQ(cards[4]->Rarity, 3);  // a wild token
    EXPECT_EQ(cards[4]->Name->Content(), "Tokens") << "the player doesn't get the creature itself";
    EXPECT_EQ(cards[5]->Name->Content(), "Paper Tickets") << "the number stands right above the name";

    // The quantity is added to the card's own and doesn't replace it: 1,250,000 + 5.
    cards[0]->UpdateQuantity(5);
    EXPECT_EQ(cards[0]->Desc->Content(), "1,250,005");
    int taps = 0;
    cards[0]->OnClick([&taps] { ++taps; });
    // Raising the event directly tests the link from the button to the action, without any input.
    cards[0]->RewardButton->Clicked.Raise();
    EXPECT_EQ(taps, 1);
    // The name is found in lower case, too, and an unknown one gives an empty sprite.
    EXPECT_TRUE(System().GetChestIcon("chestbasecommon"));
    EXPECT_FALSE(System().GetChestIcon("hat box"));
}

// Players tell by a chest's colours how good its rewards are.
TEST_F(ChestsTest, EachKindOfChestHasItsOwnColours) {
    StartGame();
    // For each part, the pixels of the chests seen so far. Comparing pixels instead of sprites
    // also finds two pictures with different names and the same content; insert then reports
    // false.
    std::map<std::string, std::set<std::vector<uint32_t>>> looks;
    for (const char* kind : {"ChestBaseCommon", "ChestBaseUncommon", "ChestBaseRare", "ChestBaseFounders"}) {
        // A failed ASSERT leaves just this lambda, so the remaining parts and chests are still
        // examined.
        const auto expect_new_look = [&](const std::string& part, const engine::Sprite& sprite) {
            ASSERT_TRUE(sprite) << kind << " " << part;
            EXPECT_TRUE(looks[part].insert(sprite.Content()->Pixels().pixels).second)
                << kind << ": another chest has the same " << part;
        };
        expect_new_look("Icon", System().GetChestIcon(kind));
        const engine::Object* chest = engine::Template::Load(kind);
        for (const char* part : {"Open", "Lid", "Front"})
            expect_new_look(part, chest->Child("Box")->Part<engine::Image>(part).Sprite());
    }
}

// An item that the catalogue doesn't know (7) mustn't keep the other rewards from the player.
TEST_F(ChestsTest, CardsAreDealtByRarity) {
    StartGame();
    // The rewards are deliberately out of order: the rarest comes first, and the two that belong
    // together are apart.
    const auto show =
        System().ShowRewards("ChestBaseCommon", {{.RewardType = Kind::MonsterToken, .Quantity = 1, .ObjectId = ~4u},
                                                 {.RewardType = Kind::ManaStone, .Quantity = 2, .ObjectId = 7},
                                                 {.RewardType = Kind::SoftCurrency, .Quantity = 10},
                                                 {.RewardType = Kind::ManaStone, .Quantity = 3, .ObjectId = 7}});
    ASSERT_TRUE(ChestWaits());
    Press("OpenChestButton");
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("SkipChestButton") != nullptr; }));
    const auto& cards = System().ChestsRef()->Rewards;
    // Four rewards make three cards, as both with the id 7 become one of 2 + 3 = 5. The coins lead
    // with rarity 0, and the token, of rarity ~~4u = 4, comes last.
    ASSERT_EQ(cards.size(), 3u);
    EXPECT_EQ(cards[0]->Reward.RewardType, int(Kind::SoftCurrency));
    EXPECT_EQ(cards[1]->Reward.Quantity, 5);  // equal rewards are merged
    EXPECT_EQ(cards[2]->Reward.RewardType, int(Kind::MonsterToken));

    // A chest that was moved can be put back in its place.
    Chests& stage = *System().ChestsRef();
    // Moves the chest aside by 300. SetChestForRewardsView has to bring it back to the middle and
    // start its shine again.
    stage.Chest->GetObject()->SetLocalPosition({300, 0, 0});
    stage.SetChestForRewardsView();
    EXPECT_EQ(stage.Chest->GetObject()->LocalPosition().x, 0);
    EXPECT_TRUE(RunUntil([&] { return stage.Chest->GetObject()->Get<engine::Animator>()->IsIn("chest_shine"); }));
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return show.IsDone(); }));
    EXPECT_FALSE(System().ChestsRef());
}

TEST_F(ChestsTest, TriggerResetsTheStateOfACard) {
    // The transition has no starting clip, so it applies for as long as State is 2. A trigger that
    // left the state alone would play "Twist" and be drawn back to "Set" at once; that is why
    // SetTrigger has to reset State to idle.
    engine::ClipSet::Define("card", R"({"clips": {"Idle": {}, "Twist": {}, "Set": {}},
                                        "transitions": [{"to": "Set", "when": ["State = 2"]}]})");
    engine::Object* object = engine::Object::Create("Card");
    auto* card = object->Add<RewardCardGenericAnimation>();
    auto* animator = object->Add<engine::Animator>();
    animator->SetClips("card");
    card->CardAnimator = animator;
    card->SetState(CardState(2));
    // The animator evaluates its transitions when frames run, so the state needs some before the
    // trigger is set.
    engine::Loop::RunFrames(3);
    card->SetTrigger("Twist");
    engine::Loop::RunFrames(3);
    EXPECT_EQ(animator->GetInt("State"), int(CardState::reward_card_idle));
    EXPECT_EQ(animator->StateName(), "Twist");
}

TEST(CurrencyFlyUpTest, ReadsTheCreatureOfAReward) {
    MonsterInitData fox;
    fox.tid = 7;
    const std::string record = engine::ToJson(fox);
    // The creature may be stored as a bare record or as the entry of a "DataList"; both must give
    // the same result. Text that is neither, or is empty, gives none and must not raise an error.
    for (const std::string& text : {record, R"({"DataList":[)" + record + "]}"}) {
        const auto read = CurrencyFlyUp::MonsterInitFromRewardMeta(text);
        ASSERT_TRUE(read) << text;
        EXPECT_EQ(*read->tid, 7u);
    }
    EXPECT_FALSE(CurrencyFlyUp::MonsterInitFromRewardMeta("no creature"));
    EXPECT_FALSE(CurrencyFlyUp::MonsterInitFromRewardMeta(""));
}

TEST_F(ChestsTest, DetailsOfACreatureOpenOverTheChest) {
    StartGame();
    MonsterInitData monster;
    monster.tid = 2;
    monster.lvl = 3;
    const auto show = System().ShowRewards(
        "ChestBaseCommon", {{.RewardType = Kind::SoftCurrency, .Quantity = 10},
                            {.RewardType = Kind::Monster, .Quantity = 1, .RewardMetaData = engine::ToJson(monster)}});
    ASSERT_TRUE(ChestWaits());
    Press("OpenChestButton");
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("SkipChestButton") != nullptr; }));
    RunUntilCalm();
    TakePicture("chest_cards");
    MonsterInfoPanel& info = *System().MonsterInfo();
    // The second round shows that closing the panel leaves it, and the card that opens it, ready
    // for use again.
    for (int times = 0; times < 2; ++times) {
        // The coins are dealt first because of their low rarity, so the creature's card is the
        // last.
        System().ChestsRef()->Rewards.back()->RewardButton->Click();
        ASSERT_TRUE(RunUntil([&] { return info.InfoShowing; }));
        RunUntilCalm();
        TakePicture("chest_info");
        info.ToggleInfo();
        RunUntilCalm();
        TakePicture("chest_info_story");
        EXPECT_FALSE(info.GetObject()->Child("Panel/Story/Tokens")->ActiveSelf()) << "tokens are counted elsewhere";
        info.Close();
        ASSERT_TRUE(RunUntil([&] { return !info.InfoShowing; }));
        RunUntilCalm();
        TakePicture("chest_after_info");
    }
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return show.IsDone(); }));
}

// A conversation, for instance, can lead the player away from an open chest.
TEST_F(ChestsTest, ChestOpensAfterThePreviousOneWasLeft) {
    StartGame();
    const std::vector<RewardData> coins = {{.RewardType = Kind::SoftCurrency, .Quantity = 10}};
    const auto left = System().ShowRewards("ChestBaseCommon", coins);
    ASSERT_TRUE(ChestWaits());
    // Takes the place of the buttons. The result of the abandoned chest has to finish as well, or
    // its caller would wait forever, and the stage must be free for the next chest.
    System().CleanUp();
    EXPECT_TRUE(RunUntil([&] { return left.IsDone(); }));
    const auto next = System().ShowRewards("ChestBaseCommon", coins);
    Press("OpenChestButton");
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return next.IsDone(); }));
}

// Keys in a chest already belong to the player before it is opened.
TEST_F(ChestsTest, KeysInTheChestAreNotCountedYet) {
    StartGame();
    DataLayer::Instance()->UserKeyData->keys = 5;  // includes the key in the chest; the one that opens it is spent
    const std::vector<RewardData> key = {
        {.RewardType = Kind::Key, .Quantity = 1, .TrackingSource = RewardSourceType::Battle}};
    const auto show =
        System().ShowRewardsForSets({{.ChestTemplate = "ChestBaseCommon", .Rewards = key, .KeysUsed = 1}});
    ASSERT_TRUE(ChestWaits());
    const engine::Text& count = *engine::Object::Find("Key")->Child("Count")->Get<engine::Text>();
    // Before the chest opens, the count leaves out the key inside it and includes the one about to
    // be spent: 5 - 1 + 1 = 5. Opening spends a key, and the one from the chest still isn't
    // counted: 5 - 1 = 4.
    EXPECT_EQ(count.Content(), "5");
    Press("OpenChestButton");
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("SkipChestButton") != nullptr; }));
    EXPECT_EQ(count.Content(), "4");
    EXPECT_EQ(System().ChestsRef()->Rewards[0]->Name->Content(), "Key");
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return show.IsDone(); }));

    // A chest that needs no key doesn't show any.
    const auto open = System().ShowRewards("ChestBaseCommon", key);
    ASSERT_TRUE(ChestWaits());
    EXPECT_FALSE(engine::Object::Find("Key"));
    Press("OpenChestButton");
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return open.IsDone(); }));
}

TEST_F(ChestsTest, HurryingShowsAllCards) {
    StartGame();
    std::vector<RewardData> many;
    // Five different kinds, so none are merged and the number of cards equals the number of
    // rewards.
    for (const int kind : {Kind::SoftCurrency, Kind::HardCurrency, Kind::RaidTicket, Kind::Key, Kind::FactionToken})
        many.push_back({.RewardType = kind, .Quantity = 1});
    const auto show = System().ShowRewards("ChestBaseCommon", many);
    ASSERT_TRUE(ChestWaits());
    Press("OpenChestButton");
    Press("SkipAllButton");
    RunUntilCalm();
    TakePicture("chest_hurried");
    ASSERT_EQ(System().ChestsRef()->Rewards.size(), many.size());
    for (const auto& card : System().ChestsRef()->Rewards) {
        // A hurried card must end up as it would have without the hurry: fully opaque and at its
        // normal size, not stuck halfway through its animation.
        const engine::Object& body = *card->GetObject()->Child("Body");
        EXPECT_EQ(body.Get<engine::CanvasGroup>()->Alpha(), 1);
        EXPECT_NEAR(body.LocalScale().x, 1, 0.01f);
    }
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return show.IsDone(); }));
}

// ChestWaits can't be used here, as it looks for another chest. The buttons must appear even
// though nothing can be loaded under this name, or the player would be stuck.
TEST_F(ChestsTest, ChestWithoutAModelStillDealsItsCards) {
    StartGame();
    const auto show =
        System().ShowRewards("ChestThatNobodyPainted", {{.RewardType = Kind::SoftCurrency, .Quantity = 10}});
    Press("OpenChestButton");
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return show.IsDone(); }));
}

// With real taps, as in the window: for a moment after the cards are dealt, a tap doesn't close the chest.
TEST_F(ChestsTest, TapThatWasMeantToHurryTheCardsDoesNotCloseTheChest) {
    StartGame();
    // How long the button has been visible when it is tapped, and whether the tap closes the
    // chest. With a limit of 0.4 seconds, a tap after 0.6 counts and one after 0.1 doesn't.
    struct {
        double seen;
        bool leaves;
    } const taps[] = {{0.6, true}, {0.1, false}};
    for (const auto& tap : taps) {
        const auto show = System().ShowRewards("ChestBaseCommon", {{.RewardType = Kind::SoftCurrency, .Quantity = 10}});
        ASSERT_TRUE(ChestWaits());
        Press("OpenChestButton");
        ASSERT_TRUE(RunUntil([] { return engine::Object::Find("SkipChestButton") != nullptr; }));
        const double at = engine::Clock::RealNow() + tap.seen;
        ASSERT_TRUE(RunUntil([at] { return engine::Clock::RealNow() >= at; }));
        // The tap goes to a place on the screen and through the engine's input, since the delay
        // under test depends on when a finger comes down.
        const auto place = engine::Finger::FindPlace(engine::Object::Find("SkipChestButton"));
        ASSERT_TRUE(place);
        // Set just for this tap and put back to 0 right after it, so that the other presses in
        // this test aren't ignored for coming too early.
        engine::Input::double_tap_time = 0.4;
        engine::Input::Press(*place);
        engine::Input::Release(*place);
        engine::Loop::RunFrames(2);
        engine::Input::double_tap_time = 0;
        EXPECT_EQ(!engine::Object::Find("SkipChestButton"), tap.leaves)
            << "the button was tapped after this many seconds: " << tap.seen;
        // The early tap was ignored and the chest is still open, so it is closed here; the result
        // could never be done otherwise.
        if (!tap.leaves) Press("SkipChestButton");
        EXPECT_TRUE(RunUntil([&] { return show.IsDone(); }));
    }
}

TEST_F(ChestsTest, TooltipOfACardClosesWithTheChest) {
    StartGame();
    const auto show = System().ShowRewards("ChestBaseCommon", {{.RewardType = Kind::SoftCurrency, .Quantity = 10}});
    ASSERT_TRUE(ChestWaits());
    Press("OpenChestButton");
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("SkipChestButton") != nullptr; }));
    // The tooltip belongs to a manager that outlives the chest, so it doesn't vanish with the
    // cards. It has to be closed when the chest is.
    System().ChestsRef()->Rewards.front()->RewardButton->Click();
    ASSERT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; }));
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return show.IsDone(); }));
    EXPECT_FALSE(ToolTipManager::Instance()->IsShowing) << "the tooltip would cover the next chest";
}

}  // namespace
}  // namespace game
