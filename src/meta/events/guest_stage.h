#pragma once
// Shows an animated creature on a screen: the guest of an event, or the reward for the last day of a login calendar.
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
    // Returns a guest of level 1. A `boost` of 0.1 adds 10% to health and attack. Null if the species doesn't exist.
    static std::shared_ptr<MonsterData> Make(unsigned species, float boost = 0);

    engine::Async<void> Show(std::shared_ptr<const MonsterData> monster);  // replaces the current creature
    void Clear();

    DESCRIBE(GuestStage, base(Component), fields(size))

private:
    float size = 280;  // length of the creature's longer side

    engine::Ref<engine::Object> place_, model_;
};

// The parts of a screen that introduce a guest. Each of them may be null.
struct GuestPlate {
    engine::Ref<engine::Text> name;
    engine::Ref<engine::Image> element;
    engine::Ref<RarityStars> rarity;
    engine::Ref<GuestStage> stage;
};
engine::Async<void> Introduce(std::shared_ptr<MonsterData> guest, GuestPlate plate);  // ends when the model is loaded

// Shows all details of a guest, as for the player's own creatures. The species then counts as seen.
void ShowGuestInfo(std::shared_ptr<MonsterData> guest);

}  // namespace game
