/*
 * Separates what a slot looks like from where its parts are. A config groups the objects for the
 * three looks, and a screen can replace the default config by its name. The base class picks the
 * config and enables or disables objects, while derived classes fill in the protected hooks for
 * placing, showing and state changes. Token events and screen changes reach the class through its
 * handlers, and a change of the slot's own state goes through SwitchState.
 */
#pragma once
// The look of a slot for tokens: locked, empty or filled, with overrides for single screens. While the player carries a
// token that fits, the slot shows its socket. Derived classes place the parts.

#include "core/base/listeners.h"
#include "engine/ui/image.h"
#include "monsters/tokens/token.h"
#include "navigation/state_handlers.h"

namespace game {

class SlotLayout : public ListenerHandlerComponent<IStateHandler<State::All>> {
public:
    // Count is not a look, and no config has objects for it.
    enum class LayoutState { Locked, Unpopulated, Populated, Count };

    // The objects that show the slot in one LayoutState.
    struct SlotLayoutConfigObjects {
        engine::Ref<engine::Object> RootTransform;
        engine::Vec3 LocalOffset;
        // This is the normal image, which is off while the socket is shown.
        engine::Ref<engine::Image> SlotLayoutRenderer;
        // The collider follows the look alone and stays as it is when the socket view comes or
        // goes.
        engine::Ref<engine::RectTransform> SlotLayoutCollider;
        engine::Ref<engine::Image> TokenSocketRenderer;  // shown while the player carries a token that fits
        // While this is false, DefaultContentRenderer stays off even if it is set.
        // ShowSocketContent does the same for SocketContentRenderer.
        bool ShowDefaultContent = false;
        engine::Ref<engine::Image> DefaultContentRenderer;
        bool ShowSocketContent = false;
        engine::Ref<engine::Image> SocketContentRenderer;
        // This is working state and therefore not among the described fields. It points to
        // SlotLayoutRenderer or to TokenSocketRenderer, whichever the look shows at present.
        engine::Ref<engine::Image> CurrentRenderer;
        DESCRIBE(SlotLayout::SlotLayoutConfigObjects,
                 fields(RootTransform, LocalOffset, SlotLayoutRenderer, SlotLayoutCollider, TokenSocketRenderer,
                        ShowDefaultContent, DefaultContentRenderer, ShowSocketContent, SocketContentRenderer))
    };
    struct SlotLayoutConfig {
        engine::Ref<engine::Object> RootTransform;
        engine::Vec3 RootPositionOffset;
        SlotLayoutConfigObjects LockedConfig, UnpopulatedConfig, PopulatedConfig;
        SlotLayoutConfigObjects* Of(LayoutState state);  // null for Count
        DESCRIBE(SlotLayout::SlotLayoutConfig,
                 fields(RootTransform, RootPositionOffset, LockedConfig, UnpopulatedConfig, PopulatedConfig))
    };
    struct SlotLayoutConfigOverride {
        // This is compared with the name of the navigation state, and of two entries with the same
        // name the first is used.
        std::string StateName;
        std::shared_ptr<SlotLayoutConfig> OverrideConfig;
        DESCRIBE(SlotLayout::SlotLayoutConfigOverride, fields(StateName, OverrideConfig))
    };

    engine::Ref<engine::Object> RenderablesRoot;
    // It starts as an empty config and not as null, because it is the last resort when a screen
    // has no config of its own, and SwitchState uses the result without a check.
    std::shared_ptr<SlotLayoutConfig> DefaultConfig = std::make_shared<SlotLayoutConfig>();
    std::vector<SlotLayoutConfigOverride> LayoutConfigOverrides;
    int SlotID = 0;
    // Without a slot no token is accepted, so the token events leave the view alone.
    engine::Ref<ITokenSlot> TokenSlot;
    // SwitchState needs the old CurrentState to reset the look that it leaves, so the value should
    // change through that method.
    LayoutState PreviousState = LayoutState::Locked, CurrentState = LayoutState::Locked;
    // Null until a config has been picked, by Initialise or by a switch.
    std::shared_ptr<SlotLayoutConfig> CurrentConfig;
    bool HasOpenContextMenu = false;

    void Initialise();
    void Finalise() { FinaliseInternal(); }
    void EnableSlot(bool enabled);
    void ShowLayout(bool show);

    // Without forceConfig the config of the current screen is used. A forced one is not
    // remembered, so the next plain call goes back to the screen's own.
    void SwitchState(LayoutState state, std::shared_ptr<SlotLayoutConfig> forceConfig = nullptr);
    void ForceConfig(std::shared_ptr<SlotLayoutConfig> config);
    // Returns the config even if it was in use already, or null if there is none and the look was
    // left as it is.
    std::shared_ptr<SlotLayoutConfig> ForceOverride(std::string_view stateName);
    std::shared_ptr<SlotLayoutConfig> GetConfigForCurrentState() const;
    // This overload works on the look in use and does nothing if there is no config yet or the
    // state is Count.
    void EnableTokenSocketView(bool enable);
    void EnableTokenSocketView(SlotLayoutConfigObjects& objects, bool enable);
    static void ResetConfigObjects(SlotLayoutConfigObjects& objects);
    static void EnableConfigObjects(SlotLayoutConfigObjects& objects, bool enable);
    void SetInitialRendererSettings(SlotLayoutConfigObjects& objects);

    void HandleTokenGenerated(const TokenEventBroadcaster::TokenEventArgs& e);
    void HandleTokenDeposited(const TokenEventBroadcaster::TokenEventArgs& e);
    void HandleScreenTransitionBegin() { HideEmptySlotOptions(); }

    void OnEnterState(State::All, State::Type previousState) override;
    void OnExitState(State::All, State::Type nextState) override;

    DESCRIBE(SlotLayout, base(engine::Component),
             fields(RenderablesRoot, DefaultConfig, LayoutConfigOverrides, SlotID, TokenSlot))

protected:
    virtual void FinaliseInternal() = 0;
    virtual void ShowLayoutInternal(bool show) = 0;
    // Initialise calls this for each config, so the default config and the overrides all pass
    // through it.
    virtual void SetConfigRootTransforms(SlotLayoutConfig& config) = 0;
    virtual void SetConfigObjectTransforms(SlotLayoutConfigObjects& config) = 0;
    virtual void SetInitialRendererSettingsInternal(SlotLayoutConfigObjects& objects) = 0;
    // The config is null if the screen has none. The pointer is not handed over for keeping.
    virtual void HandleStateEnter(State::Type state, SlotLayoutConfig* config) = 0;
    virtual void HandleStateExit(State::Type state, SlotLayoutConfig* config) = 0;
    virtual void ShowEmptySlotOptions() {}
    // The base class calls this at each change of the socket view and when a screen transition
    // begins, so an override must cope with options that are not open.
    virtual void HideEmptySlotOptions() {}

private:
    std::shared_ptr<SlotLayoutConfig> ConfigFor(std::string_view stateName) const;
    // Only the type is tested here. Whether the slot is enabled matters later, when the token is
    // dropped.
    bool Accepts(const ITokenBase* token) const { return TokenSlot && token && TokenSlot->CheckType(*token); }
};

}  // namespace game
