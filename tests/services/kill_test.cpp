#include <fcntl.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "services/local/records_file.h"
#include "services/local/tree.h"
#include "services/services_test.h"

namespace services {
namespace {

// Because of "DeathTest" in the name, these tests run first, while the program has only one thread.
using KillDeathTest = ServicesTest;

// Writes two records that must match, such as coins and what was bought with them, until the process is killed.
void WriteUntilKilled(const std::filesystem::path& folder, int first, int delay) {
    if (!engine::OpenPlayerData(folder)) _exit(1);
    const int done = open((folder / "done").c_str(), O_WRONLY | O_CREAT, 0644);
    for (int i = first;; ++i) {
        Json goods;
        for (int key = 0; key < 50; ++key) goods[std::to_string(key)] = i;
        tree::Update("records", {{"coins", i}, {"goods", goods}});
        if (pwrite(done, &i, sizeof i, 0) != sizeof i) _exit(2);
        if (i > first) continue;
        std::thread([delay] {
            std::this_thread::sleep_for(std::chrono::microseconds(delay));
            kill(getpid(), SIGKILL);
        }).detach();
    }
}

TEST_F(KillDeathTest, AWriteIsCompleteOrAbsentAndNoCompletedWriteIsLost) {
    int last = 0;
    for (const int delay : {1'000, 2'100, 5'700, 10'300, 22'900}) {
        engine::ClosePlayerData();
        records_file::Open();  // closes the file, which the other process needs for itself
        EXPECT_EXIT(WriteUntilKilled(data_.Root(), last + 1, delay), testing::KilledBySignal(SIGKILL), "");
        data_.Open();

        int done = 0;
        const std::string bytes = engine::PlayerData().Read("done").bytes;
        ASSERT_EQ(bytes.size(), sizeof done);
        std::memcpy(&done, bytes.data(), sizeof done);
        EXPECT_GT(done, last);

        const int coins = tree::Get("records/coins")->get<int>();
        EXPECT_TRUE(coins == done || coins == done + 1)
            << coins << " is stored, but the last completed write was " << done;
        const std::optional<Json> goods = tree::Get("records/goods");
        ASSERT_EQ(goods->size(), 50u);
        for (const auto& [key, value] : goods->items()) EXPECT_EQ(value, coins) << key;
        last = coins;
    }
}

TEST_F(KillDeathTest, AForkedProcessDoesNotDeleteTheLog) {
    tree::Update("records", {{"coins", 1}});
    EXPECT_TRUE(engine::PlayerData().Read("cloud.db"));  // Read() also closes the file, which releases SQLite's lock
    const auto go_elsewhere = [] {
        engine::ClosePlayerData();
        records_file::Open();
        _exit(0);
    };
    EXPECT_EXIT(go_elsewhere(), testing::ExitedWithCode(0), "");
    EXPECT_TRUE(engine::PlayerData().Exists("cloud.db-wal"));
}

}  // namespace
}  // namespace services
