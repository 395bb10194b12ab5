/*
 * Checks that iteration follows insertion: a replaced value keeps its key's place, while a key
 * that is removed and added again moves to the end.
 */
#include "engine/base/ordered_map.h"

#include <gtest/gtest.h>

#include <string>

using engine::OrderedMap;

TEST(OrderedMap, KeepsInsertionOrderThroughReplacementAndRemoval) {
    OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
    map["c"] = 9;
    EXPECT_TRUE(map.Remove("a"));
    EXPECT_FALSE(map.Remove("a"));
    map["a"] = 4;

    std::string order;
    for (const auto& [key, value] : map) order += key + std::to_string(value);
    EXPECT_EQ(order, "c9b3a4");
    EXPECT_EQ(*map.Find("b"), 3);
    EXPECT_FALSE(map.TryAdd("b", 7));
}
