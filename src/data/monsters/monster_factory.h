#pragma once
// Makes creatures: works them out from what is stored of them, knows all pictures, colours and names that belong to
// them, and puts their models on battlefields and screens.
//
//   auto creature = MonsterFactory::Instance()->GenerateMonsterData(stored);
//   engine::Ref<engine::Object> model = co_await MonsterFactory::LoadMonsterModelForCombatAsync(creature, stage);
//   ...
//   MonsterFactory::Instance()->UnloadMonsterModel(model, true);

#include <functional>
#include <unordered_map>

#include "content/types/modifier_type.h"
#include "core/base/singleton.h"
#include "data/monsters/monster_data.h"

namespace game {

// How a model stands on a screen.
struct ModelOnScreen {
    float scaleFactor = 1;
    bool dynamicScale = false;  // however large the model is, its larger side takes what the factor says
    MonsterGrade monsterGrade = MonsterGrade::D;
    bool isPlus = false;
    int layer = 0;             // for cameras that see only some
    std::string sortingLayer;  // with a name, it is drawn apart from its surroundings
    int orderInLayer = 0;
};

class MonsterFactory final : public MonoSingleton<MonsterFactory> {
public:
    // ---- What follows from what is stored: monster_factory.cpp ----

    // Null when there is no such species. The second form is for those who are as strong as a battle wants them.
    std::shared_ptr<MonsterData> GenerateMonsterData(std::shared_ptr<MonsterInitData> initData) const;
    std::shared_ptr<MonsterData> GenerateMonsterData(std::shared_ptr<MonsterInitData> initData, int rating) const;

    // How strong a creature is, all in all; the second form never gives less than 1.
    static int CalculateMonsterRating(const MonsterInitData& monster);
    static int CalculateMonsterRating(const ContentMonsterData& content, int level, MonsterGrade grade, bool isPlus);
    // With its boosts: what its page says, and what it is in a fight.
    static int CalculateBoostedRating(const MonsterInitData& monster);
    static int CalculateAttack(const ContentMonsterData& content, const MonsterInitData& monster, int rating);
    static int CalculateHealth(const ContentMonsterData& content, const MonsterInitData& monster, int rating);
    static float CalculateAbility(const ContentMonsterData& content, const MonsterInitData& monster, int rating);

    // ---- Pictures, colours and names: monster_pictures.cpp ----

    // None where there is no such picture.
    engine::Sprite GetAtlasSprite(const std::string& name);
    engine::Sprite GetMonsterSprite(const ContentMonsterData& monster);
    engine::Sprite GetMonsterSprite(const ContentMonsterData& monster, MonsterGrade grade);  // with the looks of it
    engine::Sprite GetMonsterHead(const ContentMonsterData& monster, MonsterGrade grade = MonsterGrade::D);
    engine::Sprite GetMonsterOnStage(const ContentMonsterData& monster);                  // with a dark outline
    static std::string GetFigure(const ContentMonsterData& monster, MonsterGrade grade);  // the creature of a Figure
    engine::Sprite GetMonsterElementIcon(ElementType element);
    engine::Sprite GetMonsterInfoElementSprite(ElementType element);  // a larger one
    engine::Sprite GetMonsterElementBackground(ElementType element);
    engine::Sprite GetMonsterClassIcon(MonsterClass monsterClass);
    engine::Sprite GetMonsterClassStatIcon(MonsterClass monsterClass);
    engine::Sprite GetMonsterCategoryIcon(MonsterCategory category, bool active);
    engine::Sprite GetGradeIcon(MonsterGrade grade);
    engine::Sprite GetTokenFrameByRarity(ContentRarity rarity);
    engine::Sprite GetTokenBGByRarity(ContentRarity rarity);
    engine::Sprite GetMonsterCombatRarirtyIcon(ContentRarity rarity);
    engine::Sprite GetMonsterCollectionRarirtyIcon(ContentRarity rarity);
    engine::Sprite GetRarityIcon();
    engine::Sprite GetRarityBGIcon();
    engine::Sprite GetModifierIcon(ModifierType type, bool opponent);

    // The parts of a creature's card.
    engine::Sprite GetMonsterCardBG(const MonsterData& monster);
    engine::Sprite GetMonsterCardDefaultGradeBG(MonsterGrade grade, bool mythical);
    engine::Sprite GetMonsterCardPlusGradeSprite(MonsterGrade grade);  // none for D, C, B, A and S
    engine::Sprite GetGradeFrame(MonsterGrade grade, bool mythical);
    engine::Sprite GetMonsterCollectionRarityFrame(const MonsterData& monster);
    engine::Sprite GetMonsterCollectionItemRarityFrame(const MonsterData& monster);
    engine::Sprite GetMonsterCollectionItemElementSprite(ElementType element);

    static engine::Color GetMonsterElementColor(ElementType element);  // white for what has none
    static std::string GetMonsterElementText(ElementType element, bool includeColorTags);
    static std::string GetMonsterCategoryText(MonsterCategory category, bool includeColorTags);
    static std::string GetMonsterRarityText(int rarity);  // from 1

    // ---- Models: src/monsters/monster_models.cpp ----

    // On the parent's place, with the looks of its grade. Null when the parent is gone meanwhile.
    static engine::Async<engine::Ref<engine::Object>> LoadMonsterModelForCombatAsync(
        std::shared_ptr<const MonsterData> monster, engine::Ref<engine::Object> parent);
    engine::Routine LoadMonsterModelForCombat(std::shared_ptr<const MonsterData> monster,
                                              engine::Ref<engine::Object> parent,
                                              std::function<void(engine::Object* model)> callback);
    // In place of all that the parent has.
    static engine::Async<engine::Ref<engine::Object>> LoadMonsterModelForUIContentDataAsync(
        const ContentMonsterData* monster, engine::Ref<engine::Object> parent, ModelOnScreen look);
    static engine::Async<engine::Ref<engine::Object>> LoadMonsterModelForUIMonsterDataAsync(
        std::shared_ptr<const MonsterData> monster, engine::Ref<engine::Object> parent, ModelOnScreen look);

    // A model on a screen that has just risen. There are three looks: from C and from B on it has more about it.
    static void SetGrade(engine::Object* model, const ContentMonsterData& species, MonsterGrade grade);
    static int GetLook(MonsterGrade grade);
    static void SetWhite(engine::Object* model, float white);  // 1: a shape of pure light

    // Destroys it. With `unload`, what it was made of goes with the last one of its kind; else with the next
    // ClearUnreferencedMonsters.
    void UnloadMonsterModel(engine::Object* model, bool unload);
    void ClearUnreferencedMonsters();
    std::string GetKeyForMonster(const engine::Object* model) const;  // where it came from; empty for a stranger

    DESCRIBE(MonsterFactory)

private:
    struct Model {
        std::vector<engine::Ref<engine::Object>> instances;
        int loads = 0;  // to be given back
    };
    static engine::Async<engine::Ref<engine::Object>> LoadModel(const ContentMonsterData* monster,
                                                                engine::Ref<engine::Object> parent, bool clear_parent);
    static void ReturnModel(const std::string& path, Model& model);

    std::unordered_map<std::string, engine::Sprite> AtlasSprites;
    engine::OrderedMap<std::string, Model> LoadedMonsterModels;  // by path
};

}  // namespace game
