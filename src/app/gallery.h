#pragma once
// The gallery shows what screens are made of, and is an example of how to write a screen. Its objects and the
// connections between them are in assets/scenes/gallery.json.

#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/anim/skeleton.h"
#include "engine/scene/reference.h"
#include "engine/ui/long_list.h"
#include "engine/ui/text.h"

namespace app {

class Gallery final : public engine::Component {
public:
    void ShowPage(int number);
    void Attack();
    void Fetch();

private:
    void OnStart() override;
    void ShowRow(engine::Object& row, int index);
    void OnHit(engine::ClipEvent blow);
    void OnCoin(engine::Particle);
    engine::Routine Strike();
    engine::Routine Pay(int index);

    std::vector<engine::Ref<engine::Object>> pages;
    engine::Ref<engine::Skeleton> fox, dragon;
    engine::Ref<engine::Text> blow;
    engine::Ref<engine::LongList> list;
    engine::Ref<engine::Particles> coins;
    engine::Ref<engine::Animator> purse;
    engine::Ref<engine::Text> count;
    engine::Ref<engine::Object> purse_sign;

    engine::TaskHandle strike_;
    int coins_ = 0;

    DESCRIBE(Gallery, base(Component), fields(pages, fox, dragon, blow, list, coins, purse, purse_sign, count),
             method(ShowPage, Attack, Fetch))
};

}  // namespace app
