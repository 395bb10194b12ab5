// How a player of the trial looks after creatures: stones, levels, runes, grades, and tokens that become new creatures.

#include <map>

#include "battle/select/company.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "devtools/team_care.h"
#include "engine/base/contains.h"
#include "engine/platform/device.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/upgrade/upgrade_system.h"
#include "monsters/view/monster_tokens.h"
#include "navigation/state_manager.h"
#include "person.h"

using namespace game;

namespace trial {
namespace {

constexpr int kPriceOfStones = 500;    // coins, for fifty in the market
constexpr int kPriceOfOddStones = 12;  // gems, for twenty
constexpr int kMostPacks = 8;          // packs that are bought at a time
constexpr int kMinOddStones = 200;     // with fewer, only the team gets any while it can grow
constexpr int kMaxLevelsAtOnce = 8;    // twice as many if is_for_others_
constexpr int kMaxPromotionsAtOnce = 6;

// Call this again after each tap: the game may have reloaded meanwhile, with other records.
const UserCurrencyData& Purse() {
    return *DataLayer::Instance()->UserCurrencyData;
}

// Returns whether the creature can grow now, or as soon as there is food for it.
bool CanGrow(const MonsterData& monster) {
    const UpgradeSystem& upgrades = *UpgradeSystem::Instance();
    return !monster.IsAtMaxLevel() &&
           (!monster.IsAtMaxLevelForGrade() || upgrades.IsUpgradable(&monster) || team_care::FindFirstStep(monster));
}

}  // namespace

bool Person::IsHelpMissing() {
    return std::ranges::any_of(Fighters(),
                               [](const auto& monster) { return !monster->IsAtMaxLevel() && !CanGrow(*monster); });
}

bool Person::IsTeamHungry() {
    return std::ranges::any_of(Fighters(), [](const auto& monster) { return !monster->IsAtMaxLevelForGrade(); });
}

// Buys the stones that a creature needs to grow, while there are coins; odd stones cost gems.
void Person::BuyStones(const MonsterData& monster) {
    static const std::map<ElementType, const char*> shelves = {
        {ElementType::Light, "Lamp/Price"}, {ElementType::Dark, "Hush/Price"},  {ElementType::Fire, "Ember/Price"},
        {ElementType::Earth, "Root/Price"}, {ElementType::Water, "Rain/Price"}, {ElementType::Inert, "Still/Price"}};
    const int id = monster.MUID;
    const auto shelf = shelves.find(monster.Element);
    if (shelf == shelves.end() || !Reach({.screen = State::Shop(), .way = {"Shop"}}) || !Tap("Stones", kOpening))
        return;
    Pause(1);
    for (int pack = 0; pack < kMostPacks; ++pack) {
        const auto current = MonsterCollection::Instance()->GetMonsterData(id);
        if (!current || current->NeededToLevelUp() <= 0) break;
        const bool is_odd = team_care::LacksOddStones(*current);
        if ((is_odd ? Purse().HardCurrency < kPriceOfOddStones : Purse().SoftCurrency < kPriceOfStones) ||
            !Tap(is_odd ? "Odd/Price" : shelf->second, kOpening))
            break;
        Tap("Confirm", kOpening);
        GoOn();
    }
    GoOn();
}

// Returns the rarest creature of each element that can still grow. Those for which there is most food come first.
std::vector<int> Person::Favourites() {
    auto monsters = MonsterCollection::Instance()->GetMonstersList();
    std::ranges::stable_sort(monsters, std::greater(),
                             [](const auto& each) { return std::tuple(*each->Rarity, *each->Grade, *each->Level); });
    std::map<ElementType, int> rarest;
    for (const auto& monster : monsters)
        if (!rarest.contains(monster->Element) && CanGrow(*monster)) rarest[monster->Element] = monster->MUID;
    std::vector<std::pair<int, int>> friends;
    const auto& things = Purse().SubData;
    for (const auto& [element, id] : rarest)
        friends.emplace_back(GetCount(things, ContentManaStoneData::GetManaStonePID(element)), id);
    std::ranges::sort(friends, std::greater());
    std::vector<int> ids;
    for (const auto& [food, id] : friends) ids.push_back(id);
    return ids;
}

void Person::LookAfterTeam(double until) {
    const std::vector<int> team = DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData()->Members;
    for (const int id : team)
        if (id >= 0 && engine::Clock::RealNow() < until) LookAfter(id, 0);
}

// Looks after the team, and then after others.
void Person::LookAfterFriends(double until) {
    LookAfterTeam(until);
    const std::vector<int> team = DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData()->Members;
    const int coins = Purse().SoftCurrency;
    for (const int id : Favourites()) {
        if (engine::Clock::RealNow() >= until) return;
        if (!engine::Contains(team, id)) {
            LookAfter(id, IsTeamHungry() && !is_for_others_ ? coins / 3 : coins);
            if (kind_.hurries) return;
        }
    }
}

// Gives a creature stones, levels for at most this many coins, runes, and the next grade.
void Person::LookAfter(int id, int coins) {
    const auto find = [id] { return MonsterCollection::Instance()->GetMonsterData(id); };
    if (!find()) return;  // it was just used to promote another creature
    const int rest = Purse().SoftCurrency - coins;
    if (!find()->IsAtMaxLevelForGrade() && find()->NeededToLevelUp() > 0 &&
        Purse().SoftCurrency >= kPriceOfStones + rest * (coins > 0))
        BuyStones(*find());
    const auto can_rise = [&] {
        const auto monster = find();
        return monster->IsAtMaxLevelForGrade() && CanGrow(*monster);
    };
    const auto can_eat = [&] {
        const auto monster = find();
        const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
        // While the team can grow, odd stones are kept for it, unless there are plenty.
        const bool needs_odd = rules.IsWildManastoneLevel(monster->Level, monster->Rarity),
                   is_short = GetCount(Purse().SubData, ContentManaStoneData::GetManaStonePID(ElementType::All)) <
                              kMinOddStones;
        return coins > 0 && monster->CanLevelUp() && !(needs_odd && is_short && IsTeamHungry()) &&
               Purse().SoftCurrency - rest >= rules.CalculateLevelUpSCCost(monster->Level, monster->Rarity);
    };
    const auto wants_rune = [&] {
        const auto is_there = [&](const auto& rune) { return GetCount(Purse().SubData, rune.first) > 0; };
        return find()->HasOpenRuneSlot() &&
               std::ranges::any_of(ContentLayer::GetTableContents<ContentRuneData>(), is_there);
    };
    if (!can_rise() && !can_eat() && !wants_rune()) return;
    if (!GoTo(State::Map())) return;  // the screen keeps showing the creature for which it was opened
    EnhanceSystem::Instance()->SetTargetMonster(find(), true);
    StateManager::ChangeState<State::Enhance>();
    Run([&] { return IsFree(); }, 60);
    GoOn();
    const int most = is_for_others_ ? kMaxLevelsAtOnce * 2 : kMaxLevelsAtOnce;
    for (int level = 0; level < most && can_eat() && Tap("LevelUp", kOpening); ++level) GoOn();
    for (int rune = 0; rune < 3 && wants_rune(); ++rune) {
        const auto worn = find()->Runes();
        if (!Tap(std::to_string(std::ranges::find(worn, nullptr) - worn.begin() + 1))) break;
        const bool wears = Tap("Wear", kOpening);
        GoOn();
        Tap("Back");
        if (!wears) break;
    }
    if (!can_rise() || !(Tap("RiseNow") || Tap("Rise"))) return;
    // Other creatures may have to be promoted first, because this one needs their help.
    for (int step = 0; step < kMaxPromotionsAtOnce && can_rise(); ++step) {
        Run([&] { return IsFree(); }, 60);
        if (!Tap("Suggest", kLook)) {
            const auto first = team_care::FindFirstStep(*find());
            if (!first || !Tap("Other", kLook) || !Tap("Monster" + std::to_string(*first->MUID) + "Button", kLook) ||
                !Tap("Suggest", kLook))
                break;
        }
        if (!Tap("Promote", kLook) || !Tap("Confirm", kOpening)) break;
        Pause(4);
        GoOn();
    }
}

// Scrolls on in a list that is longer than the screen.
void Person::ScrollOn() {
    const engine::Vec2 screen = engine::Device().screen_size;
    engine::Vec2 place = {screen.x / 2, screen.y * 0.35f};
    engine::Input::Press(place);
    for (int frame = 0; frame < 6; ++frame) {
        engine::Input::WaitFrame();
        engine::Input::Move(place += {0, screen.y * 0.05f});
    }
    engine::Input::Release(place);
    Pause(kLook);
}

// Turns tokens into creatures. The register shows for which creatures there are enough.
void Person::CallMonsters(double until) {
    std::vector<std::string> ready;
    for (const auto& [kind, held] : engine::OrderedMap(Purse().MonsterTokens)) {
        const auto* monster = ContentLayer::GetDataObject<ContentMonsterData>(kind);
        const auto* rules = monster ? MonsterTokens::RulesOf(monster->Rarity) : nullptr;
        if (rules && held.Count >= rules->TokenRequiredToSummon) ready.push_back("Monster" + std::to_string(kind));
    }
    if (ready.empty() || !Reach({.screen = State::MonsterCollection(), .way = {"Creatures"}}) || !Tap("Register"))
        return;
    Pause(1);
    for (int page = 0; page < 12; ++page) {
        for (const std::string& kind : ready) {
            if (engine::Clock::RealNow() >= until || UtilityMethods::GetMonsterCollectionSpace() == 0) return;
            if (!Tap(kind)) continue;
            if (Tap("Call", kOpening))
                Run([] { return engine::Finger::CanTap(engine::Object::Find("OpenChestButton")); }, kPayOut);
            GoOn();
            Tap("Close", kLook);
            if (!StateManager::IsState<State::MonsterCollection>()) return;
        }
        ScrollOn();
    }
}

}  // namespace trial
