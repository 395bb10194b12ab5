#pragma once
// One turn of a conversation. Its text is cut at its tags; each piece becomes an action, and they run one after the
// other: "Careful.<wait=0.5> That raindrop is <b>angry</b>.<emotion=startled><shake>"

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

// What the box shows at once. "{0} <b>{1}</b>" has places for two pieces, which come one after the other.
struct StatementPage {
    std::string FormatString;
    std::vector<std::string> FormatStrings;  // one for each place; empty until its action runs
    int FormatStringIndex = 0;               // how many places there are
};

class StatementBase {
public:
    explicit StatementBase(Dialogue* dialogue) : OwningDialogue(dialogue) {}
    virtual ~StatementBase();
    StatementBase(const StatementBase&) = delete;

    static constexpr float DefaultTextSpeed = 0.02f;  // seconds a character

    // ---- From the table ----
    Dialogue* const OwningDialogue;
    std::string CharacterName;         // who speaks; for "protagonist" and the like: who that is by now
    std::string WrittenCharacterName;  // as in the table
    std::string StringID, StartingEmotion;
    StatementOrientation Orientation = StatementOrientation::Right;
    float VerticalOffset = 0;
    bool SuppressCreate = false, PreventSkipping = false, AutoFill = false;
    bool LastStatement = false;

    // ---- Its text ----
    void CreateActions(std::string_view StatementText);  // once: a second build changes nothing
    void ClearActions();
    virtual void AddAction(std::string_view ActionText);

    std::vector<std::unique_ptr<StatementActionBase>> Actions;
    std::vector<StatementPage> StatementPages;
    int CurrentPageIndex = 0;                        // the one that is being filled
    StatementActionBase* SkipInputAction = nullptr;  // the wait at its end, for who has hurried the words

    // ---- While it is spoken ----
    engine::Routine StartStatement();
    void StatementBoxInputReceived();  // a tap on its box, or the back key
    void Reset() { ReadyToClose = false; }

    void SetStatementBox(game::StatementBox* box);
    void SetTextDefaults(const engine::Text& text);
    void SetCharacter(Character* character);  // with the face that it begins with
    void WriteFormatTextToTextBox(std::string Text, int Index, int PageIndex);
    void ClearTextBox();
    static std::string ColorToHex(engine::Color color);  // "FFCC00"

    engine::Ref<game::StatementBox> StatementBox;
    bool ReadyToClose = false;     // the next one takes its box away
    bool WaitingForInput = false;  // a tap clears it
    int DefaultTextSize = 0, TextSize = 0;
    std::string DefaultTextColour, TextColour;
    float TextSpeed = DefaultTextSpeed;

protected:
    void Add(std::unique_ptr<StatementActionBase> action);
    // Adds text that is typed into a place of its own on the page.
    template <class T>
    void AddText(std::string_view text) {
        if (const int place = TakePlace(); place >= 0) Add(std::make_unique<T>(this, text, place, CurrentPageIndex));
    }

private:
    int TakePlace();  // -1 without a page
    StatementPage* CurrentPage();
    void Freshen();

    engine::Guard input_;  // its ear at the box
};

// With the tags that only this game has.
class Statement final : public StatementBase {
public:
    using StatementBase::StatementBase;
    void AddAction(std::string_view ActionText) override;
};

}  // namespace game
