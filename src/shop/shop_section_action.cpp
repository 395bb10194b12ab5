// "<shopsection=Keys>" in a dialogue: scrolls the market to this section.

#include "shop/shop_content.h"
#include "shop/shop_user_interface.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

class ShopSectionAction final : public StatementActionBase {
public:
    ShopSectionAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Section(ActionUtilities::ActionStringToEnum(tag, ShopSection::None)) {}

    engine::Routine PerformAction() override {
        // ContentComponent is null before the market's content is loaded and after it is unloaded;
        // the action then does nothing. In both cases the routine ends without waiting, so the
        // dialogue isn't held up.
        if (ShopContent* content = ShopUserInterface::Instance()->ContentComponent) content->GoToSection(Section);
        co_return;
    }

    const ShopSection Section;
};

STATEMENT_ACTIONS(ShopSectionAction)

}  // namespace game
