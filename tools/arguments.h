#pragma once
// Reads the arguments of the programs in the folders beside this file. A wrong one ends the program with a message.

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/base/options.h"
#include "engine/data/enums.h"

class Arguments : public engine::OptionReader {
public:
    Arguments(int count, char** words, const char* help) : OptionReader({words + 1, words + count}), help_(help) {}

    bool Next() {
        const bool is_there = OptionReader::Next();
        if (!Fault().empty()) {
            std::fprintf(stderr, "%s\nTo list all options: --help\n", Fault().c_str());
            std::exit(2);
        }
        if (is_there && Is("--help")) {
            std::fputs(help_, stdout);
            std::exit(0);
        }
        return is_there;
    }

    std::string ExistingFolder() {
        const std::string folder = Text();
        if (!std::filesystem::is_directory(folder)) Refuse("isn't a folder");
        return folder;
    }

    // Otherwise a long run would end without its result.
    std::string WritableFile() {
        const std::string path = Text();
        if (!std::ofstream(path, std::ios::app)) Refuse(std::string("can't be written: ") + std::strerror(errno));
        return path;
    }

    template <class E>
    E OneOf() {
        const auto value = engine::ParseEnum<E>(Text());
        if (!value) Refuse("isn't one of " + engine::Join(engine::EnumOf<E>().Names(), ", "));
        return value.value_or(E());
    }

private:
    const char* help_;
};
