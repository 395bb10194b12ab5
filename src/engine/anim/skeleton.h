#pragma once
// Plays the animations of creatures and effects. They come from a clip file, the model (see clip.h), and their events
// deal the damage in battles. A clip moves the parts of the object, or its single picture, to make it breathe, hop,
// lunge, shake and fall. The model "creature" has the common animations, and replaces models that are missing.
//
//   skeleton->Set("att_regular");                    // now, replacing the current one
//   skeleton->Queue("idle", true);                   // after the current one
//   co_await skeleton->Set("hit");                   // until it has ended and raised all events, or was replaced
//   skeleton->event.Add(this, &Fighter::OnBlow);     // void OnBlow(ClipEvent event)

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/animated.h"
#include "engine/anim/clip.h"
#include "engine/anim/clip_playback.h"
#include "engine/core/event.h"
#include "engine/data/describe.h"

namespace engine {

class Skeleton final : public Animated {
public:
    const std::string& Clips() const { return name_; }
    void SetClips(const std::string& name);
    std::string first = "idle";  // the animation that loops at the start; empty: none

    // If the model lacks the animation, nothing happens, and the result is already complete.
    Async<void> Set(std::string_view animation, bool loop = false);
    Async<void> Queue(std::string_view animation, bool loop = false);
    // Skips the current animation to just after its last event with that text. Skipped events aren't raised.
    void SkipPast(std::string_view event_text);
    void Clear();
    const std::string& Playing() const;  // the current animation; empty after Clear
    bool Has(std::string_view animation) const { return Find(animation) != nullptr; }
    float Length(std::string_view animation) const { return Has(animation) ? Find(animation)->length : 0; }

    // Raised in the animation phase. A replaced animation still raises its events while it blends into the next one.
    Event<std::string> started, completed;  // with the animation's name; a loop completes in every round
    Event<ClipEvent> event;

    // Returns the names of all events of the model, including the effect of RenameEvent on this skeleton.
    std::vector<std::string> EventNames() const;
    void RenameEvent(std::string_view event, std::string_view name);

    // A skin is a sprite to show. SetSkin returns false if the model has no such skin.
    bool HasSkin(std::string_view skin) const;
    bool SetSkin(std::string_view skin);
    bool SetSkin(int index);

    bool Mirrored() const { return mirrored_; }
    void SetMirrored(bool mirrored);

    float height = 128;  // of the creature, in units; a clip's move by 1 is this long
    float feet = -64;    // y of the feet in the object's space; they stay in place when a clip scales or turns it

private:
    struct Entry {
        const Clip* clip;
        bool loop;
        Completion<void> ended;
        float time = 0, age = 0;  // seconds; every round of a loop resets time, but not age
        size_t next_event = 0;
        bool complete = false;
        uint16_t sequence = task::running_sequence;
    };
    using EntryPtr = std::shared_ptr<Entry>;  // handlers may replace the running entry

    void Appear() override;
    void Vanish() override;
    void Animate(float seconds) override;
    Async<void> WaitFor(const Entry& entry) const;
    void Begin();
    void Advance(const EntryPtr& entry, float seconds);
    void RaiseEvents(Entry& entry);
    void Complete(const EntryPtr& entry);
    const ClipSet* Model() const;
    const Clip* Find(std::string_view animation) const;

    std::string name_ = "creature";
    mutable std::shared_ptr<const ClipSet> model_;
    ClipPlayback playback_;
    EntryPtr now_;
    bool begun_ = false;
    std::vector<EntryPtr> leaving_;  // replaced entries that still blend into the current one
    std::vector<EntryPtr> queue_;
    OrderedMap<std::string, std::string> renamed_;
    bool mirrored_ = false;

    DESCRIBE(Skeleton, base(Animated), property(Clips, "clips"), property(Mirrored, "mirrored"),
             fields(first, height, feet))
};

}  // namespace engine
