#pragma once
// What the player reads about a reward, an item, a grade, or what an effect does in battle. Without a text for it, most
// are empty.

#include <string>

#include "content/types/modifier_type.h"
#include "content/types/vocabulary.h"
#include "data/records/user_data.h"
#include "engine/draw/sprite.h"

namespace game {
struct CombatModifierInstanceData;
}

namespace game::UtilityMethods {

// For the tool tip of a reward.
std::string GetRewardDescription(int rewardType, unsigned objectId);
std::string ExplainReward(int rewardType, unsigned objectId);  // the same, and of a token also whose it is
// Of the creature with that name; without a name, of any creature of the rarity.
std::string GetMonsterTokenDescription(const std::string& interfaceName, int rarity);
std::string GetEggTooltip(unsigned eggPID);
std::string GetGachaTicketTooltip(unsigned subCurrencyPID);
engine::Sprite GetSubCurrencyIcon(unsigned subCurrencyPID);
std::string GetSubCurrencyName(unsigned subCurrencyPID);  // the id of its text

std::string GetMonsterGradeLoc(MonsterGrade grade);
std::string GetPlayerName(Gender gender);
std::string GetPlayerNameID(Gender gender);  // by which dialogues know him

// ---- What a modifier does, in one line with pictures ----

struct ModifierLine {
    ModifierType type = ModifierType::Invalid;
    float value = 0;
    int lifetime = 0;  // turns; -1: the whole battle
    int chance = 100;
    std::string stringValue = {};  // for OnHitEffect: the effect that a hit can have. Its modifiers follow in lines
    ModifierValueType valueType = ModifierValueType::Number;
    ModifierScope scopeType = ModifierScope::None;
    bool active = true;  // the others are smaller, and without colour
    int level = 0;       // of the effect of a hit
    bool includeScope = false;
    bool subBulletPoint = false;
};
std::string GetModifierString(const ModifierLine& line);
std::string GetModifierSentence(const ModifierLine& line);  // the same in words, without pictures
ModifierLine GetModifierLine(const CombatModifierInstanceData& modifier, size_t level);  // as an effect has it

// Its parts.
std::string GetDesciptionStringID(ModifierType type, int lifetime);
std::string GetModSpriteString(ModifierType type, float value, int lifeTime);
std::string GetScopeSpriteSpring(ModifierScope scopeType);
std::string GetLifetimSpriteString(int lifetime);

}  // namespace game::UtilityMethods
