/*
 * Goes through all dialogues and saves a picture of each statement, once for each group of
 * languages. Setup must fill dialogueData and localization before the tour in Run begins. Run
 * picks the box for the dialogue's type, ShowStatement puts the texts into it, and TakeScreenshot
 * saves what the view then shows. The pauses between these steps let the view catch up with the
 * changes.
 */
#include "devtools/talk_pictures.h"

#include <algorithm>
#include <filesystem>

#include "content/loader/data_loader.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/loop.h"
#include "engine/platform/files.h"
#include "engine/view/view.h"
#include "tutorial/dialogue/statement_tags.h"

namespace game {

REGISTER(DialogueUtilityDlgBoxInterface, DialogueUtilitySceneController)

namespace {

// Names of folders. The index is also the number that SetStage takes and the place in
// StageLangLabels, so a further stage needs all three.
constexpr const char* kStages[] = {"French__German__Italian", "Spanish__PortugueseBrazilian"};

// Each part is followed by its own separator: 5 March 2027, 14:07 gives "5-3-2027 2-7/". The hour
// is taken modulo 12, so 14 becomes 2.
std::string FolderOf(engine::DateTime now) {
    const int parts[] = {now.Day(), now.Month(), now.Year(), now.Hour() % 12, now.Minute()};
    const char* between[] = {"-", "-", " ", "-", "/"};
    std::string folder = (engine::Package().Root() / "../../Utility/DialogueLoc/").string();
    for (size_t i = 0; i < std::size(parts); ++i) folder += engine::ToText(parts[i]) + between[i];
    return folder;
}

// IDs come from the content, and must not lead out of the folder.
std::string FileName(std::string id) {
    // "a/b" becomes "a_b", and "../x" becomes "_.._x": without slashes and a leading dot, the name
    // can't climb to a parent folder.
    std::ranges::replace(id, '/', '_');
    return id.starts_with('.') ? "_" + id : id;
}

std::string Progress(const char* label, size_t number, size_t count) {
    return std::string(label) + "\n" + engine::ToText(number) + "/" + engine::ToText(count);
}

}  // namespace

// ---- The boxes ----

void DialogueUtilityDlgBoxInterface::SetStage(int stage) {
    // A box may lack some of these roots; they are skipped. The English one isn't touched.
    for (const auto& root : {FrenchRoot, GermanRoot, ItalianRoot})
        if (root) root->SetActive(stage == 0);
    for (const auto& root : {SpanishRoot, PortugueseBrazilianRoot})
        if (root) root->SetActive(stage == 1);
}

void DialogueUtilityDlgBoxInterface::SetTexts(const LocalisationTableEntry& texts) {
    const std::pair<engine::Ref<engine::Text>, const std::string*> boxes[] = {
        {English, &texts.ENGLISH}, {French, &texts.FRENCH},   {German, &texts.GERMAN},
        {Italian, &texts.ITALIAN}, {Spanish, &texts.SPANISH}, {PortugueseBrazilian, &texts.PORTUGUESE_BR}};
    for (const auto& [box, text] : boxes)
        if (box) box->SetContent(*text);
}

// ---- The tour ----

engine::Routine DialogueUtilitySceneController::Setup() {
    // All boxes start hidden, since Run shows just the one it needs.
    for (const auto& box : dlgBoxInterfaces) box->GetObject()->SetActive(false);
    co_await DataLoader::Instance()->Initialise();
    dialogueData =
        (co_await DataLoader::Instance()->StreamJsonDataAsync<DialoguesData>("client/dialogue.json"))->Dialogues;
    LocalisationTable& texts = *LocalisationTable::Instance();
    co_await texts.LoadTableAsync();
    co_await texts.LoadFiles(texts.Manifest);
    // TryAdd keeps the first entry if an ID occurs in several tables.
    for (const auto& [name, table] : texts.Data)
        for (const auto& [pid, entry] : table.Data) localization.TryAdd(entry->ID, *entry);
}

engine::Routine DialogueUtilitySceneController::Run() {
    co_await Setup();
    // Taken once, so that all pictures of a tour share a folder, however long it runs.
    const std::string folder = FolderOf(engine::ToLocal(engine::UtcNow()));
    for (size_t number = 0; number < dialogueData.size(); ++number) {
        const DialogueData& dialogue = dialogueData[number];
        pcDialogue->SetContent(Progress("Dialogue", number + 1, dialogueData.size()));
        pcStatement->SetContent("");
        speaker->SetContent("");
        // An unknown type counts as Standard. The value is used as an index, so the boxes must be
        // in the order of the enum.
        const auto type = size_t(engine::ParseEnum(dialogue.DialogueType, DialogueType::Standard));
        DialogueUtilityDlgBoxInterface* box = dlgBoxInterfaces.at(type).Get();
        box->GetObject()->SetActive(true);
        for (size_t stage = 0; stage < std::size(kStages); ++stage) {
            StageLangLabels.at(stage)->SetActive(true);
            box->SetStage(int(stage));
            co_await engine::Seconds(1);
            for (size_t i = 0; i < dialogue.Statements.size(); ++i) {
                pcStatement->SetContent(Progress("Statement", i + 1, dialogue.Statements.size()));
                co_await ShowStatement(box, &dialogue.Statements[i]);
                TakeScreenshot(folder + FileName(dialogue.ID) + "/" + kStages[stage] + "/",
                               FileName(dialogue.Statements[i].StringID));
                co_await engine::Seconds(1);
            }
            StageLangLabels[stage]->SetActive(false);
        }
        // The same box may serve a later dialogue, which must not begin with these words.
        box->SetTexts({});
        box->GetObject()->SetActive(false);
    }
    engine::LogInfo("Pictures of all conversations are in " + folder);
    engine::Loop::Quit();
}

engine::Routine DialogueUtilitySceneController::ShowStatement(DialogueUtilityDlgBoxInterface* box,
                                                              const StatementData* statement) {
    speaker->SetContent("Speaker \n" + statement->CharacterName);
    LocalisationTableEntry texts;
    // Works on a copy, because the tags are removed below and the second stage needs the entry
    // unchanged. If there is no entry, English shows the missing ID and the other languages stay
    // empty.
    if (const LocalisationTableEntry* found = localization.Find(statement->StringID))
        texts = *found;
    else
        texts.ENGLISH = "Missing localization entry for " + statement->StringID;
    // Kept for a line that has nothing but tags, which would otherwise leave the box empty.
    const std::string with_tags = texts.ENGLISH;
    for (std::string* text :
         {&texts.ENGLISH, &texts.FRENCH, &texts.GERMAN, &texts.SPANISH, &texts.ITALIAN, &texts.PORTUGUESE_BR})
        *text = StripTags(*text);
    if (texts.ENGLISH.empty()) {  // the text has only tags, which trigger something: nothing is said
        texts.ENGLISH = with_tags;
        speaker->SetContent("Speaker\nHidden");
    }
    box->SetTexts(texts);
    co_await engine::Seconds(1);
}

// The looks are beginnings of tags, so "<color=" fits any colour. If CutAtTags yields "<b>", "Hi",
// "</b>", "<wave>" and " there", the result is "<b>Hi</b> there": pieces with another "<" are
// dropped.
std::string DialogueUtilitySceneController::StripTags(std::string_view src) {
    static constexpr std::string_view kLooks[] = {
        "<b>", "<i>", "<color=", "<size=", "</b>", "</i>", "</color>", "</size>"};
    std::string words;
    for (const std::string_view piece : CutAtTags(src)) {
        const bool is_look =
            std::ranges::any_of(kLooks, [&](std::string_view look) { return engine::Contains(piece, look); });
        if (is_look || !engine::Contains(piece, "<")) words += piece;
    }
    return words;
}

void DialogueUtilitySceneController::TakeScreenshot(const std::string& path, const std::string& name) {
    // A folder that already exists is no error. Failures are logged, and the tour goes on.
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error || !engine::SavePng(engine::View::Picture(), path + name + ".png"))
        engine::LogError("The picture can't be written: " + path + name + ".png");
}

}  // namespace game
