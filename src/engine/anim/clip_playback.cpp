/*
 * Evaluates a clip's keyed tracks at a given time and writes the result to objects as poses,
 * tints, active flags and component fields. Begin binds each track to a Part, reusing those of
 * earlier clips, and keeps the values on show as the start of the blend. Show collects the
 * objects' own values, lets the tracks change them in order, blends, and hands every part to Place
 * or Paint. Rest is a Show without tracks, after which the parts are forgotten. The clip isn't
 * owned, so it must stay alive until the next Begin or Rest.
 */
#include "engine/anim/clip_playback.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/data/codec.h"

namespace engine {
namespace {

using Values = ClipTrack::Values;

// The pose that changes nothing: 0 for what is added, 1 for what is multiplied. JoinOf's indices
// and the names in Place rely on this order.
constexpr std::array<float, 8> kPoseAtRest{0, 0, 0, 0, 1, 1, 0, 1};

// ---- Numeric fields of any type ----

// Calls `use` with a handle of the field's type, an empty value, and the count of its numbers. Returns false if the
// field isn't numeric.
template <class Use>
bool WithNumbers(const Field* field, Use use) {
    // The first argument only names the type. A handle that doesn't fit the field is false, so the
    // chain below goes on to the next type.
    const auto try_as = [&]<class T>(T, int count) {
        const FieldHandle<T> handle(field);
        if (handle) use(handle, T(), count);
        return bool(handle);
    };
    return try_as(float(), 1) || try_as(Color(), 4) || try_as(Vec2(), 2) || try_as(Vec3(), 3) || try_as(bool(), 1) ||
           try_as(int(), 1) || try_as(double(), 1);
}

// The numbers must lie next to each other in memory, because callers copy `count` floats from this
// address on.
float* Numbers(Color& value) {
    return &value.r;
}
float* Numbers(Vec2& value) {
    return &value.x;
}
float* Numbers(Vec3& value) {
    return &value.x;
}

// Numbers that the type lacks stay 0, so two results for the same field can be compared as a
// whole.
Values Get(Component* component, const Field* field) {
    Values values{};
    void* object = dynamic_cast<void*>(component);
    WithNumbers(field, [&]<class T>(const FieldHandle<T>& handle, T value, int count) {
        value = handle.Get(object);
        if constexpr (std::is_arithmetic_v<T>)
            values[0] = float(value);
        else
            std::copy_n(Numbers(value), count, values.begin());
    });
    return values;
}

void Set(Component* component, const Field* field, const Values& values) {
    void* object = dynamic_cast<void*>(component);
    WithNumbers(field, [&]<class T>(const FieldHandle<T>& handle, T value, int count) {
        if constexpr (std::is_same_v<T, bool>)
            value = values[0] >= 0.5f;
        else if constexpr (std::is_integral_v<T>)
            value = T(std::lround(values[0]));
        else if constexpr (std::is_arithmetic_v<T>)
            value = T(values[0]);
        else
            std::copy_n(values.begin(), count, Numbers(value));
        handle.Set(object, value);
    });
    // Lets the component react to the new value.
    if (!field->accessor) TypeOfComponent(*component)->CallAfterRead(object);
}

// ---- Tracks ----

// Where a Part stores the values of one kind of track, and how the values of several tracks are combined.
struct Join {
    size_t first, count;
    enum { Add, Multiply, Replace } how;
};
Join JoinOf(ClipTrack::Kind kind) {
    switch (kind) {
        case ClipTrack::Kind::Position:
            return {0, 3, Join::Add};
        case ClipTrack::Kind::Angle:
            return {3, 1, Join::Add};
        case ClipTrack::Kind::Scale:
            return {4, 2, Join::Multiply};
        case ClipTrack::Kind::Spin:
            return {6, 1, Join::Add};
        case ClipTrack::Kind::Alpha:
            return {7, 1, Join::Multiply};
        case ClipTrack::Kind::Tint:
            return {0, 4, Join::Multiply};
        // Fields and active flags copy four values whatever the type holds. Set and Paint then use
        // as many as they need.
        default:
            return {0, 4, Join::Replace};
    }
}

float Mix(float from, float to, float way) {
    return from + (to - from) * way;
}

// The keys before and after a time, and the eased progress between them, which can leave the range 0 to 1.
struct Between {
    // These point into the track's keys, so they are valid only as long as the clip.
    const ClipTrack::Key &from, &to;
    float way = 0;
};
Between KeysAt(const std::vector<ClipTrack::Key>& keys, float time) {
    // Finds the first key later than `time`, so the keys must be sorted. With keys at 0, 0.2 and
    // 0.4 and a time of 0.3, the progress between the last two is 0.5. The next key is strictly
    // later than the one before it, so the division is never by zero.
    const auto next = std::ranges::upper_bound(keys, time, {}, &ClipTrack::Key::time);
    // Before the first key its value holds, and after the last key that one's. At least one key
    // must exist, since it is read here.
    if (next == keys.begin()) return {*next, *next};
    const auto last = next - 1;
    if (next == keys.end()) return {*last, *last};
    return {*last, *next, Apply(next->ease, (time - last->time) / (next->time - last->time))};
}

}  // namespace

void SetFromText(Component& component, const Field& field, const std::string& text) {
    DataContext context{.format = DataFormat::Scene, .source = "an animation"};
    const Json value = text;
    Reader reader(value, context);
    field.Read(WholeObject(&component), reader);
}

void ClipPlayback::Begin(Object& root, const Clip* clip) {
    root_ = &root;
    // Must be set before the calls of Bind, which name the clip in their reports.
    clip_ = clip;
    bound_.clear();
    if (clip)
        for (const ClipTrack& track : clip->tracks) bound_.push_back(Bind(root, track));
    // Parts that the new clip doesn't move stay in the list and blend back to rest. Without its
    // old text, a part writes the first text of the new clip even if it is the same.
    for (Part& part : parts_) part.before = part.shown, part.text.clear();
}

// Returns the index of the part that the track changes, or -1. Later clips reuse the same parts.
int ClipPlayback::Bind(Object& root, const ClipTrack& track) {
    Part part;
    // Relies on the order of the enum, where Alpha is the last kind that belongs to a pose. A
    // Position and an Alpha track of one child thus share a part, because the playback sets one
    // pose per object.
    const bool is_pose = track.kind <= Kind::Alpha;
    part.kind = is_pose ? Kind::Position : track.kind;
    part.object = track.object.empty() ? &root : root.Child(track.object);
    if (!part.object || !FindFields(part, track)) {
        // Moves like "white" name no component, and are left out if no component has such a field.
        if (part.object && track.kind == Kind::Field && track.component.empty()) return -1;
        // If the object exists, only a tint gets here without a component name.
        const std::string field = track.component.empty() ? "color" : track.component + "." + track.field;
        ReportAnimation("'" + clip_->name + "' of '" + root.Path() + "' animates '" +
                        (part.object ? field : track.object) + "', which doesn't exist");
        return -1;
    }
    for (size_t i = 0; i < parts_.size(); ++i) {
        const Part& known = parts_[i];
        if (known.kind == part.kind && known.object == part.object && known.component == part.component &&
            known.field == part.field)
            return int(i);
    }
    // A new part starts from what is visible now, since Begin copies it to `before` and blends
    // from there.
    part.shown = is_pose ? kPoseAtRest : std::array<float, 8>{1, 1, 1, 1};
    if (part.kind == Kind::Field) std::ranges::copy(Get(part.component, part.field), part.shown.begin());
    if (part.kind == Kind::Active) part.shown = {float(part.object->ActiveSelf())};
    parts_.push_back(std::move(part));
    return int(parts_.size()) - 1;
}

// Fills in the component and field. A named component ends the search at its first match, with or
// without the field; without a name, the search goes on until some component has it.
bool ClipPlayback::FindFields(Part& part, const ClipTrack& track) {
    if (track.kind != Kind::Tint && track.kind != Kind::Field) return true;
    for (const auto& component : part.object->Components()) {
        const TypeInfo* type = TypeOfComponent(*component);
        if (!type) continue;
        part.component = component.get();
        if (track.kind == Kind::Tint) {
            // The handle is tested first because a field called "color" may have another type.
            if (type->Handle<Color>("color")) part.field = type->FindField("color");
        } else if (track.component.empty() || type->Name() == track.component) {
            part.field = type->FindField(track.field);
            if (!track.component.empty()) return part.field;
        }
        if (part.field) return true;
    }
    return false;
}

void ClipPlayback::Show(float time, float age) {
    for (Part& part : parts_) {
        part.now = kPoseAtRest;
        if (part.kind == Kind::Tint) part.now = {1, 1, 1, 1};
        // Must be read before Paint writes again: a value that differs from the last one shown
        // came from other code and becomes the new rest.
        if (part.kind == Kind::Field && part.component)
            std::ranges::copy(part.values.Look(Get(part.component, part.field)), part.now.begin());
        if (part.kind == Kind::Active && part.object)
            part.now = {part.values.Look({float(part.object->ActiveSelf())})[0]};
    }
    for (size_t i = 0; i < bound_.size(); ++i) {
        if (bound_[i] < 0) continue;
        Part& part = parts_[size_t(bound_[i])];
        // Without a clip bound_ is empty, so clip_ isn't null here.
        const ClipTrack& track = clip_->tracks[i];
        const auto [from, to, way] = KeysAt(track.keys, time);
        // A text can't be mixed, so the key reached last is shown whole.
        if (!from.text.empty()) {
            Write(part, from.text);
            continue;
        }
        const auto join = JoinOf(track.kind);
        for (size_t value = 0; value < join.count; ++value) {
            float& now = part.now[join.first + value];
            const auto at = [&](float number) { return std::isnan(number) ? now : number; };
            const float change = Mix(at(from.values[value]), at(to.values[value]), way);
            // Two scale tracks of 2 and 1.5 give 3, and two moves of 10 and 5 give 15, but for a
            // field the later track wins.
            now = join.how == Join::Add ? now + change : join.how == Join::Multiply ? now * change : change;
        }
    }
    // Uses the age because a loop's time starts again, which would repeat the blend. A blend of
    // 0.2 seconds is at 0.5 after 0.1 seconds.
    const float blend = clip_ && clip_->blend > 0 ? Apply(Ease::InOut, age / clip_->blend) : 1;
    for (size_t index = 0; index < parts_.size(); ++index) {  // by index: hiding the animated object clears parts_
        Part& part = parts_[index];
        for (size_t i = 0; i < part.now.size(); ++i) part.shown[i] = Mix(part.before[i], part.now[i], blend);
        if (part.kind == Kind::Position)
            Place(part);
        else
            Paint(part);
    }
}

void ClipPlayback::Place(const Part& part) const {
    if (!part.object) return;
    const auto& [x, y, z, angle, scale_x, scale_y, spin, alpha] = part.shown;
    const bool is_root = part.object == root_;
    // Only the animated object moves by multiples of `step`. The easing curves can overshoot, so
    // alpha is kept from falling below 0.
    Pose pose{.offset = Vec3(x, y, z) * (is_root ? step : 1),
              .angle = angle + spin,
              .scale = {scale_x, scale_y},
              .pivot = is_root ? pivot : Vec2(),
              .alpha = std::max(alpha, 0.0f)};
    if (spin != 0 && is_root) {  // spin is about the middle, but a pose turns about its pivot: shift it back
        // With a step of 200, a scale of 1 and half a turn, the middle would go from 100 above the
        // pivot to 100 below it, so the offset grows by 200 upwards.
        const Vec3 middle(0, step / 2 * scale_y);
        pose.offset +=
            Quaternion::AxisAngle({0, 0, 1}, angle) * middle - Quaternion::AxisAngle({0, 0, 1}, pose.angle) * middle;
    }
    part.object->SetPose(this, pose);
}

void ClipPlayback::Paint(Part& part) {
    Values values;
    std::copy_n(part.shown.begin(), values.size(), values.begin());
    if (part.kind == Kind::Active) {
        // Stored before SetActive, because hiding the animated object can clear the list that
        // holds this part.
        part.values.last = {float(values[0] >= 0.5f)};
        if (part.object) part.object->SetActive(values[0] >= 0.5f);
        return;
    }
    if (!part.component) return;
    if (part.kind == Kind::Tint) {
        const Values& rest = part.values.Look(Get(part.component, part.field));
        for (size_t i = 0; i < values.size(); ++i) values[i] *= rest[i];
    }
    Set(part.component, part.field, values);
    // Read back rather than copied from `values`, because Set may have rounded them. Look would
    // otherwise take the difference for a change by other code.
    part.values.last = Get(part.component, part.field);
}

void ClipPlayback::Write(Part& part, const std::string& text) {
    // A text is parsed only when it changes. What other code writes in between stays until the
    // clip reaches a different text.
    if (!part.component || part.text == text) return;
    part.text = text;
    SetFromText(*part.component, *part.field, text);
}

void ClipPlayback::Rest() {
    clip_ = nullptr;
    bound_.clear();
    // If the clip has hidden the animated object, it must stay hidden.
    std::erase_if(parts_, [&](const Part& part) { return part.kind == Kind::Active && part.object == root_; });
    // With no clip the blend is complete at once and no track applies, so poses become neutral and
    // numeric fields and flags get their own values back. This needs the parts, so they are
    // cleared afterwards.
    Show(0, 0);
    parts_.clear();
}

}  // namespace engine
