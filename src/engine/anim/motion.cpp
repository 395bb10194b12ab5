/*
 * Runs motions that are started from code. Each is a step function that gets eased progress, kept
 * in one list that Run advances in the Animate phase. Lasting motions such as Move change the
 * object's own values, while those of Act and Repeat set a pose under the motion's name, which
 * goes away at the end. Begin ends a running motion of the same object and name before it adds the
 * new one. Every ending goes through End, which lets awaiting code continue.
 */
#include "engine/anim/motion.h"

#include <algorithm>
#include <set>

#include "engine/anim/animated.h"
#include "engine/core/event.h"
#include "engine/core/loop.h"

namespace engine::Motion {
namespace {

constexpr float kTakeOver = 0.08f;  // seconds in which the pose of a replaced motion fades out

using Kind = const std::string*;  // one address for each name, so kinds can be compared by pointer

Kind KindOf(std::string_view name) {
    static auto* names = new std::set<std::string, std::less<>>;
    const auto known = names->find(name);
    // A std::set never moves its elements, so the address stays valid while names are added. It is
    // also the key under which objects keep the pose, so SetPose and PoseBy need this pointer and
    // not that of an equal string.
    return &*(known != names->end() ? known : names->emplace(name).first);
}

// Combines both poses, about the pivot of the second.
Pose Sum(const Pose& a, const Pose& b) {
    return {a.offset + b.offset, a.angle + b.angle, a.scale * b.scale, b.pivot, a.alpha * b.alpha};
}
// A way of 1 gives the pose that changes nothing: no offset or angle, and scale and alpha of 1.
Pose TowardsRest(const Pose& pose, float way) {
    return {Lerp(pose.offset, Vec3(), way), Lerp(pose.angle, 0.0f, way), Lerp(pose.scale, Vec2{1, 1}, way), pose.pivot,
            Lerp(pose.alpha, 1.0f, way)};
}

struct Running {
    Ref<Object> object;
    Kind kind;
    Timing timing;
    std::function<void(float)> step;
    bool repeats = false;    // until it is stopped
    bool temporary = false;  // only sets a pose, which is removed at the end
    bool leaves = false;     // the object is leaving, so taps on it are ignored

    float time = 0;
    uint32_t born = Clock::Frame();
    uint16_t sequence = task::running_sequence;
    bool over = false;
    Completion<void> ended;

    void Show(float way) {
        // The step runs in the sequence that began the motion, so what it starts, like the squash
        // after a fall, is hurried along with it. A step that throws is logged, so the previous
        // sequence is restored in that case too.
        const uint16_t before = std::exchange(task::running_sequence, sequence);
        try {
            step(Apply(timing.ease, way));
        } catch (...) {
            event::LogFailure();
        }
        task::running_sequence = before;
    }
    // Code that awaits the motion resumes once the running callback or coroutine has returned or waits.
    void End() {
        // A step may stop its own motion, after which Finish calls this a second time. The flag
        // makes that call do nothing.
        if (std::exchange(over, true)) return;
        if (temporary && object) object->SetPose(kind, {});
        ended.Complete();
    }
    void Finish() {
        if (over) return;
        // Takes the last step, which End alone leaves out. A repeating motion has no final state,
        // so it just ends.
        if (object && !repeats) Show(1);
        End();
    }
    void Advance() {
        if (!object) return End();
        const bool hurry = Animated::GetHurry() == Animated::Hurry::Everything || task::IsHurried(sequence);
        // The motion of a hidden object jumps to its end, so that code awaiting it isn't held up.
        // Repeating motions carry on.
        if (!repeats && (hurry || !object->ActiveInHierarchy())) return Finish();
        time += timing.real_time ? Clock::RealDelta() : Clock::Delta();
        // Negative during the delay: 0.15 seconds into a delay of 0.2 it is -0.05, and no step is
        // taken.
        const float elapsed = time - timing.delay;
        if (elapsed < 0) return;
        if (repeats) return Show(Wrap(elapsed, timing.seconds) / timing.seconds);
        // A motion of 0 seconds finishes here, so the division below is never by zero.
        if (elapsed >= timing.seconds) return Finish();
        Show(elapsed / timing.seconds);
    }
};
using RunningPtr = std::shared_ptr<Running>;  // a step may end its own motion and start others

std::vector<RunningPtr>& All() {
    static auto* all = new std::vector<RunningPtr>;
    return *all;
}

// A motion that began in this frame advances from the next frame on.
void Run() {
    // Goes by index and asks for the size each time, because steps can add motions to the list
    // while it is being walked.
    for (size_t i = 0; i < All().size(); ++i) {
        const RunningPtr motion = All()[i];
        if (!motion->over && motion->born != Clock::Frame()) motion->Advance();
        task::RunReady();
    }
    // Ended motions are only marked until now, so the indices stay valid during the loop.
    std::erase_if(All(), [](const RunningPtr& motion) { return motion->over; });
}
// Registers Run during static initialization; the value itself has no use.
const bool hooked = (Loop::On(Phase::Animate, Run), true);

template <class Call>
void ForEach(const Object* object, Kind kind, Call call) {
    if (!object) return;  // otherwise it would find the motions of destroyed objects
    // Without a kind, all motions of the object match. By index again, since `call` may take a
    // step that begins another motion.
    for (size_t i = 0; i < All().size(); ++i) {
        const RunningPtr motion = All()[i];
        if (!motion->over && motion->object.Get() == object && (!kind || motion->kind == kind)) call(*motion);
    }
}

Async<void> Begin(Running wanted) {
    if (!wanted.object) return CompletedAsync();
    ForEach(wanted.object.Get(), wanted.kind, [](Running& old) {
        old.temporary = false;  // keeps its pose, which the new motion fades out
        // Ends the old motion without its last step, so a replaced move stops where it is and the
        // new one starts from there.
        old.End();
    });
    const auto motion = std::make_shared<Running>(std::move(wanted));
    // On a hidden object the final state is set at once, and the motion never enters the list.
    if (!motion->repeats && !motion->object->ActiveInHierarchy()) {
        motion->Finish();
        return motion->ended.Get();
    }
    All().push_back(motion);
    // Shows the first step in the same frame, because Run skips a motion in the frame of its
    // birth. With a delay, the object stays as it is until the delay is over.
    if (motion->timing.delay <= 0) motion->Show(0);
    return motion->ended.Get();
}

Running MakeTemporary(Target target, std::string_view name, float seconds, std::function<Pose(float)> pose) {
    const Kind kind = KindOf(name);
    const Ref<Object> object = target.object;
    const Pose left = object ? object->PoseBy(kind) : Pose();
    const auto step = [=](float way) {
        if (!object) return;
        // The linear timing makes `way * seconds` the time that has passed. At 0.1 of 0.4 seconds
        // that is 0.04, so half of the old pose has faded.
        const float faded = way * seconds / kTakeOver;  // how far the pose of the replaced motion has faded out
        object->SetPose(kind, faded < 1 ? Sum(TowardsRest(left, faded), pose(way)) : pose(way));
    };
    return {.object = object, .kind = kind, .timing = {seconds, Ease::Linear}, .step = step, .temporary = true};
}

// Tweens from the value that the object has when the motion begins, after the delay.
template <class Get, class Set>
Async<void> TweenFromCurrent(Target target, std::string_view kind, Timing timing, Get get, Set set) {
    using Value = std::invoke_result_t<Get, Object&>;
    return Tween(target, kind, timing,
                 [=, object = Ref<Object>(target.object), from = std::optional<Value>()](float way) mutable {
                     if (!object) return;
                     // Filled by the first step rather than when the function is called, so
                     // changes made during the delay count.
                     if (!from) from = get(*object);
                     set(*object, *from, way);
                 });
}

Vec3 PlaceOf(Object& object) {
    return object.LocalPosition();
}

// The height of a throw: 0 at both ends, 1 in the middle.
float Arc(float way) {
    // A quarter of the way gives 0.75.
    return 4 * way * (1 - way);
}

Vec2 FeetOf(Target target) {
    // The middle of the lower edge, or the origin without an object. Callers take it once at the
    // start, so the pivot stays put during the motion.
    const Rect extent = target.object ? target.object->Extent() : Rect();
    return {extent.Center().x, extent.y};
}
Vec2 MiddleOf(Target target) {
    return target.object ? target.object->Extent().Center() : Vec2();
}

}  // namespace

// ---- Lasting changes ----

Async<void> Tween(Target target, std::string_view kind, Timing timing, std::function<void(float)> step) {
    return Begin({.object = target.object, .kind = KindOf(kind), .timing = timing, .step = std::move(step)});
}

Async<void> Move(Target target, Vec2 to, Timing timing) {
    return MoveInArc(target, to, 0, timing);
}

Async<void> MoveInArc(Target target, Vec2 to, float height, Timing timing) {
    return TweenFromCurrent(target, "move", timing, PlaceOf, [=](Object& object, Vec3 from, float way) {
        // The way isn't clamped, so an ease like OutBack can carry the object past its goal before
        // it returns. The depth z is kept.
        const Vec2 at = LerpUnclamped(from.XY(), to, way) + Vec2{0, height * Arc(way)};
        object.SetLocalPosition({at.x, at.y, from.z});
    });
}

Async<void> FlyTo(Target target, Ref<Object> goal, float bow, Timing timing) {
    return TweenFromCurrent(target, "move", timing, PlaceOf,
                            [=, to = Vec3()](Object& object, Vec3 from, float way) mutable {
                                // Asked for in every step, so the object follows a moving goal. If
                                // the goal is destroyed, the flight continues to its last place.
                                if (goal) to = goal->WorldMatrix().origin;
                                // The goal is known in world space, but the position is set in the
                                // space of the parent.
                                const Vec3 end = object.Parent() ? object.Parent()->WorldMatrix().Inverse() * to : to;
                                // `aside` is a quarter turn to the left of the flight. When flying
                                // to the right, a bow of 50 leads 50 units higher at the middle,
                                // and a negative one bends the other way.
                                const Vec2 ahead = Normalized((end - from).XY()), aside{-ahead.y, ahead.x};
                                object.SetLocalPosition(LerpUnclamped(from, end, way) + Vec3(aside * (bow * Arc(way))));
                            });
}

// The faster the object falls, the more it is stretched in the air, and squashed when it lands.
Async<void> Fall(Target target, Vec2 to, float delay, float gravity) {
    if (!target.object) return CompletedAsync();
    // An object that is already below its goal has no height to fall, so it gets there without any
    // time passing.
    const float height = std::max(target.object->LocalPosition().y - to.y, 0.0f);
    // From height = gravity * seconds² / 2: a height of 450 and a gravity of 900 take 1 second and
    // end at a speed of 900. Gravity must be above 0.
    const float seconds = std::sqrt(2 * height / gravity), speed = gravity * seconds;
    Act(target, "fall", delay + seconds, [=](float way) {
        // Act has no delay of its own, so its time includes it. With a delay of 0.5 and a fall of
        // 1 second, half of the way is 0.75 seconds, 0.25 of them falling. Before the fall this is
        // negative, and the clamp below gives no stretch.
        const float fallen = way * (delay + seconds) - delay;
        const float stretch = std::clamp(gravity * fallen / 14000, 0.0f, 0.18f);
        return Pose{.scale = {1 - stretch, 1 + stretch}};
    });
    return TweenFromCurrent(target, "move", {seconds, Ease::Linear, delay}, PlaceOf,
                            [=](Object& object, Vec3 from, float way) {
                                // The distance grows with the square of the time, which needs the
                                // linear ease above.
                                object.SetLocalPosition({to.x, LerpUnclamped(from.y, to.y, way * way), from.z});
                                // Only the last step lands. A speed of 900 squashes by 0.1.
                                if (way >= 1) Squash(&object, std::clamp(speed / 9000, 0.05f, 0.26f));
                            });
}

Async<void> Scale(Target target, Vec2 to, Timing timing) {
    return TweenFromCurrent(
        target, "scale", timing, [](Object& object) { return object.LocalScale(); },
        [=](Object& object, Vec3 from, float way) {
            object.SetLocalScale(LerpUnclamped(from, Vec3(to.x, to.y, from.z), way));
        });
}

Async<void> Turn(Target target, float degrees, Timing timing) {
    return TweenFromCurrent(
        target, "turn", timing, [](Object& object) { return object.LocalAngles(); },
        [=](Object& object, Vec3 from, float way) {
            object.SetLocalAngles({from.x, from.y, from.z + DeltaAngle(from.z, degrees) * way});
        });
}

Async<void> Fade(Target target, float alpha, Timing timing) {
    // The alpha is kept in a pose named "fade". This motion isn't temporary, so the pose outlasts
    // it and the object stays faded.
    return TweenFromCurrent(
        target, "fade", timing, [](Object& object) { return object.PoseBy(KindOf("fade")).alpha; },
        [=](Object& object, float from, float way) {
            object.SetPose(KindOf("fade"), {.alpha = Lerp(from, alpha, way)});
        });
}

void SetFade(Target target, float alpha) {
    if (!target.object) return;
    // A fade that is still running would overwrite the new alpha with its next step.
    Stop(target, "fade");
    target.object->SetPose(KindOf("fade"), {.alpha = alpha});
}

// ---- Temporary movements ----

Async<void> Act(Target target, std::string_view kind, float seconds, std::function<Pose(float)> pose) {
    return Begin(MakeTemporary(target, kind, seconds, std::move(pose)));
}

void Repeat(Target target, std::string_view kind, float seconds, std::function<Pose(float)> pose) {
    // Kept above 0 because Advance divides by the length of a round.
    Running round = MakeTemporary(target, kind, std::max(seconds, 0.01f), std::move(pose));
    round.repeats = true;
    Begin(std::move(round));
}

Async<void> Punch(Target target, float by, float seconds) {
    return Act(target, "punch", seconds, [=, pivot = MiddleOf(target)](float way) {
        constexpr float kPeak = 0.34f;
        // Both halves give 1 at the peak, so they join without a jump. With `by` at 0.2, the size
        // goes from 1 to 1.2 and back.
        const float more =
            way < kPeak ? Apply(Ease::Out, way / kPeak) : 1 - Apply(Ease::InOut, (way - kPeak) / (1 - kPeak));
        const float size = 1 + by * more;
        return Pose{.scale = {size, size}, .pivot = pivot};
    });
}

Async<void> Squash(Target target, float by, float seconds) {
    return Act(target, "squash", seconds, [=, feet = FeetOf(target)](float way) {
        // Starts at the full amount, since the curve begins at 0: with `by` at 0.2, the object is
        // at once 1.2 wide and 0.8 high. It then swings between low and tall, less and less.
        const float swing = by * (1 - Apply(Ease::Settle, way));
        return Pose{.scale = {1 + swing, 1 - swing}, .pivot = feet};
    });
}

Async<void> Hop(Target target, float height, float seconds) {
    return Act(target, "hop", seconds, [=, feet = FeetOf(target)](float way) {
        constexpr float kTakeOff = 0.2f, kTouchDown = 0.68f;
        // 0 at take-off and 1 at touch-down. At a way of 0.44 it is 0.5, where the object is at
        // full height. The three squashes below are 0 where they meet, so the shape doesn't jump.
        const float air = Clamp01((way - kTakeOff) / (kTouchDown - kTakeOff));
        float squash = 0;  // wide and low before and after the jump, stretched in the air
        if (way < kTakeOff)
            squash = 0.2f * std::sin(way / kTakeOff * kPi);
        else if (way < kTouchDown)
            squash = -0.1f * Arc(air);
        else
            squash = 0.18f * std::sin((way - kTouchDown) / (1 - kTouchDown) * kPi) * (1 - way) / (1 - kTouchDown);
        return Pose{.offset = {0, height * Arc(air)}, .scale = {1 + squash, 1 - squash}, .pivot = feet};
    });
}

Async<void> Shake(Target target, float units, float seconds) {
    // Three full swings to the sides, which shrink evenly to nothing.
    return Act(target, "shake", seconds,
               [=](float way) { return Pose{.offset = {units * std::sin(way * 6 * kPi) * (1 - way), 0}}; });
}

Async<void> Wiggle(Target target, float degrees, float seconds) {
    return Act(target, "wiggle", seconds, [=, middle = MiddleOf(target)](float way) {
        // Two and a half swings about the middle, fading out in the same manner.
        return Pose{.angle = degrees * std::sin(way * 5 * kPi) * (1 - way), .pivot = middle};
    });
}

Async<void> Recoil(Target target, Vec2 by, float seconds) {
    return Act(target, "recoil", seconds, [=](float way) {
        constexpr float kPeak = 0.17f;
        // Returns with OutBack, so the object goes slightly past its place to the other side
        // before it rests.
        const float far =
            way < kPeak ? Apply(Ease::Out, way / kPeak) : 1 - Apply(Ease::OutBack, (way - kPeak) / (1 - kPeak));
        return Pose{.offset = by * far};
    });
}

// ---- Ending motions ----

void Finish(Target target, std::string_view kind) {
    // Brings the motions to their final state, all of them if no kind is given.
    ForEach(target.object, kind.empty() ? nullptr : KindOf(kind), [](Running& motion) { motion.Finish(); });
}
void Stop(Target target, std::string_view kind) {
    // Leaves out the last step: a lasting motion stays where it has come to, and a temporary one
    // loses its pose.
    ForEach(target.object, kind.empty() ? nullptr : KindOf(kind), [](Running& motion) { motion.End(); });
}
bool IsMoving(Target target, std::string_view kind) {
    bool moving = false;
    ForEach(target.object, kind.empty() ? nullptr : KindOf(kind), [&](Running&) { moving = true; });
    return moving;
}

// Returns an object whose motion will end by itself, or null. Motions that are still in their
// delay count, but repeating ones don't, as they run until they are stopped.
Object* FindMoving() {
    const auto motion = std::ranges::find_if(
        All(), [](const RunningPtr& each) { return each->object && !each->over && !each->repeats; });
    return motion == All().end() ? nullptr : (*motion)->object.Get();
}

// ---- Arriving and leaving ----

namespace {

constexpr float kMaxStagger = 0.5f;   // seconds between the first and the last child
constexpr float kLeavingTime = 0.5f;  // relative to arriving

Pose Away(Target target, const Entrance& entrance) {
    return {.offset = entrance.from, .scale = Vec2{1, 1} * entrance.scale, .pivot = MiddleOf(target), .alpha = 0};
}

Timing Over(const Entrance& entrance, float seconds, Ease ease = Ease::Linear, float delay = 0) {
    Timing timing(seconds, ease, delay);
    // Decides whether Advance counts real time or game time.
    timing.real_time = entrance.real_time;
    return timing;
}

// Returns the current pose if the target is still arriving or leaving: a new entrance or exit starts from there.
std::optional<Pose> Interrupted(Target target) {
    // This is also false without an object, so the pointer below isn't null.
    if (!IsMoving(target, "entrance")) return std::nullopt;
    return target.object->PoseBy(KindOf("entrance"));
}

void SetEntrancePose(const Ref<Object>& object, const Pose& pose) {
    if (object) object->SetPose(KindOf("entrance"), pose);
}

Async<void> Depart(Target target, const Entrance& entrance, bool hide) {
    const float seconds = entrance.seconds * kLeavingTime;
    // Must be read before the call of Tween, which replaces the motion that is still running.
    const Pose from = Interrupted(target).value_or(Pose()), to = Away(target, entrance);
    const Async<void> departure =
        Tween(target, "entrance", Over(entrance, seconds, Ease::In, entrance.delay),
              [=, object = Ref<Object>(target.object)](float way) {
                  SetEntrancePose(object, {Lerp(from.offset, to.offset, way), 0, Lerp(from.scale, to.scale, way),
                                           to.pivot, Lerp(from.alpha, 0.0f, way)});
                  if (way < 1 || !hide || !object) return;
                  // Hidden first and then freed of its pose, so the object isn't seen in its
                  // normal look in between. Without the pose, it can be shown again by a plain
                  // SetActive.
                  object->SetActive(false);
                  SetEntrancePose(object, {});
              });
    // Tween has just replaced any other entrance, so this finds the new departure. If the object
    // was hidden, that has already finished and nothing is marked.
    ForEach(target.object, KindOf("entrance"), [](Running& motion) { motion.leaves = true; });
    return departure;
}

// Calls `call` with each active child and its delay in seconds. Returns the delay that one more child would have.
template <class Call>
float ForEachChildInTurn(const Object& parent, float apart, Call call) {
    float turn = 0;
    // Walks a copy of the list, so that `call` may change the children.
    for (Object* child : std::vector(parent.Children())) {
        if (!child->ActiveSelf()) continue;
        call(child, turn);
        // With 0.2 apart, the children begin at 0, 0.2, 0.4, 0.5, 0.5 and so on.
        turn = std::min(turn + apart, kMaxStagger);
    }
    return turn;
}

}  // namespace

Async<void> Arrive(Target target, Entrance entrance) {
    if (!target.object) return CompletedAsync();
    const Ref<Object> object = target.object;
    const Pose from = Interrupted(target).value_or(Away(target, entrance));
    // Set before the object is activated, so it doesn't appear at its place before the entrance
    // begins.
    SetEntrancePose(object, from);
    object->SetActive(true);
    // The delay is made part of the motion instead of its timing, so that steps already run during
    // the delay and hold the object in its starting pose.
    const float whole = entrance.delay + entrance.seconds;
    return Tween(target, "entrance", Over(entrance, whole), [=](float way) {
        // With a delay of 0.2 and 0.3 seconds of movement, a way of 0.4 gives 0, where the
        // movement begins. Earlier it is negative, which Apply turns into 0.
        const float elapsed = way * whole - entrance.delay;
        const float near = way < 1 ? Apply(Ease::OutBack, elapsed / entrance.seconds) : 1;
        SetEntrancePose(object,
                        {LerpUnclamped(from.offset, Vec3(), near), 0, LerpUnclamped(from.scale, Vec2{1, 1}, near),
                         from.pivot, way < 1 ? Lerp(from.alpha, 1.0f, elapsed / entrance.fade) : 1});
    });
}

Async<void> Leave(Target target, Entrance entrance) {
    return Depart(target, entrance, true);
}

bool IsLeaving(Target target) {
    bool leaves = false;
    ForEach(target.object, KindOf("entrance"), [&](const Running& motion) { leaves |= motion.leaves; });
    return leaves;
}

Async<void> ArriveInTurn(Target parent, Entrance entrance) {
    if (!parent.object) return CompletedAsync();
    // Comes first, because Begin would finish the children's motions at once below a hidden
    // parent.
    parent.object->SetActive(true);
    const float last = ForEachChildInTurn(*parent.object, entrance.apart, [&](Object* child, float turn) {
        Entrance own = entrance;
        own.delay += turn;
        Arrive(child, own);
    });
    // The empty step makes this a mere timer for awaiting code. For three children 0.1 apart that
    // take 0.4 seconds, it ends at 0.7, when the last one has been done since 0.6. It shares its
    // name with the timer of LeaveInTurn and replaces it, so a parent that returns early isn't
    // hidden.
    return Tween(parent, "children", Over(entrance, entrance.delay + last + entrance.seconds), [](float) {});
}

Async<void> LeaveInTurn(Target parent, Entrance entrance) {
    if (!parent.object) return CompletedAsync();
    const float last =
        ForEachChildInTurn(*parent.object, entrance.apart * kLeavingTime, [&](Object* child, float turn) {
            Entrance own = entrance;
            own.delay += turn;
            // The children aren't hidden themselves, because the next ArriveInTurn passes over
            // inactive ones.
            Depart(child, own, false);
        });
    const float whole = entrance.delay + last + entrance.seconds * kLeavingTime;
    return Tween(parent, "children", Over(entrance, whole), [object = Ref<Object>(parent.object)](float way) {
        if (way < 1 || !object) return;
        // The parent is hidden before the children get their normal look back, so they don't flash
        // up.
        object->SetActive(false);
        for (Object* child : object->Children()) {
            // A departure that is still running would otherwise finish later and make the child
            // transparent again.
            Stop(child, "entrance");
            SetEntrancePose(child, {});
        }
    });
}

}  // namespace engine::Motion
