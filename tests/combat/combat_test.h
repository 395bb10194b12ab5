/*
 * Signs a player in and loads the data that fights need, in a fixed order: the data loader
 * finishes first, then the content layer and the modifier and effect tables are started together.
 */
#pragma once
// A fixture for fights with creatures and effects from the content. The player may use specials.

#include "content/catalogue/content_layer.h"
#include "content/loader/data_loader.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "game_test.h"

namespace game {

class CombatTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Battle 1 is the only progress set here, so the specials depend on it.
        SignIn().SetBattleProgressBit(1, BattleTier::Normal, true, MedalQuality::Gold);
        const engine::Async<void> loader = DataLoader::Instance()->Initialise();
        ASSERT_TRUE(RunUntil([&] { return loader.IsDone(); }));
        ContentLayer& content = *ContentLayer::Instance();
        content.Start(content.LoadContentData());
        CombatModifiersDataTable::Instance()->LoadTableAsync();
        CombatEffectsDataTable::Instance()->Initialise();
        // Tests start once the content and the effects are ready.
        ASSERT_TRUE(RunUntil([&] { return content.IsInitialised && CombatEffectsDataTable::Instance()->IsLoaded; }));
    }
};

}  // namespace game
