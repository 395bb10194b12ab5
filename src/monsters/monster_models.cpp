// The part of MonsterFactory that loads the models of creatures, adapts them to their grade, and releases their assets.

#include <algorithm>

#include "bodies/figure.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "content/catalogue/monsters.h"
#include "content/loader/data_loader.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/monster_looks.h"
#include "engine/anim/skeleton.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace game {

using engine::Async;
using engine::Object;
using engine::Ref;

namespace {

// Templates. A creature without a model in the content is shown by its painted body (src/bodies/). Without a body, its
// picture is animated in the style of its element.
constexpr const char* kFigure = "creatures/figure";
constexpr const char* kActor = "creatures/actor";
constexpr const char* kShine = "creatures/shiny";

// The category goes before the element: a mechanical creature of Earth sounds like metal, not
// rock.
PhysicalMaterialType MaterialOf(const ContentMonsterData& species) {
    if (species.Category == MonsterCategory::Mechanical) return PhysicalMaterialType::Metal;
    return species.Element == ElementType::Earth ? PhysicalMaterialType::Rock : PhysicalMaterialType::Default;
}

Object* MakeActor(const ContentMonsterData& species, Object* parent) {
    const bool has_body = bodies::FindCreature(species.MonsterID) != nullptr;
    Object* actor = engine::Copy(engine::Template::Load(has_body ? kFigure : kActor), parent);
    if (!has_body) {
        Object& body = *actor->Child("Body");
        if (const engine::Sprite picture = MonsterFactory::Instance()->GetMonsterOnStage(species))
            body.Get<engine::Image>()->SetSprite(picture);
        // The clips are named by element in lower case, so Fire would ask for "creature_fire".
        // Inert and the values after it keep the template's clips.
        if (species.Element < ElementType::Inert)
            body.Get<engine::Skeleton>()->SetClips("creature_" + engine::ToLower(engine::EnumName(species.Element)));
    }
    // Both templates need a CombatSoundData on their root, since it is used without a check.
    auto& voice = *actor->Get<CombatSoundData>();
    voice.SFXRoot = UtilityMethods::GetMonsterSFXRoot(&species);
    voice.type = MaterialOf(species);
    return actor;
}

// Call it once per model: each call for a shiny creature adds another shine as a child.
void Dress(Object* model, const ContentMonsterData& species, MonsterGrade grade, bool is_shiny) {
    MonsterFactory::SetGrade(model, species, grade);
    if (is_shiny) engine::Copy(engine::Template::Load(kShine), model);
}

// Returns the larger side of the bounds that the model declares for its idle animation, or else of its rectangle.
float LargerSide(const Object& model) {
    const auto* idles = model.GetInChildren<CombatAnimationData>(true);
    // Bounds of exactly 1 by 1 count as not declared. The lower limit of 0.01 keeps the caller
    // from dividing by zero.
    if (idles && idles->IdleRenderBounds != engine::Vec2{1, 1})
        return std::max({idles->IdleRenderBounds.x, idles->IdleRenderBounds.y, 0.01f});
    const auto* rect = engine::RectTransform::Of(&model);
    return rect ? std::max({rect->Size().x, rect->Size().y, 1.0f}) : 1;
}

}  // namespace

int MonsterFactory::GetLook(MonsterGrade grade) {
    // Relies on better grades having greater values. Everything below C shares look 0, and
    // everything from B up shares look 2.
    return grade >= MonsterGrade::B ? 2 : grade >= MonsterGrade::C ? 1 : 0;
}

void MonsterFactory::SetGrade(Object* model, const ContentMonsterData& species, MonsterGrade grade) {
    if (!model) return;
    // Figure and skeleton are looked for separately, so a model may have either, both or none.
    if (auto* figure = model->GetInChildren<bodies::Figure>(true)) figure->SetCreature(GetFigure(species, grade));
    if (const auto* skeleton = model->GetInChildren<engine::Skeleton>(true))
        UtilityMethods::SetMonsterSkinByGrade(skeleton->GetObject(), grade, species);
}

void MonsterFactory::SetWhite(Object* model, float white) {
    if (!model) return;
    if (auto* figure = model->GetInChildren<bodies::Figure>(true)) figure->white = white;
    for (engine::Image* part : model->GetAllInChildren<engine::Image>()) part->SetWhite(white);
}

// `species` is valid as long as the parent exists: only a reload destroys the content, and the parent with it.
Async<Ref<Object>> MonsterFactory::LoadModel(const ContentMonsterData* species, Ref<Object> parent, bool clear_parent) {
    // A copy, because the species may be gone after the wait, while the path is still needed to
    // return the asset.
    const std::string path = species->PrefabResourcePath;
    const Ref<Object> original =
        co_await DataLoader::LoadAsync<Object>(path, species->AssetBundleName, species->AssetBundleLoadType);
    // The parent may have been destroyed during the wait. This must be checked before the species
    // is used again, and the asset is returned here because no instance will be recorded for it.
    if (!parent || IsNull()) {
        if (original) DataLoader::ReturnAsset(path, true, true, false);
        co_return nullptr;
    }
    // Cleared only after the wait, so the old model stays on the screen until the new one can
    // replace it.
    if (clear_parent) parent->DestroyChildren();
    Object* instance = original ? engine::Copy(original, parent.Get()) : MakeActor(*species, parent.Get());
    Model& model = Instance()->LoadedMonsterModels[path];
    model.instances.push_back(instance);
    if (original) ++model.loads;
    co_return instance;
}

Async<Ref<Object>> MonsterFactory::LoadMonsterModelForCombatAsync(std::shared_ptr<const MonsterData> monster,
                                                                  Ref<Object> parent) {
    const Ref<Object> model = co_await LoadModel(monster->BaseData, parent, false);
    // The grade and the shine come from the stored record, not from the worked-out properties.
    if (model)
        Dress(model.Get(), *monster->BaseData, MonsterGrade(*monster->InitData->grd), monster->InitData->IsShiny);
    co_return model;
}

engine::Routine MonsterFactory::LoadMonsterModelForCombat(std::shared_ptr<const MonsterData> monster,
                                                          Ref<Object> parent, std::function<void(Object*)> callback) {
    const Ref<Object> model = co_await LoadMonsterModelForCombatAsync(monster, parent);
    // The callback isn't called if the parent was gone before the model was ready.
    if (model) callback(model.Get());
}

Async<Ref<Object>> MonsterFactory::LoadMonsterModelForUIContentDataAsync(const ContentMonsterData* monster,
                                                                         Ref<Object> parent, ModelOnScreen look) {
    const Ref<Object> model = co_await LoadModel(monster, parent, true);
    if (!model) co_return nullptr;
    // Mirror the model, so that it looks to the right, like the player's creatures in a battle.
    const float scale =
        monster->InfoScale * (look.dynamicScale ? look.scaleFactor / LargerSide(*model) : look.scaleFactor);
    model->SetLocalScale({-scale, scale, 1});
    Dress(model.Get(), *monster, look.monsterGrade, look.isPlus);
    // Follows Dress, so that a shine is already among the children when the layer is set.
    model->SetLayer(look.layer, true);
    // Without a sortingLayer, orderInLayer is ignored as well.
    if (!look.sortingLayer.empty()) {
        auto* canvas = model->Get<engine::Canvas>();
        if (!canvas) canvas = model->Add<engine::Canvas>();
        canvas->SetHasOwnOrder(true);
        canvas->SetSortingLayer(look.sortingLayer);
        canvas->SetSortingOrder(look.orderInLayer);
    }
    co_return model;
}

Async<Ref<Object>> MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(std::shared_ptr<const MonsterData> monster,
                                                                         Ref<Object> parent, ModelOnScreen look) {
    // The look is the routine's own copy. Whatever grade and shine the caller put in it are
    // replaced by those of the creature.
    look.monsterGrade = MonsterGrade(*monster->InitData->grd);
    look.isPlus = monster->InitData->IsShiny;
    co_return co_await LoadMonsterModelForUIContentDataAsync(monster->BaseData, parent, look);
}

std::string MonsterFactory::GetKeyForMonster(const Object* model) const {
    for (const auto& [path, known] : LoadedMonsterModels)
        if (engine::Contains(known.instances, model, &Ref<Object>::Get)) return path;
    return {};
}

// Destroys the model even if it isn't in the list. With unload false, the assets stay loaded for
// the next instance, until ClearUnreferencedMonsters or a later unload returns them.
void MonsterFactory::UnloadMonsterModel(Object* model, bool unload) {
    if (!model) return;
    if (const std::string path = GetKeyForMonster(model); !path.empty()) {
        Model& known = LoadedMonsterModels[path];
        // Taken out before ReturnModel counts what is left: the model is only destroyed further
        // down, so its reference would still count as alive.
        std::erase_if(known.instances, [&](const Ref<Object>& instance) { return instance.Get() == model; });
        if (unload) ReturnModel(path, known);
    }
    model->Destroy();
}

void MonsterFactory::ClearUnreferencedMonsters() {
    // ReturnModel keeps the entry in the map, so the loop may call it while walking through.
    for (auto& [path, model] : LoadedMonsterModels) ReturnModel(path, model);
}

// Releases the assets once no instance is left. Instances that were destroyed without UnloadMonsterModel don't count.
void MonsterFactory::ReturnModel(const std::string& path, Model& model) {
    std::erase_if(model.instances, [](const Ref<Object>& instance) { return !instance; });
    if (!model.instances.empty()) return;
    // Returns all loads together. After two loads with two instances, unloading the first returns
    // nothing and unloading the second returns both. The counter ends at 0, so calling this again
    // does no harm.
    for (; model.loads > 0; --model.loads) DataLoader::ReturnAsset(path, true, true, false);
}

}  // namespace game
