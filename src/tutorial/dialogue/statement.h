#pragma once
// One statement of a dialogue. Its text is cut at the tags, and the pieces become actions that run one after the other;
// only tags like <b> stay in the text: "Careful.<wait=0.5> That raindrop is <b>angry</b>.<emotion=startled><shake>"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "tutorial/dialogue/dialogue.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace engine {
class Text;
}

namespace game {

class Character;
class StatementBox;

// The text that is in the box at one time. "{0} <b>{1}</b>" has placeholders for two pieces, typed one after the other.
struct StatementPage {
    std::string FormatString;
    std::vector<std::string> FormatStrings;  // one for each placeholder; empty until its action runs
    int FormatStringIndex = 0;               // number of placeholders
};

class StatementBase {
public:
    explicit StatementBase(Dialogue* dialogue) : OwningDialogue(dialogue) {}
    virtual ~StatementBase();
    StatementBase(const StatementBase&) = delete;

    static constexpr float DefaultTextSpeed = 0.02f;  // seconds per character

    // ---- From the table ----
    Dialogue* const OwningDialogue;
    std::string CharacterName;         // the speaker; for "protagonist" and the like, set when the box is created
    std::string WrittenCharacterName;  // as in the table
    std::string StringID, StartingEmotion;
    StatementOrientation Orientation = StatementOrientation::Right;
    float VerticalOffset = 0;
    bool SuppressCreate = false, PreventSkipping = false, AutoFill = false;
    bool LastStatement = false;

    // ---- Text and actions ----
    void CreateActions(std::string_view StatementText);  // no-op if there are actions already, or no text
    void ClearActions();
    virtual void AddAction(std::string_view ActionText);

    std::vector<std::unique_ptr<StatementActionBase>> Actions;
    std::vector<StatementPage> StatementPages;
    int CurrentPageIndex = 0;                        // the page to which AddAction() adds text
    StatementActionBase* SkipInputAction = nullptr;  // the wait for a tap at the end, used only if the text was skipped

    // ---- While the statement is spoken ----
    engine::Routine StartStatement();
    void StatementBoxInputReceived();  // a tap on the box, or the back key
    void Reset() { ReadyToClose = false; }

    void SetStatementBox(game::StatementBox* box);
    void SetTextDefaults(const engine::Text& text);
    void SetCharacter(Character* character);  // also shows StartingEmotion
    void WriteFormatTextToTextBox(std::string Text, int Index, int PageIndex);
    void ClearTextBox();
    static std::string ColorToHex(engine::Color color);  // "FFCC00"

    engine::Ref<game::StatementBox> StatementBox;
    bool ReadyToClose = false;     // set by the next statement, so that a DeferredCloseAction closes the box
    bool WaitingForInput = false;  // a tap clears it
    int DefaultTextSize = 0, TextSize = 0;
    std::string DefaultTextColour, TextColour;
    float TextSpeed = DefaultTextSpeed;

protected:
    void Add(std::unique_ptr<StatementActionBase> action);
    // Adds an action that types text into a new placeholder on the current page.
    template <class T>
    void AddText(std::string_view text) {
        if (const int place = AddPlaceholder(); place >= 0)
            Add(std::make_unique<T>(this, text, place, CurrentPageIndex));
    }

private:
    int AddPlaceholder();  // returns its index; -1 without a page
    StatementPage* CurrentPage();
    void PrepareToPlay();

    engine::SubscriptionOwner input_;  // owns the subscription to the box
};

// Also knows the tags that only this game has.
class Statement final : public StatementBase {
public:
    using StatementBase::StatementBase;
    void AddAction(std::string_view ActionText) override;
};

}  // namespace game
