#pragma once
// Texts in records that the player reads later, perhaps in another language: the id of a text, and the values for its
// {0}, {1} ..., which can be ids, too. Values that aren't ids stay as they are.
//
//   entry->Message = "LOC_FACTION_SEASON_REWARD_OLD_SEASON_WON<larkspur_name<LOC_MONTH_MAY<2027";
//   label->SetContent(LocaliseStored(entry->Message));

#include <string>

namespace game {

std::string LocaliseStored(const std::string& text);

}  // namespace game
