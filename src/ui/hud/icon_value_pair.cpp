/*
 * Registers the components and formats floats, so that 0.5 shows as "0.5" and 12345678 as
 * "1.234568E+07".
 */
#include "ui/hud/icon_value_pair.h"

#include <cstdio>

namespace game {

REGISTER(IntIconValuePair)
REGISTER(UIntIconValuePair)
REGISTER(FloatIconValuePair)

template <>
std::string IconValuePair<float>::TextOf(float value) {
    char digits[32];
    std::snprintf(digits, sizeof(digits), "%.7G", double(value));
    return digits;
}

}  // namespace game
