/*
 * Fills the widgets of a scene with a mixture of the player's real records, catalogue data and
 * fixed numbers, so that they can be watched outside their usual screens. OnStart sets up
 * everything once and needs a loaded player; the other methods start single animations again. Win
 * and GoOn share won_, the reward shown last.
 */
#include "devtools/spoils_bench.h"

#include "battle/battle_challenge.h"
#include "content/catalogue/monsters.h"
#include "content/tables/battles_data_table.h"
#include "content/types/sound_event.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "monsters/collection/monster_collection_system.h"
#include "rewards/hud/currency_fly_up.h"

namespace game {

REGISTER(SpoilsBench)

void SpoilsBench::OnStart() {
    if (DataLayer::IsNull()) {
        engine::LogError("This scene needs a player: ./play --screen Map --do \"scene spoils\"");
        return GetObject()->Destroy();
    }
    const UserData& user = *DataLayer::Instance()->UserGameData;
    const BattleChallenges& challenges = *BattleChallenges::Instance();
    for (const auto& [id, challenge] : challenges.Challenges)
        if (challenge->RequiredValue > 0) Challenge->Initialise(challenge.get());
    // The lower bound of 1 avoids a division by zero when there are no medals to win; 30 of 120
    // give 0.25.
    Medals->UpdateSlider(float(user.medals()) / float(std::max(challenges.TotalMedals, 1)));

    BattleOption::CompletedTiers = {true, false};
    const auto battle = BattlesDataTable::Instance()->Entries.At(0).second;  // a battle of the loaded chapter
    for (size_t tier = 0; tier < Battles.size(); ++tier) {
        Battles[tier]->SetData(battle->PID, BattleTier(tier), battle, "");
        Battles[tier]->HighlightBattle(tier == 0);
    }
    Team->Initialise(120);
    const auto kinds = MonsterCollectionSystem::GetEncyclopediaList();
    // Stops at the shorter list, so surplus widgets stay as they are in the template.
    for (size_t i = 0; i < std::min(Kinds.size(), kinds.size()); ++i) Kinds[i]->Populate(*kinds[i]);
    FillBars();
}

// Initialises both bars afresh before it starts them, so it can be called again after OnStart.
void SpoilsBench::FillBars() {
    Creature->Initialise(40, {100, 120, 150}, 260);
    Task->Initialise(2, {10}, 8);
    for (const auto& bar : {Creature, Task}) {
        bar->SetMaxFillTime(1.2f);
        bar->StartAddValue();
    }
}

// The subtraction works on the panels' present InitialLevel, so it adds up if nothing resets the
// level between calls.
void SpoilsBench::Grow() {
    for (const auto& panel : {Team->monster1, Team->monster2, Team->monster3}) panel->InitialLevel -= 2;
    Team->Start(Team->IncreaseXPBars());
}

void SpoilsBench::Win(bool new_one) {
    BitArrayWrapper& owned = *DataLayer::Instance()->UserGameData->encyclopediaOwned;
    const unsigned species = MonsterCollectionSystem::GetEncyclopediaList().front()->PID;
    // This changes the player's own record, not a copy, which is why the earlier state is read
    // before the first change and written back at the end.
    const auto set_known = [&](bool known) { known ? owned.SetBit(int(species)) : owned.ClearBit(int(species)); };
    const bool was_known = owned.GetBit(int(species));
    set_known(!new_one);  // only while the reward is set up: restored below

    // The earlier copy goes first, so that Nest holds one reward at a time. The handlers below are
    // added before the reward starts, so they are in place for its first event.
    if (won_) won_->GetObject()->Parent()->Destroy();
    engine::Object* animation = engine::Copy(Egg, Nest);
    won_ = animation->GetInChildren<EggReward>();
    won_->ActivatedEvent.Add(this, [this] { SetShown(Welcome, true); });
    won_->DeactivatedEvent.Add(this, [this] { SetShown(Welcome, false); });
    const auto record = std::make_shared<MonsterInitData>();
    record->tid = species;
    won_->Start(won_->Initialise(record));
    set_known(was_known);
}

void SpoilsBench::WinStones() {
    auto* gains = engine::Object::FindFirst<CurrencyFlyUp>();
    if (!gains) return;
    gains->InitialiseWildManaStoneRewards({}, 250, SoundEvent::ResultReward);
    gains->Start(gains->ActivateWildManaStoneParticle());
}

void SpoilsBench::GoOn() {
    if (won_) won_->DeactivateEggReveal();
}

}  // namespace game
