#pragma once
// Statistics about what the player does, with parameters that narrow them down: not any creature defeated, but one of
// fire. Achievements, quests and drafts write these parameters as text.
//
//   Stats::LogStat(user, StatType::GetItem, 1, {Stats::Element(ElementType::Fire)});       // notifies the listeners
//   Stats::Instance()->StatLoggedEvent.Add(this, &Quests::OnStat);                         // adds a listener
//
//   const auto wanted = Stats::GetParamsFromString("Element|Fire|Grade|S");
//   if (stat.Type == goal.Type && stat.Has(wanted)) progress = Stats::Advance(goal.Type, progress, stat.Value);

#include <cstdint>
#include <string_view>
#include <vector>

#include "content/types/board_event.h"
#include "content/types/vocabulary.h"
#include "core/base/singleton.h"
#include "engine/core/event.h"

namespace game {

DESCRIBED_ENUM(StatType, Invalid, Level, GetItem, Spend, Gacha, LevelUpMonster, UpgradeMonster, EnlistMonster,
               ConvertMonster, SellEgg, DefeatMonster, DefeatBattle, UseFriendling, UseSpecial, DestroyBlock,
               ClearCavern, QuestComplete, BoardEvent, ScopedDamage, CompleteTBChallenge, CompleteTBDraft, EquipRune,
               DefeatArena, DailySpin, IncubateEgg, AddWatched, PurchaseDailyItem, CraftRune, CompleteQuest,
               UseBattleItem, PremiumHatch, HatcheryHatch, FactionDonate, PlayArena, LoginCalendar, KeyUpdate,
               PurchaseDailySubscription)

// Content files use these names.
DESCRIBED_ENUM(StatParamKind, PID, PIDAlt, Level, Rating, MinTeamRating, MaxTeamRating, Rarity, Element, TeamElement,
               Block, Battle, Tier, Category, Class, Grade, TeamCategory, QuestCategory, BoardEv, Scope, SubchapterPID,
               RewardType)

class Stats final : public MonoSingleton<Stats> {
public:
    struct ParamBase {
        StatParamKind Kind{};
        std::int64_t Value = 0;  // a number, or a member of the enumeration that belongs to the kind
        int ParamThreshold = 0;  // for drafts: how many creatures must match

        bool Compare(const ParamBase& rhs) const { return Kind == rhs.Kind && Value == rhs.Value; }
        bool operator==(const ParamBase&) const = default;
    };

    template <StatParamKind kind, class V>
    struct Param : ParamBase {
        static constexpr StatParamKind kKind = kind;
        explicit Param(V value = {}) : ParamBase{kind, std::int64_t(value)} {}
    };
    using PID = Param<StatParamKind::PID, unsigned>;        // of the creature, egg, gacha and so on
    using PIDAlt = Param<StatParamKind::PIDAlt, unsigned>;  // of a second object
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

    // If `value` should be the name of an enumerator but isn't, returns the default of that kind. Throws
    // std::invalid_argument for an unknown kind, or if `value` should be a number but isn't.
    static ParamBase CreateParam(std::string_view type, std::string_view value);

    // "Kind|value|Kind|value"; returns nothing if the last value is missing.
    static std::vector<ParamBase> GetParamsFromString(std::string_view input);
    // "Kind,value,threshold", one per line; the threshold is optional.
    static std::vector<ParamBase> GetParamsFromStringWithThreshold(std::string_view input);

    // ---- Logged statistics ----

    struct StatArgs {
        std::string UserID;
        StatType Type{};
        int Value = 0;
        std::vector<ParamBase> Params;
        bool IsInQuests = false;  // quests have already counted this stat, in the write that stored the action

        // Whether each wanted parameter equals the first one of its kind in Params. An empty list always matches.
        bool Has(const std::vector<ParamBase>& wanted) const;
    };
    struct StatArgsBatched {
        std::string UserID;
        std::vector<StatArgs> Stats;
    };
    engine::Event<const StatArgs&> StatLoggedEvent;
    engine::Event<const StatArgsBatched&> StatLoggedBatchedEvent;  // raised by LogStats(), instead of StatLoggedEvent

    static void LogStat(const std::string& userID, StatType type, int value,
                        std::vector<ParamBase> statParameters = {});  // no-op if `value` is 0
    static void LogStat(const StatArgs& stat);
    static void LogStats(const std::string& userID, std::vector<StatArgs> stats);  // in one event, as after a battle

    // ---- Progress towards a goal ----

    enum class ReplacementPolicy { Increment, Overwrite, ReplaceIfGreater };
    static ReplacementPolicy GetReplacementPolicy(StatType type);
    static int Advance(StatType type, int progress, int value);

    DESCRIBE(Stats)
};

}  // namespace game
