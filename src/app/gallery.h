#pragma once
// The gallery: one screen with everything that screens are made of, and an example of how one is written. Its objects
// and what they are wired to are in assets/scenes/gallery.json.

#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/anim/skeleton.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace app {

class Gallery final : public engine::Component {
public:
    void Attack();
    void OpenPopup();
    void ClosePopup();

private:
    void OnStart() override;
    void AddRow(int number);
    void OnHit(engine::ClipEvent blow);
    void OnCoin(engine::Particle);
    engine::Routine Strike();
    engine::Routine Pay(engine::Ref<engine::Object> row);
    engine::Routine Close();

    engine::Ref<engine::Skeleton> fox, dragon;
    engine::Ref<engine::Text> blow;
    engine::Ref<engine::Object> row, rows;
    engine::Ref<engine::Particles> coins;
    engine::Ref<engine::Animator> purse;
    engine::Ref<engine::Text> count;
    engine::Ref<engine::Object> popup;

    engine::TaskHandle strike_;
    int coins_ = 0;

    DESCRIBE(Gallery, base(Component), fields(fox, dragon, blow, row, rows, coins, purse, count, popup),
             method(Attack, OpenPopup, ClosePopup))
};

}  // namespace app
