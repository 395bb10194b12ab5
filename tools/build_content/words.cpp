#include "words.h"

#include <unordered_map>

#include "data/util/object_type.h"
#include "data/vocabulary.h"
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
    }
    return "";
}

void CheckName(Naming kind, const std::string& name, const std::string& file, const std::string& place,
               const Lookup& exists) {
    if (!exists(kind, name)) Report(file, place, "there is no " + std::string(NameOf(kind)) + " \"" + name + "\"");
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
    // A reward that is rolled names its table.
    if (value.is_object() && value.value("RewardType", Json()) == "Rollable")
        CheckName(Naming::Loot, value.value("Reward", ""), file, place + ".Reward", exists);
    for (const auto& [key, member] : value.items()) {
        const std::string here = place + "." + key;
        if (member.is_string()) CheckWord(key, member.get<std::string>(), file, here, exists);
        if (!member.is_structured()) continue;
        if (member.is_array())
            for (const Json& item : member)
                if (item.is_string()) CheckWord(key, item.get<std::string>(), file, here, exists);
        CheckWords(member, file, here, exists);
    }
}

}  // namespace builder
