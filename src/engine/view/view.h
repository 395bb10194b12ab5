#pragma once
// Draws everything: what each camera sees, in the order of the cameras, and then what lies on the screen itself. But
// what lies there with the layer "Default" and an order below 0 is drawn first, behind everything else.
//
//   painter->Begin();
//   View::Draw(*painter);
//   painter->End();

#include "engine/draw/painter.h"
#include "engine/ui/camera.h"

namespace engine::View {

void Draw(Painter& painter);  // centred; the painter's background remains around it

// Returns a picture of the current screen in its own size, or only of what one camera sees. Needs no window.
Bitmap Picture(const Camera* camera = nullptr);

}  // namespace engine::View
