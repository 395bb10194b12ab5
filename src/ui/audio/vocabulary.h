#pragma once
// Each sound belongs to a group with a common volume, and to a channel, which limits how many play at a time.

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(SoundGroup, Invalid, Music, BGM, BGMRewards, SFX, Amb, AmbLoop, AmbShots, Interface, Rewards, RewardHit,
               Battle, Board, Specials, Combat, Monsters, Impacts, BattleUI, Count)

// What happens to a new sound when its channel is busy.
DESCRIBED_ENUM(AudioBehaviour, Invalid, Ignore, Overwrite, IgnoreUnlessPriorityHigher, Count)

// Which of several clips comes next.
DESCRIBED_ENUM(AudioPlaylistType, Invalid, Random, Sequential, Count)

// Where the clips are: in the program, or in bundles that are downloaded.
DESCRIBED_ENUM(AudioLoadType, Invalid, Resources, AssetBundles, Count)

DESCRIBED_ENUM(AudioChannel, Invalid, Music, SFX, Menu, MenuBtnAlt, MenuTab, IconUpDown, TeamMonSelect, Rewards,
               RewardsAchievement, RewardsResult, RewardsXp, RewardsLevel, RewardsLoop, RewardsUpgrade, BoosterOff,
               MapTransition, MapReveal, AmbLoop, AmbAnim, AmbAnimCrane, AmbRnd, AmbSeq, CinematicSfx, InvalidTap,
               Match, Cascades, ColorChanger, ShapeSquare, ShapeCross, OrbDrop, OrbFly, CollectOrb, CollectOrbX,
               CollectOrbHeal, DangerAlarm, DangerDestroy, SpawnRumble, TagIn, TagOut, Impacts, MonsterVO, MonsterVO2,
               SpecialActivate, SpecialReady, BighitActivate, BighitImpact, CriticalActivate, CriticalImpact, FxStat,
               FxBlind, FxBurn, FxCleanse, FxHeal, FxRegenerate, FxShield, FxStun, DrainHealth, ConsumableUsed,
               VictoryMedals, UIAdd, Tooltip, Count)

}  // namespace game
