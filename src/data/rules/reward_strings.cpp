/*
 * Converts rewards between their text form and RewardData, and builds the creatures and stash
 * entries that go with them. FormOf is the hub: it sorts each type into a field layout, and both
 * ReadReward and WriteReward branch on that layout, so the two directions must be changed
 * together. While reading, a missing optional means that the entry is skipped, whereas Refuse
 * throws and abandons the whole list. A creature's traits are expanded into a MonsterInitData,
 * which travels as JSON in the reward's metadata until WriteMonster turns it back into text.
 */
#include "data/rules/reward_strings.h"

#include <algorithm>
#include <stdexcept>

#include "content/catalogue/events.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "content/util/parsing.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "loot/roll_table.h"

namespace game::UtilityMethods {
namespace {

using Kind = ZXObjectType;

// The fields after the type.
enum class Form {
    None,     // such rewards can't be written as text
    Amount,   // quantity, then optional metadata
    Item,     // quantity, then id
    Place,    // id
    Monster,  // see the header
};

// A type that isn't listed here is skipped when read and written as its bare name. A new type
// therefore needs a case here, even if GetRarity knows it.
Form FormOf(int kind) {
    switch (kind) {
        case Kind::GachaHidden:
        case Kind::GachaTicket:
        case Kind::SoftCurrency:
        case Kind::HardCurrency:
        case Kind::SocialCurrency:
        case Kind::MonsterXP:
        case Kind::PlayerXP:
        case Kind::PlayerSPLimit:
        case Kind::Key:
        case Kind::RaidTicket:
        case Kind::FactionToken:
        case Kind::SeasonalSummon:
        case Kind::SeasonalBoost:
            return Form::Amount;
        case Kind::Consumable:
        case Kind::ManaStone:
        case Kind::Rune:
        case Kind::Booster:
        case Kind::Egg:
        case Kind::NewGachaTicket:
        case Kind::MonsterToken:
            return Form::Item;
        case Kind::Incubator:
            return Form::Place;
        case Kind::Monster:
            return Form::Monster;
        default:
            return Form::None;
    }
}

bool IsSeasonal(int kind) {
    return kind == Kind::SeasonalSummon || kind == Kind::SeasonalBoost;
}

// ---- Reading ----

using Fields = std::vector<std::string>;

// Never returns, which is why FieldAt and WholeNumber can go on to use the field or number after
// their checks.
[[noreturn]] void Refuse(const Fields& fields, const std::string& why) {
    throw std::invalid_argument("The reward \"" + engine::Join(fields, ",") + "\" " + why);
}

const std::string& FieldAt(const Fields& fields, size_t place) {
    if (place >= fields.size()) Refuse(fields, "is not complete");
    return fields[place];
}

template <class T>
T WholeNumber(const Fields& fields, size_t place) {
    const auto number = engine::ParseNumber<T>(FieldAt(fields, place));
    if (!number) Refuse(fields, "needs a whole number in field " + engine::ToText(place + 1));
    return *number;
}

template <class T>
T NumberOrZero(const std::string& text) {
    // The lenient counterpart of WholeNumber: text that can't be parsed counts as 0 and doesn't
    // throw.
    return engine::ParseNumber<T>(text).value_or(0);
}

// Only a reward with exactly three fields has metadata.
std::string MetaData(const Fields& fields) {
    return fields.size() == 3 ? fields[2] : "";
}

using MaybeReward = std::optional<RewardData>;

MaybeReward ReadAmount(RewardData reward, const Fields& fields) {
    // Comes before the quantity is read, so while the feature is locked, even a malformed entry is
    // skipped without an exception.
    if (reward.RewardType == Kind::FactionToken && !FeatureController::IsFeatureUnlocked(Feature::Faction)) return {};
    reward.Quantity = WholeNumber<int>(fields, 1);
    reward.RewardMetaData = MetaData(fields);
    if (!IsSeasonal(reward.RewardType)) return reward;

    const unsigned event_pid = ActiveSeasonalEvent();
    // Seasonal currency exists only during an event. The quantity has been checked by now, so a
    // malformed entry throws whether or not an event is running.
    if (event_pid == 0) return {};
    const auto* event = ContentLayer::GetDataObject<ContentSeasonalEventData>(event_pid);
    // Ties the currency to the end of its event; 0 if the event has no content record.
    reward.RemovalTime = event ? event->_AvailableEnd : 0;
    return reward;
}

MaybeReward ReadItem(RewardData reward, const Fields& fields) {
    // Fetching the third field first also proves that the second exists, which the direct access
    // to fields[1] below depends on. A missing id throws, but an unreadable one only gives an
    // empty result: "Consumable,2,x" is skipped, while "Consumable,x,5" throws.
    const auto id = engine::ParseNumber<unsigned>(FieldAt(fields, 2));
    reward.ObjectId = id.value_or(0);
    // Tokens of creatures are kept even if their id or quantity can't be parsed; both then become
    // 0.
    if (reward.RewardType == Kind::MonsterToken) {
        reward.Quantity = NumberOrZero<int>(fields[1]);
        return reward;
    }
    reward.Quantity = WholeNumber<int>(fields, 1);
    return id ? MaybeReward(reward) : std::nullopt;
}

MaybeReward ReadPlace(RewardData reward, const Fields& fields) {
    const auto id = engine::ParseNumber<unsigned>(FieldAt(fields, 1));
    reward.ObjectId = id.value_or(0);
    reward.Quantity = 1;
    return id ? MaybeReward(reward) : std::nullopt;
}

MaybeReward ReadMonster(RewardData reward, const Fields& fields) {
    reward.ObjectId = WholeNumber<unsigned>(fields, 1);
    reward.Quantity = 1;
    // Level, grade, an unused field, shiny, boosts. One boost applies to all three attributes;
    // GetRewardStringFromRewards writes one for each.
    const std::vector<std::string> traits = SplitToStrings(MetaData(fields), ':');
    // Level and grade are both required, so "Monster,12" and "Monster,12,5" are skipped.
    if (traits.size() < 2) return {};
    const auto monster = GenerateMonsterInitialistionData(reward.ObjectId, NumberOrZero<int>(traits[0]),
                                                          NumberOrZero<int>(traits[1]), false);
    // An unknown species still yields a reward, with its id but without metadata.
    if (!monster) return reward;

    if (traits.size() >= 4) monster->IsShiny = engine::ParseBool(traits[3]).value_or(false);
    if (traits.size() >= 5) {
        // Only exactly seven traits carry separate boosts, in fields 4, 5 and 6 counted from 0.
        // With "5:2:0:true:0.25" there are five, so 0.25 goes to attack, health and ability alike.
        // The choice of index also keeps fields 5 and 6 from being read when they don't exist.
        const bool each = traits.size() == 7;
        monster->BoostAttack = NumberOrZero<float>(traits[4]);
        monster->BoostHealth = NumberOrZero<float>(traits[each ? 5 : 4]);
        monster->BoostAbility = NumberOrZero<float>(traits[each ? 6 : 4]);
    }
    reward.RewardMetaData = engine::ToJson(*monster);
    return reward;
}

MaybeReward ReadReward(int kind, const Fields& fields) {
    const RewardData reward{.RewardType = kind};
    switch (FormOf(kind)) {
        case Form::Amount:
            return ReadAmount(reward, fields);
        case Form::Item:
            return ReadItem(reward, fields);
        case Form::Place:
            return ReadPlace(reward, fields);
        case Form::Monster:
            return ReadMonster(reward, fields);
        case Form::None:
            break;
    }
    return {};
}

// ---- Writing ----

std::string WriteMonster(const RewardData& reward) {
    const auto monster =
        reward.RewardMetaData.empty() ? nullptr : RecordFromJson<MonsterInitData>(reward.RewardMetaData);
    if (!monster) return engine::ToText(reward.ObjectId);
    // Writes seven traits after the species, with 0 in the unused place, so that ReadMonster takes
    // the last three as separate boosts. Leaving one out would make it apply the first boost to
    // all three.
    return *engine::Format("{0},{1}:{2}:0:{3}:{4}:{5}:{6}", *monster->tid, *monster->lvl, *monster->grd,
                           *monster->IsShiny, *monster->BoostAttack, *monster->BoostHealth, *monster->BoostAbility);
}

std::string WriteReward(const RewardData& reward) {
    const std::string kind(ZXObjectType::ToString(reward.RewardType));
    const std::string quantity = "," + engine::ToText(reward.Quantity), id = "," + engine::ToText(reward.ObjectId);
    switch (FormOf(reward.RewardType)) {
        case Form::Amount:
            return kind + quantity + (reward.RewardMetaData.empty() ? "" : "," + reward.RewardMetaData);
        case Form::Item:
            return kind + quantity + id;
        case Form::Place:
            return kind + id;
        case Form::Monster:
            return kind + "," + WriteMonster(reward);
        case Form::None:
            break;
    }
    return kind;
}

std::shared_ptr<PendingRewardsData> MakePending(const RewardData& reward, const std::string& message) {
    auto pending = std::make_shared<PendingRewardsData>();
    pending->PID = PendingRewardsData::NewPID();
    pending->Message = message;
    pending->SetPendingReward(reward);
    return pending;
}

}  // namespace

std::vector<RewardData> GetRewardsFromString(std::string_view str, RewardSourceType source,
                                             const std::string& sourceData) {
    // Needs no initial value, because the overload called next sets it before anything else and
    // this one ignores the result.
    bool can_cache;
    return GetRewardsFromString(str, can_cache, source, sourceData);
}

std::vector<RewardData> GetRewardsFromString(std::string_view str, bool& canCache, RewardSourceType source,
                                             const std::string& sourceData) {
    canCache = true;
    std::vector<RewardData> rewards;
    // Line breaks become bars first, so one split handles both separators. Spaces are removed
    // everywhere, including inside metadata.
    const std::string text = engine::Replace(engine::Replace(str, "\n", "|"), " ", "");
    for (const std::string& entry : SplitToStrings(text, '|')) {
        const Fields fields = SplitToStrings(entry, ',');
        // An entry without fields gets a type that has no layout, and is skipped further down.
        const int kind = fields.empty() ? Kind::Invalid : Kind::FromString(fields.front());
        // These depend on the player's house or event, which can change.
        if (IsSeasonal(kind) || kind == Kind::FactionToken) canCache = false;
        MaybeReward reward = ReadReward(kind, fields);
        // The cache flag has already been cleared by this point, even for an entry that is
        // skipped. That matters because the same text can yield the reward later, once an event
        // starts or the feature is unlocked.
        if (!reward) continue;
        reward->TrackingSource = source;
        reward->TrackingSourceData = sourceData;
        rewards.push_back(std::move(*reward));
    }
    return rewards;
}

// The tracking source and the removal time aren't part of the text; reading it back sets them
// anew.
std::string GetRewardStringFromRewards(const std::vector<RewardData>& rewards) {
    std::vector<std::string> texts;
    for (const RewardData& reward : rewards) texts.push_back(WriteReward(reward));
    return engine::Join(texts, "|");
}

std::shared_ptr<MonsterInitData> GenerateMonsterInitialistionData(unsigned pid, int level, int grade, bool forceLevel) {
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(pid);
    return species ? GenerateMonsterInitialistionData(*species, level, grade, forceLevel) : nullptr;
}

std::shared_ptr<MonsterInitData> GenerateMonsterInitialistionData(const ContentMonsterData& baseData, int level,
                                                                  int grade, bool forceLevel) {
    const MonsterUpgradeDataTable& upgrades = *MonsterUpgradeDataTable::Instance();
    // The grade is settled from the requested level, before that level is clamped. If level 25
    // belongs to grade 3 in the table, asking for level 25 and grade 1 gives grade 3, and the
    // level is kept.
    const MonsterGrade reached = std::max(MonsterGrade(grade), upgrades.GetGradeForRarityLevel(baseData.Rarity, level));
    if (!forceLevel) {
        // A high grade can also raise the level: if grade 4 starts at level 30, asking for level 5
        // and grade 4 gives level 30. With `forceLevel` it would stay 5, though the grade is
        // chosen in the same way.
        level = std::max(upgrades.GetMinLevelForGrade(reached), std::min(level, upgrades.GetMaxLevelForGrade(reached)));
    }
    auto monster = std::make_shared<MonsterInitData>();
    monster->tid = baseData.PID;
    monster->grd = int(reached);
    monster->lvl = level;
    return monster;
}

std::shared_ptr<MonsterInitData> GenerateMonsterFromDrop(const IntegerValueObject& drop, int level, int grade) {
    // The drop holds its species as text. If that isn't a number, the lookup is made with id 0.
    return GenerateMonsterInitialistionData(NumberOrZero<unsigned>(drop.ObjectID), level, grade, false);
}

ContentRarity GetMonsterRarity(unsigned pid) {
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(pid);
    return species ? species->Rarity : ContentRarity::Invalid;
}

RecordList<PendingRewardsData> GetPendingRewards(const std::vector<RewardData>& rewards, const std::string& message) {
    RecordList<PendingRewardsData> pending;
    for (const RewardData& reward : rewards) pending.push_back(MakePending(reward, message));
    return pending;
}

std::shared_ptr<PendingRewardsData> GetPendingRewardFromMonster(int monsterCount, const RewardData& reward) {
    // Null means that there is still room, so the caller can add the creature directly. A count
    // equal to the limit is already full.
    if (monsterCount < Global::GConfig->MonsterStorageLimit) return nullptr;
    return MakePending(reward, "LOC_MONSTERCOLLECTIONFULL_TITLE");
}

ContentRarity GetRarity(int objectType, unsigned objectId) {
    switch (objectType) {
        case Kind::HardCurrency:
        case Kind::SeasonalSummon:
        case Kind::SeasonalBoost:
            return ContentRarity::Legendary;
        case Kind::PlayerSP:
        case Kind::FactionRep:
        case Kind::FactionToken:
        case Kind::Key:
        case Kind::RaidTicket:
            return ContentRarity::Rare;
        case Kind::Consumable:
            // Record throws for an unknown id, unlike GetMonsterRarity, which returns Invalid. The
            // cases without a lookup ignore `objectId`.
            return Record<ContentConsumableData>(objectId).Rarity;
        case Kind::ManaStone:
            return Record<ContentManaStoneData>(objectId).Rarity;
        case Kind::Rune:
            return Record<ContentRuneData>(objectId).Rarity;
        case Kind::Incubator:
            return Record<ContentIncubatorData>(objectId).Rarity;
        case Kind::Booster:
            return Record<ContentBoosterData>(objectId).Rarity;
        case Kind::Egg:
        case Kind::NewGachaTicket:
            return Record<ContentSubCurrencyData>(objectId).Rarity;
        // Also covers coins and both kinds of experience.
        default:
            return ContentRarity::Common;
    }
}

}  // namespace game::UtilityMethods
