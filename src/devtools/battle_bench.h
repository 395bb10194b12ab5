#pragma once
// For developers: any battle, with any team, on any board. ./play --scene battle

#include <array>
#include <optional>

#include "devtools/standalone_battle.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class BattleBench final : public engine::Component {
public:
    void Change(int row, int by);
    void Fight();

private:
    enum Row { Battle, Difficulty, Board, Level, First, Second, Third, Seed, kRows };

    void OnStart() override;
    void Update() override;
    engine::Routine Load();
    engine::Routine Close();
    int Count(Row row) const;  // number of choices in this row
    void Show();

    engine::Ref<engine::Object> menu;
    std::vector<engine::Ref<engine::Object>> rows;
    engine::Ref<engine::Text> outcome;

    std::array<int, kRows> chosen_ = {1, 0, 0, 5, 0, 1, 2, 1};
    std::optional<StandaloneBattle> battle_;
    engine::TaskHandle closing_;

    DESCRIBE(BattleBench, base(Component), fields(menu, rows, outcome), method(Fight))
};

}  // namespace game
