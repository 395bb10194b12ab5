/*
 * Decides which images and which collider of a slot are enabled. Each config has one set of
 * objects for each look, and CurrentConfig and CurrentState together name the set in use.
 * SwitchState changes the look, ForceConfig changes the config when the screen changes, and the
 * token events swap the normal image for the socket. CurrentRenderer in each set remembers which
 * of those two images counts as the visible one. Initialise prepares all configs and subscribes to
 * the events.
 */
#include "monsters/tokens/slot_layout.h"

#include <algorithm>

#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"

namespace game {

namespace {

using Objects = SlotLayout::SlotLayoutConfigObjects;
using LayoutState = SlotLayout::LayoutState;
// Count is left out because Of returns null for it. The loops over this array can therefore use
// the result of Of without a check.
constexpr LayoutState kLooks[] = {LayoutState::Locked, LayoutState::Populated, LayoutState::Unpopulated};

// Parts of a config are optional, and those that are not set are passed over.
template <class T>
void Enable(const engine::Ref<T>& component, bool enable) {
    if (component) component->SetEnabled(enable);
}

}  // namespace

Objects* SlotLayout::SlotLayoutConfig::Of(LayoutState state) {
    switch (state) {
        case LayoutState::Locked:
            return &LockedConfig;
        case LayoutState::Unpopulated:
            return &UnpopulatedConfig;
        case LayoutState::Populated:
            return &PopulatedConfig;
        default:
            return nullptr;
    }
}

void SlotLayout::Initialise() {
    CurrentConfig = GetConfigForCurrentState();
    // All configs are prepared here, not only the current one, so a later change of screen finds
    // its objects placed and CurrentRenderer set. Overrides without a config are skipped.
    std::vector<std::shared_ptr<SlotLayoutConfig>> configs{DefaultConfig};
    for (const SlotLayoutConfigOverride& other : LayoutConfigOverrides) configs.push_back(other.OverrideConfig);
    for (const auto& config : configs) {
        if (!config) continue;
        SetConfigRootTransforms(*config);
        for (const LayoutState look : kLooks) SetInitialRendererSettings(*config->Of(look));
    }
    TokenEventBroadcaster::Instance()->TokenGeneratedEvent.Add(this, &SlotLayout::HandleTokenGenerated);
    TokenEventBroadcaster::Instance()->TokenDepositedEvent.Add(this, &SlotLayout::HandleTokenDeposited);
    if (!ScreenTransition::IsNull())
        ScreenTransition::Instance()->ScreenIntroBeginEvent.Add(this, &SlotLayout::HandleScreenTransitionBegin);
}

void SlotLayout::EnableSlot(bool enabled) {
    if (TokenSlot) TokenSlot->Enabled = enabled;
}

void SlotLayout::ShowLayout(bool show) {
    if (RenderablesRoot) RenderablesRoot->SetActive(show);
    ShowLayoutInternal(show);
}

void SlotLayout::SetInitialRendererSettings(Objects& objects) {
    if (objects.SlotLayoutRenderer) objects.CurrentRenderer = objects.SlotLayoutRenderer;
    SetInitialRendererSettingsInternal(objects);
}

// ---- Looks ----

std::shared_ptr<SlotLayout::SlotLayoutConfig> SlotLayout::ConfigFor(std::string_view stateName) const {
    const auto found = std::ranges::find(LayoutConfigOverrides, stateName, &SlotLayoutConfigOverride::StateName);
    // The first override with a matching name wins. The result is null if that override has no
    // config, and the callers treat this differently: GetConfigForCurrentState falls back to the
    // default, while ForceOverride keeps what is shown.
    return found == LayoutConfigOverrides.end() ? DefaultConfig : found->OverrideConfig;
}

std::shared_ptr<SlotLayout::SlotLayoutConfig> SlotLayout::GetConfigForCurrentState() const {
    const auto config = ConfigFor(StateManager::CurrentState().Name());
    return config ? config : DefaultConfig;
}

void SlotLayout::ResetConfigObjects(Objects& objects) {
    for (const auto& image : {objects.SlotLayoutRenderer, objects.TokenSocketRenderer, objects.SocketContentRenderer,
                              objects.DefaultContentRenderer, objects.CurrentRenderer})
        Enable(image, false);
    Enable(objects.SlotLayoutCollider, false);
    // The socket view may have moved CurrentRenderer to the socket image, so it is set back to the
    // normal one for the next time this look is shown.
    objects.CurrentRenderer = objects.SlotLayoutRenderer;
}

void SlotLayout::EnableConfigObjects(Objects& objects, bool enable) {
    Enable(objects.CurrentRenderer, enable);
    Enable(objects.DefaultContentRenderer, enable && objects.ShowDefaultContent);
    Enable(objects.SlotLayoutCollider, enable);
}

// The old look is reset before the new one is enabled. Going from Locked to Populated switches off
// all images of LockedConfig, then enables only the objects of PopulatedConfig. For Count nothing
// is enabled, but CurrentState still takes that value.
void SlotLayout::SwitchState(LayoutState state, std::shared_ptr<SlotLayoutConfig> forceConfig) {
    CurrentConfig = forceConfig ? std::move(forceConfig) : GetConfigForCurrentState();
    if (Objects* before = CurrentConfig->Of(CurrentState)) ResetConfigObjects(*before);
    if (CurrentConfig->Of(state))
        for (const LayoutState look : kLooks) EnableConfigObjects(*CurrentConfig->Of(look), look == state);
    CurrentState = state;
    // The steps above show the normal image, so while a token is carried the socket view has to be
    // applied again.
    if (SelectedToken::Selected) EnableTokenSocketView(true);
}

void SlotLayout::EnableTokenSocketView(bool enable) {
    if (Objects* objects = CurrentConfig ? CurrentConfig->Of(CurrentState) : nullptr)
        EnableTokenSocketView(*objects, enable);
}

// The normal image and the socket exclude each other, and so do their two contents.
// CurrentRenderer follows the visible image, because EnableConfigObjects acts on it alone. The
// collider is not touched.
void SlotLayout::EnableTokenSocketView(Objects& objects, bool enable) {
    HideEmptySlotOptions();
    Enable(objects.TokenSocketRenderer, enable);
    Enable(objects.SlotLayoutRenderer, !enable);
    Enable(objects.SocketContentRenderer, enable && objects.ShowSocketContent);
    Enable(objects.DefaultContentRenderer, !enable && objects.ShowDefaultContent);
    objects.CurrentRenderer = enable ? objects.TokenSocketRenderer : objects.SlotLayoutRenderer;
}

// Nothing is redrawn if the config stays the same. Otherwise all looks of the old config are
// switched off here, since SwitchState works only on the new one.
void SlotLayout::ForceConfig(std::shared_ptr<SlotLayoutConfig> config) {
    if (config == CurrentConfig) return;
    if (CurrentConfig)
        for (const LayoutState look : kLooks) EnableConfigObjects(*CurrentConfig->Of(look), false);
    SwitchState(CurrentState, std::move(config));
}

std::shared_ptr<SlotLayout::SlotLayoutConfig> SlotLayout::ForceOverride(std::string_view stateName) {
    const auto config = ConfigFor(stateName);
    if (config) ForceConfig(config);
    return config;
}

// ---- Tokens and screens ----

void SlotLayout::HandleTokenGenerated(const TokenEventBroadcaster::TokenEventArgs& e) {
    if (Accepts(e.Token)) EnableTokenSocketView(true);
}
void SlotLayout::HandleTokenDeposited(const TokenEventBroadcaster::TokenEventArgs& e) {
    if (Accepts(e.Token)) EnableTokenSocketView(false);
}

void SlotLayout::OnEnterState(State::All, State::Type) {
    const State::Type now = StateManager::CurrentState();
    // The temporary shared pointer lives until the call returns, so the raw pointer is valid
    // during HandleStateEnter. It is null if there is no config for this screen.
    HandleStateEnter(now, ForceOverride(now.Name()).get());
}
void SlotLayout::OnExitState(State::All, State::Type nextState) {
    // The config of the next screen is applied already on the way out. If the look has not been
    // changed by the time that screen is entered, ForceConfig finds the same config and returns at
    // once.
    HandleStateExit(nextState, ForceOverride(nextState.Name()).get());
}

}  // namespace game
