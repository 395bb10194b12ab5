/*
 * Decides whether a feature is unlocked and whether the player may enter a screen. Features depend
 * on the player's level, on having a faction, or on winning a battle at normal difficulty, which
 * is named by the client config or by kBattles. kPlaces maps screens to features, so IsPlaceOpen()
 * relies on IsFeatureUnlocked() once it knows that a player is loaded and the screen exists.
 * Absence from the tables means open, so anything that must be locked needs an entry or a case.
 */
#include "data/rules/feature_controller.h"

#include <algorithm>

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/types/states.h"
#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"

namespace game {
namespace {

struct Gate {
    Feature feature;
    int battle = 0;  // on the main path; must be won at normal difficulty
};
// Features with their own case in IsFeatureUnlocked() never reach this table, so an entry for them
// here would have no effect.
constexpr Gate kBattles[] = {
    {Feature::MonsterSpecial, 1},
    {Feature::ProtagonistSpecial, 1},
    {Feature::CavernCodex, 1},
    {Feature::DailyBonus, 3},
    {Feature::Consumables, 4},
    {Feature::LevelUp, 4},
    {Feature::Upgrade, 5},
    {Feature::Hub, 5},
    {Feature::WorldMap, 5},
    {Feature::DailyShop, 5},
    {Feature::Shop, 5},
    {Feature::Arena, 5},
    {Feature::ConversionOffers, 8},
    {Feature::NotificationButton, 8},
    {Feature::Gacha, 8},
    {Feature::TeamBuilding, 27},
    {Feature::Crafting, 30},
    {Feature::Booster, 36},
    {Feature::Friendling, 75},
};

// Screens that aren't listed are open from the beginning.
struct Place {
    State::Type screen;
    Feature feature;
};
// The arena's screens use PlayArena, which depends on the level, and not Arena, which depends on
// battle 5.
constexpr Place kPlaces[] = {
    {State::Hub(), Feature::Hub},
    {State::Incubation(), Feature::Hub},
    {State::Conversion(), Feature::Hub},
    {State::Shop(), Feature::Shop},
    {State::Gacha(), Feature::Gacha},
    {State::DailyLogin(), Feature::DailyBonus},
    {State::SeasonalEvent(), Feature::SeasonalEvents},
    {State::ChallengeEvent(), Feature::ChallengeEvents},
    {State::Enhance(), Feature::LevelUp},
    {State::Upgrade(), Feature::Upgrade},
    {State::Crafting(), Feature::Crafting},
    {State::WorldMap(), Feature::WorldMap},
    {State::PvPArena(), Feature::PlayArena},
    {State::TrophyRoad(), Feature::PlayArena},
    {State::TeamBuildingPvP(), Feature::PlayArena},
    {State::BoosterCollection(), Feature::Booster},
    {State::TeamBuildingDrafts(), Feature::TeamBuilding},
    {State::TeamBuildingSelect(), Feature::TeamBuilding},
};

// Players who have been in the arena can always return, even if the required level has been raised since.
bool KnowsArena() {
    const auto& profile = DataLayer::Instance()->PvPData;
    // The profile can be null, and a player with 0 trophies still counts once the tutorial has
    // been played.
    return (profile && profile->Trophies > 0) || UtilityMethods::PlayedArenaTutorial();
}

// IsNull() comes first so that Instance() isn't called without a data layer. The data layer keeps
// ownership of the record, so use the pointer at once and don't store it.
const UserData* LoadedPlayer() {
    const bool loaded = !DataLayer::IsNull() && DataLayer::UserDataInitialised;
    return loaded ? DataLayer::Instance()->UserGameData.get() : nullptr;
}

}  // namespace

bool FeatureController::IsFeatureUnlocked(Feature feature, const UserData* userData) {
    const UserData* user = userData ? userData : LoadedPlayer();
    if (!user) return false;
    const auto won = [&](int battle) { return user->GetBattleProgressBit(battle, BattleTier::Normal, true); };
    switch (feature) {
        case Feature::Faction:
            return user->faction != 0;
        case Feature::HardMode:
            return user->lvl >= HardModeUnlockLevel;
        case Feature::ExtremeMode:
            return user->lvl >= ExtremeModeUnlockLevel;
        case Feature::PlayArena:
            return user->lvl >= ArenaUnlockLevel;
        // Opens one level before PlayArena: at 5 when the arena needs 6.
        case Feature::LoadingArena:
            return user->lvl >= ArenaUnlockLevel - 1;
        case Feature::Quests:
            return won(Global::CConfig->QuestUnlockNode);
        case Feature::SeasonalEvents:
        case Feature::ChallengeEvents:
        case Feature::FullScreenPopups:
            return won(Global::CConfig->SeasonalEventUnlockNode);
        default: {
            const Gate* gate = std::ranges::find(kBattles, feature, &Gate::feature);
            // A feature found in neither the switch nor the table, such as None, is unlocked.
            return gate == std::end(kBattles) || won(gate->battle);
        }
    }
}

bool FeatureController::IsPlaceOpen(State::Type place) {
    // Both checks must precede the lookup, because an unlisted screen counts as open and would
    // otherwise be so even before the player's record is loaded.
    if (!LoadedPlayer() || !ScreenExists(place)) return false;
    const Place* entry = std::ranges::find(kPlaces, place, &Place::screen);
    if (entry == std::end(kPlaces) || IsFeatureUnlocked(entry->feature)) return true;
    // A player at level 4 who has trophies gets in here, although IsFeatureUnlocked() still
    // reports PlayArena as locked.
    return entry->feature == Feature::PlayArena && KnowsArena();
}

}  // namespace game
