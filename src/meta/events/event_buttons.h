#pragma once
// The icons on the map and in the town that open the screens of seasonal and challenge events, with the time that is
// left. The content can name the asset of an icon.

#include "content/types/ig_notification_type.h"
#include "content/types/states.h"
#include "core/base/listeners.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"

namespace game {

class AssetPlace;
class ContentDataObject;

// Base class of both icons. An icon's asset doesn't contain this component: it is added once the asset is loaded.
class EventNavIcon : public engine::Component {
public:
    unsigned CurrentEvent = 0;  // PID of the event that the icon was made for

    void Setup();
    void UpdateTimerText();
    void OnIconPressed();
    void CleanUp() { TimerManager::ClearTimer(timerHandle); }

protected:
    virtual const ContentDataObject* CurrentData() const = 0;
    virtual unsigned Guest() const = 0;  // species of the current guest
    virtual State::Type Screen() const = 0;

private:
    engine::Ref<engine::Text> TimerText;
    TimerManager::TimerHandle timerHandle;

    DESCRIBE(EventNavIcon, base(Component))
};

class SeasonalEventNavIcon final : public EventNavIcon {
    const ContentDataObject* CurrentData() const override;
    unsigned Guest() const override;
    State::Type Screen() const override { return State::SeasonalEvent(); }
    DESCRIBE(SeasonalEventNavIcon, base(EventNavIcon))
};
class ChallengeEventNavIcon final : public EventNavIcon {
    const ContentDataObject* CurrentData() const override;
    unsigned Guest() const override;
    State::Type Screen() const override { return State::ChallengeEvent(); }
    DESCRIBE(ChallengeEventNavIcon, base(EventNavIcon))
};

// The place where an event's icon appears on the map and in the town.
template <class T, class Icon>
class EventButtonController : public ListenerHandlerSingleton<T, IStateHandler<State::Map>, IStateHandler<State::Hub>> {
public:
    engine::Ref<Icon> NavIcon;
    engine::Ref<AssetPlace> IconRoot;

    void Refresh();
    void Cleanup();

    void OnEnterState(State::Map, State::Type previousState) override { Refresh(); }
    void OnEnterState(State::Hub, State::Type previousState) override { Refresh(); }
    void OnExitState(State::Map, State::Type nextState) override { Cleanup(); }
    void OnExitState(State::Hub, State::Type nextState) override { Cleanup(); }

private:
    static engine::Async<void> LoadIcon(engine::Ref<T> self, std::string name, unsigned event);
};

class SeasonalEventButtonController final
    : public EventButtonController<SeasonalEventButtonController, SeasonalEventNavIcon> {
public:
    static bool IsReady();
    static const ContentDataObject* Event(std::string& icon);
    DESCRIBE(SeasonalEventButtonController, base(engine::Component), fields(IconRoot))
};
class ChallengeEventButtonController final
    : public EventButtonController<ChallengeEventButtonController, ChallengeEventNavIcon> {
public:
    static bool IsReady();
    static const ContentDataObject* Event(std::string& icon);
    DESCRIBE(ChallengeEventButtonController, base(engine::Component), fields(IconRoot))
};

}  // namespace game
