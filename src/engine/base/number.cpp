/*
 * Logs the warning here, so number.h needn't include the log.
 */
#include "engine/base/number.h"

#include "engine/base/log.h"

namespace engine {

void LogNotFinite() {
    LogWarning("A number that is not finite was converted to an integer: 0");
}

}  // namespace engine
