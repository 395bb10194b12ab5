// The table of parts: shows working examples of components that no screen of the game uses at present. Its pages are in
// assets/templates/devtools/parts/; what they need besides the parts is in page_helpers.cpp.
// ./play --scene parts

#include "data/layer/data_layer.h"
#include "devtools/test_player.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

class PartsTable final : public engine::Component {
public:
    std::vector<std::string> Pages;  // names of their templates
    engine::Ref<engine::Object> Table, Place;

    void ShowPage(int number);  // creates the page when it is shown for the first time

    void OnStart() override { Start(Open()); }

    DESCRIBE(PartsTable, base(Component), fields(Pages, Table, Place), method(ShowPage))

private:
    engine::Routine Open();

    std::vector<engine::Ref<engine::Object>> opened_;
};

REGISTER(PartsTable)

// Many parts show something about a player, so the game runs below the table, with made-up records.
engine::Routine PartsTable::Open() {
    if (!DataLayer::UserDataInitialised) co_await TestPlayer::Experienced().StartGame();
    Table->SetActive(true);
}

void PartsTable::ShowPage(int number) {
    if (number < 0 || size_t(number) >= Pages.size()) return;
    opened_.resize(Pages.size());
    for (const engine::Ref<engine::Object>& page : opened_)
        if (page) page->SetActive(false);
    engine::Ref<engine::Object>& page = opened_[size_t(number)];
    if (page)
        page->SetActive(true);
    else
        page = engine::Copy(engine::Template::Load("devtools/parts/" + Pages[size_t(number)]), Place);
}

}  // namespace game
