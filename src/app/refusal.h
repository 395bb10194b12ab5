#pragma once
// Why the game doesn't start. Its own texts can't be read yet then, so these few stand in the program.

#include <string>

namespace app {

std::string InPlayersLanguage(std::string text);  // as far as its sentences are known here; the rest stays as it is

}  // namespace app
