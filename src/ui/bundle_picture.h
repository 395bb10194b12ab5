#pragma once
// Shows a picture from an asset bundle until Return() releases it. The image is hidden until the picture has loaded.
// The image must not outlive the owner of the BundlePicture.
//
//   picture_.Show("gachaitems/lantern", "gachaitems", Background);      the name of a picture begins with its bundle
//   picture_.Return();                                                  when the screen closes

#include "engine/core/task.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"

namespace game {

class BundlePicture {
public:
    engine::Async<void> Show(std::string name, std::string bundle, engine::Ref<engine::Image> on);
    void Return();  // also cancels a picture that is still loading

private:
    std::string bundle_;  // empty if no picture is shown
    engine::Ref<engine::Image> on_;
    int calls_ = 0;  // calls of Show() and Return(); a picture that arrives after a later call is released
};

}  // namespace game
