#pragma once
// Rows of the content tables.

namespace game {

struct ContentMonsterData;
struct ContentTBDraftData;
struct ContentFactionData;

struct ContentAchievementData {
    int Threshold = 0;  // the progress that completes it
};

}  // namespace game
