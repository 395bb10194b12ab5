/*
 * Keeps the settings as one map in memory and writes it to disk as a whole. Getters and setters go
 * through Current(), which reads the file again whenever PlayerDataGeneration() differs from the
 * one that the map was read at. Setters only raise flags; Save() and SaveChanges() act on them.
 * One write runs at a time, on a thread with its own copy of the data, and FinishWriting()
 * collects its result. The map has no lock, so these functions must be called from one thread.
 */
#include "engine/platform/preferences.h"

#include <chrono>
#include <future>
#include <map>
#include <nlohmann/json.hpp>
#include <utility>
#include <variant>

#include "engine/base/log.h"

namespace engine::Preferences {
namespace {

constexpr const char* kFile = "preferences.json";
constexpr const char* kBrokenFile = "preferences.broken.json";

// Stores fractions as float, so that 0.1f is written as 0.1 and reads back exactly.
using Json = nlohmann::basic_json<std::map, std::vector, std::string, bool, std::int64_t, std::uint64_t, float>;
using Value = std::variant<int, float, std::string>;

struct Stored {
    std::map<std::string, Value, std::less<>> values;
    int opened = 0;        // PlayerDataGeneration() when the values were read
    // After a failed write, `unsaved` is set again but this stays false. So SaveChanges() doesn't
    // retry in each frame; the next change or Save() does.
    bool changed = false;  // since the last BeginWriting()
    bool unsaved = false;  // some changes are neither saved nor being written
    FileStatus reading;    // the problem if the file exists but can't be read
    std::future<FileStatus> writing;
};

Stored stored;

// Keeps the type that the number has in the file: 1 becomes an int, 1.0 a float. Other kinds, such
// as true or null, and integers that don't fit, such as 3000000000, are dropped, so the next write
// leaves them out.
void Read(std::string_view name, const Json& value) {
    if (value.is_number_integer() && std::in_range<int>(value.get<std::int64_t>()))
        stored.values.emplace(name, value.get<int>());
    if (value.is_number_float()) stored.values.emplace(name, value.get<float>());
    if (value.is_string()) stored.values.emplace(name, value.get<std::string>());
}

// Waits for the running write, if there is one.
void FinishWriting() {
    if (!stored.writing.valid()) return;
    const FileStatus status = stored.writing.get();
    if (status) return;
    LogError("The settings can't be saved: " + status.text);
    stored.unsaved = true;
}

void Load() {
    // Must come before the reset, which would discard the result of a running write, and with it
    // the log line about a failure.
    FinishWriting();
    stored = {};
    // Set before the file is read, so that a missing or unreadable file counts as loaded, too, and
    // isn't read again at each access.
    stored.opened = PlayerDataGeneration();
    const FileContent file = PlayerData().Read(kFile);
    if (file.problem == FileProblem::Missing) return;
    if (!file) {
        stored.reading = {file.problem, file.text};  // Check() reports it
        return;
    }

    // With `false`, invalid text gives a discarded value instead of an exception. That value is no
    // object, and neither is valid JSON such as a list, so both end up as damaged below.
    const Json json = Json::parse(file.bytes, nullptr, false);
    if (json.is_object()) {
        for (const auto& [name, value] : json.items()) Read(name, value);
        return;
    }
    LogError("The settings in " + PlayerData().PathOf(kFile).string() +
             " are damaged, so they begin anew. The old file is kept as " + kBrokenFile);
    if (FileStatus kept = PlayerData().Rename(kFile, kBrokenFile); !kept) LogError(kept.text);
}

Stored& Current() {
    if (stored.opened != PlayerDataGeneration()) Load();
    return stored;
}

// Doesn't convert between types: after SetInt("Volume", 1), GetFloat("Volume", 0.5f) returns 0.5.
template <class T>
T Get(std::string_view name, T missing) {
    const auto& values = Current().values;
    const auto found = values.find(name);
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : missing;
}

// Setting an equal value changes nothing, so code can do it in each frame without causing a write.
// The int 1 and the float 1 differ, because the variant compares the type first.
void Set(std::string_view name, Value value) {
    Stored& current = Current();
    const auto [place, added] = current.values.try_emplace(std::string(name), value);
    if (!added && place->second == value) return;
    place->second = std::move(value);
    current.changed = current.unsaved = true;
}

// Writes on a separate thread, because that can take half a second on a busy disk.
void BeginWriting() {
    // Cleared even if the next line returns, or SaveChanges() would come back here in each frame.
    // The caller must have called FinishWriting(), because replacing an unfinished future would
    // wait for it and lose its result.
    stored.changed = false;
    if (!stored.unsaved || PlayerData().Root().empty() || !stored.reading) return;
    Json json = Json::object();
    for (const auto& [name, value] : stored.values)
        std::visit([&, &name = name](const auto& plain) { json[name] = plain; }, value);
    stored.unsaved = false;
    // The thread owns its folder and JSON, so settings can change while it writes. Invalid UTF-8
    // in a text is replaced, where dump() would otherwise throw.
    stored.writing = std::async(std::launch::async, [folder = PlayerData(), json = std::move(json)]() mutable {
        return folder.Write(kFile, json.dump(2, ' ', false, Json::error_handler_t::replace) + "\n");
    });
}

}  // namespace

FileStatus Check() {
    return Current().reading;
}

int GetInt(std::string_view name, int missing) {
    return Get(name, missing);
}
float GetFloat(std::string_view name, float missing) {
    return Get(name, missing);
}
std::string GetText(std::string_view name, std::string_view missing) {
    return Get(name, std::string(missing));
}

void SetInt(std::string_view name, int value) {
    Set(name, value);
}
void SetFloat(std::string_view name, float value) {
    Set(name, value);
}
void SetText(std::string_view name, std::string_view value) {
    Set(name, std::string(value));
}

bool Has(std::string_view name) {
    return Current().values.contains(name);
}

void Delete(std::string_view name) {
    Stored& current = Current();
    const auto found = current.values.find(name);
    if (found == current.values.end()) return;
    current.values.erase(found);
    current.changed = current.unsaved = true;
}

bool Save() {
    Current();
    // The first wait collects an earlier background write, whose failure sets `unsaved` again, so
    // that this write includes its changes. The second one waits for the write begun here.
    FinishWriting();
    stored.unsaved |= !stored.values.empty() && !PlayerData().Exists(kFile);  // the file has been deleted
    BeginWriting();
    FinishWriting();
    return !stored.unsaved || PlayerData().Root().empty();
}

void SaveChanges() {
    // While a write is still running, new changes just keep their flag, and a later frame writes
    // them together.
    if (stored.writing.valid() && stored.writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    FinishWriting();
    if (stored.changed) BeginWriting();
}

}  // namespace engine::Preferences
