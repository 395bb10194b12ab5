/*
 * Builds a set of creature pages and turns through them with animations, looping at both ends.
 * Build creates the pages, their dots and their streaming requests; Rest then puts them into a
 * still state and starts the timer. Turn plays only the exit animation and moves index_ at once;
 * events of that animation bring in the new page, and the entry animation's last event allows the
 * next turn. Until then may_turn_ is false and previous_ names the page that is leaving.
 */
#include "rewards/gacha/gacha_carousel.h"

#include <cstdlib>

#include "content/catalogue/monsters.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(GachaMonsterPreviewContainer, GachaMonsterPreviewBackgroundContainer, GachaCarousel)

namespace {

// The exit states must raise StartNext and the entry states Finished: without the first the new
// page doesn't enter, and without the second the automatic turning doesn't start again.
const engine::Expects<GachaMonsterPreviewContainer> kPageCalls{{"exit_left", {"BGOut", "DotUpdate", "StartNext"}},
                                                               {"exit_right", {"BGOut", "DotUpdate", "StartNext"}},
                                                               {"enter_left", {"BGIn", "Finished"}},
                                                               {"enter_right", {"BGIn", "Finished"}}};

template <class Value>
void Explain(const engine::Ref<ToolTipComponent>& tip, const char* prefix, Value value) {
    // The enumerator's name forms the end of the key, so one spelled Fire would give
    // TOOLTIP_ELEMENT_FIRE. Renaming an enumerator changes the key.
    if (tip) tip->MessageKey = prefix + engine::ToUpper(engine::EnumName(value));
}

}  // namespace

// ---- A page ----

void GachaMonsterPreviewContainer::Fill(const std::string& words) {
    const ContentMonsterData& monster = *MonsterData;
    MonsterFactory& factory = *MonsterFactory::Instance();
    if (Name) Name->SetContent(monster.InterfaceName);
    if (AdditionalText) AdditionalText->SetContent(words);
    if (Element) Element->SetSprite(factory.GetMonsterElementIcon(monster.Element));
    if (Class) Class->SetSprite(factory.GetMonsterClassIcon(monster.Class));
    if (Category) Category->SetSprite(factory.GetMonsterCategoryIcon(monster.Category, true));
    // Children count from 0 and the rarity's own number is included, so a rarity with value 2
    // shows children 0, 1 and 2.
    if (Rarity)
        for (size_t i = 0; i < Rarity->Children().size(); ++i)
            Rarity->Children()[i]->SetActive(int(i) <= int(monster.Rarity));
    Explain(ElementToolTip, "TOOLTIP_ELEMENT_", monster.Element);
    if (ClassToolTip) ClassToolTip->MessageKey = "CLASS_" + engine::ToUpper(engine::EnumName(monster.Class)) + "_INFO";
    Explain(CategoryToolTip, "TOOLTIP_TYPE_", monster.Category);
    Explain(RarityToolTip, "TOOLTIP_RARITY_", monster.Rarity);
}

// Records that the page is near even if it can't start loading yet, so OnEnable can repeat the
// call once the page is active.
void GachaMonsterPreviewContainer::LoadMonster() {
    is_near_ = true;
    if (!LoadedMonster && !loading_ && IsActiveAndEnabled()) loading_ = Start(Load());
}

void GachaMonsterPreviewContainer::OnEnable() {
    if (is_near_) LoadMonster();
}

engine::Routine GachaMonsterPreviewContainer::Load() {
    if (LoadingSpinner) LoadingSpinner->SetActive(true);
    const engine::Ref<engine::Object> model = co_await MonsterFactory::LoadMonsterModelForUIContentDataAsync(
        MonsterData, MonsterRoot, {.scaleFactor = 280, .dynamicScale = true, .monsterGrade = Grade});
    LoadedMonster = model;
    if (LoadingSpinner) LoadingSpinner->SetActive(false);
}

// The routine is stopped before the model is taken, so a load in progress can't fill LoadedMonster
// afterwards. The exchange empties the field, so a second call, such as the one from OnDestroy,
// finds nothing to unload. The factory may already be gone by then.
void GachaMonsterPreviewContainer::UnloadMonster() {
    is_near_ = false;
    loading_.Stop();
    const engine::Ref<engine::Object> model = std::exchange(LoadedMonster, nullptr);
    if (model && !MonsterFactory::IsNull()) MonsterFactory::Instance()->UnloadMonsterModel(model.Get(), true);
}

void GachaMonsterPreviewContainer::Play(const char* state) {
    engine::Play(AnimatorComponent, state, this);
}

void GachaMonsterPreviewBackgroundContainer::Play(const char* state) {
    if (AnimatorComponent) AnimatorComponent->Play(state);
}

// ---- The carousel ----

void GachaCarousel::Build(const std::vector<Page>& pages) {
    Clear();
    for (const Page& each : pages) {
        // Skipped pages take no number: if the second of three has no creature, the third gets
        // index 1, and pages and dots still match.
        if (!each.Monster) continue;
        const int index = int(pages_.size());
        GachaMonsterPreviewContainer* page = engine::Copy(PageTemplate, PageRoot.Get());
        page->GetObject()->SetActive(true);
        page->MonsterData = each.Monster;
        page->Grade = each.Grade;
        page->AutoScrollTime = each.Seconds;
        page->ContentDataID = each.ContentID;
        page->Fill(each.Words);
        Wire(*page);
        pages_.push_back(page);
        dots_.push_back(engine::Copy(ScrollDotTemplate, ScrollDotListRoot.Get()));
        // Without a streamer, a page loads its model only when Rest or Turn makes it the current
        // one.
        if (!MonsterStreamer) continue;
        // The streamer decides which pages are near the current one. It loads nothing itself, because not every
        // creature has an asset of its own; the page loads its model.
        const engine::Ref<GachaMonsterPreviewContainer> kept = page;
        StreamedAsset request{.Index = index};
        request.RequestCompletedEvent = [kept](const AssetStreamEventArgs&) {
            if (kept) kept->LoadMonster();
        };
        request.StreamedObjectDeletedEvent = [kept](const AssetStreamEventArgs&) {
            if (kept) kept->UnloadMonster();
        };
        page->StreamingRequest = MonsterStreamer->AddStreamingRequest(std::move(request));
    }
    index_ = previous_ = 0;
    // No page is shown yet: Rest must follow to play the idle state and bring up the right
    // background.
    for (const auto& background : BackgroundContainersList) background->Play("gacha_bg_hidden");
    if (MonsterStreamer) {
        MonsterStreamer->StartingIndex = 0;
        MonsterStreamer->WindowSize = Global::CConfig->GachaAssetStreamerSize();
        MonsterStreamer->Start(MonsterStreamer->Initialise(true));
    }
}

void GachaCarousel::Clear() {
    StopTurning();
    for (const auto& page : pages_) {
        if (!page) continue;
        if (page->StreamingRequest) page->StreamingRequest->DeleteRequest();
        page->GetObject()->Destroy();
    }
    for (const auto& dot : dots_)
        if (dot) dot->GetObject()->Destroy();
    pages_.clear();
    dots_.clear();
}

GachaMonsterPreviewContainer* GachaCarousel::Current() const {
    return pages_.empty() ? nullptr : pages_[size_t(index_)].Get();
}

GachaMonsterPreviewBackgroundContainer* GachaCarousel::BackgroundOf(int index) const {
    const ElementType element = pages_[size_t(index)]->MonsterData->Element;
    for (const auto& background : BackgroundContainersList)
        if (background->Element == element) return background.Get();
    return nullptr;
}

// Animators lose their state while they are inactive, so Rest() has to set it again.
void GachaCarousel::OnEnable() {
    Start(RestWhenSeen());
}

engine::Routine GachaCarousel::RestWhenSeen() {
    co_await engine::NextFrame();
    Rest();
}

// During a turn index_ already names the new page, so resting completes the turn instead of
// undoing it.
void GachaCarousel::Rest() {
    if (pages_.empty()) return;
    for (int i = 0; i < int(pages_.size()); ++i)
        pages_[size_t(i)]->Play(i == index_ ? "featured_rotation_idle" : "featured_rotation_init");
    ShowDots();
    for (const auto& background : BackgroundContainersList)
        background->Play(background == BackgroundOf(index_) ? "gacha_bg_idle" : "gacha_bg_hidden");
    Current()->LoadMonster();
    may_turn_ = true;
    StartTurning();
}

void GachaCarousel::ShowDots() const {
    for (int i = 0; i < int(dots_.size()); ++i) {
        dots_[size_t(i)]->ChangeStatus(i == index_);
        dots_[size_t(i)]->GetObject()->SetActive(dots_.size() > 1);
    }
    Turned.Raise();
}

void GachaCarousel::StartTurning() {
    StopTurning();
    if (pages_.size() > 1 && Current()->AutoScrollTime > 0)
        AutoScrollHandle = TimerManager::AddTimer(Current()->AutoScrollTime, 1, this, &GachaCarousel::Next);
}

// The index may lie one past either end, because Next and Previous don't wrap it. With 5 pages,
// Next on page 4 passes 5, which becomes (5 + 5) % 5 = 0, and Previous on page 0 passes -1, which
// becomes 4.
void GachaCarousel::Turn(int index, bool up) {
    const int count = int(pages_.size());
    if (count < 2 || index == index_) return;
    if (!may_turn_) Rest();  // a quick player needn't wait: this ends the previous turn at once
    may_turn_ = false;
    StopTurning();
    // The exit must be played before index_ moves, while Current still returns the old page.
    Current()->Play(up ? "exit_left" : "exit_right");
    moving_up_ = up;
    previous_ = index_;
    // The streamer moves one page at a time. The distance uses the unwrapped index, so going from
    // the last page to the first with Next is one step, and TurnTo from 1 to 4 is three.
    for (int steps = std::abs(index - index_); MonsterStreamer && steps > 0; --steps)
        up ? MonsterStreamer->MoveUpOrderedListLooped() : MonsterStreamer->MoveDownOrderedListLooped();
    index_ = (index + count) % count;
    Current()->LoadMonster();
    ToolTipManager::Instance()->CloseIfShowing();
}

bool GachaCarousel::ElementChanges() const {
    return pages_[size_t(index_)]->MonsterData->Element != pages_[size_t(previous_)]->MonsterData->Element;
}

// Connects a page to the events of its animation: the old page leaves, then the new one enters. If both creatures have
// the same element, the background stays.
void GachaCarousel::Wire(GachaMonsterPreviewContainer& page) {
    // These handlers read index_ and previous_ rather than the page that raised the event, so all
    // pages can be given the same ones.
    page.OnBGOut = [this] {
        if (auto* background = BackgroundOf(previous_); background && ElementChanges())
            background->Play("gacha_bg_fade_out");
    };
    page.OnDotUpdate = [this] { ShowDots(); };
    page.OnStartNext = [this] { Current()->Play(moving_up_ ? "enter_right" : "enter_left"); };
    page.OnBGIn = [this] {
        if (auto* background = BackgroundOf(index_); background && ElementChanges())
            background->Play("gacha_bg_fade_in");
    };
    page.OnFinished = [this] {
        may_turn_ = true;
        StartTurning();
    };
}

}  // namespace game
