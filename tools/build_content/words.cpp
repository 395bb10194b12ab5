#include "words.h"

#include <algorithm>
#include <unordered_map>

#include "data/util/object_type.h"
#include "data/vocabulary.h"
#include "engine/base/text.h"
#include "ui/sound_event.h"

namespace builder {
namespace {

const std::unordered_map<std::string, Naming> kNames = {
    {"InterfaceName", Naming::Text},     {"InterfaceDescription", Naming::Text},
    {"InterfaceLabel", Naming::Text},    {"InterfaceNameShort", Naming::Text},
    {"ActivationTextTop", Naming::Text}, {"ActivationTextBottom", Naming::Text},
    {"Tooltip", Naming::Text},           {"LeagueName", Naming::Text},
    {"NodeName", Naming::Text},          {"Loc", Naming::Text},
    {"DescriptionLoc", Naming::Text},    {"prefix_id", Naming::Text},
    {"suffix_id", Naming::Text},         {"FirstTimeRewards", Naming::Loot},
    {"SecondaryRewards", Naming::Loot},  {"CommonRewards", Naming::Loot},
    {"SummonTableID", Naming::Loot},     {"MainSpawnTableName", Naming::Blocks},
};

bool IsObjectKind(const std::string& name) {
    return game::ZXObjectType::FromString(name) != game::ZXObjectType::Invalid;
}

template <class E>
bool IsMember(const std::string& name) {
    return engine::ParseEnum<E>(name).has_value();
}

const std::unordered_map<std::string, bool (*)(const std::string&)> kWords = {
    {"ElementType", IsMember<game::ElementType>},
    {"CategoryType", IsMember<game::MonsterCategory>},
    {"Affinty", IsMember<game::MonsterCategory>},
    {"Profile", IsMember<game::MonsterClass>},
    {"MonsterGrade", IsMember<game::MonsterGrade>},
    {"RarityString", IsMember<game::ContentRarity>},
    {"PurchaseCostType", IsObjectKind},
    {"PromotionCostType", IsObjectKind},
    {"RemovalCostType", IsObjectKind},
    {"ActivationSFX", IsMember<game::SoundEvent>},
    {"AmbientBG", IsMember<game::SoundEvent>},
    {"MusicBG", IsMember<game::SoundEvent>},
    {"BattleMusic", IsMember<game::SoundEvent>},
};

std::string_view NameOf(Naming kind) {
    switch (kind) {
        case Naming::Text:
            return "text";
        case Naming::Loot:
            return "loot table";
        case Naming::Blocks:
            return "table of blocks";
        case Naming::Thing:
            return "thing with the number";
    }
    return "";
}

void CheckName(Naming kind, const std::string& name, const std::string& file, const std::string& place,
               const Lookup& exists) {
    if (!exists(kind, name)) Report(file, place, "there is no " + std::string(NameOf(kind)) + " \"" + name + "\"");
}

// "SoftCurrency,100|Egg,1,601096407"
void CheckRewards(const std::string& rewards, const std::string& file, const std::string& place, const Lookup& exists) {
    using Kind = game::ZXObjectType;
    constexpr int kCounted[] = {Kind::Consumable, Kind::ManaStone, Kind::Rune,
                                Kind::Booster,    Kind::Egg,       Kind::NewGachaTicket};
    for (const std::string& reward : engine::Split(engine::Replace(rewards, "\n", "|"), '|', engine::Empty::Drop)) {
        const std::vector<std::string> parts = engine::Split(reward, ',');
        const int kind = Kind::FromString(engine::Trim(parts[0]));
        const bool counted = std::ranges::find(kCounted, kind) != std::end(kCounted);
        const size_t id = counted ? 2 : kind == Kind::Monster || kind == Kind::Incubator ? 1 : 0;
        const bool complete =
            parts.size() > std::max<size_t>(id, 1) && engine::ParseNumber<unsigned>(engine::Trim(parts[1]));
        if (kind == Kind::Invalid || !complete) {
            Report(file, place, "\"" + reward + "\" is no reward");
        } else if (id) {
            CheckName(Naming::Thing, std::string(engine::Trim(parts[id])), file, place, exists);
        }
    }
}

void CheckWord(const std::string& key, const std::string& word, const std::string& file, const std::string& place,
               const Lookup& exists) {
    if (word.empty()) return;
    if (const auto found = kWords.find(key); found != kWords.end() && !found->second(word))
        Report(file, place, "there is no \"" + word + "\" to choose here");
    if (const auto found = kNames.find(key); found != kNames.end()) CheckName(found->second, word, file, place, exists);
}

}  // namespace

void CheckWords(const Json& value, const std::string& file, const std::string& place, const Lookup& exists) {
    if (value.is_object() && value.contains("Reward") && value["Reward"].is_string()) {
        const std::string reward = value["Reward"].get<std::string>(), type = value.value("RewardType", "RewardString");
        if (type == "Rollable") CheckName(Naming::Loot, reward, file, place + ".Reward", exists);
        if (type == "RewardString") CheckRewards(reward, file, place + ".Reward", exists);
    }
    for (const auto& [key, member] : value.items()) {
        const std::string here = place.empty() ? key : place + "." + key;
        if (key == "Rewards" && member.is_string()) CheckRewards(member.get<std::string>(), file, here, exists);
        if (member.is_string()) CheckWord(key, member.get<std::string>(), file, here, exists);
        if (!member.is_structured()) continue;
        if (member.is_array())
            for (const Json& item : member)
                if (item.is_string()) CheckWord(key, item.get<std::string>(), file, here, exists);
        CheckWords(member, file, here, exists);
    }
}

}  // namespace builder
