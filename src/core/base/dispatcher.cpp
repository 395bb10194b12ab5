#include "core/base/dispatcher.h"

namespace game {

uint32_t Dispatcher::NextNumber() {
    static uint32_t next = 0;
    return next++;
}

}  // namespace game
