#pragma once
// Somebody stands on a screen, alive, until he is told to go: who waits at the end of a sheet, and the guests of
// events.
//
//   stage->Show(GuestStage::Make(species));
//   stage->Clear();

#include <memory>

#include "data/monsters/monster_data.h"
#include "engine/core/object.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class RarityStars;

class GuestStage final : public engine::Component {
public:
    // As he comes: on level 1, so much stronger in health and attack. Null for a species that isn't there.
    static std::shared_ptr<MonsterData> Make(unsigned species, float boost = 0);

    engine::Async<void> Show(std::shared_ptr<const MonsterData> who);  // in place of whoever stands there
    void Clear();

    DESCRIBE(GuestStage, base(Component), fields(size))

private:
    float size = 280;  // of the guest's longer side

    engine::Ref<engine::Object> place_, model_;
};

// What a screen says about who is expected there.
struct GuestPlate {
    engine::Ref<engine::Text> name;
    engine::Ref<engine::Image> element;
    engine::Ref<RarityStars> rarity;
    engine::Ref<GuestStage> stage;
};
engine::Async<void> Introduce(std::shared_ptr<MonsterData> guest, GuestPlate plate);  // until he stands there

// Everything about him, as if he were the player's. He counts as seen.
void ShowGuestInfo(std::shared_ptr<MonsterData> guest);

}  // namespace game
