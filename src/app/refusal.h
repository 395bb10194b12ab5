#pragma once
// Messages for when the game can't start. Its text files may not be loaded by then, so these translations are part of
// the program.

#include <string>

namespace app {

std::string InPlayersLanguage(std::string text);  // translates the sentences that it knows; the rest stays English

}  // namespace app
