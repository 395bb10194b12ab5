#pragma once
// For developers and translators: shows every line of every conversation in all languages, and saves pictures of each
// to Utility/DialogueLoc beside the project. Then the program ends.
//
//   ./play --scene talks --headless --fast      much faster than in a window

#include <string>
#include <vector>

#include "content/localisation/localisation_table.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "tutorial/dialogue/dialogue.h"

namespace game {

// A dialogue box for each language. English is always shown, the others in two groups, one after the other.
class DialogueUtilityDlgBoxInterface final : public engine::Component {
public:
    void SetStage(int stage);  // 0: French, German, Italian. 1: Spanish, Portuguese
    void SetTexts(const LocalisationTableEntry& texts);

    engine::Ref<engine::Object> EnglishRoot, FrenchRoot, GermanRoot, ItalianRoot, SpanishRoot, PortugueseBrazilianRoot;
    engine::Ref<engine::Text> English, French, German, Italian, Spanish, PortugueseBrazilian;

    DESCRIBE(DialogueUtilityDlgBoxInterface, base(Component),
             fields(EnglishRoot, FrenchRoot, GermanRoot, ItalianRoot, SpanishRoot, PortugueseBrazilianRoot, English,
                    French, German, Italian, Spanish, PortugueseBrazilian))
};

class DialogueUtilitySceneController final : public engine::Component {
public:
    void OnStart() override { Start(Run()); }
    engine::Routine Setup();
    engine::Routine Run();

    static std::string StripTags(std::string_view src);  // keeps only tags that change how the words look
    static void TakeScreenshot(const std::string& path, const std::string& name);

    std::vector<DialogueData> dialogueData;
    engine::OrderedMap<std::string, LocalisationTableEntry> localization;
    engine::Ref<engine::Text> pcDialogue, pcStatement, speaker;
    std::vector<engine::Ref<DialogueUtilityDlgBoxInterface>> dlgBoxInterfaces;  // one for each DialogueType
    std::vector<engine::Ref<engine::Object>> StageLangLabels;

    DESCRIBE(DialogueUtilitySceneController, base(Component),
             fields(pcDialogue, pcStatement, speaker, dlgBoxInterfaces, StageLangLabels))

private:
    engine::Routine ShowStatement(DialogueUtilityDlgBoxInterface* box, const StatementData* statement);
};

}  // namespace game
