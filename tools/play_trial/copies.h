#pragma once
// Tries several ways to continue from one moment of the game: each in a copy of the running program, which has its own
// records and ends with a result.
//
//   const std::string found = Copy([] { return Tap("Buy"), PurseText(); }).End();
//   // here nothing has happened, and nothing was bought

#include <sys/types.h>

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace trial {

constexpr const char* kBreaksDown = "breaks down\n";  // the result of a copy that crashed or couldn't start

class Copy {
public:
    // With `is_quiet`, the output of the copy is stored in `printed`.
    explicit Copy(const std::function<std::string()>& find_out, bool is_quiet = false);
    bool HasEnded() const;
    std::string End();  // waits for the copy, and returns its result

    std::string printed;  // set by End()

private:
    std::filesystem::path folder_;
    pid_t process_ = 0;
};

// Runs each function in a copy of its own, as many at a time as the machine has cores. Returns the results in the order
// of the functions, and prints the output in that order, too: of all copies if `tells`, otherwise of those with a
// result.
std::vector<std::string> InCopies(const std::vector<std::function<std::string()>>& ways, bool tells);

}  // namespace trial
