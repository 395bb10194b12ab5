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
#include <vector>

namespace trial {

constexpr const char* kBreaksDown = "breaks down\n";  // one that does so has found nothing else

class Copy {
public:
    // One that is quiet keeps what it prints.
    explicit Copy(const std::function<std::string()>& find_out, bool is_quiet = false);
    bool HasEnded() const;
    std::string End();  // waits for it

    std::string printed;  // known after its end

private:
    std::filesystem::path folder_;
    pid_t process_ = 0;
};

// Each way in a copy of its own, as many at once as the machine has cores. What they have found out is in the order of
// the ways, and so is what they print: that of all if `tells`, else only of those that have found something.
std::vector<std::string> InCopies(const std::vector<std::function<std::string()>>& ways, bool tells);

}  // namespace trial
