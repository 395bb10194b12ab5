#pragma once
// Shows creatures one at a time: those that the hatcheries advertise, or some that can hatch in one of them. The player
// turns the pages with arrows, or they turn by themselves. Only models on pages near the current one are loaded.
//
//   carousel->Build(pages);
//   carousel->Next();

#include "content/bundles/asset_streamer.h"
#include "content/types/vocabulary.h"
#include "engine/anim/animator.h"
#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/scroll/scroll_index_dots.h"

namespace game {

class ContentMonsterData;

// A page with a creature. Its animation reports when the next page may enter.
class GachaMonsterPreviewContainer final : public engine::Component {
public:
    const ContentMonsterData* MonsterData = nullptr;
    MonsterGrade Grade{};
    double AutoScrollTime = 0;   // seconds until the next page; 0: until the player turns it
    unsigned ContentDataID = 0;  // the advertisement's PID
    engine::Ref<engine::Object> LoadedMonster;
    std::shared_ptr<AssetStreamingRequest> StreamingRequest;

    void Fill(const std::string& words);
    void LoadMonster();  // as soon as the page is active; no-op if the model is loaded or loading
    void UnloadMonster();
    void Play(const char* state);

    std::function<void()> OnBGOut, OnBGIn, OnStartNext, OnDotUpdate, OnFinished;
    // ---- Called by its animation ----
    void BGOut() { Call(OnBGOut); }
    void DotUpdate() { Call(OnDotUpdate); }
    void StartNext() { Call(OnStartNext); }
    void BGIn() { Call(OnBGIn); }
    void Finished() { Call(OnFinished); }

    void OnEnable() override;
    void OnDestroy() override { UnloadMonster(); }

    DESCRIBE(GachaMonsterPreviewContainer, base(engine::Component),
             fields(AnimatorComponent, MonsterRoot, LoadingSpinner, Element, Name, Rarity, ElementToolTip,
                    RarityToolTip, Class, Category, AdditionalText, ClassToolTip, CategoryToolTip),
             method(BGOut, DotUpdate, StartNext, BGIn, Finished))

private:
    static void Call(const std::function<void()>& callback) {
        if (const auto call = callback) call();
    }
    engine::Routine Load();

    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<engine::Object> MonsterRoot, LoadingSpinner, Rarity;
    engine::Ref<engine::Image> Element, Class, Category;
    engine::Ref<engine::Text> Name, AdditionalText;
    engine::Ref<ToolTipComponent> ElementToolTip, ClassToolTip, CategoryToolTip, RarityToolTip;
    engine::TaskHandle loading_;
    bool is_near_ = false;
};

// The background for creatures of one element.
class GachaMonsterPreviewBackgroundContainer final : public engine::Component {
public:
    ElementType Element{};
    void Play(const char* state);

    DESCRIBE(GachaMonsterPreviewBackgroundContainer, base(engine::Component), fields(Element, AnimatorComponent))

private:
    engine::Ref<engine::Animator> AnimatorComponent;
};

class GachaCarousel final : public engine::Component {
public:
    struct Page {
        const ContentMonsterData* Monster = nullptr;
        MonsterGrade Grade{};
        std::string Words = {};
        double Seconds = 0;  // until the next page; 0: until the player turns it
        unsigned ContentID = 0;
    };
    engine::Ref<AssetStreamer> MonsterStreamer;  // set by the screen

    void Build(const std::vector<Page>& pages);
    void Clear();

    void Rest();  // ends any animation, shows the current page, and restarts its time
    void StopTurning() { TimerManager::ClearTimer(AutoScrollHandle); }
    void Next() { Turn(index_ + 1, true); }
    void Previous() { Turn(index_ - 1, false); }
    void TurnTo(int index) { Turn(index, index > index_); }
    engine::Event<> Turned;                         // the current page has changed, or is shown again
    GachaMonsterPreviewContainer* Current() const;  // null if there are no pages
    int Index() const { return index_; }

    void OnEnable() override;
    void OnDestroy() override { Clear(); }

    DESCRIBE(GachaCarousel, base(engine::Component),
             fields(PageRoot, PageTemplate, ScrollDotListRoot, ScrollDotTemplate, BackgroundContainersList),
             method(Next, Previous))

private:
    engine::Routine RestWhenSeen();
    void Turn(int index, bool up);
    void Wire(GachaMonsterPreviewContainer& page);
    void ShowDots() const;
    void StartTurning();
    bool ElementChanges() const;
    GachaMonsterPreviewBackgroundContainer* BackgroundOf(int index) const;

    engine::Ref<engine::Object> PageRoot, ScrollDotListRoot;
    engine::Ref<GachaMonsterPreviewContainer> PageTemplate;
    engine::Ref<ScrollIndexDot> ScrollDotTemplate;
    std::vector<engine::Ref<GachaMonsterPreviewBackgroundContainer>> BackgroundContainersList;

    std::vector<engine::Ref<GachaMonsterPreviewContainer>> pages_;
    std::vector<engine::Ref<ScrollIndexDot>> dots_;
    int index_ = 0, previous_ = 0;
    bool moving_up_ = false;
    bool may_turn_ = false;  // false while a page is being turned
    TimerManager::TimerHandle AutoScrollHandle;
};

}  // namespace game
