/*
 * Converts texts by key to and from "key|value" entries, which need no escaping because Set
 * refuses the keys that Read couldn't split off again.
 */
#include "data/records/generic_values.h"

#include "engine/base/log.h"

namespace game {

bool GenericValues::Set(const std::string& key, std::string value) {
    if (key.empty() || key.find('|') != key.npos) {
        engine::LogError("\"" + key + "\" can't be used as a key: it is empty, or contains \"|\"");
        return false;
    }
    values_[key] = std::move(value);
    return true;
}

}  // namespace game

void engine::Codec<game::GenericValues>::Read(game::GenericValues& values, Reader& in) {
    std::vector<std::string> entries;
    Codec<std::vector<std::string>>::Read(entries, in);
    values.values_.Clear();
    for (const std::string& entry : entries) {
        const size_t bar = entry.find('|');  // the key ends at the first bar; the value may contain others
        // "a|b|c" gives the key "a" and the value "b|c". Entries without a bar or without a key
        // are skipped silently, and of several entries with the same key the last one wins.
        if (bar != 0 && bar != entry.npos) values.values_[entry.substr(0, bar)] = entry.substr(bar + 1);
    }
}

void engine::Codec<game::GenericValues>::Write(const game::GenericValues& values, Writer& out) {
    std::vector<std::string> entries;
    for (const auto& [key, value] : values) entries.push_back(key + "|" + value);
    Codec<std::vector<std::string>>::Write(entries, out);
}
