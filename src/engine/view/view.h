#pragma once
// The picture of everything: what each camera sees, in the order of the cameras, then what lies on the screen itself. A
// canvas of the screen whose order is below 0 lies behind all of that.
//
//   painter->Begin();
//   View::Draw(*painter);
//   painter->End();

#include "engine/draw/painter.h"
#include "engine/ui/camera.h"

namespace engine::View {

void Draw(Painter& painter);  // upright in the middle, with the ground of the painter around it

// The screen as it is now, in its own size; or only what one camera sees. Works without a window.
Bitmap Picture(const Camera* camera = nullptr);

}  // namespace engine::View
