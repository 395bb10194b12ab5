#pragma once
// From one moment of the game many ways can be tried: each in a copy of the running program, which goes on from there
// with records of its own, and ends with what it has found out.
//
//   const std::string found = Copy([] { return Tap("Buy"), PurseText(); }).End();
//   // here nothing has happened, and nothing was bought

#include <sys/types.h>

#include <filesystem>
#include <functional>
#include <string>

namespace trial {

class Copy {
public:
    explicit Copy(const std::function<std::string()>& find_out);
    std::string End();  // waits for it. One that breaks down says so

private:
    std::filesystem::path folder_;
    pid_t process_ = 0;
};

}  // namespace trial
