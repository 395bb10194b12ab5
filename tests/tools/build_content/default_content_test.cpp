// Checks the content that comes with the game: the game must be able to load it, records that code looks up by number
// must exist, and all creatures except for bosses must be able to hatch.

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "build.h"
#include "catalogue.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/events.h"
#include "content/catalogue/monsters.h"
#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/loader/published_content.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/challenges_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "content/tables/credits_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/opponent_collector_config.h"
#include "content/tables/player_effects_data_table.h"
#include "content/tables/player_levels_data_table.h"
#include "content/tables/quest_objective_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "engine/scene/atlas.h"
#include "sources.h"

namespace {

// Builds the game's content from its source folder and loads the result with the game's own
// loaders, then checks the source rows for what the code and the players rely on. The first test
// goes the whole way: it builds into a temporary folder, opens that, loads the configs and the
// catalogue, and then the other tables, whose references are looked up in what is already loaded.
// The other tests read the sources and the atlas without opening any published content. The game's
// tables are singletons, so the first test restarts the loop when it is done with them.
const engine::Folder kContent(std::string(ASSETS_FOLDER) + "/content", true);

// Gives the builder a list with just this file, so its rows can be read without a whole build. The
// capture is a local object and covers just this read.
builder::Table Rows(const std::string& file) {
    const engine::LogCapture log(engine::LogCapture::Silent);  // references to other files can't be resolved here
    return builder::Sources(kContent, {{file, "content"}}).Rows(file);
}

// Counts the rows in the source files of the game's catalogue, without their defaults.
size_t CountCatalogue() {
    size_t count = 0;
    for (const builder::TableFile& table : builder::TableFiles()) {
        // A table belongs to the catalogue if its path starts with "content/". One whose source
        // file doesn't exist counts as having no rows.
        if (!table.path.starts_with("content/") || !kContent.Exists(table.source)) continue;
        const auto rows = engine::ParseAsset(kContent.Read(table.source).bytes, table.source);
        // The key "*" holds the defaults and isn't a record, so it is taken off again: contains
        // gives 1 or 0. A file with "*" and 10 records has size 11 and adds 10. A file that can't
        // be parsed adds nothing.
        if (rows) count += rows->size() - rows->contains("*");
    }
    return count;
}

// Loads tables that aren't part of the catalogue, and checks their references: for example, every map node must have a
// battle that can be fought, and belong to a part of a chapter.
void ReadTheTables() {
    using namespace game;
    // Turns a TaskHandle into an Async<void> by awaiting it, the form in which the loads below are
    // passed to Wait. They run one after another, before any of the loops looks at a table.
    const auto load = [](engine::TaskHandle table) -> engine::Async<void> { co_await table; };
    Wait(load(LocalisationManager::Instance()->LoadLocalisationData()));
    Wait(load(ChaptersDataTable::Instance()->LoadTableAsync()));
    Wait(load(SubchaptersDataTable::Instance()->LoadTableAsync()));
    Wait(load(NodesDataTable::Instance()->LoadTableAsync()));
    Wait(load(DropCollectionConfigDataTable::Instance()->LoadTableAsync()));
    Wait(load(OpponentCollectorConfig::Instance()->LoadTableAsync()));
    Wait(load(PlayerLevelsDataTable::Instance()->LoadTableAsync()));
    Wait(load(PlayerEffectsDataTable::Instance()->Initialise()));
    Wait(load(CombatModifiersDataTable::Instance()->LoadTableAsync()));
    Wait(load(CombatEffectsDataTable::Instance()->Initialise()));
    Wait(load(ChallengesDataTable::Instance()->LoadTableAsync()));
    Wait(load(CreditsTable::Instance()->Initialise()));
    Wait(load(QuestObjectiveDataTable::Instance()->InitAsync()));
    BattlesDataTable& battles = *BattlesDataTable::Instance();
    Wait(load(battles.InitAsync()));

    for (const auto& [pid, chapter] : ChaptersDataTable::Instance()->Data) {
        // The battles of a chapter are loaded as a group, before its nodes look them up by
        // BattlePID below.
        Wait(load(battles.LoadGroupForChapter(pid)));
        EXPECT_TRUE(ChaptersDataTable::Instance()->FirstNodeOfChapter(pid))
            << "there is no first node in chapter " << pid;
        for (const NodeDataTableEntry* node : NodesDataTable::Instance()->GetNodesForChapter(pid)) {
            // The part of the chapter isn't looked up by the node's own PID: its PID is worked out
            // from that of the battle. A battle whose number leads to no known part fails here.
            EXPECT_TRUE(
                SubchaptersDataTable::Instance()->GetValue(SubchaptersDataTable::GetSubchapterPID(node->BattlePID)))
                << "there is no part of the chapter for node " << node->PID;
            const auto battle = battles.GetEntry(node->BattlePID);
            // The lines below dereference the battle, so a missing one ends this function. ASSERT
            // returns from ReadTheTables alone: the test that called it still goes on to its next
            // checks.
            ASSERT_TRUE(battle) << "there is no battle for node " << node->PID;
            for (BattleTier tier : engine::EnumValues<BattleTier>()) {
                // Rating takes no tier, so the tier is set on the battle before it is asked. The
                // drop collection is picked by passing the tier to ForTier instead.
                battle->SetUserSelectedTier(tier);
                EXPECT_GT(battle->Rating(), 0) << battle->EntryName;
                EXPECT_TRUE(
                    DropCollectionConfigDataTable::Instance()->GetEntryByID(ForTier(battle->CollectionConfigs, tier)))
                    << battle->EntryName;
                // Monsters are looked up in the catalogue, which therefore has to be loaded before
                // this function is called.
                for (const BattleTableRoundEntry& round : battle->Rounds)
                    for (const auto& monster : round.Monsters())
                        EXPECT_TRUE(ContentLayer::GetDataObject<ContentMonsterData>(unsigned(monster.PID)))
                            << battle->EntryName;
            }
        }
    }
    // A modifier passes only with base data and a scope other than None. The modifiers were loaded
    // before the effects that use them.
    for (const auto& [type, effect] : CombatEffectsDataTable::Instance()->CombatEffects)
        for (const CombatModifierInstanceData& modifier : effect.Modifiers)
            EXPECT_TRUE(modifier.BaseData && modifier.ScopeType != ModifierScope::None) << effect.EffectTypeName;
    // Player levels count from 1 up to and including the limit, so a limit of 50 needs the rows 1
    // to 50. The limit comes from the global config, which must be loaded by now.
    for (int level = 1; level <= Global::GConfig->MaxPlayerLevel; ++level)
        EXPECT_TRUE(PlayerLevelsDataTable::Instance()->GetValue(level)) << level;
    // These levels start at 0, so seven rows are needed.
    for (int level = 0; level <= 6; ++level) EXPECT_TRUE(OpponentCollectorConfig::Instance()->GetValue(level)) << level;
}

// Counts records that have no row in the sources: later visits of a guest, and notices that come again. The game adds
// them when it loads the table, and numbers them from the first record's PID on.
template <class Event>
size_t CountLaterVisits() {
    const auto& visits = game::ContentLayer::GetTableContents<Event>();
    // A later visit has two signs: ReturnsAfter is above 0, and there is a record with the PID
    // just before its own. If a guest has the PIDs 100, 101 and 102, and 99 isn't used, then 101
    // and 102 count and the result is 2. So the PID before a returning guest's first one has to
    // stay free.
    return std::ranges::count_if(
        visits, [&](const auto& visit) { return visit.second->ReturnsAfter > 0 && visits.Find(visit.first - 1); });
}

// Checks that the game finds the records and texts in currency_icons.json. This file is part of the game itself, so the
// content builder doesn't publish it.
void CheckCurrencyIcons() {
    const std::string file = "currency_icons.json";
    const auto table = engine::FromAsset<std::vector<game::CurrencyIconEditorData>>(
        engine::Folder(ASSETS_FOLDER, true).Read(file).bytes, file);
    // The loop dereferences the table, so the function ends here if the file can't be parsed.
    ASSERT_TRUE(table);
    for (const game::CurrencyIconEditorData& row : *table)
        for (const game::CurrencyIconData& icon : row.IconList) {
            // A PID of 0 stands for an icon without a record and isn't looked up. Its text must
            // exist all the same.
            EXPECT_TRUE(!icon.PID.value || game::ContentLayer::GetDataObject(icon.PID.value)) << icon.Icon;
            EXPECT_TRUE(game::LocalisationManager::Instance()->LocaliseTextFromId(icon.LocalizationKey)) << icon.Icon;
        }
}

TEST(DefaultContent, IsPublishedAndLoadedWithoutFaults) {
    // mkdtemp replaces the X's in the string itself, so after the next line name is the path of
    // the new folder. OpenContent and remove_all depend on that.
    std::string name = (std::filesystem::temp_directory_path() / "content-XXXXXX").string();
    engine::Folder output(mkdtemp(name.data()));
    EXPECT_TRUE(builder::Build(kContent, *builder::LoadKeys(output, "keys.json"), output));

    const engine::TemporaryData player;
    // Starts after the build, so the count of errors at the end is about loading and not about
    // building.
    const engine::LogCapture log;
    ASSERT_TRUE(game::OpenContent(name));
    game::Wait(game::DataLoader::Instance()->Initialise());
    game::Wait(game::Global::Instance()->LoadCConfig());
    game::Wait(game::Global::Instance()->LoadGConfig());
    game::Wait(game::Global::Instance()->LoadSConfig());
    EXPECT_EQ(game::Global::CConfig->SupportedLanguages.size(), 2u);
    EXPECT_EQ(game::Global::CConfig->ElementRelationshipModifers[2][4], 2) << "water must do twice the damage to fire";
    EXPECT_GT(game::Global::GConfig->SoftCurrencyRatingDivider.Base, 0);

    game::ContentLayer& content = *game::ContentLayer::Instance();
    // The catalogue loads while the loop runs, so the loop has to run until IsInitialised is set.
    // Counting earlier would find tables that aren't filled yet.
    content.Start(content.LoadContentData());
    ASSERT_TRUE(engine::Loop::RunUntil([&] { return content.IsInitialised; }, 1000000));
    size_t loaded = 0;
    for (const auto& [type, table] : content.ContentTables) loaded += table->GetBaseDataList().size();
    // The game must have exactly the rows of the sources plus the visits it adds itself. With 500
    // rows and 3, 2 and 4 later visits, 509 records are expected, so a row that gets lost on the
    // way is noticed.
    EXPECT_EQ(loaded, CountCatalogue() + CountLaterVisits<game::ContentSeasonalEventData>() +
                          CountLaterVisits<game::ContentChallengeEventData>() +
                          CountLaterVisits<game::ContentTBDraftData>());
    // The order matters: these tables refer to records of the catalogue, and CheckCurrencyIcons
    // needs the texts that ReadTheTables loads first.
    ReadTheTables();
    CheckCurrencyIcons();
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);

    // Restarts the loop while the files still exist, and deletes them only afterwards.
    engine::Loop::Restart();
    std::filesystem::remove_all(name);
}

TEST(DefaultContent, HasAllRecordsThatTheCodeFindsByNumber) {
    // The PIDs of all these files go into one set, so a number passes whichever of the files has
    // it.
    std::set<int64_t> numbers;
    for (const char* file : {"creatures.json", "factions.json", "items/eggs_and_tickets.json", "items/incubators.json",
                             "items/consumables.json", "shop/packs.json"})
        for (const builder::Row& row : Rows(file).rows) numbers.insert(row.value["PID"].get<int64_t>());
    for (const int64_t number :
         {0l, 1l, 2l, 3659754258l, 1126841000l, 572465059l, 601096407l, 596713184l, 593118033l, 588878704l, 10287842l,
          903748323l, 201724845l, 849183381l, 2933146561l, 1765343616l, 848792476l, 631161040l})
        EXPECT_TRUE(numbers.contains(number)) << number;

    using Level = game::OpponentCollectorConfig;
    std::map<std::string, int> levels = {
        {"sharp", Level::Sharp}, {"helping_hand", Level::HelpingHand}, {"thirsty", Level::Thirsty}};
    // extract takes a name out of the map when its row is found, and gives an empty handle for
    // other rows. The names still in the map at the end have no row.
    for (const builder::Row& row : Rows("board/opponents.json").rows)
        if (const auto level = levels.extract(row.name)) EXPECT_EQ(row.value["PID"], level.mapped()) << row.name;
    // The message is put together only if the check fails, so begin() is read only when a name is
    // left.
    EXPECT_TRUE(levels.empty()) << levels.begin()->first;

    // There must be exactly one row per level: with a MaxPlayerLevel of 50 the file has 51
    // entries. This also notices rows beyond the limit, which the loop in ReadTheTables doesn't
    // look for.
    const auto settings = engine::ParseAsset(kContent.Read("config/global.json").bytes, "");
    EXPECT_EQ(engine::ParseAsset(kContent.Read("player/levels.json").bytes, "")->size(),
              1 + settings->at("MaxPlayerLevel").get<size_t>());  // 1 for the defaults
}

TEST(DefaultContent, EveryCreatureIsComplete) {
    const std::string name = "monster_thumbnails_atlas";
    const auto atlas =
        engine::SpriteAtlas::Make(name, kContent.Read("bundles/" + name + "/atlases/" + name + ".json").bytes);
    ASSERT_TRUE(atlas);
    std::set<std::string> pictures, elements, rarities, elements_with_stones;
    const builder::Table monsters = Rows("creatures.json");
    for (const builder::Row& row : monsters.rows) {
        const engine::Sprite picture = atlas->Get(row.name + "_thumbnail");
        EXPECT_TRUE(picture) << row.name;
        // The second value of insert is false if the name is already in the set, so two creatures
        // that share a picture fail. The picture's own name is used because the name that was
        // asked for contains the creature's and would differ anyway.
        EXPECT_TRUE(pictures.insert(picture.Name()).second) << row.name;
        EXPECT_TRUE(atlas->Get(row.name + "_back")) << row.name;
        const double shares = row.value["AtkSplit"].get<double>() + row.value["HealthSplit"].get<double>() +
                              row.value["AbilitySplit"].get<double>();
        // Sums of doubles are rarely exact, so the three shares may miss 1 by a tiny amount:
        // 0.3334 + 0.3333 + 0.3333 passes, 0.33 three times doesn't.
        EXPECT_NEAR(shares, 1, 0.0001) << row.name;
        elements.insert(row.value["ElementType"].get<std::string>());
        rarities.insert(row.value["RarityString"].get<std::string>());
    }
    for (const builder::Row& stone : Rows("items/mana_stones.json").rows)
        elements_with_stones.insert(stone.value["Type"].get<std::string>());
    // std::ranges::includes needs sorted ranges, which sets are. There may be stones for more
    // elements than the creatures have, but not for fewer.
    EXPECT_TRUE(std::ranges::includes(elements_with_stones, elements)) << "some creatures have no stones to grow with";
    // More creatures can be added freely, but a new element or rarity also needs a new number
    // here.
    EXPECT_GE(monsters.rows.size(), 24u);
    EXPECT_EQ(elements.size(), 6u);
    EXPECT_EQ(rarities.size(), 5u);
}

TEST(DefaultContent, EveryCreatureButABossHatchesFromAnEgg) {
    const engine::LogCapture log(engine::LogCapture::Silent);  // the references to creatures can't be resolved here
    std::set<std::string> hatching;
    // One file gives several tables here. Their rows are named after creatures, so the names can
    // be compared with the rows of creatures.json.
    for (const builder::Table& egg : builder::Sources(kContent, {}).Tables("loot/egghatching.json"))
        for (const builder::Row& row : egg.rows) hatching.insert(row.name);
    // The two values must differ. A creature that hatches and is no boss gives true and false, a
    // boss without an egg false and true. A boss in an egg gives true twice, and an ordinary
    // creature without one false twice, so both fail. A row that doesn't mention IsBoss counts as
    // no boss.
    for (const builder::Row& row : Rows("creatures.json").rows)
        EXPECT_NE(hatching.contains(row.name), row.value.value("IsBoss", false)) << row.name;
}

}  // namespace
