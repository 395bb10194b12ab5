#pragma once
// What the game counts of a player's deeds, and the details that narrow a count down: not any creature defeated, but
// one of fire. Achievements, quests and drafts write these details as texts.
//
//   Stats::GetParamsFromString("Element|Fire|Level|5")
//   Stats::Element(ElementType::Fire).Compare(param)

#include <cstdint>
#include <string_view>
#include <vector>

#include "combat/board_event.h"
#include "core/base/singleton.h"
#include "data/vocabulary.h"
#include "engine/base/not_built.h"

namespace game {

DESCRIBED_ENUM(StatType, Invalid, Level, GetItem, Spend, Gacha, LevelUpMonster, UpgradeMonster, EnlistMonster,
               ConvertMonster, SellEgg, DefeatMonster, DefeatBattle, UseFriendling, UseSpecial, DestroyBlock,
               ClearCavern, QuestComplete, BoardEvent, ScopedDamage, CompleteTBChallenge, CompleteTBDraft, EquipRune,
               DefeatArena, DailySpin, IncubateEgg, AddWatched, PurchaseDailyItem, CraftRune, CompleteQuest,
               UseBattleItem, PremiumHatch, HatcheryHatch, FactionDonate, PlayArena, LoginCalendar, KeyUpdate,
               PurchaseDailySubscription)

// The names stand in content files.
DESCRIBED_ENUM(StatParamKind, PID, PIDAlt, Level, Rating, MinTeamRating, MaxTeamRating, Rarity, Element, TeamElement,
               Block, Battle, Tier, Category, Class, Grade, TeamCategory, QuestCategory, BoardEv, Scope, SubchapterPID,
               RewardType)

class Stats final : public MonoSingleton<Stats> {
public:
    struct ParamBase {
        StatParamKind Kind{};
        std::int64_t Value = 0;  // a number, or a member of the enumeration that belongs to the kind
        int ParamThreshold = 0;  // of a draft: how many creatures must be like this

        bool Compare(const ParamBase& rhs) const { return Kind == rhs.Kind && Value == rhs.Value; }
        bool operator==(const ParamBase&) const = default;
    };

    template <StatParamKind kind, class V>
    struct Param : ParamBase {
        static constexpr StatParamKind kKind = kind;
        explicit Param(V value = {}) : ParamBase{kind, std::int64_t(value)} {}
    };
    using PID = Param<StatParamKind::PID, unsigned>;        // of the creature, egg, gacha ... concerned
    using PIDAlt = Param<StatParamKind::PIDAlt, unsigned>;  // of a second one
    using Level = Param<StatParamKind::Level, int>;
    using Rating = Param<StatParamKind::Rating, int>;
    using MinTeamRating = Param<StatParamKind::MinTeamRating, int>;
    using MaxTeamRating = Param<StatParamKind::MaxTeamRating, int>;
    using Rarity = Param<StatParamKind::Rarity, int>;  // from 1
    using Element = Param<StatParamKind::Element, ElementType>;
    using TeamElement = Param<StatParamKind::TeamElement, ElementType>;
    using Block = Param<StatParamKind::Block, BlockType>;
    using Battle = Param<StatParamKind::Battle, BattleType>;
    using Tier = Param<StatParamKind::Tier, BattleTier>;
    using Category = Param<StatParamKind::Category, MonsterCategory>;
    using Class = Param<StatParamKind::Class, MonsterClass>;
    using Grade = Param<StatParamKind::Grade, MonsterGrade>;
    using TeamCategory = Param<StatParamKind::TeamCategory, MonsterCategory>;
    using QuestCategory = Param<StatParamKind::QuestCategory, QuestGroupType>;
    using BoardEv = Param<StatParamKind::BoardEv, BoardEvent>;
    using Scope = Param<StatParamKind::Scope, BattleScope>;
    using SubchapterPID = Param<StatParamKind::SubchapterPID, int>;
    using RewardType = Param<StatParamKind::RewardType, int>;  // a ZXObjectType

    // An unknown name among the values gives the kind's default. Throws std::invalid_argument for an unknown kind, and
    // for a text where a number belongs.
    static ParamBase CreateParam(std::string_view type, std::string_view value);

    // "Kind|value|Kind|value"; nothing when one is left over.
    static std::vector<ParamBase> GetParamsFromString(std::string_view input);
    // "Kind,value,threshold", each in a line of its own; the threshold can be left out.
    static std::vector<ParamBase> GetParamsFromStringWithThreshold(std::string_view input);

    // Counts it for whoever listens: quests, achievements, offers.
    static void LogStat(const std::string& userID, StatType type, int value,
                        std::vector<ParamBase> statParameters = {}) {
        NOT_BUILT("nobody counts yet");
    }

    DESCRIBE(Stats)
};

}  // namespace game
