#include "content/catalogue/gachas.h"

namespace game {

REGISTER(ContentGachaData)

}  // namespace game
