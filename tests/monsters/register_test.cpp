// The register of all species, with the content that ships.
#include "bodies/figure.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/descriptions.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "map/map_manager.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/view/monster_info_panel.h"
#include "monsters/view/monster_tokens.h"
#include "ui/popups/tool_tip_manager.h"

using namespace game;

// These tests work through the register, which lists the species, and the info panel, which shows
// a page for one species or for an owned creature. Most start from an experienced player, open the
// collection screen and then either press buttons by name, as a player would, or call the panel
// directly. The panel is shared by all visits, so several tests close it and let the game settle
// before they show the next page. Tokens link the parts: they are exchanged for creatures,
// explained by tool tips and lead to battles and back.
TEST_F(GameTest, TokensAreExchangedForCreaturesInTheRegister) {
    player = TestPlayer::Experienced();
    StartGame();
    auto rarest = MonsterCollectionSystem::GetEncyclopediaList();
    // Erasing keeps the order of the list, so these species can be compared with the first entries
    // on the screen below.
    std::erase_if(rarest, [](const auto* kind) { return kind->Rarity != ContentRarity::Mythical; });
    ASSERT_GE(rarest.size(), 3u);
    const ContentMonsterData& kind = *rarest[0];
    const int needed = MonsterTokens::RulesOf(kind.Rarity)->TokenRequiredToSummon;
    // The answer is prepared before the button is pressed. Its negative quantity takes away the
    // tokens for two creatures.
    auto& calls = ReplyWith(MSummonMonsterFromToken::SMsg{
        .Rewards = {{.RewardType = ZXObjectType::MonsterToken, .Quantity = -2 * needed, .ObjectId = kind.PID}}});
    Open<State::MonsterCollection>();
    // The three cases around the price: enough for two creatures with one token left over, exactly
    // enough for one, and one too few. With a price of 50 that is 101, 50 and 49, so only the
    // first two species are marked.
    const int tokens[] = {2 * needed + 1, needed, needed - 1};
    for (size_t i = 0; i < 3; ++i) DataLayer::Instance()->UserCurrencyData->AddMonsterToken(rarest[i]->PID, tokens[i]);
    Press("Register");
    RunUntilCalm();
    TakePicture("register");
    const std::string shown = *engine::Format("{0} | ! | {1} | ! | {2}", tokens[0], tokens[1], tokens[2]);
    // Only the start of the text is compared, because other species may follow these three.
    EXPECT_EQ(TextsIn("Kinds").substr(0, shown.size()), shown)
        << "the rarest species come first, and those with enough tokens are marked";
    EXPECT_EQ(TextsIn("Register"), "Register | 2") << "the number of marked species";

    Press("Monster" + std::to_string(kind.PID));
    RunUntilCalm();
    TakePicture("register_kind");
    ASSERT_TRUE(GlobalMonsterInfo::Panel()->InfoShowing);
    EXPECT_EQ(TextOf("Call"), "Call x2");
    Press("Call");
    ASSERT_EQ(calls.Requests.size(), 1u);
    EXPECT_EQ(calls.Requests[0].MonsterPID, kind.PID);
    EXPECT_EQ(calls.Requests[0].Count, 2);
    // A few frames are enough for the reply to reach the panel. Waiting for calm here could last
    // until the new creatures are gone, and the test is about the moment before that. Of 2 *
    // needed + 1 tokens, one remains.
    engine::Loop::RunFrames(5);
    EXPECT_EQ(MonsterTokenInfoPanel::Instance()->monsterTokens, 1)
        << "the panel is up to date while the new creatures are still shown";
}

TEST_F(GameTest, ASpeciesThatWasNeverSeenIsOnlyAShape) {
    StartGame();
    Open<State::MonsterCollection>();
    const auto kinds = MonsterCollectionSystem::GetEncyclopediaList();
    // The bits for seen species are numbered by PID, so the first unset bit in list order gives a
    // species the player hasn't met.
    const auto unknown = std::ranges::find_if(
        kinds, [](const auto* kind) { return !UtilityMethods::User()->encyclopediaSeen->GetBit(int(kind->PID)); });
    ASSERT_NE(unknown, kinds.end());
    MonsterInfoPanel& panel = *GlobalMonsterInfo::Panel();
    panel.ShowDex(**unknown);
    RunUntilCalm();
    TakePicture("register_unknown");
    const auto* body = panel.GetObject()->GetInChildren<bodies::Figure>();
    ASSERT_TRUE(body);
    // At 1 the figure is fully white, so its outline shows but not its colours.
    EXPECT_EQ(body->white, 1);
}

TEST_F(GameTest, ASpeciesPageKeepsNothingOfTheCreatureShownBefore) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::MonsterCollection>();
    MonsterInfoPanel& panel = *GlobalMonsterInfo::Panel();
    // Reads each text and picture on the page together with its path, so a failed comparison names
    // the object that kept an old value. The panel is hidden again at the end, so both readings
    // start from a closed panel.
    const auto read_page = [&] {
        panel.ShowDex(*MonsterCollectionSystem::GetEncyclopediaList().front());
        RunUntilCalm();
        std::vector<std::string> page;
        for (const auto* text : panel.GetObject()->GetAllInChildren<engine::Text>())
            page.push_back(text->GetObject()->Path() + ": " + text->Content());
        for (const auto* picture : panel.GetObject()->GetAllInChildren<engine::Image>())
            page.push_back(picture->GetObject()->Path() + ": " + picture->Sprite().Name());
        panel.Hide();
        RunUntilCalm();
        return page;
    };
    const auto before = read_page();
    // An owned creature fills the same panel between the two readings. Whatever the species page
    // doesn't reset would show up in the second one.
    const auto monster = MonsterCollection::Instance()->GetMonstersList().back();
    panel.Show(monster, MonsterInfoPanel::InfoState::MonsterCollection, InfoRuneSlot::SlotMode::OwnedMonster, false,
               nullptr);
    RunUntilCalm();
    panel.Hide();
    RunUntilCalm();
    EXPECT_EQ(read_page(), before);
}

TEST_F(GameTest, TheToolTipOfATokenDependsOnWhetherThePlayerOwnsTheSpecies) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::MonsterCollection>();
    MonsterInfoPanel& panel = *GlobalMonsterInfo::Panel();
    const auto monster = MonsterCollection::Instance()->GetMonstersList().back();
    const std::string& name = monster->BaseData->InterfaceName;
    // Shows the creature, presses its token and returns the words of the bubble. The panel is
    // shown anew on each call, so the second call sees the changed bit.
    const auto says = [&] {
        panel.Show(monster, MonsterInfoPanel::InfoState::MonsterCollection, InfoRuneSlot::SlotMode::OwnedMonster, false,
                   nullptr);
        panel.OnTokenPressed();
        RunUntilCalm();
        panel.Hide();
        return TextOf("Bubble");
    };
    EXPECT_EQ(says(), Localise("TOOLTIP_REWARD_MONSTERTOKEN_SPECIFIC", name));
    // The first bubble has to be gone before the second call, or its old words could be read
    // again.
    ToolTipManager::Instance()->CloseIfShowing();
    RunUntilCalm();
    // Only the bit is cleared. The creature itself stays in the collection, so the second text
    // must come from the record of owned species and not from a search through the creatures.
    UtilityMethods::User()->encyclopediaOwned->ClearBit(int(monster->TID));
    EXPECT_EQ(says(), Localise("LOC_COL_SUMMON_INFO", name)) << "the player has never owned one";
}

TEST_F(GameTest, ASpecialIsDescribedWithItsStrengthInBattles) {
    player = TestPlayer::Experienced();
    StartGame();
    const auto kinds = MonsterCollectionSystem::GetEncyclopediaList();
    // The creature is built from a record by hand, which fixes its grade and level. The expected
    // number below depends on the grade.
    auto record = std::make_shared<MonsterInitData>();
    record->mid = 9000;
    record->tid = unsigned((*std::ranges::find(kinds, "SpecialDamageOne", &ContentMonsterData::SpecialID))->PID);
    record->lvl = 20;
    record->grd = int(MonsterGrade::C);
    const auto monster = MonsterFactory::Instance()->GenerateMonsterData(record);
    Open<State::MonsterCollection>();
    GlobalMonsterInfo::Panel()->Show(monster, MonsterInfoPanel::InfoState::MonsterCollection,
                                     InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
    RunUntilCalm();
    const float part = CombatEffectsDataTable::GetEffectData(EffectType::SpecialDamageOne)
                           ->Modifiers[0]
                           .Levels[size_t(MonsterGrade::C) + 1]  // + 1: the special is on level 2
                           .Value;
    // The cast drops the fraction: a strength of 12.5 is looked for as "12%".
    EXPECT_NE(TextOf("SpecialLines").find(engine::ToText(int(part)) + "%"), std::string::npos)
        << TextOf("SpecialLines");
    // Rows that aren't needed may stay in the list as inactive children, so only the active ones
    // are counted.
    EXPECT_EQ(std::ranges::count_if(engine::Object::Find("SpecialLines")->Children(), &engine::Object::ActiveSelf), 1)
        << "what runes could add to the special isn't a skill of the creature";
    TakePicture("skills");
}

TEST_F(GameTest, EverySkillHasASentence) {
    StartGame();
    // The table of effects may still be loading after the start, and the loop below reads it
    // directly.
    ASSERT_TRUE(RunUntil([] { return CombatEffectsDataTable::Instance()->IsLoaded; }));
    for (const ContentMonsterData* kind : MonsterCollectionSystem::GetEncyclopediaList())
        for (const std::string& id : {kind->SpecialID, kind->AbilityID})
            for (const auto& modifier :
                 CombatEffectsDataTable::GetEffectData(engine::ParseEnum(id, EffectType::Invalid))->Modifiers) {
                // Modifiers that aren't skills of the creature itself need no sentence.
                if (!IsSkillOfMonster(modifier)) continue;
                const auto line = UtilityMethods::GetModifierLine(modifier, 0);
                const std::string sentence = UtilityMethods::GetModifierSentence(line);
                EXPECT_GT(sentence.size(), 9u) << kind->MonsterID << " has no sentence for " << modifier.Type;
                // A brace left in the sentence means that a placeholder wasn't filled with its
                // value.
                EXPECT_EQ(sentence.find('{'), std::string::npos) << sentence;
            }
}

TEST_F(GameTest, CreaturesFromTokensAreSaved) {
    const unsigned kind = 5, wild = UserCurrencyData::GetWCTokenPID(ContentRarity::Common);
    player = TestPlayer::Experienced();
    // The tokens go into the purse before the game starts, so they belong to the saved state from
    // the beginning.
    player.purse->AddMonsterToken(kind, 35);
    player.purse->AddMonsterToken(wild, 500);
    StartGame();
    // Looks up the user and the purse on each call instead of keeping them, so the same function
    // can read the state after the restart.
    const auto counts = [&] {
        const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
        return std::tuple(int(*UtilityMethods::User()->monster_count),
                          purse.GetCurrency(ZXObjectType::MonsterToken, kind),
                          purse.GetCurrency(ZXObjectType::MonsterToken, wild));
    };
    const int before = UtilityMethods::User()->monster_count;
    Open<State::MonsterCollection>();
    Press("Register");
    Press("Monster" + std::to_string(kind));
    Press("Call");
    // One call costs 25 of the 35 tokens, which leaves 10, too few for a second. The wild tokens
    // must stay at 500, because the species has enough of its own.
    ASSERT_TRUE(RunUntil([&] { return counts() == std::tuple(before + 1, 10, 500); }));
    WildTokenSummonPopup& pop_up = *MonsterCollectionSystem::Instance()->ContentComponent->WildTokenSummonPopup;
    pop_up.Show(ContentRarity::Common);
    pop_up.OnSummon();
    // The wild tokens bring ten more creatures: 1 + 10 = 11 above the count at the start.
    ASSERT_TRUE(RunUntil([&] { return std::get<0>(counts()) == before + 11; }));
    // The counts can change before the server has finished. A restart before that could lose what
    // the test wants to find again.
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    const auto after = counts();

    Restart();
    EXPECT_EQ(counts(), after);
}

TEST_F(GameTest, EachTraitOfASpeciesHasAToolTip) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::MonsterCollection>();
    for (const ContentMonsterData* kind : MonsterCollectionSystem::GetEncyclopediaList()) {
        GlobalMonsterInfo::Panel()->ShowDex(*kind);
        // The tool tips aren't opened. Their keys are read from the components, after ShowDex has
        // set the panel to this species.
        for (const char* trait : {"Element", "Class", "Category", "Rarity"})
            EXPECT_NE(Localise(engine::Object::Find(trait)->Get<ToolTipComponent>()->MessageKey), "")
                << trait << " has no tool tip for " << kind->MonsterID;
        GlobalMonsterInfo::Panel()->Hide();
    }
}

TEST_F(GameTest, ATokenInTheBagLeadsToItsSpecies) {
    player = TestPlayer::Experienced();
    StartGame();
    const ContentMonsterData& last = *MonsterCollectionSystem::GetEncyclopediaList().back();
    // State and species are set before the screen opens, because it uses them on opening to go
    // straight to the page.
    MonsterCollectionSystem::Instance()->State = CollectionState::MonsterDex;
    MonsterCollectionSystem::Instance()->InventoryItemPID = last.PID;
    Open<State::MonsterCollection>();
    // Compares addresses: the page must hold the very entry of the list, not an equal copy.
    EXPECT_EQ(GlobalMonsterInfo::Panel()->DexData, &last);

    // Normal battles have none of its tokens left, and the other difficulties are still locked.
    MapManager::Instance()->ResourceToNode[last.PID] = {};
    for (const int opens_at : {FeatureController::HardModeUnlockLevel, FeatureController::ExtremeModeUnlockLevel}) {
        // One level short of each difficulty, so the message must name the level that opens it. If
        // a difficulty opened at 20, the player would be at 19 and read "level 20".
        UtilityMethods::User()->lvl = opens_at - 1;
        Press("Find");
        RunUntilCalm();
        const std::string says = TextsIn("NoTokens");
        EXPECT_NE(says.find("level " + std::to_string(opens_at)), std::string::npos) << says;
        // The message must be closed before "Find" can be pressed in the next round.
        Press("Confirm");
        RunUntilCalm();
    }
    Press("Close");
    RunUntilCalm();
    // The species is the last in the register, so its button can be tapped only if the list is in
    // the right position behind the closed page.
    EXPECT_TRUE(engine::Finger::CanTap(engine::Object::Find("Monster" + std::to_string(last.PID))));
}

TEST_F(GameTest, TheWayBackFromABattleWithTokensLeadsToTheirSpecies) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::MonsterCollection>();
    Press("Register");
    Press("Monster5");
    Press("Find");
    // The state alone isn't enough: a screen counts as open only when the change to it has ended,
    // and input before that could get lost.
    const auto is_open = [](State::Type screen) {
        return StateManager::CurrentState() == screen && !StateManager::IsChangingState();
    };
    ASSERT_TRUE(RunUntil([&] { return is_open(State::BattleSelect()); }));
    RunUntilCalm();
    // Escape stands for the way back, which must return to the page the player came from.
    engine::Input::KeyDown(engine::Input::Key::Escape);
    ASSERT_TRUE(RunUntil([&] { return is_open(State::MonsterCollection()); }));
    EXPECT_TRUE(GlobalMonsterInfo::Panel()->InfoShowing);
    EXPECT_EQ(GlobalMonsterInfo::Panel()->DexData->PID, 5u);

    Press("Find");
    ASSERT_TRUE(RunUntil([&] { return is_open(State::BattleSelect()); }));
    RunUntilCalm();
    // This button leads to the same screen as the way back, but with another purpose, so the
    // species page must stay closed.
    Press("ChooseTeam");
    ASSERT_TRUE(RunUntil([&] { return is_open(State::MonsterCollection()); }));
    EXPECT_FALSE(GlobalMonsterInfo::Panel()->InfoShowing) << "the player wants to change the team";
}
