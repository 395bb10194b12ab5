#pragma once
// Reads the arguments of the programs in the folders beside this file. A wrong one ends the program with a message.

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>

#include "engine/base/text.h"
#include "engine/data/enums.h"

namespace arguments {

[[noreturn]] inline void Refuse(const std::string& reason) {
    std::fprintf(stderr, "%s. To list all options: --help\n", reason.c_str());
    std::exit(2);
}

inline int Number(const char* word, int least = 1) {
    const auto number = engine::ParseNumber<int>(word);
    if (!number || *number < least)
        Refuse("'" + std::string(word) + "' isn't a whole number of at least " + std::to_string(least));
    return *number;
}

inline std::string ExistingFolder(const char* word) {
    if (!std::filesystem::is_directory(word)) Refuse("There is no folder " + std::string(word));
    return word;
}

// Otherwise a long run would end without its result.
inline std::string WritableFile(const char* word) {
    std::FILE* file = std::fopen(word, "a");
    if (!file) Refuse(std::string(word) + " can't be written: " + std::strerror(errno));
    std::fclose(file);
    return word;
}

template <class E>
E OneOf(const char* word) {
    const auto value = engine::ParseEnum<E>(word);
    if (!value) Refuse("'" + std::string(word) + "' isn't one of: " + engine::Join(engine::EnumOf<E>().Names(), ", "));
    return *value;
}

}  // namespace arguments
