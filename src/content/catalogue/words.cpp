/*
 * Registers the three word tables that ProfanityTable reads.
 */
#include "content/catalogue/words.h"

namespace game {

REGISTER(ContentProfanityData, ContentAdditionalProfanityData, ContentWhitelistProfanityData)

}  // namespace game
