#pragma once
// What tests of the rules share: a player, and a catalogue to fill.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/layer/data_layer.h"
#include "data/records/record_test.h"
#include "engine/platform/files.h"
#include "game_test.h"

namespace game {

class RulesTest : public RecordTest {
protected:
    RulesTest() {
        EXPECT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
        Global::GConfig = std::make_shared<GlobalConfig>();
        SignIn();
    }

    void SetUp() override {}  // EngineTest would reset the engine, and with it all that the constructor has filled in

    template <class T>
    static T& Add(unsigned pid) {
        return ContentLayer::Instance()->AddTable<T>().Add(pid);
    }
    static ContentMonsterData& AddSpecies(unsigned pid, ContentRarity rarity = ContentRarity::Common,
                                          ElementType element = ElementType::Fire) {
        ContentMonsterData& species = Add<ContentMonsterData>(pid);
        species.Rarity = rarity;
        species.Element = element;
        return species;
    }

    // Creatures of all rarities can reach the highest grade. D ends at level 10, the next grade at 20, and so on.
    static MonsterUpgradeConfig& MakeUpgrades() {
        MonsterUpgradeConfig& config = MonsterUpgradeDataTable::Instance()->ConfigData;
        for (int grade = 0; grade < int(MonsterGrade::MAX); ++grade)
            config.UpgradeDataByGrade[MonsterGrade(grade)].MaxLevel = 10 * (grade + 1);
        for (int rarity = 0; rarity <= int(ContentRarity::Mythical); ++rarity)
            config.MonsterUpgradeData[ContentRarity(rarity)].MaxGrade = MonsterGrade::S_Plus;
        return config;
    }

    DataLayer& data = *DataLayer::Instance();
    UserData& user() { return *data.UserGameData; }
};

}  // namespace game
