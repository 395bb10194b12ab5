#pragma once
// The player's creatures on one screen, by element; one that is tapped tells more.

#include "engine/ui/long_list.h"
#include "engine/ui/popup.h"
#include "monsters/monster_data.h"

namespace game {

class CreatureList final : public engine::Component {
public:
    void OnEnable() override { ShowElement(0); }
    void ShowElement(int tab);  // the first one shows all

private:
    void ShowDetails(const MonsterData& creature);
    void OnStart() override;

    engine::Ref<engine::LongList> list;
    engine::Ref<engine::Popup> details;
    engine::Ref<engine::Object> nobody;
    std::vector<std::shared_ptr<MonsterData>> shown_;

    DESCRIBE(CreatureList, base(Component), fields(list, details, nobody), method(ShowElement))
};

}  // namespace game
