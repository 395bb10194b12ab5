#pragma once
// What happens with the pointer, and who wants to hear of it. A component that implements one of the handlers gets its
// events for everything below its object, unless something nearer takes them.

#include "engine/core/object.h"

namespace engine {

struct PointerEventData {
    Vec2 position;        // on the screen, in pixels from the bottom left
    Vec2 delta;           // how far it went since the event before
    Vec2 press_position;  // where it went down
    Vec2 scroll;          // steps of the wheel; up is positive
    bool dragging = false;
    Ref<Object> target;  // the topmost element under it
    Vec2 velocity;       // pixels a second; at the end of a drag: with which it lets go
};

class IPressHandler {
public:
    virtual ~IPressHandler() = default;
    virtual void OnPress(const PointerEventData& event) = 0;
    virtual void OnRelease(const PointerEventData& event) = 0;  // wherever that is; also when a drag takes over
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
    virtual void OnPrepareDrag(const PointerEventData& event) {}  // it went down; may become a drag
    virtual void OnBeginDrag(const PointerEventData& event) = 0;
    virtual void OnDrag(const PointerEventData& event) = 0;
    virtual void OnEndDrag(const PointerEventData& event) = 0;  // always comes after a begin
};

class IScrollHandler {
public:
    virtual ~IScrollHandler() = default;
    virtual void OnScroll(const PointerEventData& event) = 0;
};

class IKeyHandler {  // while its object has the keyboard, see EventSystem::SetFocus
public:
    virtual ~IKeyHandler() = default;
    virtual void OnKey(int key) = 0;  // an Input::Key
    virtual void OnText(const std::string& text) = 0;
    virtual void OnFocusChanged(bool has_it) = 0;
};

// Calls every handler of a kind on an object: Tell<IClickHandler>(object, &IClickHandler::OnClick, event).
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

// For a drag handler that leaves a drag to others: all its ancestors that handle drags get it, nearest first.
void PassToAncestors(const Component* from, void (IDragHandler::*call)(const PointerEventData&),
                     const PointerEventData& event);

// The object itself or its nearest parent with an active handler of that kind; null when there is none.
template <class Handler>
Object* FindHandler(Object* object) {
    for (; object; object = object->Parent())
        for (const auto& component : object->Components())
            if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.get())) return object;
    return nullptr;
}

}  // namespace engine
