#pragma once
// Words that the whole game shares. Content files, records and reward texts hold them by name or by number, so both
// stay as they are.

#include "engine/base/date.h"
#include "engine/data/enums.h"

namespace engine {
DESCRIBE_ENUM(Weekday, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)
}

namespace game {

using DayOfWeek = engine::Weekday;

// A creature has one of the first six. The others match creatures by a rule, or say that there is no element.
enum class ElementType { Light, Dark, Fire, Earth, Water, Inert, All, Leader, OpposingLeader, None };
DESCRIBE_ENUM(ElementType, Light, Dark, Fire, Earth, Water, Inert, All, Leader, OpposingLeader, None)

enum class MonsterCategory { Beast, Mechanical, Elemental, Spirit, All, Leader, OpposingLeader, None };
DESCRIBE_ENUM(MonsterCategory, Beast, Mechanical, Elemental, Spirit, All, Leader, OpposingLeader, None)

enum class MonsterClass { DPS, Tank, Healer, Boss, Invalid };
DESCRIBE_ENUM(MonsterClass, DPS, Tank, Healer, Boss, Invalid)

enum class MonsterGrade { Unset = -1, D, D_Plus, C, C_Plus, B, B_Plus, A, A_Plus, S, S_Plus, MAX };
DESCRIBE_ENUM(MonsterGrade, Unset, D, D_Plus, C, C_Plus, B, B_Plus, A, A_Plus, S, S_Plus, MAX)

// What a lucky upgrade raises; Max is none.
DESCRIBED_ENUM(MonsterAttribute, Attack, Health, Ability, Max)

// What happens to the runes of creatures that the player gives away.
DESCRIBED_ENUM(DonationOption, NoRunes, KeepRunes, DestroyRunes)

enum class ContentRarity { Common, Uncommon, Rare, Legendary, Mythical, All, Leader, OpposingLeader, Invalid };
DESCRIBE_ENUM(ContentRarity, Common, Uncommon, Rare, Legendary, Mythical, All, Leader, OpposingLeader, Invalid)

enum class BattleTier { Normal, Hard, Extreme, TierCount };  // the last stands for the player's current one
DESCRIBE_ENUM(BattleTier, Normal, Hard, Extreme)

// Where on the map a battle stands.
enum class BattleType { Invalid, Normal, MiniBoss, Boss, Side, SideBranch };
DESCRIBE_ENUM(BattleType, Invalid, Normal, MiniBoss, Boss, Side, SideBranch)

// What lies on the puzzle board. Leader and its kin stand for the leader's element, and the two beside it.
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

// Completion: fulfil the other quests of the group. The other types count something else.
DESCRIBED_ENUM(QuestType, Completion, DailySpin, DailyHatch, Battle, IncubateEgg, CraftRunes, EquipRunes,
               LevelUpMonsters, CompleteDraftChallenge, ArenaBattle, WatchAds, BuyDailyItem, UpgradeMonsters,
               UseBattleItems, PremiumHatch, HatcheryHatch, SpecialAttacks, FactionDonate, DefeatMonsters,
               DestroyBlocks, DefeatBattle)

// How the rules in content files compare.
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
