#pragma once
// Texts about rewards, items, grades, and effects in battle. Most functions return "" if the content has none.

#include <string>

#include "content/types/modifier_type.h"
#include "content/types/vocabulary.h"
#include "data/records/user_data.h"
#include "engine/draw/sprite.h"

namespace game {
struct CombatModifierInstanceData;
}

namespace game::UtilityMethods {

// The text for the tooltip of a reward.
std::string GetRewardDescription(int rewardType, unsigned objectId);
std::string ExplainReward(int rewardType, unsigned objectId);  // the same, but names the creature that a token is for
// The text for tokens of the creature with this name; without a name, for those of a random creature of this rarity.
std::string GetMonsterTokenDescription(const std::string& interfaceName, int rarity);
std::string GetEggTooltip(unsigned eggPID);
std::string GetGachaTicketTooltip(unsigned subCurrencyPID);
engine::Sprite GetSubCurrencyIcon(unsigned subCurrencyPID);
std::string GetSubCurrencyName(unsigned subCurrencyPID);  // the id of its text

std::string GetMonsterGradeLoc(MonsterGrade grade);
std::string GetPlayerName(Gender gender);
std::string GetPlayerNameID(Gender gender);  // InterfaceID of the player's character

// ---- What a modifier does, in one line with pictures ----

struct ModifierLine {
    ModifierType type = ModifierType::Invalid;
    float value = 0;
    int lifetime = 0;              // turns; -1: the whole battle
    int chance = 100;              // percent
    std::string stringValue = {};  // for OnHitEffect: the effect that a hit can cause; its modifiers follow as lines
    ModifierValueType valueType = ModifierValueType::Number;
    ModifierScope scopeType = ModifierScope::None;
    bool active = true;  // false: smaller, and without colour
    int level = 0;       // of the effect that a hit can cause
    bool includeScope = false;
    bool subBulletPoint = false;
};
std::string GetModifierString(const ModifierLine& line);
std::string GetModifierSentence(const ModifierLine& line);  // the same in words, without pictures
ModifierLine GetModifierLine(const CombatModifierInstanceData& modifier, size_t level);  // for a modifier of an effect

// The parts from which GetModifierString() builds its line.
std::string GetDesciptionStringID(ModifierType type, int lifetime);
std::string GetModSpriteString(ModifierType type, float value, int lifeTime);
std::string GetScopeSpriteSpring(ModifierScope scopeType);
std::string GetLifetimSpriteString(int lifetime);

}  // namespace game::UtilityMethods
