// The sequences that a node plays after a change: it celebrates a victory, and it opens. Both are cut short if
// the chapter is unloaded, for example because the player goes to the town. So destructors must undo temporary changes,
// such as blocked input.

#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "core/input_gate.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/ui/popup.h"
#include "frame/nav_bar_view.h"
#include "map/chapter_map.h"
#include "map/events/node_event_group.h"
#include "map/fx/footprint_controller.h"
#include "map/hud/cavern_progress.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "map/node_icons.h"
#include "navigation/busy.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "notify/message_system.h"
#include "online/analytics_system.h"
#include "shop/bundle_offers.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "ui/menus/cascading_menu.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Routine;
using engine::Until;
using enum NodeState;

namespace {

// Blocks input while an instance exists, but the player's next tap or drag ends the blocking, and already counts. Taps
// on nodes are still ignored as long as any node celebrates or opens.
class NoInput {
public:
    NoInput() {
        if (count_++ == 0) EventSystemSingleton::LimitInput({}, &EventSystemSingleton::AllowInput);
    }
    ~NoInput() { Release(); }
    NoInput(const NoInput&) = delete;
    void Release() {
        if (std::exchange(held_, false) && --count_ == 0) EventSystemSingleton::AllowInput();
    }

private:
    bool held_ = true;
    static inline int count_ = 0;
};

// Tells other systems whether a conversation may start in a moment, so that they wait. The destructor takes that back.
class PossibleDialogue {
public:
    explicit PossibleDialogue(bool possible) { Tell(possible); }
    ~PossibleDialogue() { Tell(false); }
    PossibleDialogue(const PossibleDialogue&) = delete;

    static void Tell(bool possible) {
        if (!DialogueSystem::IsNull() || possible) DialogueSystem::Instance()->SetPendingPossibleDialogue(possible);
    }
};

class PassRunning {
public:
    explicit PassRunning(std::shared_ptr<NodeMetaData> node) : node_(std::move(node)) {
        node_->NodePassRunning = true;
        node_->FirstPassRunning = node_->PassNodePending;
    }
    ~PassRunning() { node_->NodePassRunning = node_->FirstPassRunning = false; }
    PassRunning(const PassRunning&) = delete;

private:
    std::shared_ptr<NodeMetaData> node_;
};

class Offering {  // marks a node as about to offer its battle while it exists
public:
    Offering(bool& flag, bool offers) : flag_(flag) { flag_ = offers; }
    ~Offering() { flag_ = false; }
    Offering(const Offering&) = delete;

private:
    bool& flag_;
};

bool IsTransitionActive() {
    return !ScreenTransition::IsNull() && ScreenTransition::Instance()->IsTransitionActive();
}

// At nodes, conversations only play at normal difficulty, which tells the story.
bool MayTalk(bool skipAllDialogue) {
    return !skipAllDialogue && UtilityMethods::User()->CurrentBattleTier() == BattleTier::Normal;
}

}  // namespace

// ---- Events and conversations ----

void Node::RunNodeEvents(const std::vector<engine::Ref<NodeEventGroup>>& groups) {
    for (const engine::Ref<NodeEventGroup>& group : groups) {
        if (!group) continue;
        ++PendingNodeEventCount;
        Start(RunNodeEvent(group));
    }
}

// A group that is stopped counts as complete. Otherwise the node would wait forever.
Routine Node::RunNodeEvent(engine::Ref<NodeEventGroup> group) {
    struct Count {
        int& count;
        ~Count() { --count; }
    } const pending{PendingNodeEventCount};
    const engine::TaskHandle run = group->Start(group->RunEventGroup());
    co_await Until([&] { return !run; });
}

// Plays a conversation, after any other conversation or lesson that is already running.
Routine Node::RunDialogue(std::string id) {
    if (id.empty()) co_return;
    co_await Until([] { return !IsDialogueOrTutorialRunning(); });
    co_await DialogueSystem::Instance()->StartDialogueCoroutine(std::move(id));
}

// ---- Opening ----

Routine Node::TryUnlockNodeCoroutine(bool skipAllDialogue) {
    const std::shared_ptr<NodeMetaData> data = PersistentData;
    const NodeDataTableEntry& row = *data->NodeData;
    co_await Until([this] { return !OwningChapter || !OwningChapter->IsNodePassRunning(); });
    // Side nodes open after the next node of the main path, unless that one waits for the player.
    if (!ExtensionMethods::IsMainNode(row.NodeType))
        co_await Until([this] {
            const Node* next = OwningChapter ? OwningChapter->FindOpeningNode() : nullptr;
            return !next || next->WaitsForPlayer();
        });
    if (data->State >= Unlocked) {
        data->MedalUnlockPending = data->UnlockNodePending = false;
        co_return;
    }
    const bool may_open = data->CheckForUnlock();
    const bool may_talk =
        !row.PreUnlockEventDialogueID.empty() || !row.PostUnlockEventDialogueID.empty() || !UnlockEvents.empty();
    const PossibleDialogue dialogue(may_talk);
    if (!may_open) {
        data->UnlockNodePending = false;  // the node doesn't open yet, so nothing may wait for it
        co_return;
    }
    co_await Until([] { return PAUConversionSystem::IsNull() || !PAUConversionSystem::Instance()->IsRunning(); });

    NoInput no_input;
    co_await Until([] { return !IsTransitionActive(); });
    if (BlockingObstacle) {
        BlockingObstacle->Activate(PlacementData);
        // The player may take days to clear the obstacle, so no conversation is announced in the meantime.
        if (WaitsForPlayer()) {
            MapManager::Instance()->NoteBarred(row);
            PossibleDialogue::Tell(false);
            co_await Until([this] { return !WaitsForPlayer(); });
            PossibleDialogue::Tell(may_talk);
        }
        co_await Until(
            [this] { return !BlockingObstacle || BlockingObstacle->CurrentState == UnlockableState::Passed; });
        if (FootPrintTrail) FootPrintTrail->GetObject()->SetActive(true);
    }
    if (MayTalk(skipAllDialogue)) co_await RunDialogue(row.PreUnlockEventDialogueID);
    if (FootPrintTrail) {
        ZXAudioManager::PlayOneShot(SoundEvent::MapNodeTrail);
        co_await FootPrintTrail->PlayTrailAnim();
    }
    co_await engine::Seconds(0.1f);
    ZXAudioManager::PlayOneShot(SoundEvent::MapNodeUnlock);
    SetNodeState(Unlocked, false, true);
    co_await Until([this] { return !NodeUI || !NodeUI->IsChangingState(); });
    if (NodeUI) NodeUI->Show(IsSelected);  // IsSelected is false if a side node opens while the camera is elsewhere
    RunUnlockEvents();
    co_await Until([this] { return PendingNodeEventCount < 1; });
    if (MayTalk(skipAllDialogue)) co_await RunDialogue(row.PostUnlockEventDialogueID);

    no_input.Release();
    NavBarView::Instance()->ShowTopBar(true);
    NavBarView::Instance()->ShowNavBar(true);
    CavernProgress::Instance()->SetInterfaceVisible(true);
    AnalyticsSystem::TrackNodeUnlock(row);
    // Only the main path offers its battle right away. Side nodes, and those that require medals, wait for a tap.
    const bool offers = OffersItsBattle && ExtensionMethods::IsMainNode(row.NodeType) && row.UnlockMedalCount < 1;
    const Offering offering(IsOfferingBattle, offers);
    data->UnlockNodePending = data->MedalUnlockPending = false;
    MapManager::Instance()->NoteOpened(row);
    if (!offers) co_return;
    co_await Until([this] { return !OwningChapter || !OwningChapter->IsAnyNodePlaying(this); });
    // A player who has opened the menu, the bag or the letters in the meantime isn't interrupted.
    const bool sees_map = !engine::Object::FindFirst<CascadingMenu>() && !engine::Object::FindFirst<engine::Popup>() &&
                          !MessageSystem::Instance()->MenuContent;
    const bool is_idle =
        StateManager::IsState<State::Map>() && !StateManager::IsChangingState() && !IsTutorialRunning();
    if (is_idle && sees_map) TryShowBattleSelect(true);
}

// ---- Celebrating a victory ----

Routine Node::TryPassNodeCoroutine(bool skipAllDialogue) {
    const std::shared_ptr<NodeMetaData> data = PersistentData;
    const NodeDataTableEntry& row = *data->NodeData;
    const PassRunning running(data);
    data->PassNodePending = data->ClearNodePending = false;
    const bool completed = BattlesDataTable::Instance()->IsSingleCompleteBattle(row.BattlePID);
    const bool cleared = data->CheckForCleared();
    // If the player got to the battle without the map, they haven't heard the conversations of the opening yet.
    std::vector<std::string> words{row.PostPassedEventDialogueID};
    if (!MapManager::HasSeenOpen(row))
        words = {row.PreUnlockEventDialogueID, row.PostUnlockEventDialogueID, row.PostPassedEventDialogueID};
    std::erase(words, "");
    const PossibleDialogue dialogue(!words.empty() || !PassedEvents.empty());
    if (!cleared && !data->CheckForPassed()) co_return;

    {
        const NoInput no_input;
        TogglePersistentStatesOn();
        co_await Until([] { return !IsTransitionActive(); });
        MapManager::Instance()->OnNodePassed(PlacementData);
        SetNodeState(completed ? Completed : cleared ? Cleared : Passed, false, completed || !cleared);
        RunPassedEvents();
        co_await Until([this] { return PendingNodeEventCount < 1; });
    }
    if (MayTalk(skipAllDialogue))
        for (const std::string& id : words) co_await RunDialogue(id);
    MapManager::Instance()->NotePassed(row);
}

}  // namespace game
