#pragma once
// Events of the pointer and the keyboard, and their handlers. A component that implements a handler gets the events for
// its object and everything below it, unless a handler further down takes them.

#include "engine/core/object.h"

namespace engine {

struct PointerEventData {
    Vec2 position;        // on the screen, in pixels from the bottom left
    Vec2 delta;           // movement since the previous event
    Vec2 press_position;  // where the last press was
    Vec2 scroll;          // steps of the wheel; up is positive
    bool dragging = false;
    Ref<Object> target;  // the topmost element under the pointer
    Vec2 velocity;       // pixels per second; at the end of a drag: the speed at the release
};

class IPressHandler {
public:
    virtual ~IPressHandler() = default;
    virtual void OnPress(const PointerEventData& event) = 0;
    virtual void OnRelease(const PointerEventData& event) = 0;  // wherever the release is; also when a drag takes over
};

class IClickHandler {  // pressed and released over the same object
public:
    virtual ~IClickHandler() = default;
    virtual void OnClick(const PointerEventData& event) = 0;
};

class IHoverHandler {
public:
    virtual ~IHoverHandler() = default;
    virtual void OnEnter(const PointerEventData& event) = 0;
    virtual void OnExit(const PointerEventData& event) = 0;
};

class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    virtual void OnPrepareDrag(const PointerEventData& event) {}  // a press that may become a drag
    virtual void OnBeginDrag(const PointerEventData& event) = 0;
    virtual void OnDrag(const PointerEventData& event) = 0;
    // Follows OnBeginDrag(), unless the handler was disabled meanwhile.
    virtual void OnEndDrag(const PointerEventData& event) = 0;
};

class IScrollHandler {
public:
    virtual ~IScrollHandler() = default;
    virtual void OnScroll(const PointerEventData& event) = 0;
};

class IKeyHandler {  // gets what is typed while its object has the focus, see EventSystem::SetFocus
public:
    virtual ~IKeyHandler() = default;
    virtual void OnKey(int key) = 0;  // an Input::Key
    virtual void OnText(const std::string& text) = 0;
    virtual void OnFocusChanged(bool has_focus) = 0;
};

// Calls every active handler of a kind on an object: Tell<IClickHandler>(object, &IClickHandler::OnClick, event).
template <class Handler, class... Args>
void Tell(const Ref<Object>& object, void (Handler::*call)(Args...), std::type_identity_t<Args>... args) {
    if (!object) return;
    std::vector<Ref<Component>> handlers;  // a handler may add, remove or destroy others
    for (const auto& component : object->Components())
        if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.get()))
            handlers.emplace_back(component.get());
    for (const Ref<Component>& component : handlers)
        if (component) (dynamic_cast<Handler*>(component.Get())->*call)(args...);
}

// Passes a drag on to all drag handlers above `from`, nearest first: for a drag handler that doesn't want it.
void PassToAncestors(const Component* from, void (IDragHandler::*call)(const PointerEventData&),
                     const PointerEventData& event);

// Returns the object itself or its nearest parent with an active handler of that kind; null: there is none.
template <class Handler>
Object* FindHandler(Object* object) {
    for (; object; object = object->Parent())
        for (const auto& component : object->Components())
            if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.get())) return object;
    return nullptr;
}

}  // namespace engine
