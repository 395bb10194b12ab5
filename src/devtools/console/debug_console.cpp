/*
 * Runs the developers' typed lines one after the other, and edits, completes and shows the line
 * being typed. Run() queues a line, and Work() splits it at ';' and awaits RunCommand() for each
 * part, which calls one of the console's own commands or a method of a registered object. Changed
 * records are only noted in has_changes_, so that several commands can share one reload by
 * Refresh() at the end of their line. The editing methods change typed_ and then call Show(),
 * which does nothing while the window is closed.
 */
#include "devtools/console/debug_console.h"

#include <algorithm>

#include "core/base/dispatcher.h"
#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/platform/device.h"
#include "engine/scene/template.h"
#include "engine/ui/finger.h"
#include "navigation/state_manager.h"
#include "start/game_base_loader.h"
#include "start/loading_screen.h"

using engine::Routine;
using engine::Until;

namespace game {

SYSTEM(DebugConsole)

namespace {

constexpr size_t kLines = 24;             // lines that are shown
constexpr size_t kMaxListedChoices = 14;  // more are only counted

// Returns true also during a change of screens.
bool TheGameIsLoaded() {
    return !GameBaseLoader::IsNull() && GameBaseLoader::Instance()->Loaded &&
           !engine::Object::FindFirst<LoadingScreen>() && StateManager::NextState() != State::Unload();
}
bool TheGameIsOn() {
    return TheGameIsLoaded() && !StateManager::IsChangingState();
}
bool TheServerIsDone() {
    return !Dispatcher::Instance()->IsServerBusy();
}

// Repeated spaces give no empty words, and blank text gives no words at all, so callers must check
// before they use front().
std::vector<std::string> WordsOf(std::string_view text) {
    return engine::Split(engine::Trim(text), ' ', engine::Empty::Drop);
}

// Ignores case. A word shorter than `with` doesn't match, and an empty `with` matches every word.
bool Begins(std::string_view word, std::string_view with) {
    return engine::ToLower(word.substr(0, with.size())) == engine::ToLower(with);
}

// If several objects have the method, the one registered first is used. Empty references are
// skipped.
engine::Component* FindObjectWithMethod(const std::vector<engine::Ref<engine::Component>>& objects,
                                        std::string_view name) {
    for (const auto& object : objects) {
        const engine::TypeInfo* type = object ? engine::TypeOfComponent(*object) : nullptr;
        if (type && type->FindMethod(name)) return object.Get();
    }
    return nullptr;
}

}  // namespace

// ---- Commands ----

void DebugConsole::Register(engine::Component* object) {
    objects_.emplace_back(object);
}

// Also drops references that have become empty.
void DebugConsole::Unregister(const engine::Component* object) {
    std::erase_if(objects_, [&](const auto& registered) { return !registered || registered.Get() == object; });
}

std::vector<std::string> DebugConsole::CommandNames() const {
    std::vector<std::string> names;
    for (const ConsoleCommand& command : ConsoleCommand::All()) names.emplace_back(command.name);
    for (const auto& object : objects_)
        if (const engine::TypeInfo* type = object ? engine::TypeOfComponent(*object) : nullptr)
            for (const engine::Method& method : type->Methods()) names.emplace_back(method.name);
    return names;
}

// Only one Work() runs at a time. A line that is added by a command or by `done` is picked up by
// its loop.
void DebugConsole::Run(const std::string& line, std::function<void()> done) {
    to_do_.push_back({line, std::move(done)});
    if (!working_) working_ = Start(Work());
}

Routine DebugConsole::Work() {
    engine::TaskHandle reminder = Start(SayWhatItWaitsFor());
    while (!to_do_.empty()) {
        const Line line = std::move(to_do_.front());
        to_do_.pop_front();
        // Parts of nothing but spaces are skipped, because RunCommand() needs at least one word.
        for (const std::string& command : engine::Split(line.text, ';', engine::Empty::Drop))
            if (!engine::Trim(command).empty()) co_await RunCommand(std::string(engine::Trim(command)));
        if (has_changes_) co_await Refresh();
        // Cleared before the callback, which thus already finds IsAtWork() false.
        is_at_work_ = false;
        if (line.done) line.done();
    }
    reminder.Stop();
}

// Commands wait until the game has started, but a new player is asked two questions first, and a tap of --tap may never
// become possible. This says so, and quits the game if there is no window in which a player could help.
Routine DebugConsole::SayWhatItWaitsFor() {
    // The checks come after 15, 30, 45 and 60 seconds, so the general message appears at the
    // fourth. Either message is written once and ends the routine, as does a game that is on.
    constexpr float kCheckInterval = 15, kStartTimeout = 60;  // seconds
    for (float waited = kCheckInterval;; waited += kCheckInterval) {
        co_await engine::RealSeconds(kCheckInterval);
        if (TheGameIsOn()) co_return;
        const bool is_asked = engine::Object::Find("AcceptTerms") || engine::Object::Find("PlayAsGuest");
        if (is_asked && engine::Finger::WaitsFor().empty())
            Write(
                "The command is waiting, because the game first asks new players two questions. Options that answer "
                "them: --tap AcceptTerms --tap PlayAsGuest");
        else if (waited >= kStartTimeout)
            Write("The command is still waiting, because the game hasn't started");
        else
            continue;
        if (!engine::Device().has_window) engine::Loop::Quit();
        co_return;
    }
}

bool DebugConsole::IsAtWork() {
    return !IsNull() && Instance()->is_at_work_ && TheGameIsLoaded();
}

// The flag stays down after the wait too, until RunCommand() starts the next command.
Routine DebugConsole::Rest(float seconds) {
    if (has_changes_) co_await Refresh();
    is_at_work_ = false;
    co_await engine::RealSeconds(seconds);
}

// The console's own commands take precedence over methods of the same name. Exceptions end here as
// messages, so the remaining commands of the line still run.
Routine DebugConsole::RunCommand(std::string text) {
    std::vector<std::string> words = WordsOf(text);
    const std::string name = words.front();
    words.erase(words.begin());
    Write("> " + text);
    const ConsoleCommand* command = ConsoleCommand::Find(name);
    is_at_work_ = true;
    try {
        if (command && command->ask) {
            co_await Until(TheGameIsOn);
            command->ask(ConsoleWords(words));
            co_await Until(TheServerIsDone);
            // TheGameIsLoaded() is also true during a change of screens, which therefore doesn't
            // count as a reload.
            has_changes_ = TheGameIsLoaded();  // false: a reload is already in progress
            co_await Until(TheGameIsOn);
        } else if (command) {
            // Nothing is awaited first, so `act` also starts while the game loads and must itself
            // wait for what it needs.
            co_await command->act(ConsoleWords(words));
        } else if (engine::Component* object = FindObjectWithMethod(objects_, name)) {
            // Only the first word is passed on.
            engine::CallMethod(*object, name, words.empty() ? engine::Argument() : engine::Argument(words.front()));
        } else {
            Fail("There is no command '" + name + "'. To list all: help");
        }
    } catch (const std::exception& problem) {
        Fail(problem.what());
        if (command) Write("Usage: " + name + " " + std::string(command->words));
    }
}

Routine DebugConsole::Refresh() {
    co_await Until(TheGameIsOn);
    // Cleared before the reload, so that a change noted during it leads to another one.
    if (!std::exchange(has_changes_, false)) co_return;
    GameBaseLoader::Instance()->ReloadGame();
    // The game must first be seen to go off. Otherwise the next wait could end at once, with the
    // old records still shown.
    co_await Until([] { return !TheGameIsOn(); });
    co_await Until(TheGameIsOn);
}

void DebugConsole::Write(const std::string& text) {
    for (const std::string& line : engine::Split(text, '\n')) {
        engine::Log(engine::LogLevel::Info, "Console", line);  // also readable without a window
        lines_.push_back(line);
    }
    while (lines_.size() > kLines) lines_.pop_front();
    Show();
}

// The flag is static and isn't cleared by a later command that succeeds.
void DebugConsole::Fail(const std::string& reason) {
    has_failed_ = true;
    Write(reason);
}

// ---- Completion ----

std::vector<std::string> DebugConsole::Choices(std::string_view typed) const {
    // In "level 20; fi" the last ';' is at 8, so the command begins at 9 and its only word is
    // "fi".
    const size_t command_begins = typed.rfind(';') == typed.npos ? 0 : typed.rfind(';') + 1;
    const std::string_view command = typed.substr(command_begins);
    std::vector<std::string> words = WordsOf(command);
    // After a space a new word begins. The empty word stands for it and matches every choice.
    if (words.empty() || command.ends_with(' ')) words.emplace_back();
    std::vector<std::string> choices;
    if (words.size() == 1) {
        choices = CommandNames();
    } else if (const ConsoleCommand* known = ConsoleCommand::Find(words.front());
               known && known->choices && words.size() == 2) {
        choices = known->choices();
    }
    std::erase_if(choices, [&](const std::string& choice) { return !Begins(choice, words.back()); });
    return choices;
}

// With the choices "fight" and "find", `common` shrinks from "fight" to "fi", and a typed "f"
// becomes "fi". A single choice is completed in full and gets a space, ready for the next word.
void DebugConsole::Complete() {
    const std::vector<std::string> choices = Choices(typed_);
    if (choices.empty()) return;
    std::string common = choices.front();
    for (const std::string& choice : choices)
        while (!Begins(choice, common)) common.pop_back();
    const size_t word = typed_.find_last_of(" ;") + 1;  // npos + 1 is 0
    if (common.size() > typed_.size() - word) typed_ = typed_.substr(0, word) + common;
    if (choices.size() == 1) typed_ += ' ';
    Show();
}

// ---- The keyboard ----

void DebugConsole::Toggle() {
    if (window_) {
        window_->Destroy();
        window_ = nullptr;
        return;
    }
    window_ = engine::Copy(engine::Template::Load("devtools/console"), GetObject());
    if (lines_.empty()) Write("Type help to list all commands. Tab completes them.");
    Show();
}

void DebugConsole::Type(std::string_view text) {
    typed_ += text;
    Show();
}

// In UTF-8 the bytes after a character's first have the form 10xxxxxx. For "é", C3 A9, the loop
// removes A9 and the next line C3.
void DebugConsole::Erase() {
    while (!typed_.empty() && (uint8_t(typed_.back()) & 0xc0) == 0x80) typed_.pop_back();
    if (!typed_.empty()) typed_.pop_back();
    Show();
}

void DebugConsole::Enter() {
    if (engine::Trim(typed_).empty()) return;
    typed_before_.push_back(typed_);
    // One past the last entry means the new line, so Earlier() begins with the line just entered.
    recalled_ = typed_before_.size();
    Run(std::exchange(typed_, {}));
    Show();
}

// With three earlier lines, places 0 to 2 are those lines and 3 is an empty new one. A step to 4,
// or back from 0, changes nothing.
void DebugConsole::Recall(int step) {
    const size_t place = recalled_ + size_t(step);
    if (place > typed_before_.size()) return;  // `place` wraps around before the first line
    recalled_ = place;
    typed_ = place == typed_before_.size() ? "" : typed_before_[place];
    Show();
}

void DebugConsole::Show() {
    if (!window_) return;
    std::vector<std::string> choices = Choices(typed_);
    // Of 20 choices 14 are listed and `more` is 6. Up to 14 it is 0.
    const size_t more = choices.size() - std::min(choices.size(), kMaxListedChoices);
    choices.resize(choices.size() - more);
    std::string hints = engine::Join(choices, "  ");
    if (more > 0) hints += "  and " + engine::ToText(more) + " more";
    // Without a ';' the sum npos + 1 is 0, which takes the whole line. Once the first word is a
    // command's full name, its usage is shown, followed by the choices only if the command defines
    // some.
    const std::vector<std::string> words = WordsOf(typed_.substr(typed_.rfind(';') + 1));
    if (const ConsoleCommand* command = words.empty() ? nullptr : ConsoleCommand::Find(words.front()))
        hints = std::string(command->name) + " " + std::string(command->words) + "   " + std::string(command->help) +
                (command->choices && !hints.empty() ? "\n" + hints : "");
    window_->Part<engine::Text>("Panel/Lines").SetContent(engine::Join(lines_, "\n"));
    window_->Part<engine::Text>("Panel/Typed").SetContent("> " + typed_ + "_");
    window_->Part<engine::Text>("Panel/Hints").SetContent(hints);
}

}  // namespace game
