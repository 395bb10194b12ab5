#include "battle/results/defeat_screen.h"

#include "content/global.h"
#include "core/text/object_extensions.h"
#include "engine/base/not_built.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(DefeatScreen)
REGISTER(SurrenderScreen)

void DefeatScreen::Initialise(const std::string&, const std::string&, const BattleTableEntry&) {
    if (Populated) return;
    NOT_BUILT("what a lost battle could have given");
    if (ReviveAmount) ReviveAmount->SetContent(engine::ToText(Global::GConfig->ReviveCost));
    ExtensionMethods::LocaliseAllTexts(this);
    Populated = true;
}

}  // namespace game
