/*
 * Turns the text of a statement into a list of actions and plays them in order. CreateActions()
 * cuts the text at its tags, and AddAction() turns each piece into an action or into part of a
 * page's format string. StartStatement() then resets the state and awaits one action after
 * another. Typed text comes back through WriteFormatTextToTextBox(), and taps on the box either
 * release a wait or set the Skip flags that the actions share.
 */
#include "tutorial/dialogue/statement.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "tutorial/actions/box_actions.h"
#include "tutorial/actions/text_actions.h"
#include "tutorial/dialogue/character.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement_box.h"
#include "tutorial/dialogue/statement_tags.h"

namespace game {

namespace {

bool HasAny(std::string_view piece, std::initializer_list<std::string_view> parts) {
    return std::ranges::any_of(parts, [&](std::string_view part) { return engine::Contains(piece, part); });
}

}  // namespace

StatementBase::~StatementBase() = default;

// ---- Text and actions ----

void StatementBase::CreateActions(std::string_view StatementText) {
    if (StatementText.empty() || !Actions.empty()) return;
    if (!SuppressCreate) Add(std::make_unique<CreateStatementBoxAction>(this));
    CurrentPageIndex = 0;
    // AddAction() drops everything while there is no page, so the first one must exist before the
    // pieces are added.
    StatementPages.assign(1, {});
    for (const std::string_view piece : CutAtTags(StatementText)) AddAction(piece);
    if (!OwningDialogue->PreventSkipping || !PreventSkipping) {
        Add(std::make_unique<WaitForInputAction>(this));
        // The vector may still grow, but that moves only the unique_ptrs, so this pointer stays
        // valid until ClearActions().
        SkipInputAction = Actions.back().get();
        SkipInputAction->Skip = true;
    }
    if (LastStatement) {
        Add(std::make_unique<BlockingCloseAction>(this));
    } else {
        Add(std::make_unique<HideStatementBoxAction>(this, true));
        Add(std::make_unique<CloseAction>(this));
    }
}

void StatementBase::ClearActions() {
    CurrentPageIndex = 0;
    StatementPages.clear();
    Actions.clear();
    SkipInputAction = nullptr;
}

// Drops null, because the loops over Actions use each entry without a test.
void StatementBase::Add(std::unique_ptr<StatementActionBase> action) {
    if (action) Actions.push_back(std::move(action));
}

StatementPage* StatementBase::CurrentPage() {
    const size_t page = size_t(CurrentPageIndex);
    return page < StatementPages.size() ? &StatementPages[page] : nullptr;
}

// With two placeholders on the page, this appends "{2}", returns 2 and grows FormatStrings to
// three, so each index in the format has its string.
int StatementBase::AddPlaceholder() {
    StatementPage* page = CurrentPage();
    if (!page) return -1;
    const int place = page->FormatStringIndex++;
    page->FormatString += "{" + engine::ToText(place) + "}";
    page->FormatStrings.resize(size_t(page->FormatStringIndex));
    return place;
}

void StatementBase::AddAction(std::string_view ActionText) {
    StatementPage* page = CurrentPage();
    if (ActionText.empty() || !page) return;
    // Style tags stay in the format string: the pieces "Hi ", "<b>", "you", "</b>" give
    // "{0}<b>{1}</b>" and two typing actions.
    if (HasAny(ActionText, {"<b>", "<i>", "<color=", "<size="})) {
        page->FormatString += ActionText;
    } else if (const StatementTag* tag = FindTag(BaseTags(), ActionText)) {
        if (tag->action == "NewPageAction") {
            // This may move the pages, so `page` must not be used afterwards. The index changes
            // before the action is made, so that the action finds the new page as the current one.
            StatementPages.emplace_back();
            CurrentPageIndex = int(StatementPages.size()) - 1;
        }
        Add(MakeAction(*tag, this, ActionText));
    } else if (HasAny(ActionText, {"</b>", "</i>", "</color>", "</size>"})) {
        page->FormatString += ActionText;
    } else if (HasAny(ActionText, {"</speed>"})) {
        Add(std::make_unique<SpeedTextAction>(this, ActionText));
    } else {
        AddText<DisplayTextAction>(ActionText);
    }
}

void Statement::AddAction(std::string_view ActionText) {
    // The game's tags are tried first and so win over base tags. GenderedTextAction types text and
    // needs a placeholder, which MakeAction() isn't given.
    const StatementTag* tag = FindTag(GameTags(), ActionText);
    if (!tag)
        StatementBase::AddAction(ActionText);
    else if (tag->action == "GenderedTextAction")
        AddText<GenderedTextAction>(ActionText);
    else
        Add(MakeAction(*tag, this, ActionText));
}

// ---- While the statement is spoken ----

// A statement can be played again. The text is then typed like the first time, even if the player skipped it before.
void StatementBase::PrepareToPlay() {
    // The final wait starts out skipped, so it holds the player only if they skip ahead.
    for (const auto& action : Actions) action->Skip = action.get() == SkipInputAction;
    // Empties the strings but keeps their number, because the actions still hold their indices.
    for (StatementPage& page : StatementPages) std::ranges::fill(page.FormatStrings, "");
    WaitingForInput = ReadyToClose = false;
}

engine::Routine StatementBase::StartStatement() {
    if (DialogueSystem::IsNull()) co_return;
    PrepareToPlay();
    OwningDialogue->ApplyOffset({0, VerticalOffset, 0});
    // Actions must not be changed while this loop waits, or its iterator would become invalid.
    for (const auto& action : Actions) {
        try {
            co_await action->PerformAction();
        } catch (...) {  // already logged. The other actions must still run, or the player would be stuck here
        }
    }
}

void StatementBase::StatementBoxInputReceived() {
    if (WaitingForInput) {
        WaitingForInput = false;
        return;
    }
    if (OwningDialogue->PreventSkipping || PreventSkipping) return;
    // Swaps the flags. For create, type, wait, hide, close, only the wait had Skip set; now all
    // but the wait have it, so the text is completed and then stays until the next tap.
    for (const auto& action : Actions) action->Skip = action.get() != SkipInputAction;
}

void StatementBase::SetStatementBox(game::StatementBox* box) {
    if (!box) return;
    StatementBox = box;
    box->SetOrientation(Orientation);
    if (!box->TextComponent) return;
    SetTextDefaults(*box->TextComponent);
    box->InputReceivedEvent.Add(&input_, [this] { StatementBoxInputReceived(); });
}

// Also resets the current values, so that changes from an earlier play don't carry over. The size
// loses its fraction: 28.5 becomes 28.
void StatementBase::SetTextDefaults(const engine::Text& text) {
    DefaultTextSize = TextSize = int(text.FontSize());
    DefaultTextColour = TextColour = ColorToHex(text.Style().color);
    TextSpeed = DefaultTextSpeed;
}

void StatementBase::SetCharacter(Character* character) {
    // The box must be set first; without one the character is ignored.
    if (!StatementBox) return;
    StatementBox->CharacterComponent = character;
    if (character && !StartingEmotion.empty()) character->SetEmotion(StartingEmotion);
}

void StatementBase::WriteFormatTextToTextBox(std::string Text, int Index, int PageIndex) {
    if (PageIndex < 0 || PageIndex >= int(StatementPages.size())) return;
    StatementPage& page = StatementPages[size_t(PageIndex)];
    if (Index < 0 || Index >= page.FormatStringIndex || !StatementBox || !StatementBox->TextComponent) return;
    page.FormatStrings[size_t(Index)] = std::move(Text);
    // The whole page is formatted again from all its pieces. Those not yet typed are empty, so
    // "{0} <b>{1}</b>" with only "Careful" gives "Careful <b></b>".
    const std::vector<engine::FormatArg> texts(page.FormatStrings.begin(), page.FormatStrings.end());
    StatementBox->TextComponent->SetContent(engine::FormatList(page.FormatString, texts).value_or(""));
}

void StatementBase::ClearTextBox() {
    if (!StatementBox || !StatementBox->TextComponent) return;
    StatementBox->TextComponent->SetContent("");
    StatementBox->TextComponent->SetMaxVisibleCharacters(0);
}

std::string StatementBase::ColorToHex(engine::Color color) {
    std::string hex;
    for (const float part : {color.r, color.g, color.b}) {
        // 0.8 gives 204, which is 12 * 16 + 12, so "CC". Without the clamp, a part above 1 could
        // index past the 16 digits. Alpha is left out.
        const int byte = engine::RoundToInt<int>(engine::Clamp01(part) * 255);
        for (const int digit : {byte / 16, byte % 16}) hex += "0123456789ABCDEF"[digit];
    }
    return hex;
}

}  // namespace game
