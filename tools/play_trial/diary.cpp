/*
 * Keeps a tally of what one simulated player meets, earns, spends and lacks, as named counters in
 * a text file that outlives the player's process. While the game runs, Look() subscribes to its
 * events, notes the screen and compares the purse with the last reading. EndEvening() adds what
 * can be judged once a day, such as battles, goals and shortages, and saves the counters; at the
 * end of a week it also appends a report to a second file. The first word of a counter's name
 * tells its kind, and both the reports here and the checks in days.cpp select counters by it.
 */
#include "diary.h"

#include <algorithm>
#include <fstream>
#include <sstream>

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/stats.h"
#include "devtools/beginner_bot.h"
#include "devtools/team_care.h"
#include "engine/base/contains.h"
#include "engine/platform/device.h"
#include "engine/ui/text.h"
#include "goals.h"
#include "monsters/upgrade/upgrade_system.h"
#include "navigation/state_manager.h"
#include "tutorial/tutorial_system.h"

using namespace game;

namespace trial {
namespace {

constexpr double kPurseInterval = 0.5;      // seconds
constexpr int kReviewWeeks[] = {6, 9, 12};  // at their end, the diary lists what is left to reach
constexpr int kMinSupply = 15;              // less is only a reserve
constexpr int kIdleWeeks = 4;               // supplies that last longer than this count as idle

// Counts the unbroken run of victories from battle 0 on: if 0, 1 and 3 are won, the result is 2.
// It stops at kStoryBattles, which therefore means that the road is complete.
int BattlesWon(BattleTier road = BattleTier::Normal) {
    int battles = 0;
    while (battles < kStoryBattles && BeginnerBot::HasWon(battles, road)) ++battles;
    return battles;
}

std::string League() {
    const auto& profile = *DataLayer::Instance()->PvPData;
    const auto* league = ContentLayer::GetDataObject<ContentLeagueData>(profile.CurrentLeaugePID);
    return league ? league->InterfaceName + " (" + std::to_string(profile.Trophies) + ")" : "no league";
}

// Returns what the creature lacks to grow; empty if it can grow, or is fully grown.
std::string FindLack(const MonsterData& monster) {
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    if (monster.IsAtMaxLevel()) return "";
    // At the limit of its grade, a creature needs a promotion, so neither stones nor coins are
    // looked at.
    if (monster.IsAtMaxLevelForGrade()) {
        const UpgradeSystem& upgrades = *UpgradeSystem::Instance();
        const bool has_way = upgrades.IsUpgradable(&monster) || team_care::FindFirstStep(monster);
        return has_way ? "" : "a creature that helps to promote it";
    }
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    // Stones come before coins: a creature that lacks both is noted for its stones alone.
    if (monster.NeededToLevelUp() > 0) return team_care::LacksOddStones(monster) ? "odd stones" : "stones";
    return purse.SoftCurrency < rules.CalculateLevelUpSCCost(monster.Level, monster.Rarity) ? "coins" : "";
}

// Finds texts that a player should never see: a raw key, a placeholder that wasn't filled in, or a
// name between two # signs. The size check lets "#" and "##" pass, as they have nothing in
// between.
bool IsID(const std::string& text) {
    return text.find("LOC_") != std::string::npos || text.find("{0}") != std::string::npos ||
           (text.size() > 2 && text.front() == '#' && text.back() == '#');
}

}  // namespace

// The names in this map become part of the diary's counters, after "earned " and "spent ". Items
// that share a name share an amount, because `add` sums them up. Items the player doesn't own are
// listed too, which lets ListWhatThereIs() name them.
std::map<std::string, int> CountPossessions() {
    const DataLayer& records = *DataLayer::Instance();
    const UserCurrencyData& purse = *records.UserCurrencyData;
    std::map<std::string, int> amounts = {{"coins", purse.SoftCurrency},          {"gems", purse.HardCurrency},
                                          {"keys", records.UserKeyData->keys},    {"house tokens", purse.FactionToken},
                                          {"armchair tickets", purse.RaidTicket}, {"invitations", purse.SeasonalSummon},
                                          {"charms", purse.SeasonalBoost}};
    const auto add = [&](const auto& table) {
        for (const auto& [pid, item] : table) amounts[item->InterfaceName] += GetCount(purse.SubData, pid);
    };
    add(ContentLayer::GetTableContents<ContentManaStoneData>());
    add(ContentLayer::GetTableContents<ContentRuneData>());
    add(ContentLayer::GetTableContents<ContentConsumableData>());
    add(ContentLayer::GetTableContents<ContentSubCurrencyData>());
    int& tokens = amounts["creatures' tokens"];
    for (const auto& [pid, count] : purse.MonsterTokens) tokens += count.Count;
    return amounts;
}

// `counts_` is read through `folder_`, as the parameter has been moved from by then. So `folder_`
// has to be declared before `counts_` in the class.
Diary::Diary(std::string folder) : folder_(std::move(folder)), counts_(Read(folder_)) {}

// A line holds the total, the total at the start of the week, and the name, for example "12 5 deed
// LevelUpMonster". The name comes last because it may contain spaces. Without a file the result is
// empty, so a new player starts from nothing.
Diary::Counts Diary::Read(const std::string& folder) {
    Counts counts;
    std::ifstream file(folder + "/diary");
    Counted counted;
    for (std::string what; file >> counted.total >> counted.before_this_week && std::getline(file >> std::ws, what);)
        counts[what] = counted;
    return counts;
}

void Diary::Save() const {
    std::ofstream file(folder_ + "/diary");
    for (const auto& [what, counted] : counts_)
        file << counted.total << " " << counted.before_this_week << " " << what << "\n";
}

// Returns an empty text as long as no week has been written.
std::string Diary::Page(const std::string& folder) {
    std::ostringstream text;
    text << std::ifstream(folder + "/weeks").rdbuf();
    return text.str();
}

// ---- What the player meets ----

void Diary::Listen() {
    // Remembers the last object heard at each place, so that repeated calls subscribe just once to
    // the same one. If the game replaces the object, the address differs and the diary subscribes
    // again. A null is remembered as well: an object that appears after it counts as new, even at
    // the old address.
    const auto is_new = [&](int ear, const void* speaker) {
        if (heard_[ear] == speaker) return false;
        heard_[ear] = speaker;
        return speaker != nullptr;
    };
    if (Dispatcher* messages = Dispatcher::Existing(); is_new(0, messages))
        messages->MessageSent.Add(&subscriptions_, [this](const Dispatcher::SentMessage& message) {
            Count((message.is_request ? "request " : "reply ") + std::string(message.name));
        });
    if (Stats* stats = Stats::Existing(); is_new(1, stats)) {
        const auto count = [this](const Stats::StatArgs& stat) {
            Count("deed " + std::string(engine::EnumName(stat.Type)), stat.Value);
        };
        stats->StatLoggedEvent.Add(&subscriptions_, count);
        // Copies `count` into the handler, since the local variable is gone by the time the event
        // comes.
        stats->StatLoggedBatchedEvent.Add(&subscriptions_, [=](const Stats::StatArgsBatched& batch) {
            for (const Stats::StatArgs& stat : batch.Stats) count(stat);
        });
    }
    if (TutorialSystem* tutorials = TutorialSystem::Existing(); is_new(2, tutorials))
        tutorials->TutorialStartedEvent.Add(&subscriptions_,
                                            [this](const std::string& tutorial) { Count("lesson " + tutorial); });
}

void Diary::Look() {
    Listen();
    // This happens at each call while the screen stays up, so the counter measures looks, not
    // visits.
    if (const State::Type screen = StateManager::CurrentState(); screen && !StateManager::IsChangingState())
        Count("screen " + std::string(screen.Name()));
    // The distance is taken without its sign, so a jump back also counts as time passed: from
    // 80000 to 3 it is 79997, and the purse is read at once instead of a day later.
    const double now = engine::Clock::RealNow();
    // The clock restarts at 0 each day.
    if (std::abs(now - read_at_) < kPurseInterval || !DataLayer::UserDataInitialised) return;
    read_at_ = now;
    ReadPurse();
    ReadPost();
}

// Sets the counter to 1 instead of adding to it, because the same letter is found again at each
// reading.
void Diary::ReadPost() {
    for (const auto& [id, letter] : DataLayer::Instance()->Messages) counts_["letter " + id].total = 1;
}

// Compares two readings: coins that go from 100 to 70 add 30 to "spent coins". What comes and goes
// between two readings cancels out, so 50 earned and 20 spent appear as 30 earned. The first
// reading has nothing to compare with and is just stored; otherwise all that the player already
// owns would count as earned.
void Diary::ReadPurse() {
    std::map<std::string, int> amounts = CountPossessions();
    for (const auto& [thing, amount] : amounts) {
        const auto before = purse_.find(thing);
        if (before == purse_.end() || amount == before->second) continue;
        Count((amount > before->second ? "earned " : "spent ") + thing, std::abs(amount - before->second));
    }
    purse_ = std::move(amounts);
}

// Any counter made here makes HadTrouble() in days.cpp report the player as unwell. The path tells
// where the text stands, and the cut at 60 keeps long texts from filling the diary.
void Diary::ReadTexts() {
    for (const engine::Text* text : engine::Object::FindAll<engine::Text>())
        if (IsID(text->Content()) && text->GetObject()->ActiveInHierarchy())
            Count("id " + text->Content().substr(0, 60) + " in " + text->GetObject()->Path());
}

// ---- Progress ----

long Diary::Total(const std::string& what) const {
    const auto found = counts_.find(what);
    return found == counts_.end() ? 0 : found->second.total;
}

// WriteWeek() moves `before_this_week` up to the total, so the difference is what has been added
// since the last report.
long Diary::ThisWeek(const std::string& what) const {
    const auto found = counts_.find(what);
    return found == counts_.end() ? 0 : found->second.total - found->second.before_this_week;
}

// The map is sorted, so the counters with one prefix stand together: the loop starts at the first
// and stops at the first without it. For "earned ", 120 coins and 5 gems give "120 coins, 5 gems".
std::string Diary::ThisWeekOf(const std::string& prefix) const {
    std::string list;
    for (auto place = counts_.lower_bound(prefix); place != counts_.end() && place->first.starts_with(prefix); ++place)
        if (const long count = ThisWeek(place->first); count > 0)
            list += (list.empty() ? "" : ", ") + std::to_string(count) + " " + place->first.substr(prefix.size());
    return list;
}

// Counts the evenings on which creatures of the team lack something, in total and in a row. A lack of coins restarts
// the row if any creature has grown since the last evening: the player had coins then, and has spent them.
void Diary::NoteLacks() {
    const long growth = Total("deed LevelUpMonster") + Total("deed UpgradeMonster");
    // Stores the new sum and compares it with the one from the evening before. It is kept among
    // the counters so that it survives a restart of the player's process.
    const bool has_grown = growth > std::exchange(counts_["growth"].total, growth);
    Counts waits;
    for (const int id : DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData()->Members) {
        const auto monster = id < 0 ? nullptr : MonsterCollection::Instance()->GetMonsterData(id);
        const std::string lack = monster ? FindLack(*monster) : "";
        if (lack.empty()) continue;
        Count("lacked " + lack);
        // The level is part of the name, so a creature that has grown starts a new row.
        const std::string wait = "waits " + lack + " (" + monster->BaseData->InterfaceName + ", level " +
                                 std::to_string(monster->Level) + ")";
        // Reads the old row from `counts_` but writes to `waits`. Two creatures with the same
        // name, level and lack therefore make a row of 3 into 4, not 5.
        waits[wait].total = lack == "coins" && has_grown ? 0 : counts_[wait].total + 1;
        Counted& longest = counts_["longest wait for " + lack];
        longest.total = std::max(longest.total, waits[wait].total);
    }
    // Drops the rows that didn't go on this evening. The old entries must go before the merge,
    // which keeps existing ones and would leave their former lengths in place.
    std::erase_if(counts_, [](const auto& entry) { return entry.first.starts_with("waits "); });
    counts_.merge(waits);
}

// Notes the day on which each goal is completed, and at the end of some weeks how much is left.
void Diary::LookForGoals(int day, bool ends_week) {
    // Days count from 0, weeks from 1: day 41 is the last of week 6.
    const int week = day / 7 + 1;
    bool is_all = true;
    for (const Goal& goal : FindGoals()) {
        // A total of 0 means "not yet", which is why the day is stored from 1. Once set, it stays,
        // even if something is left to reach again later.
        if (Counted& done = counts_["all " + goal.what + " on day"]; done.total == 0 && goal.left == 0)
            done.total = day + 1;
        is_all &= goal.left == 0;
        if (ends_week && engine::Contains(kReviewWeeks, week))
            Note("left in week " + std::to_string(week) + ": " + goal.what, goal.left);
    }
    if (Counted& done = counts_["all of everything on day"]; done.total == 0 && is_all) done.total = day + 1;
    // The space in "letter " keeps the counter "letters" itself out of the sum.
    Note("letters",
         std::ranges::count_if(counts_, [](const auto& entry) { return entry.first.starts_with("letter "); }));
}

void Diary::EndEvening(int day, bool ends_week) {
    // This is the number of the next day to play: days.cpp starts there when it continues a game
    // or repeats an evening after a kill. It reaches the file with Save() at the end, so an
    // evening that breaks off before that doesn't count as complete.
    counts_["evenings"].total = day + 1;
    // Catches what has changed since the last timed reading, before the steps below use `purse_`.
    ReadPurse();
    NoteLacks();
    for (const std::string_view name : engine::EnumOf<Feature>().Names())
        if (FeatureController::IsFeatureUnlocked(engine::ParseEnum(name, Feature::None)))
            Count("feature " + std::string(name));
    const int battles = BattlesWon();
    Counted &last = counts_["battles"], &stuck = counts_["evenings without a new battle"];
    // Needs the number from the evening before, so `last` may change only afterwards. With 20, 20
    // and 20 battles on three evenings, the row is 2 after the third. A completed road isn't being
    // stuck.
    stuck.total = battles > last.total || battles == kStoryBattles ? 0 : stuck.total + 1;
    last.total = battles;
    Counted& longest = counts_["longest without a new battle"];
    longest.total = std::max(longest.total, stuck.total);
    const auto date = [&](const std::string& victory, bool is_won) {
        if (Counted& won = counts_["won " + victory + " on day"]; won.total == 0 && is_won) won.total = day + 1;
    };
    // The ends are battle numbers counted from 0: the first chapter is dated once battles 0 to 14
    // are won, which makes 15 victories.
    for (int chapter = 1; const int end : {14, 28, 42, 56, 70, 84})
        date("chapter " + std::to_string(chapter++), battles > end);
    date("the hard road", BattlesWon(BattleTier::Hard) == kStoryBattles);
    date("the extreme road", BattlesWon(BattleTier::Extreme) == kStoryBattles);
    LookForGoals(day, ends_week);
    ListWhatThereIs();
    // Has to come before Save(), because it also moves the start of the week in the counters.
    if (ends_week) WriteWeek(day);
    Save();
}

void Diary::WriteWeek(int day) {
    const DataLayer& records = *DataLayer::Instance();
    const auto monsters = MonsterCollection::Instance()->GetMonstersList();
    int highest = 0;
    MonsterGrade grade{};
    std::map<MonsterGrade, int> grades;
    // The highest level and the highest grade are sought separately, and may belong to different
    // creatures.
    for (const auto& monster : monsters) {
        ++grades[monster->Grade];
        highest = std::max<int>(highest, monster->Level);
        grade = std::max<MonsterGrade>(grade, monster->Grade);
    }
    std::ofstream out(folder_ + "/weeks", std::ios::app);
    out << "  day " << day + 1 << ": " << BattlesWon(BattleTier::Normal) << " + " << BattlesWon(BattleTier::Hard)
        << " + " << BattlesWon(BattleTier::Extreme) << " battles of the three roads, level "
        << *records.UserGameData->lvl << ", " << League() << "; " << monsters.size() << " creatures, the best at level "
        << highest << " and grade " << engine::EnumName(grade) << "\n    grades  ";
    for (const auto& [each, count] : grades) out << count << " " << engine::EnumName(each) << ", ";
    out << "\n";
    out << "    owns    ";
    for (const auto& [thing, amount] : purse_)
        if (amount > 0) out << amount << " " << thing << ", ";
    out << "\n    earned  " << ThisWeekOf("earned ") << "\n    spent   " << ThisWeekOf("spent ") << "\n    did     "
        << ThisWeekOf("deed ") << "\n    lacked  " << ThisWeekOf("lacked ") << "\n    idle    ";
    // A supply of 50 is idle if 10 were spent this week, as 50 is more than 4 * 10, while 40
    // isn't. If nothing was spent, any supply from 15 on is idle.
    for (const auto& [thing, amount] : purse_)
        if (amount >= kMinSupply && amount > kIdleWeeks * ThisWeek("spent " + thing))
            out << amount << " " << thing << ", ";
    out << "\n    stuck   " << counts_["evenings without a new battle"].total << " evenings\n";
    // Must stay last: from here on, ThisWeek() returns 0 for the counters, and the lines above
    // would be empty.
    for (auto& [what, counted] : counts_) counted.before_this_week = counted.total;
}

// Adds all messages, screens, lessons and so on, with a count of 0 if the player hasn't met them. So the diaries show
// what no player has met.
void Diary::ListWhatThereIs() {
    // TellNeverMet() in days.cpp looks for counters whose total is 0, so it can't report a thing
    // that has no counter. The names must be built just as in Listen(), Look() and EndEvening(),
    // or a thing that was met would also stand there as unmet.
    for (const Dispatcher::Definition& message : Dispatcher::Definitions()) {
        if (message.has_request) Count("request " + std::string(message.name), 0);
        if (message.has_reply) Count("reply " + std::string(message.name), 0);
    }
    for (const State::Type screen : State::Type::Tags())
        if (screen.NeedsDefinition()) Count("screen " + std::string(screen.Name()), 0);
    for (const std::string_view name : engine::EnumOf<StatType>().Names()) Count("deed " + std::string(name), 0);
    for (const std::string_view name : engine::EnumOf<Feature>().Names()) Count("feature " + std::string(name), 0);
    for (const auto& [id, tutorial] : TutorialSystem::Instance()->Tutorials) Count("lesson " + id, 0);
    for (const auto& [thing, amount] : purse_) {
        Count("earned " + thing, 0);
        Count("spent " + thing, 0);
    }
}

}  // namespace trial
