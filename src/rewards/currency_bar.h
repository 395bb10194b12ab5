#pragma once
// A counter for coins, gems, or tickets of one kind. It can pulse while new ones fly to it.

#include "content/catalogue/row_number.h"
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

class CurrencyBar final : public ListenerHandlerComponent<IDataObserver<UserCurrencyData>> {
public:
    void UpdateCurrency();

    void HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) override;

    DESCRIBE(CurrencyBar, base(engine::Component), fields(Type, SubCurrencyID, Amount),
             optional(CurrencyIcon, CurrencyAnimator, ParticleAttractor, ToolTipComponent))

private:
    void OnListenerAwake() override;
    void ParticleAtDestination(engine::Particle) { Pulse(true); }
    void AllParticleAtDestination() { Pulse(false); }
    void Pulse(bool on);

    std::string Type;         // name of a ZXObjectType: "SoftCurrency"
    RowNumber SubCurrencyID;  // the kind, for types with several kinds
    engine::Ref<engine::Text> Amount;
    engine::Ref<engine::Image> CurrencyIcon;
    engine::Ref<engine::Animator> CurrencyAnimator;
    engine::Ref<engine::Particles> ParticleAttractor;  // the pictures that fly to this counter
    engine::Ref<game::ToolTipComponent> ToolTipComponent;

    int CurrencyType = 0;
    // For types with several kinds: the property that UserCurrencyData reports when their amounts change.
    std::string SubCurrencyType;
};

}  // namespace game
