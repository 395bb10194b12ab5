/*
 * Holds only the SYSTEM entries for the two news singletons.
 */
#include "ui/landing_view.h"

namespace game {

SYSTEM(LandingView)
SYSTEM(ShowLandingButton)

}  // namespace game
