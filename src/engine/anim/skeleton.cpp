/*
 * Plays clips on an object by keeping one current entry, a queue behind it, and a list of replaced
 * entries that still blend out. Set and Queue only store entries; Animate begins the current one
 * on its first call and moves its time on in later ones, showing the picture, raising due events
 * and completing it, which begins the next in the queue. Event handlers may call back into these
 * methods and replace the current entry, so the steps hold shared pointers and compare them with
 * now_ before they go on.
 */
#include "engine/anim/skeleton.h"

#include <algorithm>
#include <cmath>

#include "engine/base/contains.h"

namespace engine {

REGISTER(Skeleton)

// ---- The model ----

void Skeleton::SetClips(const std::string& name) {
    if (name == name_) return;
    Clear();
    name_ = name;
    // Entries point into the model's clips without owning them, so Clear has to drop them before
    // the model is released.
    model_ = nullptr;
    if (IsActiveAndEnabled()) Appear();
}

const ClipSet* Skeleton::Model() const {
    // Loads on first use. If "creature" can't be loaded either, the result is null, and the next
    // call tries again.
    if (!model_) model_ = ClipSet::Load(name_);
    if (!model_) model_ = ClipSet::Load("creature");
    return model_.get();
}

const Clip* Skeleton::Find(std::string_view animation) const {
    return Model() ? Model()->Find(animation) : nullptr;
}

std::vector<std::string> Skeleton::EventNames() const {
    std::vector<std::string> names;
    if (!Model()) return names;
    for (const auto& [name, clip] : Model()->clips) {
        for (const ClipEvent& event : clip.events) {
            // Renames aren't chained: with a to b and b to c, event a is reported as b.
            const std::string* renamed = renamed_.Find(event.call);
            const std::string& own = renamed ? *renamed : event.call;
            if (!engine::Contains(names, own)) names.push_back(own);
        }
    }
    return names;
}

void Skeleton::RenameEvent(std::string_view event, std::string_view name) {
    renamed_[std::string(event)] = name;
}

bool Skeleton::HasSkin(std::string_view skin) const {
    return Model() && Model()->skins.Contains(std::string(skin));
}

bool Skeleton::SetSkin(std::string_view skin) {
    if (!HasSkin(skin)) return false;
    const std::string& sprite = Model()->skins.at(std::string(skin));
    if (sprite.empty()) return true;  // this skin keeps the current sprite
    // Finds the field by its name, so any described component with a "sprite" takes the skin.
    for (const auto& component : GetObject()->Components()) {
        const TypeInfo* type = TypeOfComponent(*component);
        if (const Field* field = type ? type->FindField("sprite") : nullptr) SetFromText(*component, *field, sprite);
    }
    return true;
}

bool Skeleton::SetSkin(int index) {
    if (!Model() || index < 0 || size_t(index) >= Model()->skins.Size()) return false;
    return SetSkin(Model()->skins.At(size_t(index)).first);
}

void Skeleton::SetMirrored(bool mirrored) {
    if (mirrored == mirrored_) return;
    mirrored_ = mirrored;
    const Vec3 scale = GetObject()->LocalScale();  // x is already negative in a copy of a mirrored object
    // Sets the sign instead of multiplying by it: an x of -2 stays -2 when mirroring is turned on,
    // where a factor of -1 would make it 2.
    GetObject()->SetLocalScale({std::copysign(scale.x, mirrored ? -1.0f : 1.0f), scale.y, scale.z});
}

// ---- Playback ----

Async<void> Skeleton::Set(std::string_view animation, bool loop) {
    const Clip* clip = Find(animation);
    if (!clip) return CompletedAsync();
    // The queue is emptied first, so the loop walks a list that reactions to a completion can't
    // change.
    for (const EntryPtr& entry : std::exchange(queue_, {})) entry->ended.Complete();
    if (now_) {
        now_->ended.Complete();
        // An entry that was replaced before it began was never shown, so it neither blends out nor
        // raises events.
        if (begun_) leaving_.push_back(now_);
    }
    now_ = std::make_shared<Entry>(clip, loop);
    begun_ = false;
    return WaitFor(*now_);
}

Async<void> Skeleton::Queue(std::string_view animation, bool loop) {
    const Clip* clip = Find(animation);
    if (!clip) return CompletedAsync();
    // A finished clip that doesn't loop stays current but never completes again, so nothing would
    // take the new entry from the queue.
    if (!now_ || (now_->complete && !now_->loop)) return Set(animation, loop);
    queue_.push_back(std::make_shared<Entry>(clip, loop));
    return WaitFor(*queue_.back());
}

// Animations don't advance while the skeleton is hidden or disabled, so awaiting one then ends at once.
Async<void> Skeleton::WaitFor(const Entry& entry) const {
    if (!Enabled() || !GetObject()->ActiveInHierarchy()) entry.ended.Complete();
    return entry.ended.Get();
}

void Skeleton::SkipPast(std::string_view event_text) {
    if (!now_ || !begun_) return;
    const std::vector<ClipEvent>& events = now_->clip->events;
    // Searches backwards and stops at the events already raised. With the texts hit, x, hit, end
    // and none raised yet, next becomes 3, so only end is still to come.
    size_t next = events.size();
    while (next > now_->next_event && events[next - 1].text != event_text) --next;
    if (next == now_->next_event) return;
    now_->next_event = next;
    now_->time = std::max(now_->time, events[next - 1].at);
    now_->age = 0;  // restarts the blending, from the current picture
    playback_.Begin(*GetObject(), now_->clip);
}

void Skeleton::Clear() {
    for (const EntryPtr& entry : std::exchange(queue_, {})) entry->ended.Complete();
    if (now_) now_->ended.Complete();
    now_ = nullptr;
    leaving_.clear();
    playback_.Rest();
}

const std::string& Skeleton::Playing() const {
    static const std::string nothing;
    return now_ ? now_->clip->name : nothing;
}

// An entry kept from before the object was hidden simply goes on. Otherwise Id 7 gives 7 * 0.618 =
// 4.326, so a clip of 2 seconds starts at 0.326 of its length, 0.652 seconds.
void Skeleton::Appear() {
    if (now_ || !Has(first)) return;
    Set(first, true);
    // Each creature starts at its own time, so that those side by side don't breathe in step.
    now_->time = now_->clip->length * float(std::fmod(double(Id() % 1000) * 0.618, 1.0));
}

// The current animation resumes when the object is shown again, but code that awaits it doesn't wait for that.
void Skeleton::Vanish() {
    if (now_) now_->ended.Complete();
    for (const EntryPtr& entry : queue_) entry->ended.Complete();
}

// ---- In the animation phase ----

void Skeleton::Animate(float seconds) {
    if (!now_) return;
    if (!begun_) return Begin();  // its time starts with the next frame
    if (seconds <= 0) return;
    // If a handler of a leaving entry replaces the current one, neither the old nor the new one
    // advances below in this call.
    const EntryPtr entry = now_;
    if (!leaving_.empty())
        for (const EntryPtr& old : std::vector(leaving_)) Advance(old, seconds);
    if (entry == now_) Advance(entry, seconds);
}

void Skeleton::Begin() {
    begun_ = true;
    // Without blending, replaced entries are dropped at once, and their remaining events aren't
    // raised.
    if (now_->clip->blend <= 0) leaving_.clear();
    playback_.pivot = {0, feet};
    playback_.step = height;
    playback_.Begin(*GetObject(), now_->clip);
    playback_.Show(now_->time, 0);
    started.Raise(now_->clip->name);
}

void Skeleton::Advance(const EntryPtr& entry, float seconds) {
    const Clip& clip = *entry->clip;
    const bool wanted = GetHurry() == Hurry::Everything || task::IsHurried(entry->sequence);
    const bool hurry = wanted && !entry->loop && entry == now_;
    // In a hurry, a clip of 0.8 seconds at 0.3 jumps to at least 1.1, so it raises all its events
    // and completes in this call. Loops are exempt, as they have no end.
    entry->time += hurry ? std::max(seconds, clip.length) : seconds;
    entry->age += seconds;
    if (entry == now_) {
        playback_.Show(entry->loop && clip.length > 0 ? std::fmod(entry->time, clip.length) : entry->time, entry->age);
        if (entry->age >= clip.blend) leaving_.clear();
    }
    // Each pass handles one round. A loop of 0.5 seconds whose time reaches 1.6 completes three
    // times and goes on at 0.1. A loop of zero length completes once per call.
    do {
        RaiseEvents(*entry);
        if (entry->time < clip.length) return;
        if (entry == now_ && (entry->loop || !entry->complete)) Complete(entry);
        if (!entry->loop) return;
        entry->time = clip.length > 0 ? entry->time - clip.length : 0;
        entry->next_event = 0;
    } while (entry == now_ && clip.length > 0);
}

// Raises all events that are due, even if a handler replaces the entry meanwhile: a hit that is due still lands.
void Skeleton::RaiseEvents(Entry& entry) {
    const std::vector<ClipEvent>& events = entry.clip->events;
    while (Exists() && entry.next_event < events.size() && events[entry.next_event].at <= entry.time) {
        // The index moves on before the handler runs, so an event isn't raised twice. The copy
        // lets the name change without touching the model's clip.
        ClipEvent happened = events[entry.next_event++];
        if (const std::string* renamed = renamed_.Find(happened.call)) happened.call = *renamed;
        event.Raise(std::move(happened));
    }
}

void Skeleton::Complete(const EntryPtr& entry) {
    // Set before the handlers run, so that a Queue call from one starts its animation directly if
    // this clip doesn't loop.
    entry->complete = true;
    completed.Raise(entry->clip->name);
    entry->ended.Complete();
    if (entry != now_ || queue_.empty()) return;
    now_ = queue_.front();
    queue_.erase(queue_.begin());
    Begin();
}

}  // namespace engine
