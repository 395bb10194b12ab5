#pragma once
// Which parts of the game are open to the player yet. Nobody else decides that.

#include "content/types/state_type.h"
#include "engine/data/enums.h"

namespace game {

class UserData;

// Content files hold these by number.
DESCRIBED_ENUM(Feature, None, Consumables, Faction, Upgrade, LevelUp, DailyBonus, Friendling, Hub, Crafting,
               MonsterSpecial, ProtagonistSpecial, CavernCodex, TeamBuilding, ConversionOffers, HardMode, ExtremeMode,
               WorldMap, DailyShop, Shop, Arena, PlayArena, Quests, LoadingArena, SeasonalEvents, ChallengeEvents,
               FullScreenPopups, Booster, NotificationButton, Gacha)

class FeatureController {
public:
    static constexpr int HardModeUnlockLevel = 8, ExtremeModeUnlockLevel = 14, ArenaUnlockLevel = 6;

    // For the given record, else for the player's own: while that isn't loaded, everything is closed.
    static bool IsFeatureUnlocked(Feature feature, const UserData* userData = nullptr);

    // Whether the player can go to a screen: he has come far enough, and it exists. Buttons, errands, reminders and
    // whatever else leads somewhere ask this first, so that nothing opens a place before its time.
    static bool IsPlaceOpen(State::Type place);
    static bool ScreenExists(State::Type place);  // src/navigation/state_manager.cpp
};

}  // namespace game
