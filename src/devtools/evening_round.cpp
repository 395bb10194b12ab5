/*
 * Plays the routine part of an evening in small steps, with at most one action per call of Go. Go
 * first works through kPlaces with Visit, opening screens and pressing their buttons. After the
 * last place it turns to generators, nests and runes, and sends one request at a time so that the
 * next call can see the result. While the server is busy or input is limited, it does nothing and
 * returns true, which tells the caller to try again.
 */
#include "devtools/evening_round.h"

#include <algorithm>
#include <iterator>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "core/base/dispatcher.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/messages/monsters.h"
#include "data/messages/rewards.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "engine/ui/finger.h"
#include "monsters/progression/incubator_system.h"
#include "navigation/state_components.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"

using engine::Finger::Tap;

namespace game {
namespace {

struct Place {
    const char *screen, *button;
};
// Visited in this order. Quest comes twice: first its button for everything, then the one for
// single rewards.
constexpr Place kPlaces[] = {
    {"LoginCalendar", "Open"}, {"DailyLogin", "Spin"}, {"Quest", "FetchAll"}, {"Quest", "Fetch"}};
constexpr int kMaxVainLooks = 6, kMaxDeeds = 20;

bool FetchFromGenerator() {
    for (const auto& generator : DataLayer::Instance()->PlayerGenerators.List()) {
        if (!generator->Finished()) continue;
        Dispatcher::Send(MGeneratorCollect::CMsg{.UserID = OrvaneAccounts::UserID(), .GenPID = generator->PID});
        return true;
    }
    return false;
}

bool Hatch() {
    for (const auto& incubator : DataLayer::Instance()->PlayerIncubators.List()) {
        // An incubator is ready if it is in use and WhyNotHatch has no objection.
        if (!incubator->InUse() || UtilityMethods::WhyNotHatch(incubator.get())) continue;
        Dispatcher::Send(MEndIncubation::CMsg{.UserID = OrvaneAccounts::UserID(), .IncubatorID = incubator->ID});
        return true;
    }
    // Reached only if nothing can hatch. A free incubator then gets the first egg in the table
    // that the player owns.
    const auto incubator = IncubatorSystem::GetFreeIncubator();
    if (!incubator) return false;
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    for (const auto& [pid, egg] : ContentLayer::GetTableContents<ContentSubCurrencyData>()) {
        if (egg->SubCurrencyType != SubCurrencyType::Egg || purse.GetCurrency(ZXObjectType::Egg, pid) < 1) continue;
        Dispatcher::Send(MBeginIncubation::CMsg{
            .UserID = OrvaneAccounts::UserID(), .IncubatorID = incubator->ID, .EggPID = unsigned(pid)});
        return true;
    }
    return false;
}

// Returns the strongest rune that the player has, and among equals one that suits the creature; null if there is none.
const ContentRuneData* FindRune(const MonsterData& monster) {
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    const auto worth = [&](const ContentRuneData& rune) {
        // Rarity counts double, so a matching affinity decides only between equal rarities: rarity
        // 2 without a match is worth 4, rarity 1 with a match only 3.
        return 2 * int(rune.Rarity) + (rune._Affinty == *monster.Category);
    };
    const ContentRuneData* best = nullptr;
    // Since only a greater worth replaces the best one, the first rune found wins a tie.
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
        if (purse.GetCurrency(ZXObjectType::Rune, pid) > 0 && (!best || worth(*rune) > worth(*best))) best = rune;
    return best;
}

bool EquipRune() {
    // A negative id is an empty place in the team.
    for (const int id : DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData()->Members) {
        const auto monster = id < 0 ? nullptr : MonsterCollection::Instance()->GetMonsterData(id);
        if (!monster || !monster->HasOpenRuneSlot()) continue;
        const ContentRuneData* rune = FindRune(*monster);
        const auto worn = monster->Runes();
        // Index of the first empty slot, or the size of the list if there is none. The check below
        // also rejects an index beyond the monster's current slots: with 2 slots, index 2 is too
        // far.
        const int place = int(std::ranges::find(worn, nullptr) - worn.begin());
        if (!rune || place >= monster->CurrentRuneSlots()) continue;
        Dispatcher::Send(MEquipRune::CMsg{
            .UserID = OrvaneAccounts::UserID(), .MonsterID = id, .DesiredRune = rune->PID, .RuneIndex = place});
        return true;
    }
    return false;
}

}  // namespace

// Opens the next screen, or presses the button of the open one; after some fruitless attempts the next screen follows.
// Returns false if there was nothing to open or press.
bool EveningRound::Visit() {
    for (; visited_ < std::size(kPlaces); ++visited_, looks_ = 0) {
        const Place& place = kPlaces[visited_];
        const State::Type screen = State::Type::Find(place.screen);
        // Skips a screen that has no root or has used up its attempts; continue also resets looks_
        // for the next place.
        if (looks_ > kMaxVainLooks || !StateManager::Instance()->GetRoot(screen)) continue;
        if (StateManager::CurrentState() != screen) {
            // Counts double, so a screen that never stays open is given up after four tries: 2, 4,
            // 6, 8.
            looks_ += 2;
            StateManager::ChangeState(screen);
        } else if (Tap(place.button)) {
            // A successful press starts the count anew, so a button is pressed for as long as it
            // works.
            looks_ = 0;
        } else {
            ++looks_;
            return false;  // a window may cover the button
        }
        return true;
    }
    return false;
}

bool EveningRound::HasBeenEverywhere() const {
    return visited_ == std::size(kPlaces);
}

bool EveningRound::Go() {
    if (Dispatcher::Instance()->IsServerBusy() || EventSystemSingleton::Instance()->InputLimited) return true;
    if (Visit()) return true;
    // The order matters: deeds_ grows only when all places are done, and the first action that
    // finds something to do ends the search. After 20 attempts the answer is false, even if
    // something is left.
    return HasBeenEverywhere() && deeds_++ < kMaxDeeds && (FetchFromGenerator() || Hatch() || EquipRune());
}

}  // namespace game
