/*
 * Builds the enum SoundEvent and its description from a single macro list, so that the two can't
 * drift apart. VOICE and QUIET_VOICE turn the stem of a creature's name into a group of members,
 * SOUND_EVENTS holds the whole list in order, and both the enum and DESCRIBE_ENUM expand it. The
 * members are numbered from 0 without gaps. The macros are meant for this header alone and are
 * undefined at its end. SOUND_EVENTS expands the voice macros only where it is used itself, so all
 * three must stay defined until the description is complete.
 */
#pragma once
// The game's sounds and music. The sound table says what is heard for each event. Creatures' sounds aren't events:
// AudioTable finds them by name, and nothing uses the members that begin with sfx_mon_.
//
// A header that only stores a sound should declare `enum class SoundEvent;` and initialise it with `{}`, which is
// Invalid. Then a new sound doesn't recompile most of the game.

#include "engine/data/enums.h"

// clang-format off
#define VOICE(name) \
    sfx_mon_##name##_att_regular, sfx_mon_##name##_att_critical, sfx_mon_##name##_att_special, \
    sfx_mon_##name##_going_ko, sfx_mon_##name##_going_victorious
// Yields four members where VOICE yields five, because it leaves out _att_special. For example,
// QUIET_VOICE(fla_fire_5) becomes sfx_mon_fla_fire_5_att_regular, sfx_mon_fla_fire_5_att_critical,
// sfx_mon_fla_fire_5_going_ko and sfx_mon_fla_fire_5_going_victorious. As in VOICE, no comma
// follows the last member, so each use in the list must supply its own.
#define QUIET_VOICE(name) \
    sfx_mon_##name##_att_regular, sfx_mon_##name##_att_critical, sfx_mon_##name##_going_ko, sfx_mon_##name##_going_victorious

// The order sets the numbers: Invalid is 0, MusTitle 1, MusMonsterCollection 2, and so on. An
// insertion shifts all later members, which matters wherever a number is kept instead of a name.
// Invalid must stay first, because `{}` means 0, and Count last, because its value is the number
// of members before it. Don't put a // comment inside the list: lines are joined at the
// backslashes before comments are removed, so it would swallow the rest. The members of
// bat_light_3 are written out, since the last one has no underscore after the 3 and QUIET_VOICE
// would add it.
#define SOUND_EVENTS                                                                                                   \
    Invalid, MusTitle, MusMonsterCollection, MusLanding, MusShop, MusCine101Danger, MusCine102, MusCine103,            \
    MusCine104, MusCine105, MusMapWorld, MusMapFog, MusMap10101, MusMap10102, MusMap10201, MusMap10202,                \
    MusMap10203, MusMap10301, MusMap10302, MusBattleSelect, MusBattle101, MusBattleBoss, MusDefeat, MusDefeatPost,     \
    MusVictory, MusVictoryPost, MusSpecialMonActivate, MusSpecialMonImpact, MusSpecialFriActivate,                     \
    MusSpecialFriImpact, MusSpecialOppActivate, MusSpecialOppImpact, MusSpecialProActivate, MusSpecialProImpact,       \
    MusDailyIdle, MusIncubator, MusFaction, MusHub, MusEggGacha, MusEggSeq, MusEggExplode, MusEggLoop,                 \
    MusChestIntroLoop, MusChestOpenSeq, MusArena, MusArenaFound, BtnSelect, BtnAlt, BtnBack, BtnTab, BtnMenuTab,       \
    PopupTalk, TalkSkip, CharacterChoose, CharacterConfirm, TeamMonSelect, IconUp, IconDown, Tooltip, PopupInfo,       \
    PopupInfoNegative, PopupInfoNeutral, PopupInfoPositive, CurrencySpent, ShopEnter, EnlistBegin, EggGachaStart,      \
    EggGachaStop, EggRarity1, EggRarity2, EggRarity3, EggRarity4, EggRarity5, EnhancedMonster, EggLoopRarity1,         \
    EggLoopRarity5, MonsterLevelUp, MonsterUpgradeFail, MonsterUpgradeSeq, MonsterUpgradeSkip, EventBoostSeq,          \
    SummonMonster, DonateSuccess, UnlockSlot, IncubatorBegin, IncubatorReady, IncubatorOpen, EquipRune,                \
    UpgradeRune, UIAdd, TapInvalid, AchievementReward, RouletteSeqPre, RouletteSeqSpin, RouletteWin,                   \
    RouletteReward, ChestDrop, ChestOpenFounder, ChestOpenElemental, ChestOpenXmas, ChestOpenHwn, ChestOpenCommon,     \
    ChestOpenUncommon, ChestOpenRare, ChestItem1, ChestItem3, ChestItem4, ChestItem5, ChestIdle, ChestKeyUsed,         \
    ChestLucky, MapReveal, MapNodeSelect, MapNodeTrail, MapNodeUnlock, MapBattleSelect, PvPFound,                      \
    LeaderboardReward, CaveCrawler, RewardPop, RewardPopFail, BoosterOn, BoosterOff, AmbBgFogLoop, AmbBg10101Loop,     \
    AmbBg10102Loop, AmbBg10201Loop, AmbBg10202Loop, AmbBg10203Loop, AmbBg10301Loop, AmbBg10302Loop,                    \
    AmbRndCrystals, AmbRndRocks, AmbRndScratches, AmbRndSteam, AmbRndDrops, AmbAnimTrainHorn,                          \
    AmbSeqSecretSiteOpen, CinMonster, CinDojoAlarm, CinForgeLoop, CinForgeStop, CinTickingLoop, CinTickingStop,        \
    DefeatBanner, VictoryBanner, VictoryMedal, VictoryMedalSkip, VictorySpecial, ResultReward, XPFill, LevelUp,        \
    RoundBanner, RoundBannerBoss, KOBanner, BoardClear, TagIn, TagOut, RoundPoint, PvPRankUp, GemFlip, GemInvalid,     \
    ColumnPickup, ColumnDrop, ColumnRise, MatchLow, MatchMed, MatchHigh, CascadeX1, CascadeX2, CascadeX3,              \
    CascadeX4, CascadeX5, OrbDrop, OrbFly, CollectOrb, CollectOrbX, CollectOrbHeal, DangerAlarm, DangerDestroy,        \
    ElementSwap, NewBoard, ShapeSquare, ShapeCross, CollectSC, CollectHC, BighitActivate, BighitImpact,                \
    CriticalActivate, CriticalImpact, SpecialActivateMonster, SpecialActivateProtagonist, SpecialActivateOpponent,     \
    SpecialReadyMonster, SpecialReadyProtagonist, PlayerSpecial, FxIncreaseStat, FxDecreaseStat, FxBlind, FxBurn,      \
    FxCleanse, FxHeal, FxRegenerate, FxShield, FxShieldBreak, FxStun, HealthDrain, ItemHealLow, ItemHealHigh,          \
    ItemHealTeamHigh, ItemHealFull, ItemShield, ItemSpecialCharge, ItemBoostPotion, ItemCure, ItemElementSwap,         \
    ItemNewBoard, ItemBoardClear, HitDefault, HitMetal, HitRock, HitRubber, HitMiss, HitBlock, HitShield, GoingKO,     \
    VOICE(abs_earth_1), VOICE(abs_light_2), VOICE(air_dark_2), VOICE(air_earth_1), VOICE(air_earth_2),                 \
    VOICE(air_light_1), VOICE(air_light_2), VOICE(air_light_4_m), VOICE(air_water_4), VOICE(aqu_dark_2),               \
    VOICE(aqu_dark_3), VOICE(aqu_dark_4), VOICE(aqu_earth_2), VOICE(aqu_earth_2_m), VOICE(aqu_fire_1),                 \
    VOICE(aqu_water_5), VOICE(avi_dark_1), VOICE(avi_fire_1), VOICE(avi_light_1_m), VOICE(bat_light_2),                \
    sfx_mon_bat_light_3_att_regular, sfx_mon_bat_light_3_att_critical, sfx_mon_bat_light_3_going_ko,                   \
    sfx_mon_bat_light_3going_victorious, VOICE(bea_earth_1), VOICE(bea_fire_1), VOICE(bea_water_1),                    \
    VOICE(bea_water_2), VOICE(clo_earth_3), VOICE(clo_water_1), VOICE(cre_dark_2), VOICE(cre_fire_1),                  \
    VOICE(cre_water_2), VOICE(ele_dark_1), VOICE(ele_earth_1), VOICE(ele_fire_1), VOICE(evi_dark_1),                   \
    VOICE(evi_dark_6), VOICE(evi_fire_2), VOICE(evi_fire_2_m), VOICE(evi_fire_4), VOICE(evi_fire_5),                   \
    VOICE(evi_water_1), VOICE(evi_water_3), VOICE(fla_dark_1), VOICE(fla_dark_1_m), VOICE(fla_fire_1),                 \
    VOICE(fla_fire_1_l), VOICE(fla_fire_2), VOICE(fla_fire_4), QUIET_VOICE(fla_fire_5), VOICE(fla_light_2),            \
    VOICE(fur_earth_1), VOICE(fur_earth_3), VOICE(fur_fire_1), VOICE(fur_light_3), VOICE(goo_earth_1),                 \
    VOICE(goo_earth_2), VOICE(goo_fire_1), VOICE(goo_light_4), VOICE(goo_water_2), VOICE(mac_fire_1),                  \
    VOICE(mac_fire_1_m), VOICE(mec_earth_1), VOICE(mec_earth_2), VOICE(mec_light_1), VOICE(mec_water_1),               \
    VOICE(min_dark_1), VOICE(min_dark_2), VOICE(min_earth_2), VOICE(min_earth_2_m), VOICE(min_earth_4),                \
    VOICE(min_earth_5), QUIET_VOICE(min_earth_6), VOICE(min_fire_2), VOICE(min_light_1), VOICE(min_light_2),           \
    VOICE(min_water_1), VOICE(min_water_1_l), VOICE(min_water_1_m), VOICE(myt_dark_2), VOICE(myt_earth_1),             \
    VOICE(myt_earth_3), VOICE(myt_fire_1_m), VOICE(myt_light_1), VOICE(myt_light_2), VOICE(myt_light_3),               \
    VOICE(myt_water_1), VOICE(myt_water_1_m), VOICE(myt_water_2), QUIET_VOICE(myt_water_3), VOICE(nat_dark_1),         \
    VOICE(nat_earth_1), VOICE(nat_earth_3), VOICE(nat_fire_2), VOICE(nat_water_2), VOICE(nat_water_3),                 \
    VOICE(nat_water_4), VOICE(obj_fire_3), VOICE(rep_dark_1), VOICE(rep_dark_3), VOICE(rep_earth_2),                   \
    VOICE(rep_fire_1), VOICE(rep_water_1), VOICE(rep_water_2), VOICE(rep_water_3), VOICE(sci_fire_2),                  \
    VOICE(sci_light_2), VOICE(sci_water_2), VOICE(sim_earth_13), VOICE(sim_fire_15), VOICE(sim_water_14),              \
    VOICE(sli_dark_1), VOICE(sli_earth_1), VOICE(sli_fire_3), VOICE(sli_light_1), VOICE(sli_light_2),                  \
    VOICE(sli_water_1_m), VOICE(spi_dark_1), VOICE(spi_earth_3), VOICE(spi_earth_4), VOICE(spi_fire_1),                \
    VOICE(spi_fire_2), VOICE(spi_light_1), VOICE(spi_light_2), VOICE(spi_water_1), VOICE(spi_water_2),                 \
    Count

namespace game {

// A scoped enum has the underlying type int unless another is given, which is why the short
// declaration `enum class SoundEvent;` matches this definition. Giving it a different type here
// would break each header that declares it that way. The scope also keeps plain names such as
// Tooltip, LevelUp or BoardClear out of the namespace, so BoardClear can be a member of BoardEvent
// and ModifierType as well.
enum class SoundEvent { SOUND_EVENTS };
// This receives the same list as the enum, so a new sound needs an entry in SOUND_EVENTS and
// nothing else in this header. Invalid and Count are in that list too and are passed along like
// the sounds, so code that goes through the list must expect both.
DESCRIBE_ENUM(SoundEvent, SOUND_EVENTS)

}  // namespace game

#undef SOUND_EVENTS
#undef QUIET_VOICE
#undef VOICE
// clang-format on
