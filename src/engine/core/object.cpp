/*
 * Manages objects and their components from creation to destruction, and calls them each frame. A
 * component wakes when its object is first active; Refresh then adds it to the call lists or
 * removes it whenever its live state changes. Destruction has two stages: Die ends the Life and
 * the calls at once, while OnDisable, OnDestroy and the release of memory wait in the graveyard
 * for FreeDestroyed. Pointers to destroyed objects therefore stay usable for the rest of the
 * frame. Callbacks may change the hierarchy, so loops around them go by index or over copies that
 * hold a Ref or Life.
 */
#include "engine/core/object.h"

#include <algorithm>
#include <array>
#include <map>
#include <stdexcept>
#include <typeinfo>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/core/event.h"
#include "engine/core/scene.h"

namespace engine {

// The components that get one kind of call, in the order of their keys. A removed component leaves a gap, and an added
// one waits in `joining_`. Before the next run, all gaps are removed and all added components sorted in at once. This
// makes it cheap to show and hide screens with thousands of components, even during a run.
class CallList {
public:
    using Callback = void (Component::*)();
    CallList(int phase, Callback callback) : phase_(phase), callback_(callback) {}

    void Add(Component* component) {
        if (!component->listed_[phase_]) return;
        const Entry entry{{component->UpdateOrder(), component->age_}, component};
        // During a run, a gap isn't refilled: the component would get its call in this run if its
        // place is still ahead. It goes to joining_ and waits for the next run.
        if (Entry* gap = running_ ? nullptr : Find(entries_, entry.key)) {
            gap->component = component;  // removed and added again between two runs
            return;
        }
        // A gap with the same key has to be reused here, too. With two entries of one key, a later
        // Remove might find the gap and leave the live entry in the list.
        if (joining_gaps_) {
            SortJoining();
            if (Entry* gap = Find(joining_, entry.key)) {
                gap->component = component;
                return;
            }
        }
        // Ages grow, so components with equal UpdateOrder() usually arrive sorted: after {0, 7},
        // the key {0, 8} keeps the flag, while {-1, 9} clears it.
        sorted_ &= joining_.empty() || joining_.back().key < entry.key;
        joining_.push_back(entry);
    }

    // Leaves a gap instead of erasing, so that a run in progress can go on. UpdateOrder() must
    // still return what it did in Add: otherwise the search misses the entry, and the list keeps a
    // pointer to a component that may be freed.
    void Remove(const Component* component) {
        if (!component->listed_[phase_]) return;
        const Key key{component->UpdateOrder(), component->age_};
        // Both lists are searched, because a component that was removed and added again during a
        // run has a gap here and a live entry in joining_.
        if (Entry* entry = Find(entries_, key)) entry->component = nullptr, gaps_ = true;
        if (joining_.empty()) return;
        SortJoining();
        if (Entry* entry = Find(joining_, key)) entry->component = nullptr, joining_gaps_ = true;
    }

    // Ends the calls to a component that doesn't need them. Components of its class that are added later never get any.
    void Forget(Component* component) {
        // Must come before the flag is cleared, since Remove ignores components that aren't
        // listed.
        Remove(component);
        component->listed_[phase_] = false;
        Idle(*component)[size_t(phase_)] = true;
    }
    // One flag for each phase, by the dynamic class of the component. A class seen for the first
    // time starts with all flags false, so its components are listed for all three calls. The map
    // is never destroyed.
    static std::array<bool, 3>& Idle(const Component& component) {
        static auto* classes = new std::unordered_map<const std::type_info*, std::array<bool, 3>>;
        return (*classes)[&typeid(component)];
    }

    void Run() {
        Settle();
        running_ = true;
        // The vector keeps its size and place during the run: Add only appends to joining_, and
        // Remove only sets pointers to null. A component removed by an earlier callback is thus
        // skipped.
        for (const Entry& entry : entries_) {
            if (!entry.component) continue;
            try {
                (entry.component->*callback_)();
            } catch (...) {
                event::LogFailure();
            }
            task::RunReady();
        }
        running_ = false;
    }

private:
    using Key = std::pair<int, uint64_t>;  // UpdateOrder(), then age
    // The key is stored, not read from the component, so that a gap can still be found and keeps
    // the list sorted.
    struct Entry {
        Key key;
        Component* component;  // null: a gap
    };

    // A binary search, so the list must be sorted. This holds for entries_ at any time, and for
    // joining_ after SortJoining.
    static Entry* Find(std::vector<Entry>& list, const Key& key) {
        const auto place = std::ranges::lower_bound(list, key, {}, &Entry::key);
        return place != list.end() && place->key == key ? &*place : nullptr;
    }
    void SortJoining() {
        if (!std::exchange(sorted_, true)) std::ranges::sort(joining_, {}, &Entry::key);
    }
    void Settle() {
        const auto is_gap = [](const Entry& entry) { return !entry.component; };
        if (std::exchange(gaps_, false)) std::erase_if(entries_, is_gap);
        if (joining_.empty()) return;
        SortJoining();
        if (std::exchange(joining_gaps_, false)) std::erase_if(joining_, is_gap);
        // One merge takes linear time however many components have joined; inserting each would
        // move the rest of the list every time. The swap keeps both buffers for later runs.
        merged_.clear();
        std::ranges::merge(entries_, joining_, std::back_inserter(merged_), {}, &Entry::key, &Entry::key);
        entries_.swap(merged_);
        joining_.clear();
    }

    int phase_;
    Callback callback_;
    std::vector<Entry> entries_, joining_;
    std::vector<Entry> merged_;  // a member, so that its memory is reused
    bool running_ = false;
    bool gaps_ = false, joining_gaps_ = false;
    bool sorted_ = true;  // whether joining_ is sorted
};

namespace {

template <class Call>
void Guarded(Call call) {
    try {
        call();
    } catch (...) {
        event::LogFailure();
    }
}

}  // namespace

// Destroyed objects and components, and unloaded scenes, until the end of the frame.
struct Graveyard {
    // Owned, and deleted by FreeDestroyed. Only the top of a destroyed branch is listed; its
    // children are deleted by the destructor.
    std::vector<Object*> objects;
    std::vector<std::unique_ptr<Component>> components;
    std::vector<std::unique_ptr<Scene>> scenes;

    // Die leaves live_ and awake_ as they were, so they tell here which callbacks are still due. A
    // component that never woke gets neither. Each flag is cleared before its callback, which
    // therefore can't run twice.
    static void Leave(Component& component) {
        if (std::exchange(component.live_, false)) Guarded([&] { component.OnDisable(); });
        if (std::exchange(component.awake_, false)) Guarded([&] { component.OnDestroy(); });
        task::RunReady();
    }
    static void Leave(Object& object) {
        if (object.Exists()) object.Die();  // added below a parent that was already destroyed
        // A component's callbacks run before those of the objects below it. The index allows for
        // components and children that callbacks add.
        for (size_t i = 0; i < object.components_.size(); ++i) Leave(*object.components_[i]);
        for (size_t i = 0; i < object.children_.size(); ++i) Leave(*object.children_[i]);
    }
};

namespace {

// Unique for each component, so no two keys in a call list are equal.
uint64_t next_age = 1;
std::vector<Ref<Component>> new_components;  // waiting for OnStart
Graveyard graveyard;

// Calls that are due later, sorted by game time. Those with the same time run in the order in which they were added.
struct Delayed {
    Life owner;
    std::function<void()> call;
};
std::multimap<double, Delayed> delayed;

// The phase is also the index into listed_ and into the flags of Idle.
CallList& Calls(int phase) {
    static CallList lists[3] = {{0, &Component::Update}, {1, &Component::LateUpdate}, {2, &Component::OnPhysicsStep}};
    return lists[phase];
}

void CallDelayed() {
    if (delayed.empty() || delayed.begin()->first > Clock::Now()) return;
    // Includes calls that are due exactly now: at 2.0, those for 1.5 and 2.0 run, and one for 2.5
    // stays.
    const auto end = delayed.upper_bound(Clock::Now());
    // Copied first, so that calls added by these wait for the next frame.
    const std::vector<std::pair<double, Delayed>> due(delayed.begin(), end);
    // Erased before any call runs. A call added with a delay of 0 would otherwise land in this
    // range and be erased without having run.
    delayed.erase(delayed.begin(), end);
    for (const auto& [time, entry] : due) {
        // Checked right before the call, because an earlier one may have destroyed the owner.
        if (entry.owner.Exists()) Guarded(entry.call);
        task::RunReady();
    }
}

}  // namespace

namespace event {
void LogFailure() {
    try {
        // Rethrows the exception that the caller's catch block is handling, to find out its type.
        // Without such an exception, this would end the program.
        throw;
    } catch (const std::exception& error) {
        LogError(std::string("A callback failed: ") + error.what());
    } catch (...) {
        LogError("A callback failed");
    }
}
}  // namespace event

// ---- Component ----

const std::string& Component::Name() const {
    return object_->Name();
}

// These three run if a class doesn't override them, or if its override has nothing to do and calls the base class. In
// both cases, the component needn't be called again.
void Component::Update() {
    Calls(0).Forget(this);
}
void Component::LateUpdate() {
    Calls(1).Forget(this);
}
void Component::OnPhysicsStep() {
    Calls(2).Forget(this);
}

void Component::SetEnabled(bool enabled) {
    enabled_ = enabled;
    // Before the component has woken, only the flag is kept; WakeUp applies it later.
    if (awake_) Refresh();
}

// Awake runs once, when the object is first active, even if the component itself is disabled.
// OnEnable needs both.
void Component::WakeUp() {
    if (awake_ || !object_->ActiveInHierarchy()) return;
    awake_ = true;
    Guarded([&] { Awake(); });
    // Awake may have destroyed the component. Its memory lasts until the end of the frame, so
    // asking is still possible.
    if (Exists()) Refresh();
}

void Component::Refresh() {
    const bool live = Exists() && enabled_ && object_->ActiveInHierarchy();
    if (live == live_) return;
    // Set before the callbacks: if OnEnable disables the component again, the nested Refresh sees
    // the change, finds the component in the lists and calls OnDisable.
    live_ = live;
    if (live) {
        for (int phase : {0, 1, 2}) Calls(phase).Add(this);
        // May queue a component twice if it is disabled and enabled again before its start;
        // StartUp ignores the second entry.
        if (!started_) new_components.emplace_back(this);
        Guarded([&] { OnEnable(); });
    } else {
        Unlist();
        Guarded([&] { OnDisable(); });
    }
}

void Component::StartUp() {
    // A component that isn't live now loses its place in the queue, but Refresh queues it again
    // once it is, because started_ is still false.
    if (started_ || !live_) return;
    started_ = true;
    Guarded([&] { OnStart(); });
}

void Component::Unlist() {
    for (int phase : {0, 1, 2}) Calls(phase).Remove(this);
}

// Only ends the Life, the calls and the tasks. OnDisable and OnDestroy follow in Graveyard::Leave.
void Component::Die() {
    EndLife();
    if (live_) Unlist();
    StopAllTasks();
    // The member is emptied first, so that a call to Sponsor while a task stops can't change the
    // vector being looped over.
    for (TaskHandle& task : std::exchange(sponsored_, {})) task.Stop();
}

void Component::Sponsor(TaskHandle task) {
    // Handles that read as false are only cleared out when the vector is full. This limits its
    // growth without a search on each call.
    if (sponsored_.size() == sponsored_.capacity())
        std::erase_if(sponsored_, [](const TaskHandle& old) { return !old; });
    sponsored_.push_back(task);
}

void Component::Destroy() {
    if (!Exists()) return;
    Die();
    auto& siblings = object_->components_;
    auto place = std::ranges::find_if(siblings, [&](const auto& component) { return component.get() == this; });
    // Ownership moves to the graveyard, so a component can destroy itself inside its own callback
    // and still return from it.
    graveyard.components.push_back(std::move(*place));
    siblings.erase(place);
}

// Counts game time, so a pause delays the call. It is dropped if the component is destroyed first,
// but not if it is merely disabled.
void Component::InvokeLater(float seconds, std::function<void()> call) {
    delayed.emplace(Clock::Now() + double(seconds), Delayed{GetLife(), std::move(call)});
}

// ---- Object: birth and death ----

Object* Object::Make(std::string name, Object* parent, Scene* scene, bool active) {
    auto* object = new Object(std::move(name));
    object->active_self_ = active;
    // Must come before IsAroundActive, which reads the parent or scene set here. A parent's scene
    // takes precedence over the given one.
    object->Hook(parent, parent ? parent->scene_ : scene);
    object->active_ = active && object->IsAroundActive();
    if (parent) {
        object->layer_ = parent->layer_;
        parent->Tell(&Component::OnChildrenChanged);
    }
    return object;
}

Object* Object::Create(std::string name, Object* parent) {
    return Make(std::move(name), parent, Scene::Active(), true);
}
Object* Object::CreateInactive(std::string name, Object* parent) {
    return Make(std::move(name), parent, Scene::Active(), false);
}
Object* Object::Create(std::string name, Scene& scene) {
    return Make(std::move(name), nullptr, &scene, true);
}

Object::~Object() {
    for (Object* child : children_) delete child;
}

// Ends the whole branch before any OnDisable or OnDestroy runs, so that these callbacks see all of
// it as destroyed.
void Object::Die() {
    EndLife();
    active_ = false;
    for (auto& component : components_) {
        component->Die();
    }
    for (Object* child : children_) child->Die();
}

void Object::Destroy() {
    if (!Exists()) return;
    Object* parent = parent_;
    // The object leaves its parent's list first, so that the parent finds it gone when
    // OnChildrenChanged is called below.
    Unhook();
    Die();
    graveyard.objects.push_back(this);
    if (parent) parent->Tell(&Component::OnChildrenChanged);
}

void Object::DestroyChildren() {
    if (!Exists() || children_.empty()) return;
    // Emptying the list at once saves searching it for each child, and the parent is told only
    // once.
    for (Object* child : std::exchange(children_, {})) {
        child->Die();
        graveyard.objects.push_back(child);
    }
    Tell(&Component::OnChildrenChanged);
}

void Object::DestroyLater(float seconds) {
    // Capturing `this` works because CallDelayed checks the Life before it makes the call.
    delayed.emplace(Clock::Now() + double(seconds), Delayed{GetLife(), [this] { Destroy(); }});
}

Component* Object::Attach(std::unique_ptr<Component> component) {
    Component* added = component.get();
    added->object_ = this;
    added->age_ = next_age++;
    const std::array<bool, 3>& idle = CallList::Idle(*added);
    for (size_t phase : {0, 1, 2}) added->listed_[phase] = !idle[phase];
    // Must come before WakeUp: Awake may destroy the component, and Destroy looks for it in this
    // list. The age is set earlier because it is part of the key in the call lists.
    components_.push_back(std::move(component));
    added->WakeUp();
    return added;
}

// ---- Object: activity ----

void Object::SetActive(bool active) {
    if (active == active_self_ || !Exists()) return;
    active_self_ = active;
    // Below an inactive parent, this changes nothing yet: the new flag counts once the parent
    // becomes active.
    ApplyActive();
}

bool Object::IsAroundActive() const {
    return parent_ ? parent_->active_ : scene_->awake_;
}

// The whole branch gets its new state before any callback runs. Parents are called before their children.
void Object::ApplyActive() {
    // Holds Refs, because a callback may destroy components that are still to be told.
    std::vector<Ref<Component>> changed;
    CollectChanged(IsAroundActive(), changed);
    TellChanged(changed);
}

void Object::TellChanged(const std::vector<Ref<Component>>& changed) {
    for (const Ref<Component>& component : changed) {
        if (!component) continue;
        if (component->awake_)
            component->Refresh();
        else
            component->WakeUp();
        // Tasks survive the disabling of their component, but not the deactivation of its object.
        // The state is read after the callbacks, so an object that they have activated again keeps
        // its tasks.
        if (component && !component->object_->active_) component->StopAllTasks();
    }
}

void Object::CollectChanged(bool parent_active, std::vector<Ref<Component>>& changed) {
    const bool active = parent_active && active_self_;
    // If this object's state stays the same, so does that of everything below it, and the branch
    // can be skipped.
    if (active == active_) return;
    active_ = active;
    for (auto& component : components_) changed.emplace_back(component.get());
    for (Object* child : children_) child->CollectChanged(active, changed);
}

// Loops by index, because a callback may add and remove components.
void Object::Tell(void (Component::*callback)()) {
    for (size_t i = 0; i < components_.size(); ++i) (components_[i].get()->*callback)();
}

// ---- Object: hierarchy ----

std::vector<Object*>& Object::Siblings() const {
    return parent_ ? parent_->children_ : scene_->roots_;
}

// Looks at the last sibling first: an unloading scene removes its roots from the end, and searching all of them each
// time would be slow.
void Object::Unhook() {
    std::vector<Object*>& siblings = Siblings();
    if (!siblings.empty() && siblings.back() == this)
        siblings.pop_back();
    else
        std::erase(siblings, this);
}

// Only links the object, as the last sibling. Callers must unhook it first, and afterwards bring
// its activity up to date.
void Object::Hook(Object* parent, Scene* scene) {
    parent_ = parent;
    SetScene(scene);
    Siblings().push_back(this);
}

void Object::SetScene(Scene* scene) {
    // Relies on a branch always being in one scene as a whole: if the top is right, so are the
    // children.
    if (scene_ == scene) return;
    scene_ = scene;
    for (Object* child : children_) child->SetScene(scene);
}

void Object::SetParent(Object* parent, Keep keep) {
    if (parent == parent_ || !Exists()) return;
    // An object counts as its own child here, so this also refuses to make it its own parent.
    if (parent && parent->IsChildOf(this)) {
        LogError("'" + Path() + "' can't become a child of its own child '" + parent->Path() + "'");
        return;
    }
    // Both must be taken before Unhook and Hook, because they are computed through the current
    // parent.
    const Matrix world = parent_ ? parent_->WorldMatrix() * Placement() : Placement();
    const Quaternion rotation = Rotation();
    Object* old_parent = parent_;
    Unhook();
    Hook(parent, parent ? parent->scene_ : scene_);
    if (keep == Keep::World) {
        const Matrix local = parent ? parent->WorldMatrix().Inverse() * world : world;
        // Lengths are never negative, so a mirrored matrix is recognized by its negative volume,
        // and the sign goes to x. For the axes (-2, 0, 0), (0, 1, 0) and (0, 0, 1), the volume is
        // -2 and the scale becomes (-2, 1, 1). Shear, which a rotated object gets from an unevenly
        // scaled parent, can't be kept.
        const float mirror = Dot(Cross(local.right, local.up), local.forward) < 0 ? -1.0f : 1.0f;
        position_ = local.origin;
        rotation_ = parent ? parent->Rotation().Inverse() * rotation : rotation;
        scale_ = {Length(local.right) * mirror, Length(local.up), Length(local.forward)};
    }
    // Follows the new placement, so that OnEnable and other callbacks already see it.
    ApplyActive();
    for (Object* changed : {old_parent, parent})
        if (changed) changed->Tell(&Component::OnChildrenChanged);
    for (size_t i = 0; i < components_.size(); ++i) components_[i]->OnParentChanged(keep);
}

void Object::MoveToScene(Scene* scene) {
    if (!scene || !Exists()) return;
    if (parent_) {
        LogError("'" + Path() + "' has a parent: only a root can move to another scene");
        return;
    }
    Unhook();
    Hook(nullptr, scene);
    // The scenes may differ in whether they are awake, which decides if a root is active.
    ApplyActive();
}

Object* Object::Child(std::string_view name) const {
    const size_t slash = name.find('/');
    for (Object* child : children_) {
        if (child->name_ != name.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return child;
        // Siblings may share a name: if the first "a" has no "b", the path "a/b" is still looked
        // up in the next "a". Inactive children are found, too.
        if (Object* found = child->Child(name.substr(slash + 1))) return found;
    }
    return nullptr;
}

void Object::Miss(std::string_view path) const {
    // Looks the path up again to tell a missing object from a missing component.
    const char* problem = Child(path) ? "has no such component" : "isn't there";
    throw std::runtime_error("'" + Path() + "/" + std::string(path) + "' " + problem);
}

int Object::SiblingIndex() const {
    const std::vector<Object*>& siblings = Siblings();
    return int(std::ranges::find(siblings, this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    if (!Exists()) return;
    std::vector<Object*>& siblings = Siblings();
    std::erase(siblings, this);
    // The index counts without the object itself: in A, B, C, moving A to 1 gives B, A, C. Indexes
    // out of range lead to the first or last place.
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
    if (parent_) parent_->Tell(&Component::OnChildrenChanged);
}

bool Object::IsChildOf(const Object* other) const {
    for (const Object* object = this; object; object = object->parent_)
        if (object == other) return true;
    return false;
}

std::string Object::Path() const {
    return parent_ ? parent_->Path() + "/" + name_ : name_;
}

void Object::SetLayer(int layer, bool whole_branch) {
    layer_ = layer;
    if (whole_branch)
        for (Object* child : children_) child->SetLayer(layer, true);
}

// ---- Object: placement ----

Matrix Object::WorldMatrix() const {
    // Computed anew through all parents on each call, so the cost grows with the depth; nothing
    // has to be updated when a parent moves.
    return parent_ ? parent_->WorldMatrix() * LocalMatrix() : LocalMatrix();
}
Vec3 Object::Position() const {
    return parent_ ? parent_->WorldMatrix() * position_ : position_;
}
void Object::SetPosition(Vec3 position) {
    // If a parent's scale is 0, the inverse maps everything to the origin, and the local position
    // becomes 0.
    position_ = parent_ ? parent_->WorldMatrix().Inverse() * position : position;
}
Quaternion Object::Rotation() const {
    return parent_ ? parent_->Rotation() * rotation_ : rotation_;
}
void Object::SetRotation(Quaternion rotation) {
    rotation_ = parent_ ? parent_->Rotation().Inverse() * rotation : rotation;
}
void Object::SetPose(const void* by, const Pose& pose) {
    // A pose that is neutral except for its pivot has no effect to store, so no memory is
    // allocated for it.
    if (!poses_ && pose == Pose{.pivot = pose.pivot}) return;
    if (!poses_) poses_ = std::make_unique<Poses>();
    poses_->Set(by, pose);
    // Freed when the last pose is gone, so that objects without poses only carry a null pointer.
    if (poses_->Empty()) poses_ = nullptr;
}
Pose Object::PoseBy(const void* by) const {
    const Pose* pose = poses_ ? poses_->Of(by) : nullptr;
    return pose ? *pose : Pose();
}

Rect Object::Extent() const {
    for (const auto& component : components_)
        if (const Rect* extent = component->Extent()) return *extent;
    return {};
}

// ---- Object: finding ----

const std::vector<Object*>& Object::Roots(size_t scene) {
    return Scene::Loaded()[scene]->Roots();
}
size_t Object::SceneCount() {
    return Scene::Loaded().size();
}

namespace {
template <class Test>
Object* FindActive(const std::vector<Object*>& objects, const Test& test) {
    for (Object* object : objects) {
        // An inactive object hides its whole branch. Otherwise, an object is tested before its
        // children, and these before its next sibling.
        if (!object->ActiveInHierarchy()) continue;
        if (test(*object)) return object;
        if (Object* found = FindActive(object->Children(), test)) return found;
    }
    return nullptr;
}

template <class Test>
Object* FindInScenes(const Test& test) {
    for (const Scene* scene : Scene::Loaded())
        if (Object* found = FindActive(scene->Roots(), test)) return found;
    return nullptr;
}
}  // namespace

Object* Object::Find(std::string_view name) {
    return FindInScenes([&](const Object& object) { return object.Name() == name; });
}

Object* Object::FindWithTag(std::string_view tag) {
    return FindInScenes([&](const Object& object) { return object.Tag() == tag; });
}

// ---- By name ----

const TypeInfo* TypeOfComponent(const Component& component) {
    return TypeRegistry::Instance().Find(typeid(component));
}

bool CallMethod(Component& component, std::string_view method, const Argument& argument) {
    const TypeInfo* type = TypeOfComponent(component);
    // A class that isn't registered and a method that doesn't exist both give false, and nothing
    // is called.
    const Method* found = type ? type->FindMethod(method) : nullptr;
    if (found) found->Call(WholeObject(&component), argument);
    return found;
}

// ---- For the main loop ----

namespace objects {

void StartNew() {
    // Components that are added meanwhile are started, too: their first update may come in this frame.
    for (size_t i = 0; i < new_components.size(); ++i) {
        // A copy, because OnStart may add components, and the growing vector would move its items.
        const Ref<Component> component = new_components[i];
        if (component) component->StartUp();
        task::RunReady();
    }
    new_components.clear();
}

void Update() {
    CallDelayed();
    StartNew();  // components that the delayed calls have created
    Calls(0).Run();
}
void LateUpdate() {
    Calls(1).Run();
}
void PhysicsStep() {
    StartNew();  // components that the previous step has created
    Calls(2).Run();
}

void FreeDestroyed() {
    // Callbacks may destroy more objects; the limit is for callbacks that never stop doing so.
    for (int round = 0; round < 100 && (!graveyard.objects.empty() || !graveyard.components.empty()); ++round) {
        // Callbacks below put newly destroyed objects into the emptied lists, which the next round
        // handles. What is left after the last round waits for the next frame.
        const std::vector<Object*> dead = std::exchange(graveyard.objects, {});
        std::vector<std::unique_ptr<Component>> components = std::exchange(graveyard.components, {});
        for (const auto& component : components) Graveyard::Leave(*component);
        // All callbacks of a round run before anything is deleted, so they can still reach the
        // other destroyed objects.
        for (Object* object : dead) Graveyard::Leave(*object);
        components.clear();  // before their objects, which destructors may still use
        for (Object* object : dead) delete object;
    }
    // Scenes go last, because destroyed objects keep a pointer to theirs.
    graveyard.scenes.clear();
}

void FreeLater(std::unique_ptr<Scene> scene) {
    graveyard.scenes.push_back(std::move(scene));
}

}  // namespace objects

}  // namespace engine
