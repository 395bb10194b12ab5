#include "rewards/key_counter.h"

#include "content/global.h"
#include "core/text/string_util.h"
#include "data/layer/data_layer.h"
#include "data/records/user_key_data.h"
#include "engine/base/not_built.h"
#include "ui/frame/tool_tip_manager.h"

namespace game {

REGISTER(KeyCounter)

void KeyCounter::Update() {
    const DataLayer* records = DataLayer::IsNull() ? nullptr : DataLayer::Instance();
    if (!records || !records->UserKeyData || !KeyCount) return;
    const std::pair<int, int> keys(records->UserKeyData->keys,
                                   Global::GConfig->KeyCapacity.GetValue(*records->UserGameData));
    if (keys != std::exchange(shown_, keys))
        KeyCount->SetContent(StringUtil::BuildStringFormat("{0}/{1}", keys.first, keys.second));
    if (RechargeTimer) NOT_BUILT("when the next key comes");
}

void KeyCounter::TapKeys() {
    ToolTipManager::Instance()->Show("TOOLTIP_KEYS", this);
}

}  // namespace game
