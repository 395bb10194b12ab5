/*
 * Runs a menu of choices, each kept as an index that starts at 0, and turns them into a battle on
 * request. Load fills the tables before the menu appears, Change and Show keep the rows up to
 * date, and Fight builds the battle from them. Update then advances it every frame until it is
 * over, and Close brings the menu back. battle_ and closing_ together tell which of these stages
 * is running.
 */
#include "devtools/battle_bench.h"

#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "core/input_gate.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(BattleBench)

namespace {

const auto& Species() {
    return ContentLayer::GetTableContents<ContentMonsterData>();
}

const ContentMonsterData& SpeciesAt(int place) {
    return *Species().At(size_t(place)).second;
}

}  // namespace

void BattleBench::OnStart() {
    engine::Clock::SetTargetFrameRate(60);  // as in the game's battles
    menu->SetActive(false);
    Start(Load());
}

engine::Routine BattleBench::Load() {
    EventSystemSingleton::ForceInitSingleton();
    engine::Object* touch = engine::EventSystem::Make()->GetObject();
    if (!touch->Get<InputModule>()) touch->Add<InputModule>();
    co_await LocalisationManager::Instance()->LoadInitialLocalisationData();
    co_await StandaloneBattle::LoadContent(StandaloneBattle::Look::Full);
    co_await ZXAudioManager::Instance()->Initialise();
    for (int row = 0; row < int(rows.size()); ++row) {
        // row is captured by value, because the loop variable is gone by the time somebody clicks.
        rows[size_t(row)]->Part<engine::Button>("Less").Clicked.Add(this, [this, row] { Change(row, -1); });
        rows[size_t(row)]->Part<engine::Button>("More").Clicked.Add(this, [this, row] { Change(row, 1); });
    }
    // The menu waits until here because Show reads the tables that were loaded above.
    menu->SetActive(true);
    Show();
}

int BattleBench::Count(Row row) const {
    switch (row) {
        case Battle:
            return int(BattlesDataTable::Instance()->Entries.Size());
        case Difficulty:
            return int(BattleTier::TierCount);
        case Board:
            // One more than the table has, since choice 0 stands for the battle's own board.
            return int(DropCollectionConfigDataTable::Instance()->Data.Size()) + 1;
        case Level:
            return 100;
        case Seed:
            return 1000;
        default:
            return int(Species().Size());
    }
}

void BattleBench::Change(int row, int by) {
    const int count = Count(Row(row));
    // Adding count keeps the sum from going negative, so the choice wraps both ways: with 100
    // levels, 0 - 1 gives 99 and 99 + 1 gives 0. count must not be 0.
    chosen_[size_t(row)] = (chosen_[size_t(row)] + by + count) % count;
    Show();
}

void BattleBench::Show() {
    const auto set = [this](Row row, const std::string& text) {
        rows[row]->Part<engine::Text>("Name").SetContent(text);
    };
    const auto& battle = *BattlesDataTable::Instance()->Entries.At(size_t(chosen_[Battle])).second;
    set(Battle, "Battle " + engine::ToText(battle.PID) + ": " + battle.EntryName);
    set(Difficulty, std::string(engine::EnumName(BattleTier(chosen_[Difficulty]))));
    set(Board, chosen_[Board] == 0 ? "Its own board" : "Board " + engine::ToText(chosen_[Board]));
    set(Level, "Level " + engine::ToText(chosen_[Level] + 1));
    for (const Row row : {First, Second, Third}) set(row, SpeciesAt(chosen_[row]).MonsterID);
    set(Seed, "Seed " + engine::ToText(chosen_[Seed]));
}

void BattleBench::Fight() {
    // Ignores the button while a battle exists or is still being closed.
    if (battle_ || closing_) return;
    menu->SetActive(false);
    // Must come before the battle is built, so that its draws from the shared generator start at
    // the same point for the same seed.
    engine::SeedSharedRandom(unsigned(chosen_[Seed]));
    const auto battle = BattlesDataTable::Instance()->Entries.At(size_t(chosen_[Battle])).second;
    if (chosen_[Board] > 0)
        battle->CollectionConfigs = {
            // Choice 1 is the table's entry 0. This writes to the battle's entry in the table
            // itself, not to a copy.
            DropCollectionConfigDataTable::Instance()->Data.At(size_t(chosen_[Board] - 1)).first};
    StandaloneBattle::Setting setting = {
        .pid = battle->PID, .tier = BattleTier(chosen_[Difficulty]), .monsters = {}, .plays_itself = false};
    // Levels are stored from 0, so a stored 5 sends creatures of level 6 into the fight.
    for (const Row row : {First, Second, Third})
        setting.monsters.push_back({SpeciesAt(chosen_[row]).PID, chosen_[Level] + 1});
    battle_.emplace(setting);
}

// A victory stays on screen until the player leaves it.
void BattleBench::Update() {
    // The order matters: Advance is called only if there is a battle that isn't closing, and at
    // most once a frame.
    if (!battle_ || closing_ || battle_->Advance()) return;
    const bool has_won = battle_->Result() == StandaloneBattle::Outcome::Won;
    if (has_won && !battle_->IsLeft()) return;
    // The result and turns are read now, as Close destroys the battle.
    outcome->SetContent((has_won ? "Won after " : "Lost after ") + engine::ToText(battle_->Turns()) + " turns");
    closing_ = Start(Close());
}

engine::Routine BattleBench::Close() {
    // The battle is destroyed only after End has finished, and the menu returns last, so no new
    // fight can start in between.
    co_await battle_->End();
    battle_.reset();
    menu->SetActive(true);
}

}  // namespace game
