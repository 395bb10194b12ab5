#pragma once
// A notice that is shown while nothing can be saved. It says why, and in which folder. The player can fix that and try
// again, or close the game.

#include "engine/platform/files.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class UnsavedNotice final : public engine::Component {
public:
    void Update() override;

    void TryAgain();
    void CloseGame();

    DESCRIBE(UnsavedNotice, base(engine::Component), fields(Notice, Reason), method(TryAgain, CloseGame))

private:
    void Tell();

    engine::Ref<engine::Object> Notice;
    engine::Ref<engine::Text> Reason;
    engine::FileProblem told_ = engine::FileProblem::None;
    double next_try_ = 0;  // in real time
};

}  // namespace game
