// What a node plays when something has changed: that its battle was won, and that it opens. Both can be broken off at
// any moment, because the player leaves; what they took they give back then.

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

using engine::NextFrame;
using engine::Routine;
using engine::Until;
using enum NodeState;

namespace {

// Takes the player's input as long as one exists, or until he wants to go elsewhere. Places don't open their battles
// meanwhile: they know that one of them is playing.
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

// Tells that somebody may start to talk in a moment.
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

class Offering {  // as long as one exists, a node is about to offer its battle
public:
    Offering(bool& told, bool offers) : told_(told) { told_ = offers; }
    ~Offering() { told_ = false; }
    Offering(const Offering&) = delete;

private:
    bool& told_;
};

bool IsTransitionActive() {
    return !ScreenTransition::IsNull() && ScreenTransition::Instance()->IsTransitionActive();
}

// People only talk when the story is played for the first time.
bool MayTalk(bool skipAllDialogue) {
    return !skipAllDialogue && UtilityMethods::User()->CurrentBattleTier() == BattleTier::Normal;
}

}  // namespace

// ---- Events and words ----

void Node::RunNodeEvents(const std::vector<engine::Ref<NodeEventGroup>>& groups) {
    for (const engine::Ref<NodeEventGroup>& group : groups) {
        if (!group) continue;
        ++PendingNodeEventCount;
        Start(RunNodeEvent(group));
    }
}

// One that is broken off counts as complete: the node must not wait for ever.
Routine Node::RunNodeEvent(engine::Ref<NodeEventGroup> group) {
    struct Count {
        int& count;
        ~Count() { --count; }
    } const pending{PendingNodeEventCount};
    const engine::TaskHandle run = group->Start(group->RunEventGroup());
    co_await Until([&] { return !run; });
}

// A talk that runs already isn't interrupted.
Routine Node::RunDialogue(std::string id) {
    if (id.empty()) co_return;
    co_await Until([] { return !IsTalkOrTutorialRunning(); });
    co_await DialogueSystem::Instance()->StartDialogueCoroutine(std::move(id));
}

// ---- It opens ----

Routine Node::TryUnlockNodeCoroutine(bool skipAllDialogue) {
    const std::shared_ptr<NodeMetaData> data = PersistentData;
    const NodeDataTableEntry& row = *data->NodeData;
    co_await Until([this] { return !OwningChapter || !OwningChapter->IsNodePassRunning(); });
    // Places beside the way open with the next step on the main way.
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
    const PossibleDialogue talk(may_talk);
    if (!may_open) {
        data->UnlockNodePending = false;  // nothing is about to happen here
        co_return;
    }
    co_await Until([] { return PAUConversionSystem::IsNull() || !PAUConversionSystem::Instance()->IsRunning(); });

    NoInput no_input;
    co_await Until([] { return !IsTransitionActive(); });
    if (BlockingObstacle) {
        BlockingObstacle->Activate(PlacementData);
        if (WaitsForPlayer()) {  // that can take days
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
    if (NodeUI) NodeUI->Show(IsSelected);  // places beside the way open while the player stands elsewhere
    RunUnlockEvents();
    co_await Until([this] { return PendingNodeEventCount < 1; });
    if (MayTalk(skipAllDialogue)) co_await RunDialogue(row.PostUnlockEventDialogueID);

    no_input.Release();
    NavBarView::Instance()->ShowTopBar(true);
    NavBarView::Instance()->ShowNavBar(true);
    CavernProgress::Instance()->SetInterfaceVisible(true);
    AnalyticsSystem::TrackNodeUnlock(row);
    // What lies beside the way waits until the player taps it: the story goes on elsewhere. But he sees it open first.
    const bool offers = OffersItsBattle && ExtensionMethods::IsMainNode(row.NodeType) && row.UnlockMedalCount < 1;
    const Offering offering(IsOfferingBattle, offers);
    data->UnlockNodePending = data->MedalUnlockPending = false;
    MapManager::Instance()->NoteOpened(row);
    if (!offers) co_return;
    co_await Until([this] { return !OwningChapter || !OwningChapter->IsAnyNodePlaying(this); });
    // Who has opened the menu meanwhile, his bag or his post, wants something else now.
    const bool looks_on = !engine::Object::FindFirst<CascadingMenu>() && !engine::Object::FindFirst<engine::Popup>() &&
                          !MessageSystem::Instance()->MenuContent;
    const bool is_idle =
        StateManager::IsState<State::Map>() && !StateManager::IsChangingState() && !IsTutorialRunning();
    if (is_idle && looks_on) TryShowBattleSelect(true);
}

// ---- Its battle was won ----

Routine Node::TryPassNodeCoroutine(bool skipAllDialogue) {
    const std::shared_ptr<NodeMetaData> data = PersistentData;
    const NodeDataTableEntry& row = *data->NodeData;
    const PassRunning running(data);
    data->PassNodePending = data->ClearNodePending = false;
    const bool completed = BattlesDataTable::Instance()->IsSingleCompleteBattle(row.BattlePID);
    const bool cleared = data->CheckForCleared();
    // Who came to the battle without the map hears now what is said when the place opens.
    std::vector<std::string> words{row.PostPassedEventDialogueID};
    if (!MapManager::HasSeenOpen(row))
        words = {row.PreUnlockEventDialogueID, row.PostUnlockEventDialogueID, row.PostPassedEventDialogueID};
    std::erase(words, "");
    const PossibleDialogue talk(!words.empty() || !PassedEvents.empty());
    if (!cleared && !data->CheckForPassed()) co_return;
    if (MayTalk(skipAllDialogue) && !words.empty()) NavBarView::Instance()->MakeWayForTalk();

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
