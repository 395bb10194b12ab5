// Plays the game in a process of its own and kills that, again and again. The player buys one creature after the other
// for a coin each, and keeps only the latest twenty. After each start, the coins must fit the creatures, and nothing
// that the game had confirmed may be missing. Meanwhile the player buys boxes in the market, one of each kind, and each
// must arrive exactly once.

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <optional>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "content/config/build_settings.h"
#include "data/layer/data_layer.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "devtools/background_work.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/preferences.h"
#include "server/core/player_records.h"
#include "shop/shop.h"
#include "start/fablecrest_orvane_accounts.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"

using engine::Async;

namespace {

constexpr int kCoins = 1'000'000;             // of the player at the beginning
constexpr int kMonsters = 20;                 // how many of the bought creatures the player keeps
constexpr int kFirstId = 1000;                // ID of the first creature that is bought
constexpr double kLongestStart = 60;          // seconds
constexpr int kDamaged = 3, kNotStarted = 4;  // exit codes of the game

// ---- The game ----

// What was confirmed, in a file that outlives the process.
struct Journal {
    char player[64] = {};
    int purchases = 0;
    int boxes = 0;
};

class Ledger {
public:
    explicit Ledger(const std::filesystem::path& folder)
        : file_(open((folder / "confirmed").c_str(), O_RDWR | O_CREAT, 0644)) {
        is_new = pread(file_, &journal, sizeof journal, 0) != sizeof journal;
    }
    ~Ledger() { close(file_); }
    Ledger(const Ledger&) = delete;
    void Write() const {
        if (pwrite(file_, &journal, sizeof journal, 0) != sizeof journal) _exit(kNotStarted);
    }

    Journal journal;
    bool is_new;

private:
    int file_;
};

bool IsBought(const game::MonsterInitData& monster) {
    return monster.mid >= kFirstId;
}

// Returns how many purchases the player's records show; -1 if they contradict each other.
int CountPurchases(const game::UserCurrencyData& purse,
                   const game::SerialisableDataList<game::MonsterInitData>& monsters) {
    const int purchases = kCoins - purse.SoftCurrency;
    int expected = kFirstId + std::max(0, purchases - kMonsters);
    for (const auto& monster : monsters.DataList)
        if (IsBought(*monster) && monster->mid != expected++) return -1;
    return expected == kFirstId + purchases ? purchases : -1;
}

// Compares the records with the journal. The journal may lack the last purchase, if the game was killed between storing
// and confirming it. Then it is added now, since this process may be killed as well.
void Check(Ledger& ledger, const std::string& player, int purchases) {
    const bool is_same = player == ledger.journal.player;
    if (is_same && (purchases == ledger.journal.purchases || purchases == ledger.journal.purchases + 1)) {
        ledger.journal.purchases = purchases;
        return ledger.Write();
    }
    std::printf("%d purchases were confirmed. Now %s player has %d (-1: the records contradict each other)\n",
                ledger.journal.purchases, is_same ? "the same" : "another", purchases);
    std::fflush(stdout);
    unlinkat(AT_FDCWD, "confirmed", 0);  // the next process starts with a new journal
    _exit(kDamaged);
}

void Buy(game::UserCurrencyData& purse, game::SerialisableDataList<game::MonsterInitData>& monsters, int number) {
    purse.SoftCurrency -= 1;
    auto monster = std::make_shared<game::MonsterInitData>();
    monster->mid = kFirstId + number;
    monsters.Add(monster);
    if (number >= kMonsters)
        monsters.DataList.erase(
            std::ranges::find_if(monsters.DataList, [](const auto& old) { return IsBought(*old); }));
}

// Checks the records, then buys creatures until the process is killed. With `only_look`, it ends after the check.
Async<void> Trade(Ledger& ledger, bool only_look) {
    const std::string player = game::OrvaneAccounts::UserID();
    player.copy(ledger.journal.player, ledger.is_new ? sizeof ledger.journal.player - 1 : 0);
    for (bool is_first = true;; is_first = false) {
        const game::PlayerRecords records(player);
        const auto purse = co_await records.LoadData<game::UserCurrencyData>();
        const auto monsters = co_await records.LoadData<game::MonsterInitData>();
        if (ledger.is_new) {
            // Otherwise the server would reset the player at the next start.
            (co_await records.LoadData<game::UserData>())->SetTutorialComplete(0);
            purse->SoftCurrency = kCoins;
            std::erase_if(monsters->DataList, [](const auto& monster) { return IsBought(*monster); });
        }
        const int purchases = CountPurchases(*purse, *monsters);
        if (is_first && !ledger.is_new) Check(ledger, player, purchases);
        if (only_look) _exit(0);
        Buy(*purse, *monsters, purchases);
        co_await records.PushData();
        ledger.journal.purchases = purchases + 1;
        ledger.Write();
        ledger.is_new = false;
    }
}

// ---- Boxes ----
// Each box contains a ticket. At any time, the player must have as many tickets as boxes.

struct TrialBoxes {
    static constexpr int kCount = 400;
    static constexpr unsigned kFirstPID = 4'000'000'000;

    // Adds the boxes to the catalogue. Call it before the market reads the catalogue.
    static void Offer() {
        auto& table = game::ContentLayer::Instance()->AddTable<game::ContentBundleData>();
        if (table.GetObject(kFirstPID)) return;
        for (int i = 0; i < kCount; ++i) {
            game::ContentBundleData& box = table.Add(kFirstPID + unsigned(i));
            box.AvailableShop = box.IsOneTimePurchase = true;
            box.OneTimePurchaseID = 1000 + i;
            box.ProductID = "trial." + std::to_string(i) + ".";
            box.Rewards.Reward = "RaidTicket,1";
            box.Rewards.RewardChest = "none";
        }
    }
    static int Bought(const game::UserCurrencyData& purse) {
        return int(std::ranges::count_if(*purse.PurchasedBundles, [](int id) { return id >= 1000; }));
    }
};

// Buys one box after the other. The tickets show how many have arrived.
Async<void> BuyBoxes(Ledger& ledger) {
    game::Shop& shop = *game::Shop::Instance();
    for (;;) {
        co_await engine::NextFrame();
        const game::UserCurrencyData& purse = *game::DataLayer::Instance()->UserCurrencyData;
        const int bought = TrialBoxes::Bought(purse);
        if (purse.RaidTicket != bought || bought < ledger.journal.boxes) {
            std::printf("%d boxes arrived, %d are recorded as bought, and %d were recorded before\n",
                        int(purse.RaidTicket), bought, ledger.journal.boxes);
            std::fflush(stdout);
            unlinkat(AT_FDCWD, "confirmed", 0);
            _exit(kDamaged);
        }
        if (bought > ledger.journal.boxes) {
            ledger.journal.boxes = bought;
            ledger.Write();
        }
        if (shop.TransactionPending || bought >= TrialBoxes::kCount) continue;
        const auto* next =
            game::ContentLayer::GetDataObject<game::ContentBundleData>(TrialBoxes::kFirstPID + unsigned(bought));
        if (next) shop.PurchaseItem(*next);
    }
}

int Play(const std::string& folder, bool only_look) {
    engine::SetLogLevel(engine::LogLevel::Error);
    std::filesystem::current_path(folder);
    if (!engine::OpenPackage(ASSETS_FOLDER) || !game::OpenContent(CONTENT_FOLDER) || !engine::OpenPlayerData("data")) {
        std::printf("The assets, the content in %s or the player's data can't be opened\n", CONTENT_FOLDER);
        return kNotStarted;
    }
    engine::Loop::On(engine::Phase::EndOfFrame, engine::Preferences::SaveChanges);
    game::SetClockByFrames();
    engine::Preferences::SetInt("TermsAccepted", 1);
    Ledger ledger(".");
    if (!game::Kernel::Boot()) return kNotStarted;

    bool trades = false;
    while (!engine::Loop::IsQuitting() && engine::Clock::RealNow() < 100'000) {
        engine::Loop::Step();
        game::WaitForBackgroundWork();
        if (auto* accounts = game::FablecrestOrvaneAccounts::TypedInstance()) accounts->HideStartupPrompt();
        if (!trades && !game::ContentLayer::IsNull() && game::ContentLayer::IsTableLoaded<game::ContentBundleData>())
            TrialBoxes::Offer();
        if (!trades && !game::GameBaseLoader::IsNull() && game::GameBaseLoader::Instance()->Loaded) {
            trades = true;
            Trade(ledger, only_look);
            if (!only_look) BuyBoxes(ledger);
        }
    }
    std::printf("the game doesn't start: %s\n", game::Kernel::Failure().c_str());
    return kNotStarted;
}

// ---- The process that kills the game ----

pid_t StartGame(const std::string& folder, bool only_look) {
    const pid_t game = fork();
    if (game != 0) return game;
    const int log = open((folder + "/log").c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
    dup2(log, STDOUT_FILENO);
    dup2(log, STDERR_FILENO);
    execl("/proc/self/exe", "kill_trial", only_look ? "--look" : "--play", folder.c_str(), nullptr);
    _exit(kNotStarted);
}

// Waits for the end of the game. If it has ended by itself because of a fault, prints what it reported, and returns
// false.
bool FoundRecordsInOrder(pid_t game, const std::string& folder) {
    int status = 0;
    waitpid(game, &status, 0);
    if (WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) return true;
    if (WIFEXITED(status) && WEXITSTATUS(status) == 0) return true;
    std::ifstream log(folder + "/log");
    std::cout << log.rdbuf();
    return false;
}

// Returns the seconds from the start to the first purchase on this machine; empty if there is none in time.
std::optional<double> MeasureStart(const std::string& folder) {
    const auto start = std::chrono::steady_clock::now();
    const pid_t game = StartGame(folder, false);
    std::optional<double> seconds;
    do {
        usleep(1000);
        seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    } while (Ledger(folder).is_new && *seconds < kLongestStart && waitpid(game, nullptr, WNOHANG) == 0);
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
    return Ledger(folder).is_new ? std::nullopt : seconds;
}

}  // namespace

int main(int count, char** words) {
    const std::string first = count > 1 ? words[1] : "100";
    if (count > 2) return Play(words[2], first == "--look");

    const int kills = std::atoi(first.c_str());
    if (kills <= 0) {
        const bool asks_for_help = first == "--help";
        std::fputs(
            "Kills the game at random moments while a player's records change, and starts it again each time.\n"
            "The last line says how often something was lost or doubled.\n\n"
            "  build/kill_trial 300    kills it 300 times; without a number 100 times\n",
            asks_for_help ? stdout : stderr);
        return asks_for_help ? 0 : 2;
    }
    std::string folder = (std::filesystem::temp_directory_path() / "kill-trial-XXXXXX").string();
    if (!mkdtemp(folder.data())) return 2;
    const std::optional<double> start = MeasureStart(folder);
    if (!start) {
        std::cout << std::ifstream(folder + "/log").rdbuf() << "The game doesn't start\n";
        return 2;
    }
    int damaged = 0;
    for (int kill_number = 0; kill_number < kills; ++kill_number) {
        const pid_t game = StartGame(folder, false);
        usleep(useconds_t(engine::RandomDouble() * 3 * *start * 1e6));  // about a third are killed while they start
        kill(game, SIGKILL);
        damaged += !FoundRecordsInOrder(game, folder);
    }
    damaged += !FoundRecordsInOrder(StartGame(folder, true), folder);
    const Journal journal = Ledger(folder).journal;
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
    std::printf("%d kills during %d purchases and %d boxes: %d lost or doubled something\n", kills, journal.purchases,
                journal.boxes, damaged);
    return damaged > 0;
}
