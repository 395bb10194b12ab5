/*
 * Builds the pages of the news and opens or closes its pop-up. LoadData() collects the valid
 * default panels, then applies the configuration, whose entries either change a default panel or
 * load a new one from a bundle; PopulatePanels() finally sorts the chosen panels into each area
 * and links them to its carousel. Panels missing locally are fetched from the server in the
 * background and trigger another PopulatePanels() when they arrive. Code that waits for an asset
 * compares loads_ before and after. ShowLandingButton decides whether a new version is announced.
 */
#include "frame/landing/landing_view.h"

#include <algorithm>

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/util/object_extensions.h"
#include "data/layer/data_layer.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "frame/nav_bar_view.h"
#include "navigation/state_manager.h"
#include "online/message_popup.h"

using engine::Object;
using engine::Routine;

namespace game {

SYSTEM(LandingView)
SYSTEM(ShowLandingButton)

// ---- Showing and hiding ----

void LandingView::ShowPopup() {
    // Raised before the pop-up is shown, so that panels can reset themselves first, for example to
    // the top of their text.
    OnShowLanding.Raise();
    if (PopupRoot) ShowMessage(PopupRoot->GetObject());
}

void LandingView::HidePopup() {
    OnHideLanding.Raise();
    if (PopupRoot) ShowMessage(PopupRoot->GetObject(), false);
}

// A tap on a notification of the device can change the screen while the news is open.
void LandingView::OnExitState(State::All, State::Type) {
    // The test keeps OnHideLanding from being raised on each change of screen while the news is
    // closed.
    if (PopupRoot && IsShown(PopupRoot->GetObject())) HidePopup();
}

namespace {

// Returns the index of an area, which may be given by name or by number.
std::optional<int> AreaOf(const std::string& name) {
    // "Left" and "1" both give 1. The range isn't checked here: "Count" gives 4, which LoadData()
    // rejects if there are four areas.
    if (const auto area = engine::ParseEnum<PanelAreas>(name)) return int(*area);
    return engine::ParseNumber<int>(name);
}

// False for an area without a carousel, so callers can use CarouselScrollController without
// testing it.
bool Holds(const LandingViewPanelRoot& root, const std::string& panel_id) {
    return root.CarouselScrollController &&
           std::ranges::any_of(root.Panels, [&](const auto& panel) { return panel && panel->PanelID == panel_id; });
}

}  // namespace

void LandingView::PauseCarouselTimer(const std::string& panelID) {
    for (LandingViewPanelRoot& root : PanelRoots)
        if (Holds(root, panelID)) root.CarouselScrollController->PauseTimer();
}

void LandingView::ResumeCarouselTimer(const std::string& panelID) {
    for (LandingViewPanelRoot& root : PanelRoots) {
        if (!Holds(root, panelID)) continue;
        // Reset before resuming, so that the time from before the pause doesn't count towards the
        // next turn.
        root.CarouselScrollController->ResetTimer();
        root.CarouselScrollController->ResumeTimer();
    }
}

// ---- Loading and unloading ----

Routine LandingView::PostLoadMajorStateData() {
    // Panels kept from the map or the hub are used again.
    if (!is_initialised_) co_await LoadData();
}

Routine LandingView::PostUnloadMajorStateData() {
    const State::Type next = StateManager::NextMajorState();
    if (is_initialised_ && next != State::Hub() && next != State::Map()) co_await UnloadData();
}

// Finds the panels that the template has switched on. ActiveInHierarchy() can't tell, because the news is still hidden.
void LandingView::FindDefaultPanels(LandingViewPanelRoot& root) {
    const Object* content = root.ScrollRect->Content()->GetObject();
    for (LandingViewPanel* panel : content->GetAllInChildren<LandingViewPanel>(true)) {
        // Climbs from the panel towards the content and stops at the first object that is switched
        // off. A panel that is on, inside a group that is off, stops at the group and isn't a
        // default panel. The content's own state doesn't matter.
        const Object* object = panel->GetObject();
        while (object != content && object->ActiveSelf()) object = object->Parent();
        if (object == content) root.DefaultPanels.emplace_back(panel);
    }
}

void LandingView::HidePanel(const LandingViewPanelRoot& root, LandingViewPanel& panel) {
    panel.GetObject()->SetActive(false);
    // Moved out of the content, where it would still count as a child when PopulatePanels() orders
    // the pages.
    if (root.DisabledDefaultPanelStorage)
        panel.GetObject()->SetParent(root.DisabledDefaultPanelStorage->GetObject(), engine::Keep::Local);
}

Routine LandingView::LoadData() {
    ++loads_;
    InstantiatedPanels.clear();
    for (LandingViewPanelRoot& root : PanelRoots) {
        if (!root.ScrollRect || !root.ScrollRect->Content()) continue;
        // Searched only while the list is empty. HidePanel() below switches these panels off, so a
        // second search would no longer find them.
        if (root.DefaultPanels.empty()) FindDefaultPanels(root);
        for (const engine::Ref<LandingViewPanel>& panel : root.DefaultPanels) {
            if (!panel) continue;
            panel->Initialise();
            // Valid panels are hidden too; PopulatePanels() brings back those in root.Panels.
            // Invalid ones remain in DefaultPanels, where an "Add" command can find them.
            HidePanel(root, *panel);
            if (panel->AvaliabiltyRange.IsAvaliable() && panel->IsValidPanel()) root.Panels.push_back(panel);
        }
    }
    // A copy, because the loop waits for assets, and the configuration could be replaced in the
    // meantime.
    const engine::OrderedMap<std::string, LandingPanelGroup> groups = Global::CConfig->LandingPanels;
    for (const auto& [name, group] : groups) {
        const std::optional<int> area = AreaOf(name);
        if (!area || *area < 0 || size_t(*area) >= PanelRoots.size()) continue;
        if (CarouselScrollRect* carousel = PanelRoots[size_t(*area)].CarouselScrollController) {
            // In the configuration, 0 means that the carousel keeps the value it has.
            if (group.CarouselInterval != 0) carousel->Interval = group.CarouselInterval;
            if (group.SpeedThreshold != 0) carousel->SpeedThreshold = group.SpeedThreshold;
            if (group.LerpDuration != 0) carousel->LerpDuration = group.LerpDuration;
            if (group.ScrollTolerance != 0) carousel->ScrollTolerance = group.ScrollTolerance;
        }
        // Awaited one by one, so panels found locally are added in the order of the configuration.
        for (const LandingPanelCfg& entry : group.Panels) co_await LoadPanels(entry, *area);
    }
    PopulatePanels();
    is_initialised_ = true;
}

Routine LandingView::UnloadData() {
    ++loads_;
    for (LandingViewPanelRoot& root : PanelRoots) {
        // Default panels outlive the unloading, so their carousel listeners have to be taken off
        // here.
        for (const engine::Ref<LandingViewPanel>& panel : root.Panels)
            if (panel && root.CarouselScrollController)
                root.CarouselScrollController->OnChildIndexChanged.RemoveAll(panel.Get());
        root.Panels.clear();
    }
    // Holds only the copies made by AddPanel(). The default panels belong to the template and are
    // kept for the next load.
    for (const InstantiatedPanel& panel : std::exchange(InstantiatedPanels, {})) {
        if (panel.object) panel.object->Destroy();
        if (!panel.asset.empty()) DataLoader::ReturnAsset(panel.asset, true, true, false);
    }
    is_initialised_ = false;
    co_return;
}

// ---- Panels from the configuration ----

Routine LandingView::LoadPanels(LandingPanelCfg panelData, int index) {
    if (!panelData.AvaliabiltyRange.IsAvaliable()) co_return;
    // An entry with a target is a command for a default panel and loads no asset of its own. The
    // entries nested in it are handled either way.
    if (!panelData.TargetPanel.empty()) {
        ApplyCommand(PanelRoots[size_t(index)], panelData);
        for (const LandingPanelCfg& more : panelData.AdditionalPanels) co_await LoadPanels(more, index);
        co_return;
    }
    const std::string name = panelData.Prefab;
    if (name.empty()) co_return;
    const int load = loads_;
    const engine::Ref<Object> original =
        co_await DataLoader::LoadAsync<Object>(name, name, AssetBundleLoadType::ForceLocal);
    // Started without waiting, so that a slow server doesn't hold up LoadData().
    if (!original)
        Start(LoadFromServer(panelData, index));
    else if (load == loads_)
        AddPanel(original, panelData, index);
    else
        DataLoader::ReturnAsset(name, true, true, false);
}

Routine LandingView::LoadFromServer(LandingPanelCfg panelData, int index) {
    const int load = loads_;
    const engine::Ref<Object> original =
        co_await DataLoader::LoadAsync<Object>(panelData.Prefab, panelData.Prefab, AssetBundleLoadType::ForceRemote);
    if (!original) co_return;
    if (load != loads_) {
        DataLoader::ReturnAsset(panelData.Prefab, true, true, false);
        co_return;
    }
    AddPanel(original, panelData, index);
    // The pages may have been built long before this panel arrived, so they are arranged again.
    PopulatePanels();
}

void LandingView::ApplyCommand(LandingViewPanelRoot& root, const LandingPanelCfg& panelData) {
    const auto is_meant = [&](const auto& panel) { return panel && panel->PanelID == panelData.TargetPanel; };
    const auto found = std::ranges::find_if(root.DefaultPanels, is_meant);
    // Only default panels of the same area can be targeted. An unknown target changes nothing.
    if (panelData.TargetPanel == "Container" || found == root.DefaultPanels.end()) return;
    LandingViewPanel& panel = **found;
    // Applied whatever the command is, so an entry can also just move a panel that is already
    // shown.
    panel.Priority = panelData.Priority;
    // An empty range leaves the panel's own period in place.
    if (!panelData.AvaliabiltyRange.IsEmpty()) panel.AvaliabiltyRange = panelData.AvaliabiltyRange;
    const auto shown = std::ranges::find(root.Panels, *found);
    // Testing for presence keeps a panel from being listed twice, which would give it two pages.
    if (panelData.Command == "Add" && shown == root.Panels.end()) {
        root.Panels.push_back(*found);
    } else if (panelData.Command == "Remove" && shown != root.Panels.end()) {
        // The panel reference stays valid, because it was reached through DefaultPanels and not
        // through the list that is changed here.
        root.Panels.erase(shown);
        HidePanel(root, panel);
    }
}

void LandingView::AddPanel(engine::Ref<Object> original, const LandingPanelCfg& panelData, int index) {
    const auto* panel = original->Get<LandingViewPanel>();
    // Checked on the original, before a copy is made. The asset is returned here because
    // UnloadData() only knows those in InstantiatedPanels.
    if (!panel || !panel->IsValidPanel()) return DataLoader::ReturnAsset(panelData.Prefab, true, true, false);
    LandingViewPanelRoot& root = PanelRoots[size_t(index)];
    // Kept out of the content until PopulatePanels() gives it its place.
    Object* parent = root.DisabledDefaultPanelStorage ? root.DisabledDefaultPanelStorage->GetObject() : GetObject();
    Object* copy = engine::Copy(original, parent);
    if (!copy) return;
    ExtensionMethods::LocaliseAllTexts(copy);
    auto* added = copy->Get<LandingViewPanel>();
    added->Initialise();
    added->Priority = panelData.Priority;
    // Pairs the copy with its asset, so that UnloadData() can destroy the one and return the
    // other.
    InstantiatedPanels.push_back({copy, panelData.Prefab});
    root.Panels.emplace_back(added);
    for (const LandingPanelCfg& more : panelData.AdditionalPanels) Start(LoadPanels(more, index));
}

// ---- The pages ----

void LandingView::PopulatePanels() {
    for (LandingViewPanelRoot& root : PanelRoots) {
        if (!root.ScrollRect || !root.ScrollRect->Content()) continue;
        // This can run again while pages are showing, so the default panels are cleared away first
        // and the chosen ones are put back below.
        for (const engine::Ref<LandingViewPanel>& panel : root.DefaultPanels)
            if (panel && panel->GetObject()->ActiveSelf()) HidePanel(root, *panel);
        // Has to come before sorting, which dereferences each panel.
        std::erase_if(root.Panels, [](const auto& panel) { return !panel; });
        // Lower priorities come first, and equal ones keep the order in which they were added:
        // A=2, B=0, C=2 becomes B, A, C.
        std::ranges::stable_sort(root.Panels, {}, [](const auto& panel) { return panel->Priority; });

        // A single panel can't be scrolled and its carousel isn't started.
        const bool has_several = root.Panels.size() > 1;
        root.ScrollRect->SetEnabled(has_several);
        Object* content = root.ScrollRect->Content()->GetObject();
        CarouselScrollRect* carousel = root.CarouselScrollController;
        for (size_t i = 0; i < root.Panels.size(); ++i) {
            LandingViewPanel& panel = *root.Panels[i];
            panel.GetObject()->SetParent(content, engine::Keep::Local);
            // Puts the panel behind the children already there. As this runs in sorted order, the
            // pages follow the order of ScrollIndex.
            panel.GetObject()->SetSiblingIndex(int(content->Children().size()));
            panel.GetObject()->SetActive(true);
            panel.ScrollIndex = int(i);
            if (!carousel) continue;
            // Removed before it is added, so that a repeated run doesn't make a panel hear of each
            // page change twice.
            carousel->OnChildIndexChanged.RemoveAll(&panel);
            carousel->OnChildIndexChanged.Add(&panel, &LandingViewPanel::OnIndexChange);
        }
        if (root.ScrollDotController) root.ScrollDotController->OnChildrenChanged(int(root.Panels.size()), false);
        if (has_several && carousel) carousel->StartCarousel();
    }
}

// ---- Opening after an update ----

bool ShowLandingButton::IsAnyAnnouncement() {
    constexpr const char* kPreviousLoadedVersion = "PreviousLoadedVersion";
    const std::string& version = engine::Device().app_version;
    const bool is_beginner = DataLayer::Instance()->UserGameData->ccb < Global::CConfig->LastTutorialNodeID;
    const bool is_new = engine::Preferences::GetText(kPreviousLoadedVersion) != version;
    const bool opens = !is_beginner && is_new && !NavBarView::IsNull();
    // Beginners have the version stored without an announcement, so finishing the tutorial doesn't
    // bring up news for it. If only the navigation bar is missing, nothing is stored and a later
    // call can still announce it.
    if (is_beginner || opens) engine::Preferences::SetText(kPreviousLoadedVersion, version);
    return opens;
}

void ShowLandingButton::ShowAnnouncement() {
    // Needs the navigation bar, whose presence IsAnyAnnouncement() checks before it returns true.
    NavBarView::Instance()->ShowInfoPopup();
}

}  // namespace game
