#include "rewards/hud/presents.h"

#include <algorithm>

#include "content/catalogue/creatures.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "data/rules/descriptions.h"
#include "data/rules/shop_rules.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "frame/nav_bar_view.h"
#include "rewards/hud/reward_picture.h"
#include "ui/hud/fly.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

using engine::Async;
using engine::Object;
using engine::Ref;

namespace game {

REGISTER(Presents)

namespace {

using Kind = ZXObjectType;

std::string TitleOf(const RewardData& reward) {
    const int count = reward.Quantity == 1 ? 1 : 2;
    if (reward.RewardType == Kind::Egg || reward.RewardType == Kind::NewGachaTicket)
        return LocaliseOr(UtilityMethods::GetSubCurrencyName(reward.ObjectId));
    const ContentMonsterData* creature = reward.RewardType == Kind::Monster ? CreatureOfReward(reward) : nullptr;
    if (creature) return creature->InterfaceName;
    return CurrencyIconTable::Instance()->GetCurrencyName(reward.RewardType, count, IconItemOfReward(reward));
}

// Returns what the reward is good for; for a consumable, its name comes first. Returns only the name for a creature, or
// if there is no explanation.
std::string Describe(const RewardData& reward) {
    const std::string name = TitleOf(reward);
    if (reward.RewardType == Kind::Monster) return name;
    const std::string words = UtilityMethods::ExplainReward(reward.RewardType, reward.ObjectId);
    if (words.empty()) return name;
    return reward.RewardType == Kind::Consumable ? name + "\n" + words : words;
}

// Returns the number of pictures that fly for a reward: one for each item, up to kMost.
int PiecesFor(int quantity) {
    constexpr int kMost = 7;
    return std::clamp(quantity, 1, kMost);
}

bool IsInSight(const Object* object) {
    return object && object->ActiveInHierarchy();
}

// Returns where a reward without a counter flies: creatures and their tokens to the button of the collection,
// everything else to the menu button, behind which the bag is. Null if that button isn't on the screen.
Object* HomeOf(const RewardData& reward) {
    const NavBarView* bars = NavBarView::Existing();
    if (!bars) return nullptr;
    const bool is_creature = reward.RewardType == Kind::Monster || reward.RewardType == Kind::MonsterToken;
    Object* home = bars->GetObject()->Child(is_creature ? "Bottom/Navigation/Places/Creatures" : "Top/Bar/Menu/Face");
    return IsInSight(home) ? home : nullptr;
}

}  // namespace

// ---- Tiles ----

void ShowPresent(Object& tile, const RewardData& reward) {
    tile.Part<engine::Image>("Sign").SetSprite(PictureOfReward(reward));
    tile.Part<engine::Text>("Amount").SetContent(WriteCount(reward.Quantity));
}

void Presents::Show(std::vector<RewardData> rewards) {
    rewards_ = std::move(rewards);
    while (tiles_.size() < rewards_.size()) {
        Object* tile = Copy(each, GetObject());
        if (!tile) return;
        if (auto* button = tile->Get<engine::Button>())
            button->Clicked.Add(this, [this, which = tiles_.size()] { Explain(which); });
        tiles_.emplace_back(tile);
    }
    for (size_t i = 0; i < tiles_.size(); ++i) {
        tiles_[i]->SetActive(i < rewards_.size());
        if (i < rewards_.size()) ShowPresent(*tiles_[i], rewards_[i]);
    }
}

void Presents::Explain(size_t which) {
    if (which < rewards_.size())
        ToolTipManager::Instance()->Show(Describe(rewards_[which]), tiles_[which]->Get<engine::Button>(), {}, false);
}

Async<void> Presents::FlyHome() {
    std::vector<Async<void>> flights;
    for (size_t i = 0; i < rewards_.size(); ++i)
        flights.push_back(game::FlyHome(rewards_[i], Ref<Object>(tiles_[i]->Child("Sign"))));
    co_await engine::All(flights);
}

// ---- Flying rewards ----

Async<void> FlyHome(const RewardData& reward, Ref<Object> from, Ref<Object> shown_home) {
    const int quantity = reward.Quantity, pieces = PiecesFor(quantity);
    if (quantity <= 0) return Fly({}, nullptr, nullptr);
    Ref<engine::Component> counter;
    for (GainCounter* each : Object::FindAll<GainCounter>())
        if (each->Counts(reward)) counter = dynamic_cast<engine::Component*>(each);
    Ref<Object> home = shown_home ? shown_home.Get() : HomeOf(reward);
    const auto target = [counter] { return dynamic_cast<GainCounter*>(counter.Get()); };
    if (counter) {
        target()->Expect(quantity);
        Object* sign = counter->GetObject()->Child("Sign");
        home = sign ? sign : counter->GetObject();
    }
    ZXAudioManager::PlayOneShot(SoundEvent::ResultReward);
    return Fly({PictureOfReward(reward), pieces}, from, home, [=](int number) {
        const auto part = [=](int landed) { return int(int64_t(quantity) * landed / pieces); };
        if (counter) target()->Land(part(number) - part(number - 1));
    });
}

}  // namespace game
