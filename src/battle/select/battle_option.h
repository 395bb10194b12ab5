#pragma once
// A button for one battle at one difficulty, for lists of battles. No screen of the game has such a list.

#include "content/tables/battle_table_entry.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class BattleOption final : public engine::Component {
public:
    enum class BattleOptionState { Locked, Unlocked, Boss };

    engine::Ref<engine::Object> Locked, Unlocked, CompletedStar, Highlight, ActiveOptionHighligh, CheatSkipButton;
    engine::Ref<engine::Button> OptionButton;
    engine::Ref<engine::Text> BattleIndex, BattleDifficulty;
    std::vector<std::string> DifficultyLocStrings;  // text ids, by difficulty
    std::vector<engine::Sprite> DifficultyBanners;
    std::vector<engine::Ref<engine::Object>> MedalQualities;  // bronze, silver, gold

    BattleTier DifficultyTier = BattleTier::Normal;
    bool IsMainPathBattle = false;
    std::shared_ptr<BattleTableEntry> BattleEntry;
    // Whether the player has completed each difficulty; set by the caller. The next difficulty is locked until then.
    static inline std::vector<bool> CompletedTiers;

    void SetData(int battleIndex, BattleTier difficultyTier, std::shared_ptr<BattleTableEntry> battle,
                 const std::string& name);
    void SetStars(const BattleTableEntry& battle);
    void SetState(const BattleTableEntry& battle, int battleIndex, int battlePID);
    void HighlightBattle(bool active);
    bool IsPreviousBattleComplete(const BattleTableEntry& battle) const;
    void CheatSkip() {}

    DESCRIBE(BattleOption, base(engine::Component),
             fields(Locked, Unlocked, CompletedStar, ActiveOptionHighligh, OptionButton, BattleIndex, BattleDifficulty,
                    DifficultyLocStrings, DifficultyBanners, MedalQualities),
             optional(Highlight, CheatSkipButton))
};

}  // namespace game
