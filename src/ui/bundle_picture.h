#pragma once
// A picture that comes from a bundle, and goes back there. The image is hidden until then, and belongs to whoever has
// this.
//
//   picture_.Show("gachaitems/lantern", "gachaitems", Background);      what is in a bundle is named after it
//   picture_.Return();                                                  the screen closes

#include "engine/core/task.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"

namespace game {

class BundlePicture {
public:
    engine::Async<void> Show(std::string name, std::string bundle, engine::Ref<engine::Image> on);
    void Return();  // also when it is still on its way

private:
    std::string bundle_;  // empty: nothing has come
    engine::Ref<engine::Image> on_;
    int asked_ = 0;  // changes whenever another one is wanted, or none
};

}  // namespace game
