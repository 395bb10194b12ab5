#pragma once
// On a row of tabs, or a shelf: "EvenTexts": "Label" says where each of them has its words. They are all of one size:
// as small as the longest have to be.

#include "engine/ui/ui_component.h"

namespace engine {

class EvenTexts final : public UiComponent {
public:
    void AfterLayout() override;

private:
    std::string path_;

    DESCRIBE(EvenTexts, base(UiComponent), stored(path_, "path"))
};

}  // namespace engine
