#pragma once
// Messages for when the game can't start. At that time its text files can't be read, so these translations are part of
// the program.

#include <string>

namespace app {

std::string InPlayersLanguage(std::string text);  // translates the sentences that it knows; the rest stays English

}  // namespace app
