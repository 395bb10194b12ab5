#pragma once
// Somebody in the land who takes the player to another chapter, if he is asked: at the end of one, or at its begin.

#include "engine/ui/gesture.h"

namespace game {

class CaveCrawler final : public engine::Component {
public:
    int TargetNode = -1;              // to which it goes; -1: nowhere
    bool TravelToNextChapter = true;  // what the question says

    void TravelToNode(const engine::Gesture& gesture);
    void ConfirmTravel();

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(CaveCrawler, base(engine::Component), fields(TargetNode, TravelToNextChapter), method(ConfirmTravel))

private:
    std::unique_ptr<engine::TapGesture> tap_;
};

}  // namespace game
