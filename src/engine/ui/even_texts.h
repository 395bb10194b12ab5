#pragma once
// Shrinks the texts of all children, such as a row of tabs, by the same factor, until the longest of them fits: down to
// two thirds of their style's size. Leaves out texts without a named style. In a file, "EvenTexts": "Label" sets the
// path from each child to its text.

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
