#pragma once
// Shows how many stones of an element the player has. Pulses while the particles of its ParticleAttractor arrive.

#include "content/types/vocabulary.h"
#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/scene/fields.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ToolTipComponent;
class UserCurrencyData;

class ManastoneBar final : public ListenerHandlerComponent<IDataObserver<UserCurrencyData>> {
public:
    engine::Ref<engine::Text> Amount;

    void SetType(ElementType newType);  // an element that creatures have, or All
    void Refresh();

    void HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) override;
    void OnEnable() override { Refresh(); }

    DESCRIBE(ManastoneBar, base(engine::Component), fields(ManastoneType, Icon, Amount, Tooltip),
             optional(ManaStoneAnimator, ParticleAttractor), method(SetType))

private:
    void OnListenerAwake() override;
    void ParticleAtDestination(engine::Particle) { Pulse(true); }
    void AllParticleAtDestination() { Pulse(false); }
    void Pulse(bool on);

    ElementType ManastoneType = ElementType::Light;
    engine::Ref<engine::Image> Icon;
    engine::Ref<ToolTipComponent> Tooltip;
    engine::Ref<engine::Animator> ManaStoneAnimator;
    engine::Ref<engine::Particles> ParticleAttractor;  // the stones that fly into this bar
};

}  // namespace game
