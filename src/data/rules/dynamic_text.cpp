// Placeholders that texts can use for names: "[player] and [leader] look at [team|2]."
//
//   [player] [playerArenaName] [app]              the player's name in the story, and in the arena; the game's title
//   [starter]                                     the character who speaks for the player's first creature
//   [faction_name] [opp_faction_name]             the player's house, and the opposing one
//   [faction_leader] [opp_faction_leader]         the characters who speak for these houses
//   [leader] [team|2]                             creatures in the player's team: the first, the second
//   [mid|17] [midHatched|17,20] [tid|4711|4712]   the player's creature with this id; the first that they own
//                                                 of several, by instance id or by species
//   [4711]                                        anything in the catalogue

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localisation_manager.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/descriptions.h"

namespace game {
namespace {

using ExtensionMethods::SplitToInts;
using Name = std::optional<std::string>;  // nullopt if there is nothing to name

Name NameOf(const ContentDataObject* record) {
    return record ? Name(record->InterfaceName) : std::nullopt;
}

// The name of the character who speaks for a creature or a house.
Name NameOfVoice(unsigned pid) {
    for (const auto& [id, character] : ContentLayer::GetTableContents<ContentCharacterData>())
        if (character->_AssociatedPID == pid) return character->InterfaceName;
    return std::nullopt;
}

Name NameOfMonster(int muid) {
    const auto monster = MonsterCollection::Instance()->GetMonsterData(muid);
    return monster ? NameOf(ContentLayer::GetDataObject<ContentMonsterData>(monster->TID)) : std::nullopt;
}

Name NameOfFirstOwned(const std::vector<int>& species) {
    for (int pid : species)
        for (const auto& monster : DataLayer::Instance()->PlayerMonsters.List())
            if (monster->TID == unsigned(pid))
                return NameOf(ContentLayer::GetDataObject<ContentMonsterData>(monster->TID));
    return std::nullopt;
}

Name NameInTeam(const UserData& user, int place) {  // from 1
    const TeamData& teams = user.UserTeamData;
    const UserTeamData* team = teams.GetTeamData(teams.CurrentTeamIndex);
    const bool exists = team && place >= 1 && place <= int(team->Members.size());
    return exists ? NameOfMonster(team->Members[size_t(place - 1)]) : std::nullopt;
}

const ContentFactionData* FactionOf(const UserData& user) {
    return ContentLayer::GetDataObject<ContentFactionData>(user.faction);
}

struct NamedToken {
    std::string_view token;
    Name (*name)(const UserData& user);
};
constexpr NamedToken kNamedTokens[] = {
    {"player",
     [](const UserData& user) {
         return user.gender == Gender::Invalid ? Name() : UtilityMethods::GetPlayerName(user.gender);
     }},
    {"playerArenaName",
     [](const UserData&) {
         const auto& arena = DataLayer::Instance()->PvPData;
         return arena ? Name(*arena->Name) : std::nullopt;
     }},
    {"starter",
     [](const UserData& user) { return user.starter_pid == -1 ? Name() : NameOfVoice(unsigned(*user.starter_pid)); }},
    {"faction_name", [](const UserData& user) { return NameOf(FactionOf(user)); }},
    {"opp_faction_name",
     [](const UserData& user) {
         const ContentFactionData* faction = FactionOf(user);
         return faction ? NameOf(ContentLayer::GetDataObject<ContentFactionData>(faction->OpposingFaction))
                        : std::nullopt;
     }},
    {"faction_leader", [](const UserData& user) { return FactionOf(user) ? NameOfVoice(user.faction) : std::nullopt; }},
    {"opp_faction_leader",
     [](const UserData& user) {
         const ContentFactionData* faction = FactionOf(user);
         return faction ? NameOfVoice(faction->OpposingFaction) : std::nullopt;
     }},
    {"leader", [](const UserData& user) { return NameInTeam(user, 1); }},
};

Name FindName(std::string_view token) {
    if (token == "app") return LocalisationManager::Convert()->LocaliseTextFromId("LOC_APP_TITLE");
    if (const auto pid = engine::ParseNumber<unsigned>(token)) return NameOf(ContentLayer::GetDataObject(*pid));

    // All other placeholders depend on the player's records.
    const std::shared_ptr<UserData> user = DataLayer::Instance()->UserGameData;
    if (!user) return std::nullopt;
    for (const NamedToken& named : kNamedTokens)
        if (named.token == token) return named.name(*user);

    const std::vector<int> numbers = SplitToInts(token);
    const auto is = [&](std::string_view kind) { return engine::Contains(token, kind); };
    if (is("mid|")) return numbers.empty() ? std::nullopt : NameOfMonster(numbers[0]);
    if (is("tid|")) return NameOfFirstOwned(numbers);
    if (is("team|")) return numbers.empty() ? std::nullopt : NameInTeam(*user, numbers[0]);
    if (is("midHatched|")) {
        const std::vector<std::string> parts = engine::Split(token, '|');
        for (int muid : parts.size() == 2 ? SplitToInts(parts[1], ',') : std::vector<int>())
            if (Name name = NameOfMonster(muid)) return name;
    }
    return std::nullopt;
}

}  // namespace

std::string LocalisationManager::GetDynamicString(std::string_view token) const {
    const size_t start = token.find('[') + 1, end = token.find(']', start);
    return FindName(token.substr(start, end - start)).value_or(std::string(token));
}

std::string LocalisationManager::ParseDynamicTag(std::string_view input) const {
    std::string text;
    for (size_t start = 0;;) {
        const size_t open = input.find('[', start);
        const size_t close = input.find_first_of("]\n", open);
        if (close == input.npos) return text += input.substr(start);
        text += input.substr(start, open - start);
        const std::string_view token = input.substr(open, close + 1 - open);
        text += token.back() == ']' ? GetDynamicString(token) : std::string(token);
        start = close + 1;
    }
}

}  // namespace game
