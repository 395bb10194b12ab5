#pragma once
// A conversation of the story: who says what, in order, and what happens meanwhile. The DialogueDataTable has them all,
// the DialogueSystem plays them.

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

// ---- As designers write it ----

struct StatementData {
    std::string CharacterName;  // an InterfaceID, or "protagonist", "starter_monster", "faction_leader" ...
    std::string StringID;       // of the text, with its tags
    std::string StartingEmotion;
    StatementOrientation Orientation = StatementOrientation::Left;
    float VerticalOffset = 0;
    bool SuppressCreate = false;  // the text itself says when its box comes: "<create>"
    bool PreventSkipping = false;
    bool AutoFill = false;  // shown at once, not typed

    DESCRIBE(StatementData, fields(CharacterName, StringID, StartingEmotion, Orientation, VerticalOffset,
                                   SuppressCreate, PreventSkipping, AutoFill))
};

struct DialogueData {
    std::vector<StatementData> Statements;
    std::string ID;
    std::string Category;                  // for designers
    std::string LoadGroup = "Persistent";  // always there; else "Chapter2"
    std::string Cinematic;                 // pictures that it plays over
    std::string DialogueType;
    int VerticalOffset = 0;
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

// ---- As it is played ----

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
    std::vector<const ContentCharacterData*> DialogueCharacters;  // whose pictures are there while it runs
    void AddCharacter(const ContentCharacterData* character);     // once, however often it is called

    engine::Routine StartDialogue();        // on the DialogueSystem, until the last word
    void ForceEndDialogue();                // clears away what is left on the screen
    void ApplyOffset(engine::Vec3 offset);  // of the boxes, from where they usually are

    // Its words, in the language of the game. They go with their chapter, but never in the middle of a sentence.
    void CreateStatements();
    void ClearStatements();

    // ---- While it runs ----
    Statement *CurrentStatement = nullptr, *PreviousStatment = nullptr;
    engine::Ref<engine::Object> CinematicObject;
    engine::Ref<DialogueCinematic> CinematicComponent;
    engine::Vec3 DialogueOriginalPosition;  // of the anchor of the boxes

private:
    void ShowCinematic();
    void CleanUp();

    bool is_running_ = false, has_lost_its_chapter_ = false;
};

}  // namespace game
