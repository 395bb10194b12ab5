#pragma once
// A creature that the player has won, as part of a longer scripted scene. If they never had one of its species, it
// hatches from an egg, and the scene pauses until the player goes on. Otherwise only its picture is shown.
//
//   co_await egg->Initialise(record);
//   egg->ActivatedEvent.Add(this, ...);      // then the scene pauses, until DeactivateEggReveal()

#include <array>
#include <memory>

#include "engine/anim/animator.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "monsters/hatch/sequence_director.h"

namespace game {

class CombatSoundData;
class ContentMonsterData;
class MonsterInitData;

class EggReward final : public engine::Component {
public:
    engine::Event<> ActivatedEvent, DeactivatedEvent;
    int RarityLevel = 0;  // selects the animation, EggReveal0 to EggReveal5
    engine::Ref<SequenceDirector> OwningDirector;
    const ContentMonsterData* MonsterData = nullptr;
    engine::Ref<engine::Object> MonsterObject;  // the model; only loaded for a species that is new to the player

    engine::Routine Initialise(std::shared_ptr<MonsterInitData> initData);

    // ---- The reveal ----
    void BeginClip(SequenceDirector& director, double end);
    void ActivateEggReveal();
    void DeactivateEggReveal();
    void PlayRevealAnim();
    void CheckJump();  // once the timeline is past the reveal, shows its final state
    void ForceEnd();

    void OnDestroy() override;

    DESCRIBE(EggReward, base(Component),
             fields(RarityLevel, AnimatorComponent, MonsterRoot, NewRevealRoot, NewRevealAnimRoot, NewEggHolder,
                    NewRevealMonsterImage, NewRevealEggImage, ExisitingRevealRoot, ExisitingRevealMonsterImage,
                    ExisitingRevealEggImage))

private:
    friend class EggRewardAnimRoot;
    engine::Ref<engine::Animator> AnimatorComponent;  // with the states EggReveal0 to EggReveal5
    engine::Ref<engine::Object> MonsterRoot, NewRevealRoot, NewRevealAnimRoot, NewEggHolder, ExisitingRevealRoot;
    engine::Ref<engine::Image> NewRevealMonsterImage, NewRevealEggImage, ExisitingRevealMonsterImage,
        ExisitingRevealEggImage;
    engine::Ref<CombatSoundData> MonsterSoundData;
    double clip_end_ = 0;
};

// A component on the same object as the animator of the reveal. The animator's clips call PlaySFX.
class EggRewardAnimRoot final : public engine::Component {
public:
    engine::Ref<EggReward> Parent;
    void PlaySFX();

    DESCRIBE(EggRewardAnimRoot, base(Component), fields(Parent), method(PlaySFX))
};

// ---- The tracks of the scene ----

class EggRewardTrackBase : public SequenceTrack {
public:
    engine::Ref<EggReward> Reward;

    DESCRIBE(EggRewardTrackBase, base(SequenceTrack), fields(Reward))

protected:
    bool TriggerOnce() { return !std::exchange(has_acted_, true); }  // true only for the first call

private:
    bool has_acted_ = false;
};

class EggRewardActivationTrack final : public EggRewardTrackBase {
public:
    void Process(SequenceDirector& director, bool is_active) override;
    DESCRIBE(EggRewardActivationTrack, base(EggRewardTrackBase))

private:
    bool has_begun_ = false;
};

class EggRewardTrack final : public EggRewardTrackBase {
public:
    void Process(SequenceDirector& director, bool is_active) override;
    DESCRIBE(EggRewardTrack, base(EggRewardTrackBase))
};

class EggRewardDeactivationTrack final : public EggRewardTrackBase {
public:
    void Process(SequenceDirector& director, bool is_active) override;
    DESCRIBE(EggRewardDeactivationTrack, base(EggRewardTrackBase))
};

}  // namespace game
