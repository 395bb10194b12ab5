#pragma once
// Base class of the screens of seasonal and challenge events. It shows the guest in front of the event's background, or
// says that there is no guest.

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "navigation/state_components.h"
#include "online/clock/timer_manager.h"

namespace game {

class AssetPlace;
class GuestStage;
class MonsterData;
class RarityStars;

class GuestScreen : public StateContentComponent<> {
public:
    void ShowMonsterInfo();

    DESCRIBE(GuestScreen, base(engine::Component), base(StateCameras),
             fields(MonsterName, MonsterElementIcon, MonsterRarityIcon, finalRewardMonster, BackgroundRoot,
                    stateChanger, Content, Nobody),
             optional(LoadingSpinner), method(ShowMonsterInfo))

protected:
    template <class T>
    using Ref = engine::Ref<T>;

    virtual std::shared_ptr<MonsterData> Guest() const = 0;  // with its current strength; null if there is none
    virtual void OnBackground(engine::Object& background) {}
    virtual bool HasLoaded() const { return LoadedMonster && LoadedBackground; }

    void Appear(const std::string& background);
    void Disappear();
    void UpdateSpinner();

    Ref<engine::Text> MonsterName;
    Ref<engine::Image> MonsterElementIcon;
    Ref<RarityStars> MonsterRarityIcon;
    Ref<GuestStage> finalRewardMonster;
    Ref<AssetPlace> BackgroundRoot;
    Ref<engine::Object> LoadingSpinner, Content, Nobody;  // Nobody: shown instead of Content if there is no guest
    Ref<StateChanger> stateChanger;
    TimerManager::TimerHandle timerHandle;

private:
    engine::Async<void> LoadMonster();
    engine::Async<void> LoadBackground(std::string name);

    bool LoadedMonster = false, LoadedBackground = false;
};

}  // namespace game
