#include "notify/message_system.h"

#include "rewards/stash_content.h"

namespace game {

SYSTEM(MessageSystem)

void MessageSystem::Show() {
    if (!LostProperty) return;
    LostProperty->Open();
    if (auto* stash = LostProperty->GetObject()->GetInChildren<StashContent>()) stash->Start(stash->PopulateItems());
}

}  // namespace game
