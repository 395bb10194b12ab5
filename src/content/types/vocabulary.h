#pragma once
// Terms of the whole game. Content files, records and reward texts store their names or numbers: neither may change.

#include "engine/base/date.h"
#include "engine/data/enums.h"

namespace engine {
DESCRIBE_ENUM(Weekday, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)
}

namespace game {

using DayOfWeek = engine::Weekday;

// Creatures have one of the first six elements. The others match creatures in conditions; None means no element.
enum class ElementType { Light, Dark, Fire, Earth, Water, Inert, All, Leader, OpposingLeader, None };
DESCRIBE_ENUM(ElementType, Light, Dark, Fire, Earth, Water, Inert, All, Leader, OpposingLeader, None)

enum class MonsterCategory { Beast, Mechanical, Elemental, Spirit, All, Leader, OpposingLeader, None };
DESCRIBE_ENUM(MonsterCategory, Beast, Mechanical, Elemental, Spirit, All, Leader, OpposingLeader, None)

enum class MonsterClass { DPS, Tank, Healer, Boss, Invalid };
DESCRIBE_ENUM(MonsterClass, DPS, Tank, Healer, Boss, Invalid)

enum class MonsterGrade { Unset = -1, D, D_Plus, C, C_Plus, B, B_Plus, A, A_Plus, S, S_Plus, MAX };
DESCRIBE_ENUM(MonsterGrade, Unset, D, D_Plus, C, C_Plus, B, B_Plus, A, A_Plus, S, S_Plus, MAX)

// The attribute that a lucky upgrade raises; Max: none.
DESCRIBED_ENUM(MonsterAttribute, Attack, Health, Ability, Max)

// What happens to the runes of creatures that the player gives away.
DESCRIBED_ENUM(DonationOption, NoRunes, KeepRunes, DestroyRunes)

enum class ContentRarity { Common, Uncommon, Rare, Legendary, Mythical, All, Leader, OpposingLeader, Invalid };
DESCRIBE_ENUM(ContentRarity, Common, Uncommon, Rare, Legendary, Mythical, All, Leader, OpposingLeader, Invalid)

// TierCount is the number of difficulties. For GetLatestBattlePID() and the like, it means the player's current one.
enum class BattleTier { Normal, Hard, Extreme, TierCount };
DESCRIBE_ENUM(BattleTier, Normal, Hard, Extreme)

// The kind of map node to which a battle belongs.
enum class BattleType { Invalid, Normal, MiniBoss, Boss, Side, SideBranch };
DESCRIBE_ENUM(BattleType, Invalid, Normal, MiniBoss, Boss, Side, SideBranch)

// Blocks on the puzzle board. In tables, Leader stands for the element of the first creature in the player's team, and
// WeakerLeader and StrongerLeader for the results of GetWeakerElement() and GetStrongerElement() for that element.
enum class BlockType {
    Inactive,
    Fire,
    Earth,
    Water,
    Light,
    Dark,
    Chromatic,
    Rock,
    Ice,
    DangerZone,
    Healing,
    SoftCurrency,
    HardCurrency,
    ColourChanger,
    Drained,
    Leader,
    WeakerLeader,
    StrongerLeader,
    Max
};
DESCRIBE_ENUM(BlockType, Inactive, Fire, Earth, Water, Light, Dark, Chromatic, Rock, Ice, DangerZone, Healing,
              SoftCurrency, HardCurrency, ColourChanger, Drained, Leader, WeakerLeader, StrongerLeader, Max)

enum class BoosterType {
    DoubleManaStoneInBattle,
    GoldFromBattle,
    HalfHatchingTime,
    EndlessKeys,
    KeysRefillTime2x,
    None
};
DESCRIBE_ENUM(BoosterType, DoubleManaStoneInBattle, GoldFromBattle, HalfHatchingTime, EndlessKeys, KeysRefillTime2x,
              None)

DESCRIBED_ENUM(QuestGroupType, Daily, Weekly, ChallengeEvent, Invalid)

// Comparisons in the conditions of content files.
enum class ConditionalOperator {
    Equals,
    GreaterThan,
    GreaterThanOrEqual,
    LessThan,
    LessThanOrEqual,
    NotEqual,
    Contains,
    DoesntContain
};
DESCRIBE_ENUM(ConditionalOperator, Equals, GreaterThan, GreaterThanOrEqual, LessThan, LessThanOrEqual, NotEqual,
              Contains, DoesntContain)

DESCRIBED_ENUM(PushNotificationCategory, Events, Keys, Daily, Arena, Hatchery, Bundle, Other, MAX)

}  // namespace game
