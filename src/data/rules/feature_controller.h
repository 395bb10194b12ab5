#pragma once
// Decides which parts of the game are open to the player. Ask this class instead of checking levels or victories.

#include "content/types/state_type.h"
#include "engine/data/enums.h"

namespace game {

class UserData;

// Published content stores these by number.
DESCRIBED_ENUM(Feature, None, Consumables, Faction, Upgrade, LevelUp, DailyBonus, Friendling, Hub, Crafting,
               MonsterSpecial, ProtagonistSpecial, CavernCodex, TeamBuilding, ConversionOffers, HardMode, ExtremeMode,
               WorldMap, DailyShop, Shop, Arena, PlayArena, Quests, LoadingArena, SeasonalEvents, ChallengeEvents,
               FullScreenPopups, Booster, NotificationButton, Gacha)

class FeatureController {
public:
    static constexpr int HardModeUnlockLevel = 8, ExtremeModeUnlockLevel = 14, ArenaUnlockLevel = 6;

    // Checks the given record, or else the player's own. Until that has been loaded, everything is locked.
    static bool IsFeatureUnlocked(Feature feature, const UserData* userData = nullptr);

    // Whether the player can go to a screen: they have come far enough, and the screen exists. Everything that leads to
    // a screen, such as a button or a reminder, must check this first. Otherwise it would let the player in too early.
    static bool IsPlaceOpen(State::Type place);
    static bool ScreenExists(State::Type place);  // defined in src/navigation/state_manager.cpp
};

}  // namespace game
