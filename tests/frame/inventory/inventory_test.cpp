// The bag of an experienced player.
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/types/object_type.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "frame/inventory/inventory_view.h"
#include "frame/inventory/item_encyclopedia.h"
#include "game_test.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_info_panel.h"
#include "ui/popups/tool_tip_manager.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;

// Opens the bag of an experienced player from the hub or the creature collection and checks its
// items, descriptions, provisions, tokens and sections. SetUp brings the game to a settled hub,
// OpenBag goes through the same buttons as a player, and ItemOf then picks an item from those in
// the scene. What a test changes in the player's purse has to be changed before OpenBag, so that
// the bag is filled with it.
class InventoryTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hub>() && !StateManager::IsChangingState(); }));
    }
    static void OpenBag() {
        Press("Face");
        RunUntilCalm();
        Press("Bag");
        // The content is loaded only after the press, so it has to exist before waiting for calm
        // makes sense. A failed assertion leaves only this helper; the test that called it goes
        // on.
        ASSERT_TRUE(RunUntil([] { return InventoryView::Instance()->ContentComponent; }));
        RunUntilCalm();
    }
    // Without a pid each item is compared with its own PID, so the first item of the type matches.
    // An explicit 0 is different: it accepts only PID 0. The result is null if nothing matches, so
    // callers must be sure that the item is on the open tab before they use it.
    static InventoryItem* ItemOf(int type, std::optional<unsigned> pid = {}) {
        for (InventoryItem* item : Object::FindAll<InventoryItem>())
            if (item->RewardType == type && item->PID == pid.value_or(item->PID)) return item;
        return nullptr;
    }
};

TEST_F(InventoryTest, ATapOnAnItemShowsItsDescription) {
    OpenBag();
    TakePicture("bag");
    // The item shortens its amount, while the Info panel spells it out: the same coins are "123K"
    // here and "123,456" further down.
    EXPECT_EQ(ItemOf(ZXObjectType::SoftCurrency)->Amount->Content(), "123K");
    EXPECT_TRUE(ItemOf(ZXObjectType::FactionToken));
    for (const int type : {ZXObjectType::Consumable, ZXObjectType::ManaStone, ZXObjectType::Rune, ZXObjectType::Egg,
                           ZXObjectType::NewGachaTicket, ZXObjectType::SoftCurrency}) {
        ASSERT_TRUE(ItemOf(type)) << type;
        ItemOf(type)->OnClick();
        RunUntilCalm();
        const std::string& words = Object::Find("Info")->Part<engine::Text>("Panel/Content/Description").Content();
        EXPECT_FALSE(words.empty()) << type;
        // find_first_of looks for either character and not for the pair, so a single '#' or '{'
        // left in the description is enough to fail.
        EXPECT_EQ(words.find_first_of("#{"), std::string::npos) << words;
        if (type == ZXObjectType::ManaStone)
            EXPECT_NE(TextsIn("Info").find("Lamp Stones"), std::string::npos) << TextsIn("Info");
        if (type == ZXObjectType::Rune) TakePicture("bag_item");
        if (type == ZXObjectType::SoftCurrency) {
            TakePicture("bag_coins");
            EXPECT_EQ(Object::Find("Info")->Part<engine::Text>("Panel/Content/Amount/Label").Content(), "123,456");
        }
        // This Escape closes only the Info panel. The bag must stay open, because the next round
        // looks up its item there; the Escape after the loop closes the bag itself.
        engine::Input::KeyDown(engine::Input::Key::Escape);
        RunUntilCalm();
        EXPECT_FALSE(Object::Find("Info"));
    }
    engine::Input::KeyDown(engine::Input::Key::Escape);
    RunUntilCalm();
    EXPECT_FALSE(Object::FindFirst<InventoryContent>());
}

TEST_F(InventoryTest, TheListOfProvisionsExplainsThoseThatThePlayerHas) {
    const auto provisions = ContentLayer::GetTable<ContentConsumableData>()->GetBaseDataList();
    UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    // Done before the bag opens, so that entry 1 of the list is a provision that the player lacks,
    // while entry 0 is one that the player has.
    purse.RemoveSubCurrency<ContentConsumableData>(provisions[1]->PID, 3);
    OpenBag();
    TakePicture("bag_known");
    const auto* all = Object::FindFirst<ItemEncyclopedia>();
    ASSERT_EQ(all->Items.size(), provisions.size());
    // Clicks an entry and returns the message of its tooltip. Entries are matched to provisions by
    // index, which is why the sizes are compared first.
    const auto tap = [&](size_t item) {
        all->Items[item]->Get<engine::Button>()->Click();
        return all->Items[item]->Get<ToolTipComponent>()->MessageKey;
    };
    EXPECT_TRUE(tap(0).starts_with(provisions[0]->InterfaceName));
    EXPECT_EQ(tap(1), "LOC_BAG_UNKNOWN");
}

TEST_F(InventoryTest, ATokenLeadsToItsCreature) {
    const auto& species = ContentLayer::GetTableContents<ContentMonsterData>();
    for (const auto& [pid, monster] : species) DataLayer::Instance()->UserCurrencyData->AddMonsterToken(pid, 3);
    DataLayer::Instance()->UserCurrencyData->AddMonsterToken(UserCurrencyData::GetWCTokenPID(ContentRarity::Rare), 2);
    OpenBag();
    Press("TokensTab");
    RunUntilCalm();
    TakePicture("bag_tokens");
    // Token amounts must be written in full, unlike the coins, so a plain to_string of the purse's
    // value is the expected text.
    for (const InventoryItem* item : Object::FindAll<InventoryItem>())
        EXPECT_EQ(item->Amount->Content(),
                  std::to_string(DataLayer::Instance()->UserCurrencyData->GetCurrency(item->RewardType, item->PID)));
    // The pid is needed because the tab holds tokens with many PIDs, and the check of DexData
    // below expects creature 0.
    ItemOf(ZXObjectType::MonsterToken, 0)->OnClick();  // the token of the first creature
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    EXPECT_EQ(MonsterCollectionSystem::Instance()->State, CollectionState::MonsterDex);
    EXPECT_EQ(GlobalMonsterInfo::Panel()->DexData, ContentLayer::GetDataObject<ContentMonsterData>(0));
    EXPECT_FALSE(InventoryView::Instance()->ContentComponent);
}

TEST_F(InventoryTest, ATokenLeadsToItsCreatureAlsoFromTheCollection) {
    for (const auto& [pid, monster] : ContentLayer::GetTableContents<ContentMonsterData>())
        DataLayer::Instance()->UserCurrencyData->AddMonsterToken(pid, 3);
    Open<State::MonsterCollection>();
    OpenBag();
    Press("TokensTab");
    RunUntilCalm();
    ItemOf(ZXObjectType::MonsterToken)->OnClick();
    // The game is in the collection from the start, so waiting for that state would prove nothing.
    // The change to MonsterDex within it shows that the tap worked.
    ASSERT_TRUE(RunUntil([] { return MonsterCollectionSystem::Instance()->State == CollectionState::MonsterDex; }));
    RunUntilCalm();
    TakePicture("bag_token_creatures");
    EXPECT_EQ(MonsterCollectionSystem::Instance()->InventoryItemPID, 0u);
    EXPECT_FALSE(InventoryView::Instance()->ContentComponent);
}

TEST_F(InventoryTest, ABagThatIsClosedWhileItLoadsStaysClosed) {
    // No frame runs between these calls, so Hide arrives while the bag is still loading. A single
    // Hide must cancel both calls of Show.
    InventoryView::Instance()->Show();
    InventoryView::Instance()->Show();
    InventoryView::Instance()->Hide();
    Loop::RunFrames(30);
    EXPECT_FALSE(Object::FindFirst<InventoryContent>());
    InventoryView::Instance()->Show();
    // The second Show comes before the first has finished, and must not create a second
    // InventoryContent.
    InventoryView::Instance()->Show();
    Loop::RunFrames(30);
    EXPECT_EQ(Object::FindAll<InventoryContent>().size(), 1u);
    const auto heading = Object::FindFirst<InventorySection>();
    Loop::RunFrames(60);
    // Makes two taps that are 10 frames apart count as a double tap. The value is shared by the
    // whole engine, so it goes back to 0 after the taps.
    engine::Input::double_tap_time = 0.4;
    for (int half = 0; half < 2; ++half) {
        EXPECT_TRUE(engine::Finger::Tap(heading->GetObject()));
        Loop::RunFrames(10);
    }
    engine::Input::double_tap_time = 0;
    // One fold leaves the content inactive. If each of the two taps folded, the second would undo
    // the first and the content would be active again.
    EXPECT_FALSE(heading->ContentObject->GetObject()->ActiveSelf()) << "a double click must fold the section only once";
}
