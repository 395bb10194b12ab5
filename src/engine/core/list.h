#pragma once
// An intrusive list: the links are part of the items, so that adding and removing never allocate. An item is in one
// list at most, and leaves it when it is destroyed.

#include <utility>

namespace engine {

struct Link {
    constexpr Link() : previous(this), next(this) {}
    ~Link() { Leave(); }
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;

    bool Alone() const { return next == this; }
    void Leave() {
        previous->next = next;
        next->previous = previous;
        previous = next = this;
    }

    Link* previous;
    Link* next;
};

template <class T>  // derives from Link
class List {
public:
    constexpr List() = default;
    ~List() {
        while (T* first = First()) first->Leave();
    }

    bool Empty() const { return head_.Alone(); }
    T* First() const { return Empty() ? nullptr : static_cast<T*>(head_.next); }
    void Push(T& item) {
        if (!item.Alone()) item.Leave();
        item.previous = head_.previous;
        item.next = &head_;
        head_.previous->next = &item;
        head_.previous = &item;
    }
    // Moves all items of the other list to the end of this one, in order.
    void TakeAll(List& other) {
        if (other.Empty()) return;
        Link* first = std::exchange(other.head_.next, &other.head_);
        Link* last = std::exchange(other.head_.previous, &other.head_);
        first->previous = head_.previous;
        head_.previous->next = first;
        last->next = &head_;
        head_.previous = last;
    }

    template <class Call>
    void ForEach(Call call) const {  // the call must not change the list
        for (const Link* link = head_.next; link != &head_; link = link->next) call(static_cast<const T&>(*link));
    }

private:
    Link head_;
};

}  // namespace engine
