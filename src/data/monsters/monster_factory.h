#pragma once
// Creates creatures from their stored records, has all pictures, colours and names that belong to them, and loads their
// models for battles and screens.
//
//   auto monster = MonsterFactory::Instance()->GenerateMonsterData(stored);
//   engine::Ref<engine::Object> model = co_await MonsterFactory::LoadMonsterModelForCombatAsync(monster, stage);
//   ...
//   MonsterFactory::Instance()->UnloadMonsterModel(model, true);

#include <functional>
#include <unordered_map>

#include "content/types/modifier_type.h"
#include "core/base/singleton.h"
#include "data/monsters/monster_data.h"

namespace game {

// How a model is shown on a screen.
struct ModelOnScreen {
    float scaleFactor = 1;
    bool dynamicScale = false;  // scaleFactor is the length of its larger side (before InfoScale), not a factor
    MonsterGrade monsterGrade = MonsterGrade::D;
    bool isPlus = false;
    int layer = 0;             // some cameras only see certain layers
    std::string sortingLayer;  // if not empty, the model is drawn in this layer, not with its surroundings
    int orderInLayer = 0;
};

class MonsterFactory final : public MonoSingleton<MonsterFactory> {
public:
    // ---- Values that follow from the stored record: monster_factory.cpp ----

    // Null if there is no such species. The second overload is for creatures whose strength is set by the battle.
    std::shared_ptr<MonsterData> GenerateMonsterData(std::shared_ptr<MonsterInitData> initData) const;
    std::shared_ptr<MonsterData> GenerateMonsterData(std::shared_ptr<MonsterInitData> initData, int rating) const;

    // The overall strength of a creature, without its boosts. The second overload returns at least 1.
    static int CalculateMonsterRating(const MonsterInitData& monster);
    static int CalculateMonsterRating(const ContentMonsterData& content, int level, MonsterGrade grade, bool isPlus);
    // The rating with boosts, as the creature's page shows it.
    static int CalculateBoostedRating(const MonsterInitData& monster);
    static int CalculateAttack(const ContentMonsterData& content, const MonsterInitData& monster, int rating);
    static int CalculateHealth(const ContentMonsterData& content, const MonsterInitData& monster, int rating);
    static float CalculateAbility(const ContentMonsterData& content, const MonsterInitData& monster, int rating);

    // ---- Pictures, colours and names: monster_pictures.cpp ----

    // These return an empty sprite if there is no such picture.
    engine::Sprite GetAtlasSprite(const std::string& name);
    engine::Sprite GetMonsterSprite(const ContentMonsterData& monster);
    // These two show the creature as it looks at this grade.
    engine::Sprite GetMonsterSprite(const ContentMonsterData& monster, MonsterGrade grade);
    engine::Sprite GetMonsterHead(const ContentMonsterData& monster, MonsterGrade grade = MonsterGrade::D);
    engine::Sprite GetMonsterOnStage(const ContentMonsterData& monster);                  // with a dark outline
    static std::string GetFigure(const ContentMonsterData& monster, MonsterGrade grade);  // for bodies::Figure
    engine::Sprite GetMonsterElementIcon(ElementType element);
    engine::Sprite GetMonsterInfoElementSprite(ElementType element);  // the symbol on the element's blocks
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

    static engine::Color GetMonsterElementColor(ElementType element);  // white for elements without a colour
    static std::string GetMonsterElementText(ElementType element, bool includeColorTags);
    static std::string GetMonsterCategoryText(MonsterCategory category, bool includeColorTags);
    static std::string GetMonsterRarityText(int rarity);  // 1 more than the ContentRarity

    // ---- Models: src/monsters/monster_models.cpp ----

    // Adds the model to `parent`, with the look of its grade. Returns null if the parent has been destroyed meanwhile.
    static engine::Async<engine::Ref<engine::Object>> LoadMonsterModelForCombatAsync(
        std::shared_ptr<const MonsterData> monster, engine::Ref<engine::Object> parent);
    engine::Routine LoadMonsterModelForCombat(std::shared_ptr<const MonsterData> monster,
                                              engine::Ref<engine::Object> parent,
                                              std::function<void(engine::Object* model)> callback);
    // These replace all children of `parent`.
    static engine::Async<engine::Ref<engine::Object>> LoadMonsterModelForUIContentDataAsync(
        const ContentMonsterData* monster, engine::Ref<engine::Object> parent, ModelOnScreen look);
    static engine::Async<engine::Ref<engine::Object>> LoadMonsterModelForUIMonsterDataAsync(
        std::shared_ptr<const MonsterData> monster, engine::Ref<engine::Object> parent, ModelOnScreen look);

    // Updates a model on a screen after its creature has risen. The look changes at C and at B.
    static void SetGrade(engine::Object* model, const ContentMonsterData& species, MonsterGrade grade);
    static int GetLook(MonsterGrade grade);
    static void SetWhite(engine::Object* model, float white);  // 1: completely white

    // Destroys the model. With `unload`, this also releases its assets if no model of its kind is left. Otherwise they
    // stay loaded, until ClearUnreferencedMonsters for example.
    void UnloadMonsterModel(engine::Object* model, bool unload);
    void ClearUnreferencedMonsters();
    std::string GetKeyForMonster(const engine::Object* model) const;  // path of its asset, or empty

    DESCRIBE(MonsterFactory)

private:
    struct Model {
        std::vector<engine::Ref<engine::Object>> instances;
        int loads = 0;  // how many times to call DataLoader::ReturnAsset()
    };
    static engine::Async<engine::Ref<engine::Object>> LoadModel(const ContentMonsterData* monster,
                                                                engine::Ref<engine::Object> parent, bool clear_parent);
    static void ReturnModel(const std::string& path, Model& model);

    std::unordered_map<std::string, engine::Sprite> AtlasSprites;
    engine::OrderedMap<std::string, Model> LoadedMonsterModels;  // by path
};

}  // namespace game
