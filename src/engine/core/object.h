#pragma once
// Scene objects and the components that give them behaviour.
//
//   Object* card = Object::Create("Card", hand);          // in the scene of its parent, else in the active one
//   auto* label = card->Add<Text>();                      // runs its Awake at once if the card is active
//   Ref<Object> kept = card;                              // null from the moment the card is destroyed
//
// A component's life: Awake (once, when its object is first active) -> OnEnable -> OnStart (before its first update) ->
// Update, LateUpdate ... -> OnDisable -> OnDestroy. All Refs read as null as soon as Destroy is called; the last two
// callbacks run at the end of that frame.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/transform.h"
#include "engine/core/life.h"
#include "engine/core/pose.h"
#include "engine/core/task.h"
#include "engine/data/describe.h"

namespace engine {

class Object;
class Scene;

namespace objects {
void StartNew();
}

enum class Keep { World, Local };  // which placement is preserved when an object's parent changes

class Component : public RefTarget {
public:
    Object* GetObject() const { return object_; }
    const std::string& Name() const;  // the name of its object
    template <class T>
    T* Get() const;  // from the same object; null if it has none

    bool Enabled() const { return enabled_; }  // the component's own switch; its tasks continue while it is off
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return live_; }
    void Destroy();  // this component only

    // Runs the routine up to its first wait. While the object is inactive, this only logs a warning.
    TaskHandle Start(Routine routine) { return StartFor(nullptr, std::move(routine)); }
    // Like Start, on behalf of `sponsor`, a component whose own object may be inactive. The task and its children (see
    // task.h) also end when the sponsor is destroyed. Does nothing if the sponsor is already destroyed.
    TaskHandle StartFor(Component* sponsor, Routine routine);
    void StopAllTasks();
    // Runs `call` after some seconds of game time, unless the component is destroyed first.
    void InvokeLater(float seconds, std::function<void()> call);

    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    // An override of the next three that calls the base class isn't called again, nor in new components of its class.
    virtual void Update();      // called every frame while active and enabled
    virtual void LateUpdate();  // after animations, before drawing
    virtual void OnPhysicsStep();
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnPause(bool paused) {}  // the window was minimised or restored; also called before OnQuit
    virtual void OnFocus(bool focused) {}
    virtual void OnQuit() {}
    virtual void OnChildrenChanged() {}
    virtual void OnParentChanged(Keep kept) {}
    virtual int UpdateOrder() const { return 0; }           // lower numbers run first; if equal, older components
    virtual const Rect* Extent() const { return nullptr; }  // the area it covers, in local space; null: none

protected:
    Component() = default;

private:
    friend class Object;
    friend class CallList;
    friend struct Graveyard;
    friend void objects::StartNew();
    friend std::coroutine_handle<> task::BeginTask(task::Promise&, Component*, Component*);
    void WakeUp();
    void StartUp();
    void Refresh();  // calls OnEnable or OnDisable if it has become active or inactive
    void Unlist();
    void Sponsor(TaskHandle task);
    void Die();

    Object* object_ = nullptr;
    List<task::Record> tasks_;
    std::vector<TaskHandle> sponsored_;
    uint64_t age_ = 0;
    bool enabled_ = true;
    bool awake_ = false;
    bool started_ = false;
    bool live_ = false;
    // For Update, LateUpdate, OnPhysicsStep: false if the component doesn't need the callback.
    bool listed_[3] = {true, true, true};

    DESCRIBE(Component, property(Enabled, "enabled"))
};

class Object final : public RefTarget {
public:
    static Object* Create(std::string name, Object* parent = nullptr);
    // Creates an inactive object, so that it can be filled before its components wake in SetActive(true).
    static Object* CreateInactive(std::string name, Object* parent = nullptr);
    static Object* Create(std::string name, Scene& scene);  // a root; inactive until the scene wakes up

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    const std::string& Tag() const { return tag_; }
    void SetTag(std::string tag) { tag_ = std::move(tag); }
    int Layer() const { return layer_; }  // 0 to 31; decides which cameras draw it, and what it collides with
    void SetLayer(int layer, bool whole_branch = false);
    Scene* GetScene() const { return scene_; }
    void MoveToScene(Scene* scene);  // only for roots; other objects move with their parent

    bool ActiveSelf() const { return active_self_; }    // the object's own switch
    bool ActiveInHierarchy() const { return active_; }  // also needs active parents, and a scene that is awake
    void SetActive(bool active);

    // Destroying twice is harmless.
    void Destroy();
    void DestroyLater(float seconds);  // game time, which also passes while it is inactive

    // ---- Components ----
    template <class T, class... Args>
    T* Add(Args&&... args) {
        return static_cast<T*>(Attach(std::make_unique<T>(std::forward<Args>(args)...)));
    }
    Component* Attach(std::unique_ptr<Component> component);
    // Returns the first component of this type, null if there is none. T may be a base class or an interface.
    template <class T>
    T* Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    template <class T>
    T* GetInChildren(bool inactive_too = false) const;  // searches this object first, then its children
    template <class T>
    std::vector<T*> GetAllInChildren(bool inactive_too = false) const;
    template <class T>
    T* GetInParents() const;  // searches this object first
    const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }

    // ---- Hierarchy ----
    Object* Parent() const { return parent_; }
    void SetParent(Object* parent, Keep keep = Keep::World);
    const std::vector<Object*>& Children() const { return children_; }  // without destroyed ones
    void DestroyChildren();
    Object* Child(std::string_view name) const;  // takes a name or "path/of/names"; finds inactive ones, too
    // Returns a component of a child that must exist: row->Part<Text>("Name").SetContent("Owl"). If it doesn't, this
    // throws: the log names the missing part, and the calling callback or task ends.
    template <class T>
    T& Part(std::string_view path) const;
    int SiblingIndex() const;
    void SetSiblingIndex(int index);            // clamped to the valid range
    bool IsChildOf(const Object* other) const;  // true for the object itself, too
    std::string Path() const;                   // for messages: "Root/Panel/Button"

    // ---- Placement ----
    Vec3 LocalPosition() const { return position_; }
    void SetLocalPosition(Vec3 position) { position_ = position; }
    Quaternion LocalRotation() const { return rotation_; }
    void SetLocalRotation(Quaternion rotation) { rotation_ = rotation; }
    Vec3 LocalAngles() const { return rotation_.EulerAngles(); }
    void SetLocalAngles(Vec3 degrees) { rotation_ = Quaternion::Euler(degrees); }
    Vec3 LocalScale() const { return scale_; }
    void SetLocalScale(Vec3 scale) { scale_ = scale; }  // a negative x mirrors
    Matrix LocalMatrix() const { return poses_ ? Placement() * poses_->Sum() : Placement(); }
    Matrix WorldMatrix() const;
    Vec3 Position() const;  // in the world
    void SetPosition(Vec3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    // Moves the object temporarily (see pose.h). A pose affects LocalMatrix, WorldMatrix and the children, but not the
    // position, rotation and scale of the object that the other functions read and set.
    void SetPose(const void* by, const Pose& pose);
    Pose PoseBy(const void* by) const;
    Rect Extent() const;                                              // of the first component that has any
    float PoseAlpha() const { return poses_ ? poses_->Alpha() : 1; }  // opacity, for drawing

    // ---- Finding, in all loaded scenes, in hierarchy order ----
    static Object* Find(std::string_view name);  // the first active one with exactly this name
    static Object* FindWithTag(std::string_view tag);
    template <class T>
    static T* FindFirst();  // the first component of a type on an active object
    template <class T>
    static std::vector<T*> FindAll(bool inactive_too = false);

    ~Object() override;

private:
    friend class Component;
    friend class Scene;
    friend struct Graveyard;
    explicit Object(std::string name) : name_(std::move(name)) {}
    static Object* Make(std::string name, Object* parent, Scene* scene, bool active);
    Matrix Placement() const { return Matrix::Placed(position_, rotation_, scale_); }
    bool IsAroundActive() const;  // whether its parent is active; for a root, whether its scene is awake
    std::vector<Object*>& Siblings() const;
    void Unhook();
    void Hook(Object* parent, Scene* scene);
    void SetScene(Scene* scene);
    void ApplyActive();
    void Tell(void (Component::*callback)());  // calls it on all components
    static void TellChanged(const std::vector<Ref<Component>>& changed);
    [[noreturn]] void Miss(std::string_view path) const;
    void CollectChanged(bool parent_active, std::vector<Ref<Component>>& changed);
    void Die();
    static const std::vector<Object*>& Roots(size_t scene);  // by the scene's index in Scene::Loaded()
    static size_t SceneCount();

    template <class T>
    void Collect(std::vector<T*>& found, bool inactive_too, bool only_first) const;

    std::string name_, tag_;
    Scene* scene_ = nullptr;
    Object* parent_ = nullptr;
    std::vector<Object*> children_;
    std::vector<std::unique_ptr<Component>> components_;
    Vec3 position_, scale_{1, 1, 1};
    Quaternion rotation_;
    std::unique_ptr<Poses> poses_;
    int layer_ = 0;
    bool active_self_ = true;
    bool active_ = false;
};

// ---- Calls by name, for animation clips, buttons and the console ----

const TypeInfo* TypeOfComponent(const Component& component);  // null if its class isn't registered
// Returns false if the component has no such method.
bool CallMethod(Component& component, std::string_view method, const Argument& argument = {});

// The main loop calls the first five.
namespace objects {
void StartNew();  // calls OnStart of active components that haven't started yet
void Update();
void LateUpdate();
void PhysicsStep();
void FreeDestroyed();
void FreeLater(std::unique_ptr<Scene> scene);  // frees the scene after its objects
template <class Call>
void Tell(Call call);  // calls it with every component of the loaded scenes, even inactive ones
}  // namespace objects

// ---- Templates ----

template <class T>
T* Component::Get() const {
    return object_->Get<T>();
}

template <class T>
T* Object::Get() const {
    for (const auto& component : components_)
        if (auto* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}

template <class T>
std::vector<T*> Object::GetAll() const {
    std::vector<T*> found;
    for (const auto& component : components_)
        if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    return found;
}

template <class T>
void Object::Collect(std::vector<T*>& found, bool inactive_too, bool only_first) const {
    if (!inactive_too && !active_) return;
    for (const auto& component : components_) {
        if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        if (only_first && !found.empty()) return;
    }
    for (const Object* child : children_) {
        child->Collect(found, inactive_too, only_first);
        if (only_first && !found.empty()) return;
    }
}

template <class T>
T* Object::GetInChildren(bool inactive_too) const {
    std::vector<T*> found;
    Collect(found, inactive_too, true);
    return found.empty() ? nullptr : found.front();
}

template <class T>
std::vector<T*> Object::GetAllInChildren(bool inactive_too) const {
    std::vector<T*> found;
    Collect(found, inactive_too, false);
    return found;
}

template <class T>
T& Object::Part(std::string_view path) const {
    const Object* child = Child(path);
    T* part = child ? child->Get<T>() : nullptr;
    if (!part) Miss(path);
    return *part;
}

template <class T>
T* Object::GetInParents() const {
    for (const Object* object = this; object; object = object->parent_)
        if (T* found = object->Get<T>()) return found;
    return nullptr;
}

template <class T>
T* Object::FindFirst() {
    std::vector<T*> found;
    for (size_t scene = 0; scene < SceneCount() && found.empty(); ++scene)
        for (const Object* root : Roots(scene))
            if (found.empty()) root->Collect(found, false, true);
    return found.empty() ? nullptr : found.front();
}

template <class T>
std::vector<T*> Object::FindAll(bool inactive_too) {
    std::vector<T*> found;
    for (size_t scene = 0; scene < SceneCount(); ++scene)
        for (const Object* root : Roots(scene)) root->Collect(found, inactive_too, false);
    return found;
}

template <class Call>
void objects::Tell(Call call) {
    std::vector<Ref<Component>> all;  // a call may destroy other components
    for (Component* component : Object::FindAll<Component>(true)) all.emplace_back(component);
    for (const Ref<Component>& component : all)
        if (component) call(*component);
}

}  // namespace engine
