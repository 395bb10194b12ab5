/*
 * Handles the replies to cheat requests that do more than unblock input, and creates or destroys
 * the components that receive them. The handlers change the client's records, show a pop-up or
 * write to the console. The system adds its components to its own object, and looks them up there
 * before it adds or removes them.
 */
#include "devtools/cheats_on_console.h"

#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_collection.h"
#include "devtools/battle_cheats.h"
#include "devtools/console/debug_console.h"
#include "devtools/utilities.h"
#include "engine/scene/template.h"
#include "start/game_base_loader.h"
#include "ui/popups/information_pop_up.h"

using engine::Routine;

namespace game {

SYSTEM(CheatsOnConsoleSystem)
SYSTEM(ConsoleActivationButton)
REGISTER(DebugConsoleCheats, CheatMenu)

// ---- Replies that also update the client, or show something ----

Routine MakesShiny::Handle(MCheatPlus::SMsg reply) {
    // IDs that the client's collection doesn't know are skipped.
    for (const int id : reply.MIDs)
        if (const auto monster = MonsterCollection::Instance()->GetMonsterInitData(id)) monster->IsShiny = true;
    ServerWait::Hide();
    co_await engine::NextFrame();
}

Routine AddsExperience::Handle(MCheatUserAlmostLevelUp::SMsg reply) {
    // The rewards are applied before input is unblocked, so the player can't act on the old level
    // in between.
    RewardReceiver::ApplyRewards(reply.Results);
    ServerWait::Hide();
    co_await engine::NextFrame();
}

Routine ShowsRegion::Handle(MPvPFindRegion::SMsg reply) {
    InformationPopUp::ShowInfoPopUp("Region", reply.CountryCode, InformationType::Positive);
    ServerWait::Hide();
    co_return;
}

void TellOfSave(bool was_found, const std::string& what_happens) {
    if (was_found)
        DeveloperMode::Tell(what_happens);
    else
        DebugConsole::Instance()->Fail("There is no save with that name.");
}

// The server stores nothing until the game has reloaded. Otherwise the current records would overwrite the loaded save.
Routine EntersSave::Handle(MCheatLoadCachedSave::SMsg reply) {
    // The message comes first, because the reload follows at once. If the save wasn't found, the
    // console shows the failure and the game goes on as it is.
    TellOfSave(reply.Success, "The save is being loaded.");
    if (reply.Success) GameBaseLoader::Instance()->ReloadGame();
    co_return;
}

Routine ListsSaves::Handle(MCheatGetCachedSaveList::SMsg reply) {
    // The names arrive as one text, with a line for each. With the filter "boss", the lines
    // "arena" and "boss1" leave only "boss1".
    std::vector<std::string> names = engine::Split(reply.SaveNameList, '\n', engine::Empty::Drop);
    std::erase_if(names, [&](const std::string& name) { return !engine::Contains(name, reply.Filter); });
    DeveloperMode::Tell(names.empty() ? "There are no such saves." : engine::Join(names, "\n"));
    co_return;
}

// ---- Components that take the replies ----

void DebugConsoleCheats::OnListenerAwake() {
    DebugConsole::Instance()->Register(this);
}
void DebugConsoleCheats::OnListenerDestroy() {
    // The console may be gone before this component is. In that case there is nothing left to
    // unregister from.
    if (!DebugConsole::IsNull()) DebugConsole::Instance()->Unregister(this);
}

// ---- The system that creates them ----

void CheatsOnConsoleSystem::AddMenuCheats() {
    // Both components are added and removed together, so looking for the first one is enough.
    if (Get<DebugConsoleCheats>()) return;
    GetObject()->Add<DebugConsoleCheats>();
    GetObject()->Add<DevUserDataAdjuster>();
}
void CheatsOnConsoleSystem::RemoveMenuCheats() {
    if (auto* cheats = Get<DebugConsoleCheats>()) cheats->Destroy();
    if (auto* adjuster = Get<DevUserDataAdjuster>()) adjuster->Destroy();
}
void CheatsOnConsoleSystem::AddBattleCheats() {
    // Initialise() runs only for a component that was just added, so a second call leaves running
    // battle cheats alone.
    if (!Get<DebugConsoleBattleCheats>()) GetObject()->Add<DebugConsoleBattleCheats>()->Initialise();
}
void CheatsOnConsoleSystem::RemoveBattleCheats() {
    if (auto* cheats = Get<DebugConsoleBattleCheats>()) cheats->Destroy();
}

void CheatsOnConsoleSystem::ShowArenaCheats(bool show) {
    // Earlier buttons are removed in either case. Showing them twice therefore leaves one set, and
    // hiding them needs no code of its own.
    if (arena_cheats_) arena_cheats_->Destroy();
    if (show && DeveloperMode::HasButtons)
        arena_cheats_ = engine::Copy(engine::Template::Load("devtools/arena_cheats"), GetObject());
}

}  // namespace game
