#pragma once
// Joins texts and fills format strings.
//
//   StringUtil::BuildString("Chapter_", index)
//   StringUtil::BuildStringFormat("user_data/{0}/", user_id)

#include <string>
#include <string_view>

#include "engine/base/text.h"

namespace game::StringUtil {

// Concatenates the arguments. Null texts add nothing.
template <class... Args>
std::string BuildString(const Args&... args) {
    std::string text;
    (engine::FormatArg(args).AppendTo(text), ...);
    return text;
}

// See engine::Format. If the format can't be filled, this logs an error and returns an empty text.
template <class... Args>
std::string BuildStringFormat(std::string_view format, const Args&... args) {
    return engine::Format(format, args...).value_or("");
}

// Turns "MonsterLevel" into "monster_level".
inline std::string CamelCaseToUnderscores(std::string_view text) {
    std::string words;
    for (const char letter : text) {
        const bool is_upper = letter >= 'A' && letter <= 'Z';
        if (is_upper && !words.empty()) words += '_';
        words += is_upper ? char(letter - 'A' + 'a') : letter;
    }
    return words;
}

}  // namespace game::StringUtil
