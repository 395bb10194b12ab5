#pragma once
// Why a request was refused, or why the game can't continue. If it can't, the message to the player shows the number.

#include "engine/data/enums.h"

namespace game {

// clang-format off
DESCRIBED_ENUM(ErrorType,
    Generic, ServerBackendConnectionFailure, ClientVerificationFailed, NoResponseFromBackend, ErrorFromBackend,
    AWSGetObjectAsyncFailed, InsufficientCurrency, InvalidCollectionID, GachaUnavailable, DailyGachaTimeSpoof,
    ItemNotAvailableForPurchase, IncompleteAchievement, EvolveRarityAlreadyMax, EvolveIncorrectComponent,
    InvalidMonsterReward, InvalidHashUpdate, AssetBundleLoadFailed = 17, DailyBonusMonsterVerificationFailed,
    DailyBonusTimeSpoof, BadQuestReroll, OrvaneAccountsError, GCDownloadFailed, LevelUpInvalidMonster,
    LevelUpInsufficientCurrency, LevelUpInvalidLevel, UpgradeInvalidMonster, UpgradeLockedMonster,
    UpgradeInvalidMaterialMonster, UpgradeInsufficientCurrency, UpgradeAlreadyMax, EquipInvalidMonster,
    EquipInsufficientCurrency, IncubateInvalidMonster, IncubateInvalidIncubator, IncubateInvalidFuel,
    IncubateInsufficientCurrency, IncubateTimeSpoof, EnlistInvalidMonster, EnlistInvalidPID,
    EnlistInsufficientCurrency, CraftInsufficientCurrency, FactionInvalidFaction, GeneratorInvalidGenerator,
    GeneratorTimeSpoof, TeamBuildingBadData, TeamBuildingBadTeam, RunesBadMonster, RunesInsufficientCurrency,
    RunesInvalidSlot, GachaMonsterSpoof, DonateInsufficientCurrency, AdWatchSpoof, DailyStoreInvalidItem,
    BattleInsufficientKeys, RaidInsufficientCurrency, CloudFunctionCall, ShopInitFailed, InvalidBooster,
    RetrieveSaveUpgrade, ProcessSaveUpgrade)
// clang-format on

}  // namespace game
