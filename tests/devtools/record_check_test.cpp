#include "devtools/record_check.h"

#include <gtest/gtest.h>

#include <set>

#include "data/storage/remote_data_saver.h"

namespace game {

// If a type was missing, no test would notice that client and server differ in its records.
TEST(RecordCheckTest, ComparesEveryStoredRecordOfAPlayer) {
    const auto compared = ComparedTypes(), stored = RemoteDataSaver::StoredTypes();
    std::set<std::string_view> all(stored.begin(), stored.end());
    all.erase("PendingTransactionConfirmation");  // receipts of the device's store, which only the server knows
    EXPECT_EQ(std::set(compared.begin(), compared.end()), all);
}

}  // namespace game
