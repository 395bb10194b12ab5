/*
 * Reads statistic parameters from text, passes logged statistics to listeners, and matches them
 * against what a goal wants. CreateParam() picks a reader by kind and stores the result as a
 * 64-bit integer, so comparing parameters takes no knowledge of their kinds. Logging does nothing
 * while there is no Stats instance. Progress isn't kept here: the caller passes the old value to
 * Advance() and stores the new one.
 */
#include "data/rules/stats.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "content/types/object_type.h"
#include "engine/base/text.h"

namespace game {

SYSTEM(Stats)

namespace {

// `T` decides which texts are accepted. The result then fits into 64 bits without loss, for int as
// well as unsigned.
template <class T>
std::int64_t Number(std::string_view text) {
    if (const auto number = engine::ParseNumber<T>(text)) return *number;
    throw std::invalid_argument("\"" + std::string(text) + "\" isn't a number");
}

// The fallback is a template argument, so that each instance is a plain function that fits into
// the table below. An unknown name doesn't throw: a misspelt Grade reads as D.
template <class E, E otherwise>
std::int64_t Member(std::string_view name) {
    return std::int64_t(engine::ParseEnum(name, otherwise));
}

std::int64_t ObjectKind(std::string_view name) {
    return ZXObjectType::FromString(name);
}

// The functions that read a parameter's value, by StatParamKind.
constexpr std::int64_t (*kReadValue[])(std::string_view) = {
    &Number<unsigned>,                                // PID
    &Number<unsigned>,                                // PIDAlt
    &Number<int>,                                     // Level
    &Number<int>,                                     // Rating
    &Number<int>,                                     // MinTeamRating
    &Number<int>,                                     // MaxTeamRating
    &Number<int>,                                     // Rarity
    &Member<ElementType, ElementType::None>,          // Element
    &Member<ElementType, ElementType::None>,          // TeamElement
    &Member<BlockType, BlockType::Inactive>,          // Block
    &Member<BattleType, BattleType::Normal>,          // Battle
    &Member<BattleTier, BattleTier::Normal>,          // Tier
    &Member<MonsterCategory, MonsterCategory::None>,  // Category
    &Member<MonsterClass, MonsterClass::DPS>,         // Class
    &Member<MonsterGrade, MonsterGrade::D>,           // Grade
    &Member<MonsterCategory, MonsterCategory::None>,  // TeamCategory
    &Member<QuestGroupType, QuestGroupType::Daily>,   // QuestCategory
    &Member<BoardEvent, BoardEvent::Invalid>,         // BoardEv
    &Member<BattleScope, BattleScope::Invalid>,       // Scope
    &Number<int>,                                     // SubchapterPID
    &ObjectKind,                                      // RewardType
};
// This checks the number of entries, not their order. A new kind needs its reader at the same
// position as in StatParamKind, and RewardType must stay last or be replaced here.
static_assert(std::size(kReadValue) == size_t(StatParamKind::RewardType) + 1);

}  // namespace

Stats::ParamBase Stats::CreateParam(std::string_view type, std::string_view value) {
    const auto kind = engine::ParseEnum<StatParamKind>(type);
    if (!kind) throw std::invalid_argument("\"" + std::string(type) + "\" isn't a value of StatParamKind");
    return {*kind, kReadValue[size_t(*kind)](value)};
}

std::vector<Stats::ParamBase> Stats::GetParamsFromString(std::string_view input) {
    const std::vector<std::string> pieces = engine::Split(input, '|', engine::Empty::Drop);
    // Empty pieces are already gone: "Element||Fire" is still one pair. "Element|Fire|Grade" has
    // three pieces and returns nothing, not even the element.
    if (pieces.size() % 2 != 0) return {};
    std::vector<ParamBase> params;
    for (size_t i = 0; i < pieces.size(); i += 2) params.push_back(CreateParam(pieces[i], pieces[i + 1]));
    return params;
}

std::vector<Stats::ParamBase> Stats::GetParamsFromStringWithThreshold(std::string_view input) {
    std::vector<ParamBase> params;
    // Line breaks and '|' both separate parameters. "Rarity,5,3|Element,Fire" gives a rarity of 5
    // with threshold 3, and an element with threshold 0.
    for (const std::string& line : engine::Split(engine::Replace(input, "\n", "|"), '|', engine::Empty::Drop)) {
        const std::vector<std::string> pieces = engine::Split(line, ',', engine::Empty::Drop);
        // An entry without a value is skipped, whereas an unknown kind or a bad number throws from
        // CreateParam() or Number().
        if (pieces.size() < 2) continue;
        ParamBase& param = params.emplace_back(CreateParam(pieces[0], pieces[1]));
        if (pieces.size() > 2) param.ParamThreshold = int(Number<int>(pieces[2]));
    }
    return params;
}

// ---- Counting ----

bool Stats::StatArgs::Has(const std::vector<ParamBase>& wanted) const {
    return std::ranges::all_of(wanted, [&](const ParamBase& param) {
        // A kind that Params lacks counts as a mismatch. Compare() ignores the threshold, unlike
        // operator==, so parameters that were read with a threshold can match logged ones.
        const auto found = std::ranges::find(Params, param.Kind, &ParamBase::Kind);
        return found != Params.end() && found->Compare(param);
    });
}

void Stats::LogStat(const std::string& userID, StatType type, int value, std::vector<ParamBase> statParameters) {
    LogStat({userID, type, value, std::move(statParameters)});
}

void Stats::LogStat(const StatArgs& stat) {
    if (stat.Value != 0 && !IsNull()) Instance()->StatLoggedEvent.Raise(stat);
}

void Stats::LogStats(const std::string& userID, std::vector<StatArgs> stats) {
    // Unlike LogStat(), this doesn't filter: entries with a value of 0 reach the listeners, too.
    if (!IsNull()) Instance()->StatLoggedBatchedEvent.Raise({userID, std::move(stats)});
}

Stats::ReplacementPolicy Stats::GetReplacementPolicy(StatType type) {
    // Types that aren't named in this function add up, and so will a new one until it is listed
    // here.
    if (type == StatType::Level) return ReplacementPolicy::Overwrite;
    return type == StatType::ScopedDamage ? ReplacementPolicy::ReplaceIfGreater : ReplacementPolicy::Increment;
}

// With a progress of 10 and a value of 4, Level gives 4, ScopedDamage stays at 10, and the other
// types give 14.
int Stats::Advance(StatType type, int progress, int value) {
    switch (GetReplacementPolicy(type)) {
        case ReplacementPolicy::Overwrite:
            return value;
        case ReplacementPolicy::ReplaceIfGreater:
            return std::max(progress, value);
        default:
            return progress + value;
    }
}

}  // namespace game
