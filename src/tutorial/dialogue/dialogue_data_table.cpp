/*
 * Builds the dialogues from JSON and creates or clears their texts by load group. Speakers are
 * resolved in two stages: names that are an InterfaceID are matched with characters when the
 * dialogues are built, while roles such as "protagonist" depend on the player's records and are
 * resolved for a single statement on request.
 */
#include "tutorial/dialogue/dialogue_data_table.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/monsters.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localisation_manager.h"
#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "tutorial/dialogue/statement.h"

namespace game {

SYSTEM(DialogueDataTable)

namespace {

// Goes through the whole table and returns the first match in table order, or null.
const ContentCharacterData* FindCharacter(const auto& matches) {
    for (const auto& [pid, character] : ContentLayer::GetTableContents<ContentCharacterData>())
        if (matches(*character)) return character;
    return nullptr;
}

// The pointer leads into the faction's content object and is null for an unknown faction.
const std::string* LeaderOf(unsigned faction) {
    const auto* content = ContentLayer::GetDataObject<ContentFactionData>(faction);
    return content ? &content->Leader : nullptr;
}

}  // namespace

const ContentCharacterData* DialogueDataTable::FindSpeaker(std::string_view interfaceID) {
    return FindCharacter([&](const ContentCharacterData& character) { return character.InterfaceID == interfaceID; });
}

engine::Routine DialogueDataTable::LoadDialoguesData() {
    if (Initialised) co_return;
    // CreateDialogues() looks up speakers in the character table. If that weren't loaded yet, they
    // would be missing from DialogueCharacters without any error.
    co_await engine::Until([] {
        return ContentLayer::IsTableLoaded<ContentCharacterData>() &&
               ContentLayer::IsTableLoaded<ContentFactionData>() && DataLayer::UserDataInitialised;
    });
    const auto data = co_await DataLoader::Instance()->StreamJsonDataAsync<DialoguesData>("client/dialogue.json");
    CreateDialogues(*data);
    Initialised = true;
}

void DialogueDataTable::CreateDialogues(const DialoguesData& data) {
    for (const DialogueData& written : data.Dialogues) {
        const auto dialogue = std::make_shared<Dialogue>(written);
        // A role name normally matches no InterfaceID. FindSpeaker() then gives null, which
        // AddCharacter() ignores.
        for (const auto& statement : dialogue->Statements)
            dialogue->AddCharacter(FindSpeaker(statement->CharacterName));
        if (!Dialogues.TryAdd(written.ID, dialogue)) engine::LogError("Two dialogues are called " + written.ID);
    }
    // The other groups get their actions only when LoadStatementsForGroup() is called for them.
    LoadStatementsForGroup("Persistent");
}

std::shared_ptr<Dialogue> DialogueDataTable::GetDialogue(const std::string& DialogueID) const {
    const std::shared_ptr<Dialogue>* dialogue = Dialogues.Find(DialogueID);
    // The caller shares ownership, so the dialogue stays alive for as long as it holds the
    // pointer.
    return dialogue ? *dialogue : nullptr;
}

// The statements keep copies of their texts, so the LocalisationTable can release the originals.
void DialogueDataTable::LoadStatementsForGroup(const std::string& group) {
    for (const auto& [id, dialogue] : Dialogues) {
        if (dialogue->LoadGroup != group) continue;
        // Must come before the loop below, because it reads the texts by the same StringIDs that
        // are then cleared.
        dialogue->CreateStatements();
        for (const auto& statement : dialogue->Statements)
            LocalisationTable::Instance()->ClearDataForStringID(statement->StringID, false);
    }
    LocalisationManager::Instance()->LoadCacheFromTable();
}

void DialogueDataTable::ClearStatementsForGroup(const std::string& group) {
    // A dialogue that is running at this moment keeps its actions until it ends.
    for (const auto& [id, dialogue] : Dialogues)
        if (dialogue->LoadGroup == group) dialogue->ClearStatements();
}

void DialogueDataTable::HandleSpecialCharacterName(StatementBase& statement) {
    const std::string& name = statement.WrittenCharacterName;
    const UserData& user = *DataLayer::Instance()->UserGameData;
    // Starts from the written name, so that a repeated call follows changes in the player's
    // records. An ordinary InterfaceID passes through unchanged, and a role keeps its written name
    // if the lookup below finds nobody.
    statement.CharacterName = name;
    if (name == "protagonist") {
        // Any gender other than Female gives "Clay".
        statement.CharacterName = user.gender == Gender::Female ? "Jade" : "Clay";
    } else if (name == "starter_monster") {
        // -1: no choice yet, for example because the console has skipped it. Then species 0 speaks.
        const auto species = unsigned(std::max(int(user.starter_pid), 0));
        const ContentCharacterData* starter = FindCharacter(
            [species](const ContentCharacterData& character) { return character._AssociatedPID == species; });
        if (starter) statement.CharacterName = starter->InterfaceID;
    } else if (name == "faction_leader") {
        if (const std::string* leader = LeaderOf(user.faction)) statement.CharacterName = *leader;
    } else if (name == "opp_faction_leader") {
        // Takes two lookups: the player's faction names its opponent, and the opponent's record
        // names the leader. If faction 1 has OpposingFaction 2, the leader of 2 speaks. Either
        // record may be missing, hence both null checks.
        const auto* content = ContentLayer::GetDataObject<ContentFactionData>(user.faction);
        const std::string* leader = content ? LeaderOf(content->OpposingFaction) : nullptr;
        if (leader) statement.CharacterName = *leader;
    }
}

}  // namespace game
