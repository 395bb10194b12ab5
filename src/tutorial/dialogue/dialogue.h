#pragma once
// A dialogue of the story: who says what, in order, and what happens meanwhile. The DialogueDataTable has all of them,
// and the DialogueSystem plays them.

#include <memory>
#include <string>
#include <vector>

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class ContentCharacterData;
class DialogueCinematic;
class Statement;

enum class DialogueType { Standard, LargeAnchored };
DESCRIBE_ENUM(DialogueType, Standard, LargeAnchored)
enum class StatementOrientation { Left, Right };  // on which side the speaker stands
DESCRIBE_ENUM(StatementOrientation, Left, Right)

// ---- As designers write them ----

struct StatementData {
    std::string CharacterName;  // an InterfaceID, or "protagonist", "starter_monster", "faction_leader" ...
    std::string StringID;       // of a text that may contain tags
    std::string StartingEmotion;
    StatementOrientation Orientation = StatementOrientation::Left;
    float VerticalOffset = 0;
    bool SuppressCreate = false;  // the box appears only at the tag "<create>" in the text
    bool PreventSkipping = false;
    bool AutoFill = false;  // the text appears at once, and isn't typed

    DESCRIBE(StatementData, fields(CharacterName, StringID, StartingEmotion, Orientation, VerticalOffset,
                                   SuppressCreate, PreventSkipping, AutoFill))
};

struct DialogueData {
    std::vector<StatementData> Statements;
    std::string ID;
    std::string Category;  // only for designers
    // "Persistent": always loaded; "Chapter2": only in that chapter; "Chapter1": in the chapters 0 and 1.
    std::string LoadGroup = "Persistent";
    std::string Cinematic;  // template of the pictures behind the boxes; empty: none
    std::string DialogueType;
    int VerticalOffset = 0;  // no effect, because each statement sets its own
    bool PreventSkipping = false;
    bool AllowSkipAll = false;
    bool RequireTransitionAfterSkip = false;

    DESCRIBE(DialogueData, fields(Statements, ID, Category, LoadGroup, Cinematic, DialogueType, VerticalOffset,
                                  PreventSkipping, AllowSkipAll, RequireTransitionAfterSkip))
};

struct DialoguesData {
    std::vector<DialogueData> Dialogues;
    DESCRIBE(DialoguesData, fields(Dialogues))
};

// ---- As they are played ----

class Dialogue final {
public:
    explicit Dialogue(const DialogueData& data);
    ~Dialogue();
    Dialogue(const Dialogue&) = delete;

    const std::string ID, Cinematic, LoadGroup;
    const DialogueType Type;
    const int VerticalOffset;
    const bool PreventSkipping, AllowSkipAll, RequireTransitionAfterSkip;

    std::vector<std::unique_ptr<Statement>> Statements;
    std::vector<const ContentCharacterData*> DialogueCharacters;  // their templates stay loaded during the dialogue
    void AddCharacter(const ContentCharacterData* character);     // no-op if it was added before

    engine::Routine StartDialogue();        // ends after the last statement; must run on the DialogueSystem
    void ForceEndDialogue();                // removes the boxes and pictures from the screen
    void ApplyOffset(engine::Vec3 offset);  // moves the boxes from their usual place, except for the type LargeAnchored

    // Create and clear the actions of all statements, for the current language. While the dialogue runs, clearing waits
    // for its end.
    void CreateStatements();
    void ClearStatements();

    // ---- While the dialogue runs ----
    Statement *CurrentStatement = nullptr, *PreviousStatment = nullptr;
    engine::Ref<engine::Object> CinematicObject;
    engine::Ref<DialogueCinematic> CinematicComponent;
    engine::Vec3 DialogueOriginalPosition;  // of the boxes' anchor, without any offset

private:
    void ShowCinematic();
    void CleanUp();

    bool is_running_ = false, clears_at_end_ = false;
};

}  // namespace game
