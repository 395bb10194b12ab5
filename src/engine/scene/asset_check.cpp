/*
 * Loads files with the engine's own loaders and gathers what gets logged. CheckAssets() and
 * CheckObjects() start a LogCapture and pass each path to CheckFile(), which picks a check by
 * folder and ending. Checks return nothing: they report a fault by logging a warning, and
 * FaultsIn() makes the result from the captured lines. The capture must therefore exist before the
 * first file is loaded.
 */
#include "engine/scene/asset_check.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/anim/animator.h"
#include "engine/anim/skeleton.h"
#include "engine/audio/sound_check.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "engine/draw/bitmap.h"
#include "engine/platform/files.h"
#include "engine/scene/atlas.h"
#include "engine/scene/object_file.h"
#include "engine/scene/template.h"

namespace engine {
namespace {

using Checks = std::vector<ObjectCheck>;

// Returns the fault of an animator or a skeleton whose first clip is missing, otherwise an empty text.
std::string MissingFirst(const Object& object) {
    // Gives a fault only if both names are set and the clip set loads. A set that doesn't load is
    // no fault of the first clip, so it is left out here.
    const auto missing = [](const std::string& clips, const std::string& first) {
        const std::shared_ptr<const ClipSet> set = clips.empty() || first.empty() ? nullptr : ClipSet::Load(clips);
        return set && !set->Find(first) ? "'" + clips + "' has no clip '" + first + "' to start with" : std::string();
    };
    if (const auto* animator = object.Get<Animator>())
        if (const std::string fault = missing(animator->Clips(), animator->first); !fault.empty()) return fault;
    // Only reached if the animator has no fault, so an object gets at most one such line even if
    // it has both components.
    const auto* skeleton = object.Get<Skeleton>();
    return skeleton ? missing(skeleton->Clips(), skeleton->first) : "";
}

// Visits the object before its children, down the whole tree, so the lines come in the order of
// the hierarchy. The object's path is in each line, which keeps equal faults of different objects
// apart when FaultsIn() drops duplicates.
void CheckObject(const Object& object, const std::string& file, const Checks& checks) {
    if (const std::string fault = MissingFirst(object); !fault.empty())
        LogWarning(file + ": " + object.Path() + ": " + fault);
    for (const ObjectCheck& check : checks)
        if (const std::string fault = check(object); !fault.empty())
            LogWarning(file + ": " + object.Path() + ": " + fault);
    for (const Object* child : object.Children()) CheckObject(*child, file, checks);
}

// Also reports calls that a component expects but no clip makes.
void CheckRoot(const Object& root, const std::string& file, const Checks& checks) {
    for (const std::string& fault : FindMissingCalls(&root)) LogWarning(file + ": " + fault);
    CheckObject(root, file, checks);
}

void CheckScene(const std::string& name, const Checks& checks) {
    Scene scene(name);
    BuildScene(name, scene);
    // Takes the roots one by one from the front. The loop relies on Destroy() removing the root
    // from Roots() at once; if it were delayed, the same root would be checked forever.
    while (!scene.Roots().empty()) {
        CheckRoot(*scene.Roots().front(), "scenes/" + name + ".json", checks);
        scene.Roots().front()->Destroy();
    }
}

void CheckTemplate(const std::string& name, const Checks& checks) {
    if (const Object* original = Template::Load(name)) CheckRoot(*original, "templates/" + name + ".json", checks);
}

// Looks for "fx" events whose effect doesn't exist. The event's text is a name below effects/:
// "hit" needs the template "effects/hit".
void CheckAnimation(const std::string& name, const Checks&) {
    const std::shared_ptr<const ClipSet> set = ClipSet::Load(name);
    if (!set) return;
    for (const auto& [clip, content] : set->clips)
        for (const ClipEvent& event : content.events)
            if (event.call == "fx" && !Template::Exists("effects/" + event.text))
                LogWarning("animations/" + name + ".json: " + clip + ": there is no effect '" + event.text + "'");
}

// An atlas keeps its sprites as texts, and Get() parses one when it is asked for. So an atlas can
// load well and still contain a text that gives no sprite, which only shows by asking for each
// name.
void CheckAtlas(const std::string& name, const Checks&) {
    const std::shared_ptr<SpriteAtlas> atlas = SpriteAtlas::Load(name);
    if (!atlas) return;
    for (const std::string& sprite : atlas->SpriteNames())
        if (!atlas->Get(sprite)) LogWarning("atlases/" + name + ".json: '" + sprite + "' can't be shown");
}

// One row of the table below. An empty folder fits each path, so the general rows must stay behind
// those with a folder: otherwise "scenes/town.json" would only be parsed as JSON, and its objects
// wouldn't be checked.
struct Kind {
    std::string_view folder, ending;
    void (*check)(const std::string& name, const Checks& checks);  // the name is without folder and ending
};
// A file is checked as the first kind that fits it.
constexpr Kind kKinds[] = {
    {"scenes/", ".json", CheckScene},
    {"templates/", ".json", CheckTemplate},
    {"animations/", ".json", CheckAnimation},
    {"atlases/", ".json", CheckAtlas},
    {"", ".json",
     [](const std::string& name, const Checks&) { ParseAsset(Package().Read(name + ".json").bytes, name + ".json"); }},
    {"", ".png", [](const std::string& name, const Checks&) { LoadPicture(Package().PathOf(name + ".png")); }},
    {"", ".jpg", [](const std::string& name, const Checks&) { LoadPicture(Package().PathOf(name + ".jpg")); }},
};

// Cuts folder and ending off the path: "scenes/town.json" has 16 characters, of which 7 and 5 go,
// so CheckScene() gets "town". A file that fits no kind, such as "readme.txt", is skipped without
// a line.
void CheckFile(const std::string& file, const Checks& checks) {
    const auto* kind = std::ranges::find_if(
        kKinds, [&](const Kind& each) { return file.starts_with(each.folder) && file.ends_with(each.ending); });
    if (kind == std::end(kKinds)) return;
    const size_t begin = kind->folder.size();
    kind->check(file.substr(begin, file.size() - begin - kind->ending.size()), checks);
}

// Relies on LogLevel being ordered by severity. A text that was logged several times, for example
// because several files load the same broken one, is returned once, at its first place.
std::vector<std::string> FaultsIn(const LogCapture& log) {
    std::vector<std::string> faults;
    for (const LogLine& line : log.Lines())
        if (line.level >= LogLevel::Warning && !engine::Contains(faults, line.text)) faults.push_back(line.text);
    return faults;
}

}  // namespace

std::vector<std::string> CheckObjects(const Folder& folder, const Checks& checks) {
    const LogCapture log;
    // The folder only supplies paths; the checks get a name and load by it. CheckFile() needs the
    // paths to begin with the part, as in "scenes/town.json".
    for (const char* part : {"scenes", "templates"})
        for (const std::string& file : folder.List(part)) CheckFile(file, checks);
    return FaultsIn(log);
}

std::vector<std::string> CheckAssets(const Checks& checks) {
    const LogCapture log;
    for (const std::string& file : Package().List()) CheckFile(file, checks);
    CheckSounds(Package());
    // Comes after the loop, because loading the files is what collects the sprites they ask for,
    // and an atlas that is loaded late can still fill some in.
    for (const std::string& sprite : MissingSprites()) LogWarning("No atlas of the package has '" + sprite + "'");
    return FaultsIn(log);
}

}  // namespace engine
