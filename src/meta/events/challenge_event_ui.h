#pragma once
// The screen of a challenge event. Its challenges open one after the other, each on its day, with tasks and a reward. A
// player who completes them all can summon the guest. After the end of the event, the player can pay for the
// incomplete challenges, or send the guest away.

#include "data/messages/events.h"
#include "data/records/user_challenge_event_data.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/popup.h"
#include "engine/ui/slider.h"
#include "meta/events/challenge_event_system.h"
#include "meta/events/guest_screen.h"

namespace game {

class AssetPlace;
class GuestStage;
class Presents;

// A task, with its progress and a button that leads to where it can be done.
class ChallengeTaskUI final : public engine::Component {
public:
    using Task = ChallengeEventSystem::Task;
    const Task* task = nullptr;

    void Show(const Task& shown, bool isRunning);
    void DisableButton();
    void GoToTask();
    void Awake() override;

    DESCRIBE(ChallengeTaskUI, base(Component), fields(Title, Progeress, Bar, Completed, Button))

private:
    engine::Ref<engine::Text> Title, Progeress;
    engine::Ref<engine::Slider> Bar;
    engine::Ref<engine::Object> Completed;
    engine::Ref<engine::Button> Button;
};

// The card of a challenge in the list.
class ChallengeEventUIGridItem final : public engine::Component {
public:
    using Challenge = ChallengeEventSystem::Challenge;

    engine::Event<const Challenge*, engine::Component*> OnIconPressed;  // a tap while there is no reward to claim
    const Challenge* challenge = nullptr;
    bool ReadyToClaim = false;

    void Setup(const Challenge& shown, int number, bool nextToUnlock);
    void Refresh(const Challenge& shown, int number, bool nextToUnlock);
    void ShowTime();  // shows how long until the challenge opens, if it hasn't yet
    void OnPressed();
    void Awake() override;

    DESCRIBE(ChallengeEventUIGridItem, base(Component), fields(Animator, Number, Name, Note, Gift, Tasks, Fetch, Room),
             method(OnPressed))

private:
    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Text> Number, Name, Note;
    engine::Ref<Presents> Gift;
    std::vector<engine::Ref<ChallengeTaskUI>> Tasks;
    engine::Ref<engine::Button> Fetch;
    engine::Ref<engine::LayoutElement> Room;  // sets the height of the card, which depends on its tasks
};

class ChallengeEventUIGrid final : public engine::Component {
public:
    std::vector<engine::Ref<ChallengeEventUIGridItem>> Items;
    engine::Ref<engine::Object> BundleContainer;
    DESCRIBE(ChallengeEventUIGrid, base(Component), fields(Items), optional(BundleContainer))
};

// The pop-up with the details of a challenge.
class ChallengeUI final : public engine::Component {
public:
    engine::Ref<AssetPlace> HeaderContainer;
    engine::Ref<Presents> RewardContainer;
    engine::Ref<engine::Object> ChallengeContainer, MissionTemplate;
    engine::Ref<engine::Text> Title;
    DESCRIBE(ChallengeUI, base(Component),
             fields(HeaderContainer, RewardContainer, ChallengeContainer, MissionTemplate, Title))
};

// The pop-up that offers a last chance to summon the guest after the end of its event.
class ChallengeEventLastChanceUI final : public engine::Component {
public:
    engine::Ref<GuestStage> MonsterRoot;
    engine::Ref<Presents> RewardContainer;
    engine::Ref<engine::Object> MissoutButtonRoot, Price, Free;  // the button shows Price or Free
    engine::Ref<engine::Text> SummonCost, Description;
    DESCRIBE(ChallengeEventLastChanceUI, base(Component),
             fields(MonsterRoot, RewardContainer, MissoutButtonRoot, Price, Free, SummonCost, Description))
};

class ChallengeEventUI final : public GuestScreen, public IDataObserver<UserChallengeEventData> {
public:
    using Challenge = ChallengeEventSystem::Challenge;

    void Show();
    void Hide();
    void RefreshGrid();
    void HandleClaim(const MClaimChallengeEventChallenge::SMsg& reply);
    // The latest progress may arrive from the server only after the screen has opened.
    void HandlePropertyChange(const PropertyChangedEventArgs<UserChallengeEventData>& e) override;
    const Challenge* NextSubChallenge() const;  // the first one that isn't open yet; null if all are

    void ShowChallenge(const Challenge* challenge, engine::Component* tooltipTarget);
    void HideChallenge();
    void ShowLastChance();
    void HideLastChance();

    // ---- Buttons ----
    void OnSummonPressed();
    void OnLastChancePressed();
    void OnMissOutPressed();
    void Back();
    void CloseChallengeEventUI();

    DESCRIBE(ChallengeEventUI, base(GuestScreen),
             fields(Title, Description, Words, NextChallenge, TimeRemaining, TimeRemainingRoot, GridRoot, challengeUI,
                    SummonBtn, LastChanceBtn, LastChanceCost, LastChancePrice, LastChanceCostDiscounted, LastChanceUI,
                    Waiting),
             method(OnSummonPressed, OnLastChancePressed, OnMissOutPressed, Back, ShowLastChance, HideChallenge,
                    HideLastChance, CloseChallengeEventUI))

private:
    void OnListenerAwake() override;
    static const ContentChallengeEventData* CurrentChallengeData();
    std::shared_ptr<MonsterData> Guest() const override;
    bool HasLoaded() const override { return LoadedGrid && GuestScreen::HasLoaded(); }
    engine::Async<void> LoadGrid(std::string name);
    void ForTiles(const std::function<void(ChallengeEventUIGridItem&, const Challenge&, int, bool)>& step) const;
    void UpdateButtons();
    void UpdateTimerText();
    void Summon(bool from_last_chance);
    bool is_leaving_ = false;  // Back() has opened the last chance; closing it leaves the screen

    Ref<engine::Text> Title, Description, Words, NextChallenge, TimeRemaining, LastChanceCost, LastChanceCostDiscounted;
    Ref<AssetPlace> GridRoot;
    Ref<ChallengeEventUIGrid> ChallengeGrid;
    Ref<engine::Object> TimeRemainingRoot, SummonBtn, LastChanceBtn, LastChancePrice, Waiting;
    Ref<ChallengeUI> challengeUI;
    Ref<ChallengeEventLastChanceUI> LastChanceUI;
    bool LoadedGrid = false;
    const Challenge* PreviousChallenge = nullptr;  // what NextSubChallenge() returned at the last update
};

}  // namespace game
