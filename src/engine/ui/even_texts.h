#pragma once
// Gives the texts of all children, such as a row of tabs, the same size: the largest at which the longest of them fits,
// but at least two thirds of their style's size. "EvenTexts": "Label" is the path from each child to its text.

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
