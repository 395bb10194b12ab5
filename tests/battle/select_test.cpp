// The battle selection, with the content that ships.

#include "battle/battle_loader.h"
#include "battle/select/battle_select_content.h"
#include "battle/select/battle_select_content_scroller.h"
#include "battle/select/battle_select_view.h"
#include "battle/select/friendling_option.h"
#include "battle/select/raid_popup.h"
#include "battle/select/team_option.h"
#include "combat/hud/battle_consumables.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "content/util/scene_helpers.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "engine/anim/animated.h"
#include "engine/base/contains.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "engine/ui/rect_transform.h"
#include "frame/nav_bar_view.h"
#include "frame/pop_up_handler.h"
#include "game_test.h"
#include "map/chapter_map.h"
#include "map/farming.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/view/monster_tokens.h"
#include "notify/message_system.h"
#include "rewards/chests/chest_reward_card.h"
#include "shop/shop.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {
namespace {

// Opens the battle selection from nodes of the map and checks what its pages show and where their
// buttons lead: fights, chest keys, team suggestions, raids, packed items and quick battles.
// SetProgress prepares the saved player and therefore runs before StartGame; later changes go to
// the live data behind DataLayer. OpenAt then loads the map, finds the node and waits until its
// page is calm. Pages are read through the scroller, which has a placeholder for each node of the
// chapter but fills only those near the current one. Whether a fight really began is read from
// StateManager, and its details from BattleLoader. The numbers here are the ids of the three items
// that are packed by default.
constexpr unsigned kTea = 2933146561, kLid = 1765343616, kHandkerchief = 848792476;

class BattleSelectTest : public GameTest {
protected:
    // Looks up the one instance at each call, so no test has to keep a pointer across a restart.
    BattleSelectView& view() { return *BattleSelectView::Instance(); }
    BattleSelectContentScroller& pages() { return *view().ContentScroller; }

    // Gives the player four creatures, and victories in all battles before this one.
    void SetProgress(int battle) {
        // The medals cycle through the values 1, 2 and 3. Battle 4 gets 1 + 4 % 3 = 2, and battle
        // 5 gets 1 + 5 % 3 = 3, which is gold. Some tests rely on these two.
        for (int won = 0; won < battle; ++won)
            player.user->BattleProgressT1.SetBattleMedal(won, MedalQuality(1 + won % 3));
        // The counts are derived from the medals of the single battles, so they can only be
        // computed after the loop.
        player.user->InferMedalCounts();
        player.user->ccb = battle;
        for (const unsigned species : {1u, 2u, 3u, 4u}) player.AddMonster(species, 5);
    }
    // Needs a panel in the current placeholder, because front() of an empty list is undefined. The
    // page that is open has one.
    BattleSelectContent& CurrentPage() {
        return *pages().PlaceholderList[size_t(pages().CurrentIndex)]->Children().front()->Get<BattleSelectContent>();
    }
    std::string WordsOfChallenge() { return CurrentPage().Challenge->MessageKey; }
    // Returns the nodes of all pages that hold a panel, in their order.
    std::vector<int> ShownNodes() {
        // Placeholders without a panel add nothing. With node 3 open, at the start of its chapter,
        // the result is 3 and 4; one page further it is 3, 4 and 5.
        std::vector<int> nodes;
        for (const engine::Ref<engine::Object>& page : pages().PlaceholderList)
            for (const engine::Object* panel : page->Children())
                nodes.push_back(panel->Get<BattleSelectContent>()->NodePID);
        return nodes;
    }
    void OpenAt(int node) {
        Open<State::Map>();
        // Finding a node needs a loaded chapter, and the state alone doesn't tell whether there is
        // one. A failed ASSERT_TRUE leaves only this helper, and the calling test goes on.
        ASSERT_TRUE(
            RunUntil([] { return MapManager::Instance()->Initialised && MapManager::Instance()->LoadedChapter(); }));
        Node* place = MapManager::Instance()->LoadedChapter()->FindNode(node);
        ASSERT_TRUE(place);
        place->TryShowBattleSelect(true);
        // Both conditions are checked so that the helper also waits for the end of the transition.
        ASSERT_TRUE(
            RunUntil([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
        RunUntilCalm();
    }
    // The chest of battle 1 contains a creature. A player without keys fights for it, with victories in all battles
    // before `progress`.
    bool OpensChestWithoutAKey(int progress) {
        SetProgress(progress);
        StartGame();
        // Set after the start, in the live data, so that the player is without keys when the page
        // opens.
        DataLayer::Instance()->UserKeyData->keys = 0;
        OpenAt(1);
        Press("Fight");
        EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
        // The answer is read only when no request is pending, since the server has a part in
        // starting the battle.
        EXPECT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
        return BattleLoader::Instance()->Key;
    }
};

TEST_F(BattleSelectTest, SelectedFriendlingStaysWhilePagesAreTurned) {
    SetProgress(82);
    player.user->lvl = 20;
    StartGame();
    OpenAt(78);
    // Finds the panel anew at each call, because the current index changes while the test turns
    // pages.
    const auto page = [&] {
        return pages().PlaceholderList[size_t(pages().CurrentIndex)]->Children().front()->Get<BattleSelectContent>();
    };
    // The first option is the one selected by default. Choosing the last of at least two makes
    // sure that the selection is really remembered.
    ASSERT_GT(page()->FriendlingOptions.size(), 1u);
    page()->SelectFriendling(*page()->FriendlingOptions.back());
    const unsigned chosen = page()->FriendlingOptionData->PID;
    pages().ScrollToNextBattle();
    ASSERT_TRUE(RunUntil([&] { return view().PendingBattle->PID == 79; }));
    pages().ScrollToPreviousBattle();
    ASSERT_TRUE(RunUntil([&] { return view().PendingBattle->PID == 78; }));
    EXPECT_EQ(page()->FriendlingOptionData->PID, chosen);
    // Turning pages and refreshing one are separate ways to lose the choice, so both are checked.
    page()->Refresh();
    EXPECT_EQ(page()->FriendlingOptionData->PID, chosen);

    FriendlingOption& helper = *page()->FriendlingOptions.back();
    const std::string level = std::to_string(helper.GetFriendlingData().Level);
    EXPECT_EQ(helper.GetObject()->Part<engine::Text>("Level").Content(), "Level " + level);
    EXPECT_EQ(helper.GetObject()->Part<engine::Text>("Face/Level").Content(), level);
    // Counts active lines only, since hidden ones may be among the children too.
    const auto shown = [&] {
        return std::ranges::count_if(helper.SpecialModsRoot->Children(), &engine::Object::ActiveSelf);
    };
    const auto lines = shown();
    // If no line were shown, the later comparison with this number would hold even for an empty
    // list.
    EXPECT_GT(lines, 0);
    for (const engine::Object* line : helper.SpecialModsRoot->Children())
        EXPECT_NE(line->Part<engine::Text>("Sentence").Content(), "") << "icons alone would explain nothing here";
    // Raises the number of children to the preload count, while the number of visible lines must
    // stay as it was.
    helper.PreloadModDescriptionTemplates();
    EXPECT_EQ(helper.SpecialModsRoot->Children().size(), size_t(helper.ModDescriptionPreloadCount));
    EXPECT_EQ(shown(), lines) << "lines created in advance are hidden";

    // Reads the text through the page each time, so that it sees what the last refresh has
    // written.
    const auto promise = [&] {
        const FriendlingOption& option = *page()->FriendlingOptions.back();
        return option.SpecialModsRoot->Children().front()->GetInChildren<engine::Text>(true)->Content();
    };
    const std::string before = promise();
    // The first team member is the leader. Only the grade changes here, so a different text can
    // come from nothing else.
    page()->TeamMembers.front()->Monster->Grade = MonsterGrade::S;
    page()->Refresh();
    EXPECT_NE(promise(), before) << "the friendling's ability depends on the leader's grade";

    // Replaces the offers stored for node 78. Both were rolled at level 9, which makes it visible
    // whether the page adapts the level to the leader.
    view().CompanyAt[78] = {.Offers = {{.PID = 5, .Level = 9}, {.PID = 0, .Level = 9}}};
    page()->Refresh();
    EXPECT_EQ(page()->FriendlingOptionData->PID, 5u) << "the first offer must be selected, not the species with PID 0";
    EXPECT_EQ(page()->FriendlingOptionData->Level, page()->TeamMembers.front()->Monster->Level + 1)
        << "the friendling must be one level above the leader, though it was rolled for a stronger one";
}

// The rarest creatures drop tokens only at higher difficulties.
TEST_F(BattleSelectTest, RewardsThatNeverDropAreNotShown) {
    // Battles 0 to 55 are won, so node 56 is the next one and can be opened.
    SetProgress(56);
    StartGame();
    OpenAt(56);
    const BattleSelectContent& page =
        *pages().PlaceholderList[size_t(pages().CurrentIndex)]->Children().front()->Get<BattleSelectContent>();
    EXPECT_FALSE(page.ChanceRewardsParent->ActiveSelf());
    // Counts the cards that exist, whether or not they are visible. A hidden parent alone wouldn't
    // show that the list itself is right.
    EXPECT_EQ(
        std::ranges::count_if(page.RewardCards,
                              [](const auto& card) { return card->Reward.RewardType == ZXObjectType::ManaStone; }),
        3)
        << "kinds of mana stones that only drop by chance aren't shown";
}

// A single battle may drop fewer tokens than it takes to summon the creature.
TEST_F(BattleSelectTest, TokenTooltipSaysHowManyDropHereAndHowManyItTakes) {
    SetProgress(82);
    player.user->lvl = 20;
    StartGame();
    OpenAt(78);
    const BattleSelectContent& page =
        *pages().PlaceholderList[size_t(pages().CurrentIndex)]->Children().front()->Get<BattleSelectContent>();
    const auto token = std::ranges::find_if(
        page.RewardCards, [](const auto& card) { return card->Reward.RewardType == ZXObjectType::MonsterToken; });
    // The iterator is dereferenced below, which is undefined for the end of the list.
    ASSERT_NE(token, page.RewardCards.end());
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>((*token)->Reward.ObjectId);
    // The first number depends on the difficulty and the rarity, the second on the rarity alone.
    // Both come from the rules and not from the test, so that it keeps working when these are
    // tuned.
    const int here = UtilityMethods::GetMaxMonsterTokenOnNode(BattleTier::Normal, species->RarityString),
              needed = MonsterTokens::RulesOf(species->Rarity)->TokenRequiredToSummon;
    // If the numbers were equal, one of them in the text would satisfy both searches.
    ASSERT_NE(here, needed);
    for (const std::string& said : {engine::ToText(here), engine::ToText(needed), species->InterfaceName})
        EXPECT_NE((*token)->TooltipOverride.find(said), std::string::npos) << (*token)->TooltipOverride;
}

TEST_F(BattleSelectTest, StartsTheBattleOfTheMapNode) {
    SetProgress(8);
    StartGame();
    OpenAt(5);
    TakePicture("select");
    // Checked before the fight, so that a wrong page and a wrong start can be told apart.
    EXPECT_EQ(view().PendingBattle->PID, 5);
    Press("Fight");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 60) << "battles run at the full frame rate";
}

TEST_F(BattleSelectTest, FirstTapIsIgnoredIfThePageOpenedUnderTheFinger) {
    SetProgress(8);
    StartGame();
    OpenAt(5);
    Press("Back");
    engine::Loop::RunFrames(60);  // taps in quick succession may be ignored for other reasons
    // Turns on the time in which a tap after another is ignored. The value is shared by all of the
    // input, so it goes back to 0 below, before later tests tap.
    engine::Input::double_tap_time = 0.4;
    StateManager::ChangeState<State::BattleSelect>();  // as the map does when a new node has opened
    engine::Loop::RunFrames(5);
    // Comes five frames after the page has opened again and must do nothing. The second tap
    // follows 60 frames later and must count.
    Press("Fight");
    engine::Loop::RunFrames(60);
    // A change of state that has merely begun would also mean that the tap was taken, hence the
    // second condition.
    EXPECT_TRUE(StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState());
    Press("Fight");
    engine::Input::double_tap_time = 0;
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
}

TEST_F(BattleSelectTest, ArrowsLeadToTheBattlesBeforeAndAfter) {
    SetProgress(8);
    StartGame();
    OpenAt(3);  // the first node of its chapter
    // The chapter has the nodes 3 to 8, so the index of a page is its node minus 3.
    ASSERT_EQ(pages().OrderedNodeList.size(), 6u);
    EXPECT_EQ(ShownNodes(), (std::vector{3, 4}));
    // Compares all texts of the page in their order, so a change of the content or the layout
    // shows here. Nodes count from zero but titles from one, which is why node 3 is called Battle
    // 4.
    EXPECT_EQ(TextsIn("Page"),
              "Lamp Number One | Battle 4 | All forty are number one. Larkspur won't rank lamps. | Round 1 | Round 2 | "
              "Your team | 5 | D | Strength | 17 | Theirs: | 13 | Change | Suggest | Tokens: 0/20 | 0 | 0 | 0 | 5/5 | "
              "Fight | 1 | Win three stars. Then an armchair ticket fetches the reward.");
    Press("After");
    RunUntilCalm();
    EXPECT_EQ(view().PendingBattle->PID, 4);
    EXPECT_EQ(ShownNodes(), (std::vector{3, 4, 5}));
    EXPECT_EQ(Node::SelectedNode->PID(), 4) << "the map must select the same node";
    // Index 5 is node 8, the last page. Only the panels for 7 and 8 may remain; those of 3, 4 and
    // 5 have to be gone.
    pages().ScrollView->ScrollToElement(5, false);  // across several pages
    RunUntilCalm();
    EXPECT_EQ(view().PendingBattle->PID, 8);
    EXPECT_EQ(ShownNodes(), (std::vector{7, 8}));
    Press("Before");
    RunUntilCalm();
    EXPECT_EQ(view().PendingBattle->PID, 7);
    // Starting from node 7, three taps with three frames between them must lead to 6, 5 and 4. If
    // taps during the slide were lost, the result would be higher.
    for (int tap = 0; tap < 3; ++tap) {  // while the pages still slide
        ASSERT_TRUE(engine::Finger::Tap("Before"));
        engine::Loop::RunFrames(3);
    }
    EXPECT_EQ(view().PendingBattle->PID, 4);
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>(); }));
}

TEST_F(BattleSelectTest, ShowsTheLandscapeOfTheBattle) {
    SetProgress(8);
    StartGame();
    OpenAt(3);
    // The page and the battle have to show the same weather, so the same name is looked up again
    // after the fight has begun.
    EXPECT_TRUE(pages().Place->Children().front()->Child("Rain")) << "it rains in this part of the chapter";
    Press("Fight");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>() && !StateManager::IsChangingState(); }));
    EXPECT_TRUE(engine::Object::Find("Rain"));
}

TEST_F(BattleSelectTest, ShorterChapterHasFewerPages) {
    SetProgress(8);
    StartGame();
    OpenAt(8);
    // Node 8 is the last of six pages, so its index doesn't exist in the shorter chapter that
    // follows.
    EXPECT_EQ(pages().CurrentIndex, 5);
    // Switches the pages to the chapter with index 0, which has three of them. The index must drop
    // from 5 to 2, the last valid one.
    pages().UpdatePlaceholders(0);
    engine::Loop::RunFrames(40);  // until the view has scrolled back to the last remaining page
    EXPECT_EQ(pages().PlaceholderList.size(), 3u);
    EXPECT_EQ(pages().CurrentIndex, 2);
}

TEST_F(BattleSelectTest, PageFitsTheWindowAfterItsShapeHasChanged) {
    SetProgress(8);
    StartGame();
    // The tall shape is set before the page opens, so the pages are laid out for it first and must
    // then adapt to the shorter one.
    engine::SetScreen({1080, 2340}, 400);
    OpenAt(5);
    TakePicture("select_high");
    engine::SetScreen({1080, 1920}, 400);
    engine::Loop::RunFrames(5);
    TakePicture("select_again");
    // Node 5 has index 5 - 3 = 2. The page must fill the new window, and its centre lies at half
    // of 1080 and half of 1920.
    const engine::RectTransform& page = *engine::RectTransform::Of(pages().PlaceholderList[2].Get());
    EXPECT_EQ(page.Size(), engine::Vec2(1080, 1920));
    EXPECT_EQ(page.ScreenPoint(page.Area().Center()), engine::Vec2(540, 960));
}

TEST_F(BattleSelectTest, AsksBeforeAChestIsMissed) {
    // Battle 5 is the first without a victory, so its chest can still be missed.
    SetProgress(5);
    StartGame();
    DataLayer::Instance()->UserKeyData->keys = 0;
    OpenAt(5);
    TakePicture("select_no_key");
    Press("Fight");
    RunUntilCalm();
    TakePicture("select_question");
    EXPECT_EQ(TextsIn("KeyWarning"),
              "Out of keys | You can win without one. But the chest is packed properly only the first time, and would "
              "stay shut. | 5 keys on a ring | Fight anyway | 20");
    // Counts the pictures in the question that use the same sprite as the chest on the page. None
    // would mean a wrong chest, and two a leftover.
    const engine::Sprite& chest = CurrentPage().chestCard->IconSprite->Sprite();
    const auto pictures = engine::Object::Find("KeyWarning")->GetAllInChildren<engine::Image>();
    EXPECT_EQ(std::ranges::count(pictures, chest, &engine::Image::Sprite), 1)
        << "the question must show the chest that would stay shut";
    // The fight mustn't start behind the question while the player is still deciding.
    EXPECT_FALSE(StateManager::IsChangingState());
    ASSERT_TRUE(PopUpHandler::Instance()->HasActivePopup());
    Press("Cancel");  // fight without a key
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
    EXPECT_FALSE(BattleLoader::Instance()->Key);
}

TEST_F(BattleSelectTest, KeysCanBeBought) {
    SetProgress(5);
    // Belongs to the saved player, so it is set before the start, unlike the keys.
    player.purse->HardCurrency = 100;
    StartGame();
    DataLayer::Instance()->UserKeyData->keys = 0;
    OpenAt(5);
    // Tapping the locked chest and pressing the button for keys are two ways to the same offer,
    // and both are tried.
    CurrentPage().chestCard->RewardButton->Click();
    RunUntilCalm();
    EXPECT_TRUE(PopUpHandler::Instance()->HasActivePopup()) << "the locked chest must offer keys";
    Press("Close");
    RunUntilCalm();
    Press("GetKeys");
    RunUntilCalm();
    TakePicture("select_get_keys");
    // Here Cancel only closes the offer. After Fight, the same button means fighting without a
    // key.
    Press("Cancel");
    RunUntilCalm();
    EXPECT_FALSE(PopUpHandler::Instance()->HasActivePopup());
    EXPECT_TRUE(StateManager::IsState<State::BattleSelect>());
    EXPECT_EQ(DataLayer::Instance()->UserKeyData->keys, 0);

    Press("GetKeys");
    RunUntilCalm();
    Press("Confirm");
    EXPECT_TRUE(RunUntil([] { return DataLayer::Instance()->UserKeyData->keys == 5; }));
    // Five keys cost 20, so 80 of the 100 are left. This is also enough for the second purchase
    // below.
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, 80);
    EXPECT_FALSE(PopUpHandler::Instance()->HasActivePopup());

    // If the player was about to fight, the battle starts right after the purchase.
    DataLayer::Instance()->UserKeyData->keys = 0;
    Press("Fight");
    RunUntilCalm();
    Press("Confirm");
    // No second press of Fight is needed: the purchase itself has to continue what the player
    // began.
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
    EXPECT_TRUE(BattleLoader::Instance()->Key);
}

// The player was asked twice whether they want keys for the battle. First they lacked the gems, and bought something
// else in the market; then they closed the question. Keys that they buy later mustn't start the battle.
TEST_F(BattleSelectTest, KeysBoughtLaterStartNoBattle) {
    SetProgress(8);
    player.user->lvl = 10;
    player.purse->SoftCurrency = 5000;
    StartGame();
    const auto press = [](const char* button) {
        Press(button);
        RunUntilCalm();
    };
    DataLayer::Instance()->UserKeyData->keys = 0;
    OpenAt(8);
    // Fight opens the question, Confirm tries to buy, and Cancel leaves the attempt unfinished.
    // Something that waits for the keys could survive this.
    for (const char* button : {"Fight", "Confirm", "Cancel"}) press(button);
    Open<State::Shop>();
    Shop& shop = *Shop::Instance();
    // Buys the first pack that is paid in coins and affordable with 5000, then stops, so that
    // exactly one purchase is made.
    for (const ContentDataObject* pack : shop.GetAvailableItemsOfType<ContentShopPackData>())
        if (pack->GetCostType() == ZXObjectType::SoftCurrency && pack->GetCostValue() < 5000) {
            shop.PurchaseItem(*pack);
            break;
        }
    // Falling coins show that the purchase has gone through. Only then has the shop reported a
    // success that isn't about keys.
    ASSERT_TRUE(RunUntil([&] { return DataLayer::Instance()->UserCurrencyData->SoftCurrency < 5000; }));

    OpenAt(8);
    // Beside closes the question without an answer, the second way to leave something waiting.
    for (const char* button : {"Fight", "Beside"}) press(button);
    DataLayer::Instance()->UserKeyData->keys = 5;
    // Reports a purchase by hand, after the keys were put into the live data. A listener left from
    // either question would now start the battle.
    shop.TransactionComplete.Raise({.Success = true, .PID = 631161040});
    // A wrong start would need some frames to show, so the check can't follow at once.
    engine::Loop::RunFrames(60);
    EXPECT_TRUE(StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState());
}

TEST_F(BattleSelectTest, NoKeysAreBoughtIfOneArrivesDuringTheQuestion) {
    SetProgress(5);
    player.purse->HardCurrency = 100;
    StartGame();
    DataLayer::Instance()->UserKeyData->keys = 0;
    OpenAt(5);
    Press("Fight");
    RunUntilCalm();
    // The key arrives while the question is open, so the answer is based on a number that is out
    // of date.
    DataLayer::Instance()->UserKeyData->keys = 1;
    Press("Confirm");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
    EXPECT_TRUE(BattleLoader::Instance()->Key);
    // The price would have been 20. An unchanged 100 together with a used key shows that the new
    // key was taken instead.
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, 100);
}

TEST_F(BattleSelectTest, ShowsTheChallengeOfTheBattle) {
    SetProgress(8);
    // This challenge belongs to the page after node 5, so one page shows an open challenge and the
    // next a finished one.
    player.user->SetChallengeComplete(11);
    StartGame();
    OpenAt(5);
    EXPECT_EQ(WordsOfChallenge(), "Hit an enemy for 500 or more.\nThat is worth 150 Coins.");
    Press("After");
    RunUntilCalm();
    EXPECT_EQ(WordsOfChallenge(), "Hit an enemy for 800 or more.\nDone, and paid for.");
}

TEST_F(BattleSelectTest, ChestWithACreatureOpensWithoutAKey) {
    // Only battle 0 is won, so this is the first fight for the chest of battle 1.
    EXPECT_TRUE(OpensChestWithoutAKey(1));
}

TEST_F(BattleSelectTest, ChestWithACreatureOpensWithoutAKeyOnlyOnce) {
    // Battle 1 has a medal as well, so its chest was already opened and the exception no longer
    // applies.
    EXPECT_FALSE(OpensChestWithoutAKey(2));
}

TEST_F(BattleSelectTest, AWonBattleCanBeRepeatedWithoutAKey) {
    SetProgress(5);
    StartGame();
    DataLayer::Instance()->UserKeyData->keys = 0;
    OpenAt(4);
    const auto& page =
        *pages().PlaceholderList[size_t(pages().CurrentIndex)]->Children()[0]->Get<BattleSelectContent>();
    // Battle 4 got the medal with value 2, so two of the signs must be lit.
    EXPECT_EQ(
        std::ranges::count_if(page.Medals, [&](const auto& medal) { return medal->Sprite() == page.MedalActive; }), 2);
    // Although there are no keys, no question may come in between, because the chest isn't at
    // stake any more.
    Press("Fight");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
}

TEST_F(BattleSelectTest, OpeningConversationIsNotRepeatedAfterTheVictory) {
    SetProgress(8);
    StartGame();
    int dialogues = 0;
    const engine::SubscriptionOwner self;
    // Subscribed before the battle is opened, so that no conversation can be missed.
    DialogueSystem::Instance()->DialogueStartedEvent.Add(&self, [&](const auto&) { ++dialogues; });
    OpenAt(6);
    Press("Fight");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
    // Without a conversation in the battle's data, a count of zero would prove nothing.
    ASSERT_FALSE(BattleLoader::Instance()->BattleEntry->dialogue_id.empty());
    // The count is read only after the battle has been set up, because a conversation could still
    // begin until then.
    EXPECT_TRUE(RunUntil([] { return BattleLoader::Instance()->IsPostBattleInitialized; }));
    EXPECT_EQ(dialogues, 0);
}

TEST_F(BattleSelectTest, BattleMusicPlaysDuringTheOpeningConversation) {
    // Battle 6 isn't won yet, so its opening conversation plays. With a progress of 8 it wouldn't.
    SetProgress(6);
    StartGame();
    // Keeps this value if no conversation begins, and gets it again if one begins without music.
    // The check at the end catches both.
    SoundEvent music = SoundEvent::Invalid;
    const engine::SubscriptionOwner self;
    DialogueSystem::Instance()->DialogueStartedEvent.Add(
        &self, [&](const auto&) { music = ZXAudioManager::Instance()->CurrentBattleBGM; });
    OpenAt(6);
    Press("Fight");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
    ASSERT_TRUE(RunUntil([] { return BattleLoader::Instance()->IsPostBattleInitialized; }));
    EXPECT_NE(music, SoundEvent::Invalid);
}

// The player has just won more creatures. The page mustn't call a team with a single one the best team.
TEST_F(BattleSelectTest, FreePlaceInTheTeamIsMarked) {
    // Written out instead of calling SetProgress, which would add four creatures where the test
    // needs two.
    player.user->BattleProgressT1.SetBattleMedal(0, MedalQuality::Gold);
    player.user->ccb = 1;
    player.AddMonster(1, 1);
    player.AddMonster(2, 1);
    StartGame();
    // Puts the first creature into place 0 and leaves the second one free for another place.
    DataLayer::Instance()->UserGameData->UserTeamData.AddTeamMemberToCurrentTeam(
        *MonsterCollection::Instance()->GetMonstersList().front()->MUID, 0, false);
    OpenAt(1);
    const auto& page =
        *pages().PlaceholderList[size_t(pages().CurrentIndex)]->Children().front()->Get<BattleSelectContent>();
    // Place 0 is taken, and one creature is left over, so the sign may be lit at place 1 only and
    // not at place 2.
    const auto is_lit = [&](size_t place) { return page.FreePlaceSigns[place]->ActiveInHierarchy(); };
    EXPECT_EQ((std::vector{is_lit(0), is_lit(1), is_lit(2)}), (std::vector{false, true, false}));
    EXPECT_FALSE(page.UsingSuggestedTeam->ActiveInHierarchy());
    TakePicture("select_room_for_more");
}

TEST_F(BattleSelectTest, SuggestedTeamCanBeUsedAndUndone) {
    SetProgress(5);
    StartGame();
    OpenAt(5);
    const TeamData& teams = DataLayer::Instance()->UserGameData->UserTeamData;
    // This is a copy, while the teams are a reference to live data. It keeps the old members for
    // the comparisons after Use and Undo.
    const std::vector<int> before = teams.GetCurrentTeamData()->Members;
    Press("Use");
    EXPECT_EQ(teams.GetTeamMembers(teams.CurrentTeamIndex).size(), 3u);
    EXPECT_NE(teams.GetCurrentTeamData()->Members, before);
    engine::Loop::RunFrames(2);
    Press("Undo");
    EXPECT_EQ(teams.GetCurrentTeamData()->Members, before);
}

TEST_F(BattleSelectTest, RaidsShowTheirRewards) {
    SetProgress(8);
    player.purse->RaidTicket = 2;
    StartGame();
    // Only the coins have a booster, so the colour checked below must belong to their card.
    const RewardData coins{
        .RewardType = ZXObjectType::SoftCurrency, .Quantity = 40, .AppliedBoosterType = BoosterType::GoldFromBattle};
    const RewardData ticket{.RewardType = ZXObjectType::RaidTicket, .Quantity = 1};
    // The used key is a reward with a negative quantity. It lowers the count of keys and gets no
    // card, so two cards remain.
    const RewardData key{.RewardType = ZXObjectType::Key, .Quantity = -1};
    // The reply is prepared before the raid, and the returned object records the requests that
    // were sent.
    auto& raids = ReplyWith(MBattleRaid::SMsg{.CurrencyDecrements = {key},
                                              .CommonRewards = {coins},
                                              .ChestRewards = {ticket},
                                              .Chest = "ChestBaseCommon",
                                              .UsedKey = true});
    OpenAt(5);  // won with a gold medal
    Press("Raid");
    RunUntilCalm();
    TakePicture("raid");
    ASSERT_EQ(raids.Requests.size(), 1u);
    EXPECT_EQ(raids.Requests[0].BattleID, 5);
    EXPECT_EQ(raids.Requests[0].UserDisplayedRating, view().PendingBattle->Rating());
    // The coins are added when the raid is answered, before the player has taken anything.
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->SoftCurrency, 40);
    ASSERT_EQ(view().ContentScroller->RaidPopup->RewardCards.size(), 2u);
    EXPECT_EQ(view().ContentScroller->RaidPopup->RewardCards[1]->Desc->Color(), UtilityMethods::BoosterEffectColor)
        << "the amount must show that a booster has raised it";

    bool is_taken = false;
    const engine::SubscriptionOwner self;
    // Added before the rewards are taken, so that the end of the raid can't be missed.
    view().RaidCompleteEvent.Add(&self, [&] { is_taken = true; });
    Press("TakeRaid");
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("OpenChestButton") != nullptr; }));
    // The reply has already used a key, but the screen must show the old count of 5 until the
    // chest is opened, and then 4.
    const engine::Text& keys = *engine::Object::Find("Key")->Child("Count")->Get<engine::Text>();
    EXPECT_EQ(keys.Content(), "5");
    Press("OpenChestButton");
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("SkipChestButton") != nullptr; }));
    EXPECT_EQ(keys.Content(), "4");
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([&] { return is_taken; }));
}

TEST_F(BattleSelectTest, QuickBattleUsesTheFirstCompleteTeam) {
    SetProgress(5);
    StartGame();
    UserData& user = *DataLayer::Instance()->UserGameData;
    // A place with -1 is empty. Team 0 therefore has one member and team 2 has three, so the quick
    // battle must pass over the first and make team 2 the active one.
    user.UserTeamData.Teams[0].Members = {0, -1, -1};
    user.UserTeamData.Teams[2].Members = {2, 1, 0};
    ASSERT_TRUE(RunUntil([] { return BattleSelectView::CanQuickBattle(); }));
    // With -1 no battle is named, and the next one is taken: 5, because 0 to 4 are won.
    view().QuickBattleSelect(-1);
    EXPECT_EQ(user.active_team, 2);
    EXPECT_EQ(BattleLoader::Instance()->BattleEntry->PID, 5);
    EXPECT_GT(BattleLoader::Instance()->DisplayedRating, 0);
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>(); }));
}

// The map may not have loaded the chapter of that battle.
TEST_F(BattleSelectTest, QuickBattleIsTheNextOneAtTheSelectedDifficulty) {
    SetProgress(15);
    player.user->SetBattleProgressBit(0, BattleTier::Hard, true, MedalQuality::Gold);
    StartGame();
    Open<State::Hub>();
    UserData& user = *DataLayer::Instance()->UserGameData;
    user.SetBattleProgressBit(15, BattleTier::Normal, true, MedalQuality::Gold);
    for (int battle = 16; battle <= 28; ++battle)
        user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    // At the hard level only battle 0 is won, so 1 is next. At the normal one 0 to 28 are won, so
    // 29 is next. The difficulty has to be set before the quick battle, which depends on it.
    for (const auto& [difficulty, next] : {std::pair(BattleTier::Hard, 1), {BattleTier::Normal, 29}}) {
        user.SetCurrentBattleTier(difficulty);
        view().QuickBattleSelect(-1);
        ASSERT_TRUE(
            RunUntil([] { return StateManager::IsState<State::Battle>() && !StateManager::IsChangingState(); }));
        EXPECT_EQ(BattleLoader::Instance()->BattleEntry->PID, next);
        // The next pass has to start from the town again, because the quick battle has left it.
        Open<State::Hub>();
    }
}

// The player last looked at an older chapter, and starts the battle from the news screen in the town.
TEST_F(BattleSelectTest, MapOpensAtTheNodeOfTheQuickBattle) {
    SetProgress(20);
    StartGame();
    MapManager& map = *MapManager::Instance();
    // Moves the map away from the newest node, so that reaching node 20 later can only be due to
    // the quick battle.
    map.TravelToNode(5);
    ASSERT_TRUE(RunUntil([&] { return map.CurrentNodeIndex == 5 && !StateManager::IsChangingState(); }));
    Open<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return BattleSelectView::CanQuickBattle(); }));
    view().QuickBattleSelect(-1);
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>() && !StateManager::IsChangingState(); }));
    Open<State::Map>();
    EXPECT_TRUE(RunUntil([&] { return map.CurrentNodeIndex == 20; }));
    // The index alone could be right while another chapter is loaded. Finding the node proves that
    // the chapter has changed too.
    EXPECT_TRUE(map.LoadedChapter()->FindNode(20));
}

TEST_F(BattleSelectTest, NoPageLeadsPastAnObstacleOnTheMap) {
    SetProgress(21);
    StartGame();
    Open<State::Hub>();
    // The victory is recorded while the map is closed, so the map finds the next node barred when
    // it opens.
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(21, BattleTier::Normal, true, MedalQuality::Gold);
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([] { return MapManager::Instance()->IsBarred(22); }));
    OpenAt(21);
    // Node 22 may exist in the chapter, but the list of pages must end before it.
    EXPECT_EQ(pages().OrderedNodeList.back()->PID, 21);
    Open<State::Map>();
    view().QuickBattleSelect(-1);
    // A battle that starts by mistake would need some time to change the state, so the check waits
    // until everything is calm.
    RunUntilCalm();
    EXPECT_TRUE(StateManager::IsState<State::Map>());
}

// Quick battles can be started from the news screen even if the map isn't loaded, and right after a restart.
TEST_F(BattleSelectTest, QuickBattleLeadsToTheObstacleOnTheMap) {
    SetProgress(22);
    engine::Preferences::SetInt("LastNodeOpened", 21);  // node 22 hasn't been opened yet
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([] { return MapManager::Instance()->IsBarred(22); }));
    // Each pass ends with a restart, so the second one begins without a map loaded in this
    // session. The texts also name the pass in a failure message.
    for (const char* when : {"at once", "after the next start", "after a defeat"}) {
        Open<State::Hub>();
        // One side is a std::string, so the texts are compared. Two plain pointers would compare
        // addresses.
        if (when == std::string("after a defeat")) {  // the map is loaded, but hasn't been shown yet
            StateManager::ChangeState(State::MonsterCollection(), State::Map());
            ASSERT_TRUE(RunUntil(
                [] { return StateManager::IsState<State::MonsterCollection>() && !StateManager::IsChangingState(); }));
        }
        ASSERT_TRUE(RunUntil([] { return BattleSelectView::CanQuickBattle(); }));
        view().QuickBattleSelect(-1);
        EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }))
            << when;
        Restart();
    }
    Open<State::Map>();
    MessageSystem::Instance()->Show();
    ASSERT_TRUE(RunUntil([] { return bool(MessageSystem::Instance()->MenuContent); }));
    view().QuickBattleSelect(-1);
    // Checked without running a frame, so the inbox must be closed by the call itself.
    EXPECT_FALSE(MessageSystem::Instance()->MenuContent)
        << "the inbox must stay closed, because it would hide the obstacle";
}

TEST_F(BattleSelectTest, BackLeadsFromTheCollectionToTheBattle) {
    SetProgress(5);
    StartGame();
    OpenAt(3);
    Press("ChooseTeam");
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::MonsterCollection>() && !StateManager::IsChangingState(); }));
    RunUntilCalm();
    ASSERT_TRUE(NavBarView::Instance()->NavBackBarActive());
    // When a tap puts a creature into the team, the back bar is hidden and shown again before it has finished moving
    // out.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    NavBarView::Instance()->ShowBackBar(false);
    engine::Loop::RunFrames(3);
    NavBarView::Instance()->ShowBackBar(true);
    RunUntilCalm();
    // A hiding animation that finishes late would switch the bar off here, although it was asked
    // to appear.
    ASSERT_TRUE(engine::Object::Find("Back")->ActiveInHierarchy());
    engine::Object::Find("Back")->Part<engine::Button>("Button").Click();
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
    EXPECT_TRUE(RunUntil([&] { return view().PendingBattle->PID == 3; }));
    // Coming from the map, there is no battle to return to. The way back from the earlier visit
    // mustn't be kept.
    Open<State::Map>();
    Open<State::MonsterCollection>();
    EXPECT_FALSE(NavBarView::Instance()->NavBackBarActive());
}

TEST_F(BattleSelectTest, UndoingASuggestionRestoresTheTeam) {
    SetProgress(5);
    StartGame();
    UserData& user = *DataLayer::Instance()->UserGameData;
    // Use changes team 0 although team 2 is active, so Undo has to remember which team it changed
    // and not just the members.
    user.UserTeamData.Teams[0].Members = {0, -1, -1};
    user.active_team = 2;  // an empty team
    OpenAt(3);
    Press("Use");
    EXPECT_NE(user.UserTeamData.Teams[0].Members, (std::vector{0, -1, -1}));
    Press("Undo");
    EXPECT_EQ(user.UserTeamData.Teams[0].Members, (std::vector{0, -1, -1}));
}

TEST_F(BattleSelectTest, TeamMemberCanBeEnhanced) {
    SetProgress(5);
    StartGame();
    OpenAt(5);
    const engine::Object* page = pages().PlaceholderList[size_t(pages().CurrentIndex)]->Children().front();
    const auto& team = page->Get<BattleSelectContent>()->TeamMembers;
    // Holds its own reference to the option, because the page is left while the test still needs
    // it.
    const engine::Ref<TeamOption> member = team.front();
    for (const auto& other : team)
        EXPECT_EQ(other->Leader->ActiveSelf(), other == member) << "only the leader should wear the crown";
    // Copied before the click, since the state changes afterwards and the page may show something
    // else.
    const int muid = member->Monster->MUID;
    member->MainButton->Click();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(EnhanceSystem::Instance()->TargetMonster->MUID, muid);
}

TEST_F(BattleSelectTest, PlayerWithoutCreaturesGetsAMessage) {
    SetProgress(5);
    // SetProgress has added four creatures, so they are removed after it and before the game
    // starts.
    player.monsters.clear();
    StartGame();
    OpenAt(5);
    Press("Fight");
    RunUntilCalm();
    TakePicture("select_nobody");
    const engine::Object* report = InformationPopUp::Instance()->GetObject();
    EXPECT_EQ(report->Part<engine::Text>("Group/Root/Title").Content(), "Nobody to send");
    EXPECT_TRUE(StateManager::IsState<State::BattleSelect>());
}

TEST_F(BattleSelectTest, QuickBattleUsesAnIncompleteTeamIfNoneIsComplete) {
    SetProgress(5);
    StartGame();
    UserData& user = *DataLayer::Instance()->UserGameData;
    // The only creature stands in the middle, so a check of the first place alone would take this
    // team for an empty one. Team 2 is active and must be left for team 0.
    user.UserTeamData.Teams[0].Members = {-1, 0, -1};
    user.active_team = 2;
    ASSERT_TRUE(RunUntil([] { return BattleSelectView::CanQuickBattle(); }));
    view().QuickBattleSelect(-1);
    EXPECT_EQ(user.active_team, 0);
}

// The bag stays open, and must show that the item is there.
TEST_F(BattleSelectTest, ItemBoughtInABattleCanBeUsedAtOnce) {
    SetProgress(8);
    player.purse->SoftCurrency = 5000;
    StartGame();
    OpenAt(5);
    Press("Fight");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>() && !StateManager::IsChangingState(); }));
    // The bag can be opened only when the panel is enabled, which may be later than the end of the
    // transition.
    ASSERT_TRUE(RunUntil([] { return CombatSystemBase::Instance()->ConsumableActivationPanel->IsEnabled; }));
    Press("Bag");
    RunUntilCalm();
    ConsumableSelectItem* wanted = nullptr;
    const engine::Object* bag = CombatSystemBase::Instance()->ConsumableSelectPopup->GetObject();
    // Takes the last item that the player doesn't own. The pointer stays in use after the
    // purchase, so the bag has to update this item rather than build a new one.
    for (auto* item : bag->GetAllInChildren<ConsumableSelectItem>())
        if (!item->IsOwned()) wanted = item;
    ASSERT_TRUE(wanted);
    wanted->OnPurchase();
    RunUntilCalm();
    Press("Confirm");
    EXPECT_TRUE(RunUntil([&] { return wanted->UseObject->ActiveInHierarchy(); }));
}

// By default, tea, a lid and a handkerchief are packed, even if the player has none of them.
TEST_F(BattleSelectTest, PackedItemsAreAvailableInTheBattleAndAfterARestart) {
    SetProgress(8);
    player.user->lvl = 10;
    player.purse->SoftCurrency = 5000;
    // The player has nine teas but no lid and no handkerchief, so the packed places show both a
    // full and an empty item.
    player.purse->AddSubCurrency<ContentConsumableData>(kTea, 9);
    StartGame();
    const std::vector first = {kTea, kLid, kHandkerchief};
    // Takes the first item outside the default three. 0 means that none was found yet, and later
    // entries no longer replace it.
    unsigned other = 0;  // near the top of the list, so that it is visible
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentConsumableData>())
        if (!other && !engine::Contains(first, pid)) other = pid;
    // Two pieces, which is the number that the second place must show once the item is packed.
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(other, 2);
    const auto packed = []() -> std::vector<unsigned> {
        return DataLayer::Instance()->UserGameData->EquippedConsumables;
    };

    OpenAt(5);
    TakePicture("select_items");
    EXPECT_EQ(packed(), first);
    // Adds up the three colour channels of the first text. A paler count gives the lower sum, so 9
    // teas must beat 0 lids.
    const auto brightness = [](const char* place) {
        const engine::Color color = engine::Object::Find(place)->GetAllInChildren<engine::Text>().front()->Color();
        return color.r + color.g + color.b;
    };
    EXPECT_GT(brightness("First"), brightness("Second")) << "the count of an item that is used up should be paler";
    Press("Second");
    RunUntilCalm();
    TakePicture("select_pack");
    Press("Consumable_" + std::to_string(other));
    RunUntilCalm();
    TakePicture("select_packed");
    // Only the place that was pressed may change. Tea and handkerchief have to keep theirs.
    EXPECT_EQ(packed(), (std::vector{kTea, other, kHandkerchief}));
    EXPECT_EQ(TextOf("Second"), "2");

    Press("Third");  // opens the list, where the player buys another item for this place
    RunUntilCalm();
    Press("Buy");
    RunUntilCalm();
    TakePicture("select_buy");
    // The 5,000 are the player's coins, which the question shows next to the item.
    EXPECT_EQ(
        TextsIn("Question"),
        "Buy this? | x1 | Sunday Roast | Heals one creature completely, on any day of the week. | 5,000 | No | 900");
    Press("Confirm");
    // The purchase arrives later than the press, and must then put the item into the place from
    // which the list was opened.
    ASSERT_TRUE(RunUntil([&] { return packed()[2] != kHandkerchief; }));

    Press("Fight");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Battle>() && !StateManager::IsChangingState(); }));
    RunUntilCalm();
    // The slots in the battle must follow the order of the packed items, including the one bought
    // a moment ago.
    const auto& at_hand = CombatSystemBase::Instance()->ConsumableActivationPanel->ConsumableSlots;
    EXPECT_EQ(at_hand[0]->ConsumablePID, kTea);
    EXPECT_EQ(at_hand[1]->ConsumablePID, other);
    EXPECT_EQ(at_hand[2]->ConsumablePID, packed()[2]);

    const std::vector<unsigned> before = packed();
    // The choice has to be saved, as it would otherwise go back to the default three.
    Restart();
    EXPECT_EQ(packed(), before);
}

// The item is too expensive, and the player takes today's present in the market instead.
TEST_F(BattleSelectTest, ItemIsNotPackedBeforeThePlayerHasIt) {
    SetProgress(8);
    player.user->lvl = 10;
    player.purse->AddSubCurrency<ContentConsumableData>(kTea, 1);
    StartGame();
    OpenAt(5);
    const std::vector<unsigned> before = DataLayer::Instance()->UserGameData->EquippedConsumables;
    // Opens the list for the first place, asks to buy, agrees without having the coins, and gives
    // up. The wish to pack the item must end with this.
    for (const char* button : {"First", "Buy", "Confirm", "Cancel"}) {
        Press(button);
        RunUntilCalm();
    }
    Open<State::Shop>();
    // The player's items change here for another reason. This mustn't be taken for the purchase
    // that was given up.
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(kTea, 1);
    EXPECT_EQ(DataLayer::Instance()->UserGameData->EquippedConsumables, before);
}

}  // namespace
}  // namespace game
