/*
 * Finds, creates, registers and destroys the singletons behind MonoSingleton. Two lists are
 * shared: All() holds every constructed singleton and is what searches go through, while
 * `registry` holds those passed to AddSingleton(), in that order. Instance() calls FindOrCreate()
 * only while it has no instance, and that registers the result. ClearAllSingletons() later takes
 * the registry apart from the back.
 */
#include "core/base/singleton.h"

#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/core/scene.h"

namespace game {

SYSTEM(KernelInstance)

namespace {

std::vector<engine::Ref<MonoSingletonBase>> registry;

// All existing singletons, including those in templates and on inactive objects. Searching all objects took too long.
std::vector<MonoSingletonBase*>& All() {
    // Never deleted, so that singletons destroyed while the program ends can still remove
    // themselves from it.
    static auto* all = new std::vector<MonoSingletonBase*>;
    return *all;
}

// A singleton on an inactive object isn't found, so for the callers it doesn't exist. The result
// is in order of construction.
std::vector<MonoSingletonBase*> ActiveOfKind(const SystemKind& kind) {
    std::vector<MonoSingletonBase*> found;
    for (MonoSingletonBase* singleton : All()) {
        const engine::Object* object = engine::Ref(singleton) ? singleton->GetObject() : nullptr;
        if (object && object->ActiveInHierarchy() && kind.is(*singleton)) found.push_back(singleton);
    }
    return found;
}

void ReportAbstract(std::string_view type) {
    engine::Log(
        engine::LogLevel::Error, "Singleton",
        std::string(type) +
            " could not be created and the singleton will not be valid, ensure a valid instance is available in "
            "the scene before using. We're you trying to create an abstract type?");
}

}  // namespace

MonoSingletonBase::MonoSingletonBase() {
    All().push_back(this);
}
MonoSingletonBase::~MonoSingletonBase() {
    std::erase(All(), this);
}

const std::vector<engine::Ref<MonoSingletonBase>>& MonoSingletonBase::ActiveMonoSingletons() {
    return registry;
}

void MonoSingletonBase::AddSingleton(MonoSingletonBase* singleton) {
    if (!engine::Contains(registry, singleton->GetLife(), &engine::Ref<MonoSingletonBase>::GetLife))
        registry.emplace_back(singleton);
}

void MonoSingletonBase::ClearAllSingletons() {
    // Takes the list out first, since destroying a singleton erases its entry from `registry`,
    // which would disturb the loop. Persistent singletons lose their entry, too, but keep their
    // instance.
    const std::vector<engine::Ref<MonoSingletonBase>> all = std::exchange(registry, {});
    // An entry may be null by now if an earlier step also destroyed its component.
    for (auto singleton = all.rbegin(); singleton != all.rend(); ++singleton)
        if (*singleton && !dynamic_cast<IPersistent*>(singleton->Get())) (*singleton)->ClearInstance();
}

void MonoSingletonBase::OnDestroy() {
    OnSingletonDestroy();
    std::erase_if(registry, [this](const auto& singleton) { return singleton.GetLife() == GetLife(); });
}

// With several candidates, the one constructed first wins and an error is logged; the others stay,
// and no object is renamed.
MonoSingletonBase* MonoSingletonBase::FindOrCreate(const SystemKind& kind) {
    std::vector<MonoSingletonBase*> found = ActiveOfKind(kind);
    if (found.empty()) {
        if (!kind.make) {
            ReportAbstract(kind.name);
            return nullptr;
        }
        // Create it in the boot scene, which is never unloaded, and not in the scene that needs the singleton first.
        engine::Object* object = engine::Object::Create("Singleton", *engine::Scene::Boot());
        found.push_back(static_cast<MonoSingletonBase*>(object->Attach(kind.make())));
        // Lets Leave() remove the whole object later, not just the component.
        found.front()->has_own_object_ = true;
    }
    if (found.size() > 1)
        ReportSeveral(*found.front()->GetObject());
    else
        found.front()->GetObject()->SetName("(singleton) " + std::string(kind.name));
    AddSingleton(found.front());
    return found.front();
}

// Unlike FindOrCreate(), this doesn't create, rename, register or report anything, so it suits
// code that is shutting down.
MonoSingletonBase* MonoSingletonBase::FindFirst(const SystemKind& kind) {
    const std::vector<MonoSingletonBase*> found = ActiveOfKind(kind);
    return found.empty() ? nullptr : found.front();
}

// An object that wasn't created here may carry other components, so only this component is
// destroyed.
void MonoSingletonBase::Leave() {
    if (has_own_object_)
        GetObject()->Destroy();
    else
        Destroy();
}

void MonoSingletonBase::ReportSeveral(const engine::Object& first) {
    engine::Log(engine::LogLevel::Error, "Singleton",
                "Something went really wrong " + first.Name() +
                    " - there should never be more than 1 singleton! Reopening the scene might fix it.");
}

}  // namespace game
