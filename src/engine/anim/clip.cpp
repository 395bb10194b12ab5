/*
 * Turns animation files into ClipSets and caches them by name. ClipSet::Load asks the cache first;
 * otherwise Parse decodes the JSON into the structs of `written`, and a Builder makes clips from
 * them, with keys and events in order of time. Other files that a file uses are loaded on the way
 * through the same cache, and their content is copied. Faults inside a file are logged once and
 * the rest is still built, but an unreadable file gives null.
 */
#include "engine/anim/clip.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <optional>
#include <set>

#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "engine/data/describe.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

// Stands for "no value given" where a kind has no neutral value. NaN isn't equal to itself, so
// test for it with std::isnan, not with ==.
constexpr float kAtRest = std::numeric_limits<float>::quiet_NaN();
constexpr float kUsualTime = 0.3f;  // seconds between "from" and "to" if there is no "for"

using Kind = ClipTrack::Kind;
using Values = ClipTrack::Values;

}  // namespace

// The format of the clip files.
namespace written {

// A number, a boolean, a list of numbers, a colour, or a text.
struct Value {
    Values numbers{};
    // How many of the numbers were given. With 0 and an empty text, the value was left out, and
    // Fill puts neutral values in its place.
    int count = 0;
    std::string text;
};

struct Key {
    float time = 0;
    Value value;
    Ease ease = Ease::InOut;
};

// Either includes a clip or moves one property. If `use` is set, only `of`, `at`, `seconds` and
// `by` count besides it. Otherwise `keys` go before `is`, and `is` before `from` and `to`.
struct Move {
    std::string use;   // another clip to include
    std::string move;  // or the property that changes
    std::string of;    // path of the child to move; empty: the animated object
    Value from, to, is;
    std::vector<Key> keys;
    float at = 0;
    // A used clip is stretched or squeezed as a whole to this time; if unset, it keeps its own
    // pace.
    std::optional<float> seconds;
    Ease ease = Ease::Out;
    float by = 1;  // strength: 2 moves twice as far
    DESCRIBE(Move, fields(use, move, of, from, to, is, keys, at), stored(seconds, "for"), fields(ease, by))
};

struct Event {
    std::optional<float> at;
    std::string call;
    Argument with;
    int number = 0;
    float value = 0;
    std::string text;
    DESCRIBE(Event, fields(at, call, with), stored(number, "int"), stored(value, "float"), fields(text))
};

struct Clip {
    // Unset: the clip lasts until its latest key, timed event or end of a used clip. If set, it
    // wins, even if it is shorter.
    std::optional<float> length;
    bool loop = false;
    std::string then;
    float blend = 0;
    std::vector<Move> moves;
    std::vector<Event> events;
    DESCRIBE(Clip, fields(length, loop, then, blend, moves, events))
};

struct Transition {
    std::string from, to;
    std::vector<std::string> when;  // "near", "!near", "count > 3"
    DESCRIBE(Transition, fields(from, to, when))
};

struct Set {
    std::string like;
    OrderedMap<std::string, Clip> clips;
    std::vector<Transition> transitions;
    OrderedMap<std::string, std::string> skins;
    DESCRIBE(Set, fields(like, clips, transitions, skins))
};

}  // namespace written

template <>
struct Codec<written::Value> {
    static void Read(written::Value& value, Reader& in) {
        if (in.IsText() && !in.Text().starts_with('#')) {
            value.text = in.Text();
        } else if (in.IsText()) {
            Color color;
            Codec<Color>::Read(color, in);
            value.numbers = {color.r, color.g, color.b, color.a};
            value.count = 4;
        } else if (in.IsList()) {
            for (size_t i = 0; i < in.Size() && i < value.numbers.size(); ++i)
                if (in.At(i).Get(value.numbers[i])) value.count = int(i) + 1;
        } else if (!in.IsNull()) {
            value.count = in.Get(value.numbers[0]);
        }
    }
    static void Write(const written::Value&, Writer& out) { out.Null(); }
};

template <>
struct Codec<written::Key> {
    static void Read(written::Key& key, Reader& in) {
        if (!in.IsList() || in.Size() < 2) return in.Report("expected [time, value] or [time, value, ease]");
        in.At(0).Get(key.time);
        Reader value = in.At(1);
        Codec<written::Value>::Read(key.value, value);
        if (in.Size() < 3) return;
        Reader ease = in.At(2);
        Codec<Ease>::Read(key.ease, ease);
    }
    static void Write(const written::Key&, Writer& out) { out.Null(); }
};

// In files, a move can be just the name of a clip to use, and an event at the end of a clip just what it calls.
template <>
struct Codec<written::Move> {
    static void Read(written::Move& move, Reader& in) {
        if (in.IsText()) return void(move.use = in.Text());
        TypeOf<written::Move>().Read(&move, in);
    }
    static void Write(const written::Move&, Writer& out) { out.Null(); }
};
template <>
struct Codec<written::Event> {
    static void Read(written::Event& event, Reader& in) {
        if (in.IsText()) return void(event.call = in.Text());
        TypeOf<written::Event>().Read(&event, in);
    }
    static void Write(const written::Event&, Writer& out) { out.Null(); }
};

namespace {

// ---- From the file format to clips ----

struct MoveName {
    std::string_view name;
    Kind kind;
    int place;  // index of the value that it sets; -1: all
};
// Searched before names are split at a dot, so "scale.x" isn't the field x of a component called
// "scale".
constexpr MoveName kMoves[] = {
    {"position", Kind::Position, -1}, {"x", Kind::Position, 0},    {"y", Kind::Position, 1},
    {"z", Kind::Position, 2},         {"angle", Kind::Angle, 0},   {"scale", Kind::Scale, -1},
    {"scale.x", Kind::Scale, 0},      {"scale.y", Kind::Scale, 1}, {"color", Kind::Tint, -1},
    {"alpha", Kind::Alpha, 0},        {"active", Kind::Active, 0}, {"spin", Kind::Spin, 0},
    {"white", Kind::Field, 0},        {"fallen", Kind::Field, 0},
};

float NeutralValue(Kind kind) {
    switch (kind) {
        case Kind::Position:
        case Kind::Angle:
        case Kind::Spin:
            return 0;
        case Kind::Scale:
        case Kind::Alpha:
        case Kind::Tint:
            return 1;
        default:
            return kAtRest;
    }
}

// Scales how far the values are from neutral. Fields and "active" have no neutral value, and don't change.
Values Strengthen(Values values, Kind kind, float by) {
    const float rest = NeutralValue(kind);
    if (std::isnan(rest) || kind == Kind::Spin) return values;  // a spin must still end in full turns
    // Scale 1.2 with `by` 2 becomes 1 + 0.2 * 2 = 1.4; alpha 0 with 0.5 becomes 1 - 1 * 0.5 = 0.5.
    // Strengths of nested uses multiply.
    for (float& value : values) value = rest + (value - rest) * by;
    return values;
}

// Inserts in order of time, after all items with the same time.
template <class T>
void Insert(std::vector<T>& list, T item, float T::* time) {
    const auto place = std::ranges::upper_bound(list, item.*time, {}, time);
    list.insert(place, std::move(item));
}

class Builder {
public:
    Builder(const written::Set& text, ClipSet& set) : text_(text), set_(set) {}

    void Build() {
        // Get builds a clip at its first mention, here or from a clip that uses it. The clips of
        // `like` aren't in set_ yet, so a bare name in "use" doesn't find them.
        for (const auto& [name, clip] : text_.clips) Get(name);
        // Clips that others use were built first. Restore the file's order: by default, animators start with the first.
        OrderedMap<std::string, Clip> ordered;
        // The model's clips go first, and a clip of this file with the same name then replaces the
        // model's.
        if (!text_.like.empty()) TakeOver(ordered);
        for (const auto& [name, clip] : text_.clips) ordered[name] = std::move(set_.clips[name]);
        set_.clips = std::move(ordered);
        for (const auto& [name, clip] : set_.clips)
            if (!clip.then.empty() && !set_.Find(clip.then))
                Report(clip, "is followed by the clip '" + clip.then + "', which doesn't exist");
        for (const written::Transition& transition : text_.transitions) Add(transition);
        for (const auto& [name, sprite] : text_.skins) set_.skins[name] = sprite;
    }

private:
    void TakeOver(OrderedMap<std::string, Clip>& clips) {
        const std::shared_ptr<const ClipSet> model = ClipSet::Load(text_.like);
        // The file's own clips are still built. Files that are like each other end here, too: Load
        // returns null for a file that is still loading.
        if (!model) return ReportAnimation(set_.name + ": is like '" + text_.like + "', which doesn't exist");
        clips = model->clips;
        set_.transitions = model->transitions;
        set_.skins = model->skins;
    }

    const Clip* Get(const std::string& name) {
        if (const Clip* built = set_.clips.Find(name)) return built;
        const written::Clip* text = text_.clips.Find(name);
        if (!text) return nullptr;
        // If a uses b and b uses a, building a builds b, which finds this empty a and adds nothing
        // from it. Without the entry, the two would build each other without end.
        set_.clips[name].name = name;  // a clip that uses itself finds this empty one
        Clip clip = Make(name, *text);
        return &(set_.clips[name] = std::move(clip));
    }

    Clip Make(const std::string& name, const written::Clip& text) {
        Clip clip{.name = name, .then = text.then, .blend = text.blend};
        // Index of the first track that each used clip has added. Keys: the clip's name, and the child that it moves.
        std::map<std::pair<std::string, std::string>, size_t> included;
        for (const written::Move& move : text.moves) {
            if (move.use.empty()) {
                Add(clip, move);
                continue;
            }
            // A second use of the same clip on the same child gets the index of the tracks from
            // the first use, and continues them instead of adding rival ones.
            const auto [known, is_new] = included.try_emplace({move.use, move.of}, clip.tracks.size());
            Include(clip, move, is_new ? clip.tracks.size() : known->second);
        }
        for (const written::Event& event : text.events) clip.length = std::max(clip.length, event.at.value_or(0));
        clip.length = std::max(text.length.value_or(clip.length), 0.0f);
        // A round of a loop without length would take no time, so such a clip doesn't loop.
        clip.loop = text.loop && clip.length > 0;
        // Only now is the length final, which calls without a time need. Calls from used clips are
        // already in the list, and come first at equal times.
        for (const written::Event& event : text.events)
            Insert(clip.events,
                   {event.at.value_or(clip.length), event.call, event.with, event.number, event.value, event.text},
                   &ClipEvent::at);
        // A given length can be shorter than the times: with length 0.5, a call at 0.8 moves to
        // 0.5. Clamping doesn't disturb the order.
        for (ClipEvent& event : clip.events) event.at = std::clamp(event.at, 0.0f, clip.length);
        return clip;
    }

    void Add(Clip& clip, const written::Move& move) {
        ClipTrack track{.object = move.of};
        int place = -1;
        if (const auto* known = std::ranges::find(kMoves, move.move, &MoveName::name); known != std::end(kMoves)) {
            track.kind = known->kind;
            place = known->place;
            if (track.kind == Kind::Field) track.field = known->name;
        } else {
            const size_t dot = move.move.find('.');
            if (dot == std::string::npos) return Report(clip, "can't move '" + move.move + "'");
            track.component = move.move.substr(0, dot);
            track.field = move.move.substr(dot + 1);
        }
        const auto add = [&](float time, const written::Value& value, Ease ease) {
            Insert(track.keys, {time, Fill(value, track.kind, place, move.by), ease, value.text},
                   &ClipTrack::Key::time);
        };
        const float end = move.at + move.seconds.value_or(kUsualTime);
        for (const written::Key& key : move.keys) add(move.at + key.time, key.value, key.ease);
        if (move.keys.empty() && (move.is.count || !move.is.text.empty())) {
            add(move.at, move.is, Ease::Step);
        } else if (move.keys.empty()) {
            // An end that was left out is neutral: x from -50 without "to" goes to 0. With `at`
            // 0.2 and no "for", the keys are at 0.2 and 0.5.
            add(move.at, move.from, Ease::Step);
            add(end, move.to, move.ease);
        }
        clip.length = std::max(clip.length, track.keys.back().time);
        clip.tracks.push_back(std::move(track));
    }

    static Values Fill(const written::Value& value, Kind kind, int place, float by) {
        const float rest = NeutralValue(kind);
        Values values{rest, rest, rest, rest};
        if (place >= 0 && value.count) {
            values[size_t(place)] = value.numbers[0];
        } else {
            std::copy_n(value.numbers.begin(), value.count, values.begin());
            // A single number scales both directions: scale 1.5 gives 1.5, 1.5, and with `by` 2 it
            // ends as 2, 2.
            if (kind == Kind::Scale && value.count == 1) values[1] = values[0];
        }
        return Strengthen(values, kind, by);
    }

    // Adds the tracks and events of another clip. `first` is the index of its first track: either the end of the list,
    // or a track that an earlier use of the same clip has added. That track then continues with the new keys.
    void Include(Clip& clip, const written::Move& move, size_t first) {
        std::shared_ptr<const ClipSet> keep;
        // A clip of this file goes first, then "file/clip"; a name without a slash is looked up in
        // the file "moves".
        const Clip* used = Get(move.use);
        if (!used) {
            const size_t slash = move.use.find('/');
            keep = ClipSet::Load(slash == std::string::npos ? "moves" : move.use.substr(0, slash));
            used = keep ? keep->Find(slash == std::string::npos ? move.use : move.use.substr(slash + 1)) : nullptr;
        }
        if (!used) return Report(clip, "uses the clip '" + move.use + "', which doesn't exist");

        // With "for" 0.8, a clip of 0.4 seconds gets pace 2; used at 1, its key at 0.1 lands at 1
        // + 0.1 * 2 = 1.2. The check for a length prevents a division by zero.
        const float pace = move.seconds && used->length > 0 ? *move.seconds / used->length : 1;
        const std::vector<ClipTrack> tracks = used->tracks;
        const std::vector<ClipEvent> events = used->events;
        // Takes the whole length, including a rest after the last key. The used clip's loop, then
        // and blend have no effect here.
        clip.length = std::max(clip.length, move.at + used->length * pace);
        for (ClipTrack track : tracks) {
            // A track of "Glow" used on "Lid" moves "Lid/Glow"; one without a path moves "Lid"
            // itself.
            if (!move.of.empty()) track.object = move.of + (track.object.empty() ? "" : "/" + track.object);
            for (ClipTrack::Key& key : track.keys) {
                key.time = move.at + key.time * pace;
                key.values = Strengthen(key.values, track.kind, move.by);
            }
            if (first == clip.tracks.size()) {
                clip.tracks.push_back(std::move(track));
                ++first;
                continue;
            }
            std::vector<ClipTrack::Key>& keys = clip.tracks[first++].keys;
            // The later use wins from its first key on. If the old keys are at 0 and 0.3 and the
            // new ones start at 0.2, the key at 0.3 goes, which keeps the list in order. front()
            // relies on Add, which gives every track at least one key.
            std::erase_if(keys, [&](const ClipTrack::Key& key) { return key.time >= track.keys.front().time; });
            keys.insert(keys.end(), track.keys.begin(), track.keys.end());
        }
        for (ClipEvent event : events) {
            event.at = move.at + event.at * pace;
            Insert(clip.events, std::move(event), &ClipEvent::at);
        }
    }

    void Add(const written::Transition& text) {
        using Is = Transition::Condition::Is;
        Transition transition{text.from, text.to, {}};
        if (!text_.clips.Contains(text.to))
            ReportAnimation(set_.name + ": a transition leads to the clip '" + text.to + "', which doesn't exist");
        for (const std::string& when : text.when) {
            const size_t sign = when.find_first_of("=<>");
            if (sign == std::string::npos) {
                const bool unset = when.starts_with('!');
                // substr(unset) skips one character if there is a '!', and none otherwise.
                transition.conditions.push_back({when.substr(unset), unset ? Is::Unset : Is::Set});
                continue;
            }
            const Is is = when[sign] == '=' ? Is::Equal : when[sign] == '<' ? Is::Less : Is::Greater;
            // In "count > 3", the sign is at 6 and the last character before it that isn't a space
            // at 4, so the name is the first 5 characters.
            const std::string name = when.substr(0, when.find_last_not_of(' ', sign - 1) + 1);
            transition.conditions.push_back({name, is, std::strtof(when.c_str() + sign + 1, nullptr)});
        }
        set_.transitions.push_back(std::move(transition));
    }

    void Report(const Clip& clip, const std::string& problem) const {
        ReportAnimation(set_.name + "/" + clip.name + ": " + problem);
    }

    const written::Set& text_;
    ClipSet& set_;
};

using Cache = std::map<std::string, std::shared_ptr<const ClipSet>, std::less<>>;
// Created on first use and never destroyed, so that static objects elsewhere can reach it while
// the program starts or ends.
Cache& Loaded() {
    static auto* cache = new Cache;
    return *cache;
}
std::set<std::string>& Reported() {
    static auto* faults = new std::set<std::string>;
    return *faults;
}
// After a reload, files are read again and their faults logged again. Sets still held elsewhere
// live on through their shared_ptr.
const bool reset = Loop::OnReload([] {
    Loaded().clear();
    Reported().clear();
});

std::shared_ptr<const ClipSet> Parse(const std::string& name, std::string_view text) {
    const auto written = FromAsset<written::Set>(text, name + ".json");
    if (!written) return nullptr;
    auto set = std::make_shared<ClipSet>();
    set->name = name;
    Builder(*written, *set).Build();
    return set;
}

}  // namespace

void ReportAnimation(const std::string& fault) {
    if (Reported().insert(fault).second) Log(LogLevel::Warning, "Animation", fault);
}

bool Clip::HasEvent(std::string_view call) const {
    return engine::Contains(events, call, &ClipEvent::call);
}

// Looks only at the names in the conditions, not at whether they hold. The pointer is valid only
// as long as this set.
const Transition* ClipSet::TransitionFor(std::string_view trigger) const {
    for (const Transition& transition : transitions)
        for (const Transition::Condition& condition : transition.conditions)
            if (condition.parameter == trigger) return &transition;
    return nullptr;
}

std::shared_ptr<const ClipSet> ClipSet::Load(const std::string& name) {
    const auto known = Loaded().find(name);
    if (known != Loaded().end()) return known->second;
    Loaded()[name] = nullptr;  // null while it loads, so that files that use each other don't load for ever
    const FileContent file = Package().Read("animations/" + name + ".json");
    if (!file) {
        ReportAnimation(file.text);
        // The null entry stays, so a missing file isn't looked for again until a reload.
        return nullptr;
    }
    return Loaded()[name] = Parse(name, file.bytes);
}

// Replaces what the cache holds under this name without reading a file. Sets that have already
// copied clips from the old entry don't change.
void ClipSet::Define(const std::string& name, std::string_view text) {
    Loaded()[name] = Parse(name, text);
}

}  // namespace engine
