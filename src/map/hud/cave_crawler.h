#pragma once
// A signpost where a path leaves the chapter. When it is tapped, it offers to take the player to the neighbouring
// chapter, if they have reached that already.

#include "engine/ui/gesture.h"

namespace game {

class CaveCrawler final : public engine::Component {
public:
    int TargetNode = -1;              // PID of the node that the signpost leads to; -1: none
    bool TravelToNextChapter = true;  // only decides the text of the question

    void TravelToNode(const engine::Gesture& gesture);
    void ConfirmTravel();

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(CaveCrawler, base(engine::Component), fields(TargetNode, TravelToNextChapter), method(ConfirmTravel))

private:
    std::unique_ptr<engine::TapGesture> tap_;
};

}  // namespace game
