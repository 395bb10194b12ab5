/*
 * Checks that the set keeps insertion order, refuses a duplicate and forgets its items on clear.
 */
#include "board/core/numbered_set.h"

#include <gtest/gtest.h>

namespace game {

TEST(NumberedSet, KeepsTheOrderOfInsertion) {
    struct Thing {
        int Number;
    };
    // The numbers needn't be contiguous: 200 follows 1 directly.
    Thing things[] = {{0}, {1}, {200}};
    NumberedSet<Thing> set;
    EXPECT_TRUE(set.Add(&things[2]));
    EXPECT_TRUE(set.Add(&things[0]));
    EXPECT_FALSE(set.Add(&things[2]));
    EXPECT_EQ(set.Items(), (std::vector<Thing*>{&things[2], &things[0]}));
    EXPECT_FALSE(set.Contains(&things[1]));

    set.clear();
    EXPECT_FALSE(set.Contains(&things[2]));
    EXPECT_TRUE(set.Add(&things[2]));
}

}  // namespace game
