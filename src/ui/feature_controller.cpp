/*
 * Decides from a player's progress whether a feature is open. Some features depend on the faction,
 * the level or a battle named in the configuration; the others are looked up in a table of
 * battles, and one that isn't listed there is open. The caller may pass the player's data;
 * otherwise the loaded data is used.
 */
#include "ui/feature_controller.h"

#include <algorithm>

#include "content/config/client_config.h"
#include "content/global.h"
#include "data/layer/data_layer.h"

namespace game {
namespace {

struct Gate {
    Feature feature;
    int battle = 0;  // of the main path, to be won at the normal difficulty
};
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

const UserData* PlayersOwn() {
    const bool loaded = !DataLayer::IsNull() && DataLayer::UserDataInitialised;
    return loaded ? DataLayer::Instance()->UserGameData.get() : nullptr;
}

}  // namespace

bool FeatureController::IsFeatureUnlocked(Feature feature, const UserData* userData) {
    const UserData* user = userData ? userData : PlayersOwn();
    // Without data everything is closed, even features that have no condition.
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
        case Feature::LoadingArena:
            // Opens one level before the arena itself: with an unlock level of 10, at level 9.
            return user->lvl >= ArenaUnlockLevel - 1;
        case Feature::Quests:
            return won(Global::CConfig->QuestUnlockNode);
        case Feature::SeasonalEvents:
        case Feature::ChallengeEvents:
        case Feature::FullScreenPopups:
            return won(Global::CConfig->SeasonalEventUnlockNode);
        default: {
            // Searches by the feature field, so the order of the table doesn't matter.
            const Gate* gate = std::ranges::find(kBattles, feature, &Gate::feature);
            // The end is tested first, as it has no battle to read. Feature::Gacha, for example,
            // finds 8 and is open once battle 8 is won.
            return gate == std::end(kBattles) || won(gate->battle);
        }
    }
}

}  // namespace game
