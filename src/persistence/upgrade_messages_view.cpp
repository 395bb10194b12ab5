/*
 * Only registers the view; its behaviour is inline in the header.
 */
#include "persistence/upgrade_messages_view.h"

namespace game {

SYSTEM(UpgradeMessagesView)

}  // namespace game
