#pragma once
// Creatures and effects that act: a file of clips (see clip.h) names their animations, and the events in those deal
// the damage. A clip moves the parts of its object, or the one picture that it is, so that it breathes, hops, lunges,
// shakes and falls; "creature" has all usual animations, and stands in for a model that is missing.
//
//   skeleton->Set("att_regular");                    // now, replacing what runs
//   skeleton->Queue("idle", true);                   // after it
//   co_await skeleton->Set("hit");                   // until it has ended, all its events first; or was replaced
//   skeleton->event.Add(this, &Fighter::OnBlow);     // void OnBlow(ClipEvent event)

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/animated.h"
#include "engine/anim/clip.h"
#include "engine/anim/clip_picture.h"
#include "engine/core/event.h"
#include "engine/data/describe.h"

namespace engine {

class Skeleton final : public Animated {
public:
    const std::string& Clips() const { return name_; }
    void SetClips(const std::string& name);
    std::string first = "idle";  // plays in a loop from the start

    // An animation that the model lacks does nothing, and the wait for it ends at once.
    Async<void> Set(std::string_view animation, bool loop = false);
    Async<void> Queue(std::string_view animation, bool loop = false);
    // Goes on after the last event with that text. What lies before it isn't seen any more, and doesn't happen.
    void SkipPast(std::string_view event_text);
    void Clear();
    const std::string& Playing() const;  // the last one set or begun; empty after Clear
    bool Has(std::string_view animation) const { return Find(animation) != nullptr; }
    float Length(std::string_view animation) const { return Has(animation) ? Find(animation)->length : 0; }

    // All come in the animation phase. One that is replaced still has its events while it turns into the next.
    Event<std::string> started, completed;  // the animation; a loop completes every round
    Event<ClipEvent> event;

    // All events of the model, by the names that they have on this skeleton.
    std::vector<std::string> EventNames() const;
    void RenameEvent(std::string_view event, std::string_view name);

    // A skin is the sprite to show. False when the model has no such one.
    bool HasSkin(std::string_view skin) const;
    bool SetSkin(std::string_view skin);
    bool SetSkin(int index);

    bool Mirrored() const { return mirrored_; }
    void SetMirrored(bool mirrored);

    float height = 128;  // of the picture, in units: moves are measured in it
    float feet = -64;    // how far from the middle they are; they stay where they are when it squashes and leans

private:
    struct Entry {
        const Clip* clip;
        bool loop;
        Completion<void> ended;
        float time = 0, age = 0;  // a loop's time starts anew, its age doesn't
        size_t next_event = 0;
        bool complete = false;
        uint16_t sequence = task::running_sequence;
    };
    using EntryPtr = std::shared_ptr<Entry>;  // handlers may replace the one that is running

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
    ClipPicture picture_;
    EntryPtr now_;
    bool begun_ = false;
    std::vector<EntryPtr> leaving_;  // replaced, and turning into the present one
    std::vector<EntryPtr> queue_;
    OrderedMap<std::string, std::string> renamed_;
    bool mirrored_ = false;

    DESCRIBE(Skeleton, base(Animated), property(Clips, "clips"), property(Mirrored, "mirrored"),
             fields(first, height, feet))
};

}  // namespace engine
