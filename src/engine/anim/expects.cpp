/*
 * Checks whether the calls that components wait for are really made by the clips of their
 * animators. Add collects what classes expect after a trigger or state, DeclaredBy gathers it for
 * one class, and FindMissingCalls follows the clips and describes what is left over. Declarations
 * must be added before a class is first looked up, because its list is then kept as it is.
 */
#include <algorithm>
#include <typeindex>
#include <unordered_map>

#include "engine/anim/animator.h"

namespace engine {
namespace expects {
namespace {

struct Declaration {
    bool (*is_waiter)(const Component&);
    std::vector<Expected> all;
};

std::vector<Declaration>& Declarations() {
    // Created on first use, so Add also works while static objects are being initialized, in
    // whatever order.
    static auto* all = new std::vector<Declaration>;
    return *all;
}

// Returns what the component's class and its base classes declare, cached per class.
const std::vector<Expected>& DeclaredBy(const Component& waiter) {
    static auto* known = new std::unordered_map<std::type_index, std::vector<Expected>>;
    const auto [place, added] = known->try_emplace(typeid(waiter));
    // The answers for this one object are kept for its whole class, so is_waiter must depend on
    // the type alone.
    if (added)
        for (const Declaration& declaration : Declarations())
            if (declaration.is_waiter(waiter))
                place->second.insert(place->second.end(), declaration.all.begin(), declaration.all.end());
    return place->second;
}

}  // namespace

void Add(bool (*is_waiter)(const Component&), std::vector<Expected> all) {
    Declarations().push_back({is_waiter, std::move(all)});
}

// Returns null if nothing is declared for this start. Otherwise the pointer leads into the cached
// list, and the first declaration with that start counts.
const std::vector<std::string>* Find(const Component& waiter, std::string_view start) {
    const std::vector<Expected>& all = DeclaredBy(waiter);
    const auto found = std::ranges::find(all, start, &Expected::start);
    return found == all.end() ? nullptr : &found->calls;
}

}  // namespace expects

namespace {

// Returns whether the animator has a clip for this trigger or state. `lacking` gets the expected calls that neither
// this clip nor the clips after it make.
bool FindLacking(const Animator& animator, const Expected& expected, std::vector<std::string>& lacking) {
    const std::shared_ptr<const ClipSet> clips = ClipSet::Load(animator.Clips());
    if (!clips) return false;
    const Transition* transition = clips->TransitionFor(expected.start);
    const Clip* clip = clips->Find(transition ? transition->to : expected.start);
    if (!clip) return false;
    lacking = expected.calls;
    // Clips may follow each other in a circle, so the steps are limited: with 3 clips it looks at
    // 4 at most, enough to reach each one.
    for (size_t step = 0; clip && step <= clips->clips.Size(); ++step, clip = clips->Find(clip->then))
        std::erase_if(lacking, [&](const std::string& call) { return clip->HasEvent(call); });
    return true;
}

}  // namespace

// Assumes that a component's animator is on the same object or below it.
std::vector<std::string> FindMissingCalls(const Object* root) {
    std::vector<std::string> lines;
    for (const Component* waiter : root ? root->GetAllInChildren<Component>(true) : Object::FindAll<Component>(true)) {
        for (const Expected& expected : expects::DeclaredBy(*waiter)) {
            std::vector<std::string> missing = expected.calls;
            std::string clip = "no clip";
            for (const Animator* animator : waiter->GetObject()->GetAllInChildren<Animator>(true)) {
                std::vector<std::string> lacking;
                // The animator that lacks the fewest calls is reported, and the later one on a
                // tie. If none has a clip for this start, all expected calls count as missing.
                if (!FindLacking(*animator, expected, lacking) || lacking.size() > missing.size()) continue;
                missing = lacking;
                clip = animator->Clips() + "/" + expected.start;
            }
            for (const std::string& call : missing)
                lines.push_back(waiter->GetObject()->Path() + ": nothing calls '" + call + "' after '" +
                                expected.start + "' (" + clip + ")");
        }
    }
    return lines;
}

}  // namespace engine
