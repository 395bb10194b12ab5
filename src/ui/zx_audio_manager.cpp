#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(ZXAudioManager)

}  // namespace game
