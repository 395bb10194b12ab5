/*
 * Forks the running program, lets the child work out a text, and brings it back through a file in
 * a temporary folder. The child does its work inside the constructor and leaves through _exit(),
 * so the code after the constructor runs in the parent alone. End() then collects the child, reads
 * its files and deletes the folder. InCopies() keeps several children going and asks HasEnded()
 * which of them to collect.
 */
#include "copies.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <map>
#include <thread>

#include "devtools/background_work.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"

namespace fs = std::filesystem;

namespace trial {

constexpr const char *kPlayer = "player", *kFound = "found", *kPrinted = "printed";  // in the copy's folder

static std::string Read(const fs::path& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Leaves out folders: they are caches, which the game can fill again, and would take long to copy. SQLite creates a new
// .db-shm by itself.
static void CopyData(const fs::path& from, const fs::path& to) {
    for (const auto& entry : fs::directory_iterator(from))
        if (!entry.is_directory() && entry.path().extension() != ".db-shm")
            fs::copy_file(entry, to / entry.path().filename());
}

static void PrintInto(const fs::path& path) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0644);
    for (const int output : {STDOUT_FILENO, STDERR_FILENO}) dup2(file, output);
    close(file);
}

Copy::Copy(const std::function<std::string()>& find_out, bool is_quiet) {
    // fork() carries just the calling thread over into the child, so work on other threads has to
    // finish first.
    game::WaitForBackgroundWork();
    std::string folder = (fs::temp_directory_path() / "copy-XXXXXX").string();
    if (!mkdtemp(folder.data())) return;
    folder_ = folder;
    fs::create_directory(folder_ / kPlayer);
    if (const fs::path& data = engine::PlayerData().Root(); !data.empty()) CopyData(data, folder_ / kPlayer);
    // Text still in the buffer would be inherited by the child and could be printed twice.
    std::fflush(stdout);
    process_ = fork();
    if (process_ != 0) return;

    prctl(PR_SET_PDEATHSIG, SIGKILL);  // ends this process when its parent ends
    engine::HttpRestartAfterFork();
    if (is_quiet) PrintInto(folder_ / kPrinted);
    if (!engine::OpenPlayerData(folder_ / kPlayer)) _exit(1);
    const std::string found = find_out();
    // The temporary stream closes at the end of this statement. It has to, as _exit() runs no
    // destructors and flushes no buffers.
    std::ofstream(folder_ / kFound) << found;
    std::fflush(stdout);
    _exit(0);
}

bool Copy::HasEnded() const {
    // While the child still runs, waitid() succeeds too, but leaves `si_pid` at 0. WNOWAIT keeps
    // an ended child for waitpid() in End().
    siginfo_t ended{};
    return process_ <= 0 || waitid(P_PID, id_t(process_), &ended, WEXITED | WNOHANG | WNOWAIT) != 0 ||
           ended.si_pid != 0;
}

std::string Copy::End() {
    // Starts as a failure, so that a copy that was never forked gives kBreaksDown.
    int status = 1;
    if (process_ > 0) waitpid(process_, &status, 0);
    std::string found = Read(folder_ / kFound);
    printed = Read(folder_ / kPrinted);
    if (status != 0) found = kBreaksDown;
    std::error_code ignored;
    fs::remove_all(folder_, ignored);
    return found;
}

std::vector<std::string> InCopies(const std::vector<std::function<std::string()>>& ways, bool tells) {
    // hardware_concurrency() may return 0, which would let no copy start.
    const size_t at_once = std::max(1u, std::thread::hardware_concurrency());
    std::vector<std::string> found(ways.size()), printed(ways.size());
    std::map<size_t, Copy> running;
    for (size_t next = 0; next < ways.size() || !running.empty();) {
        if (next < ways.size() && running.size() < at_once) {
            running.try_emplace(next, ways[next], true);
            ++next;
            continue;
        }
        siginfo_t ended{};
        // Sleeps until a child has ended, but leaves it uncollected: End() still needs its exit
        // status.
        waitid(P_ALL, 0, &ended, WEXITED | WNOWAIT);
        for (auto entry = running.begin(); entry != running.end();) {
            auto& [way, copy] = *entry;
            if (!copy.HasEnded()) {
                ++entry;
                continue;
            }
            found[way] = copy.End();
            printed[way] = std::move(copy.printed);
            entry = running.erase(entry);
        }
    }
    for (size_t way = 0; way < ways.size(); ++way)
        if (tells || !found[way].empty()) std::fputs(printed[way].c_str(), stdout);
    return found;
}

}  // namespace trial
