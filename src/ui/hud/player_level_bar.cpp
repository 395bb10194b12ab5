/*
 * Writes the level and the fill of the bar from the player's data, once on waking and again when a
 * property that they depend on changes. The tool tip reads the same data afresh at each tap.
 */
#include "ui/hud/player_level_bar.h"

#include "content/localisation/localise.h"
#include "content/localisation/localise_count.h"
#include "data/layer/data_layer.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(PlayerLevelBar)

void PlayerLevelBar::OnListenerAwake() {
    UpdateLevel();
}

void PlayerLevelBar::UpdateLevel() {
    const UserData* player = DataLayer::Instance()->UserGameData.get();
    if (!player) return;
    if (Amount) Amount->SetContent(std::to_string(int(player->lvl)));
    // A requirement of zero or less counts as full, which also keeps the division below from
    // dividing by zero. With 45 of 180 points, the bar is filled to 0.25.
    const bool is_full = player->IsMaxPlayerLevel() || player->rxp <= 0;
    if (FillBar) FillBar->SetFillAmount(is_full ? 1 : float(player->xp) / float(player->rxp));
}

void PlayerLevelBar::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    if (e.Property == "xp" || e.Property == "rxp" || e.Property == "lvl") UpdateLevel();
}

void PlayerLevelBar::ShowLevelToolTip() {
    const UserData& player = *DataLayer::Instance()->UserGameData;
    const std::string text = LocaliseOr(player.IsMaxPlayerLevel() ? "TOOLTIP_LEVEL_MAX" : "TOOLTIP_LEVEL_NO_STAMINA");
    // An empty text opens no tool tip.
    if (text.empty()) return;
    ToolTipManager::Instance()->Show(StringUtil::BuildStringFormat(text, WriteCount(player.xp), WriteCount(player.rxp)),
                                     this, {}, false);
}

}  // namespace game
