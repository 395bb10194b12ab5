#include "copies.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>

#include "devtools/outside_work.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"

namespace fs = std::filesystem;

namespace trial {

constexpr const char* kFound = "found";  // a file in its folder

// What was downloaded is the same for all; the rest is written to.
static void CopyData(const fs::path& from, const fs::path& to) {
    constexpr auto kSame = fs::copy_options::recursive | fs::copy_options::create_hard_links;
    for (const auto& entry : fs::directory_iterator(from)) {
        const fs::path place = to / entry.path().filename();
        if (entry.is_directory())
            fs::copy(entry, place, kSame);
        else if (entry.path().extension() != ".db-shm")
            fs::copy_file(entry, place);
    }
}

Copy::Copy(const std::function<std::string()>& find_out) {
    game::WaitForOutsideWork();
    std::string folder = (fs::temp_directory_path() / "copy-XXXXXX").string();
    if (!mkdtemp(folder.data())) return;
    folder_ = folder;
    if (const fs::path& data = engine::PlayerData().Root(); !data.empty()) CopyData(data, folder_);
    std::fflush(stdout);
    process_ = fork();
    if (process_ != 0) return;

    prctl(PR_SET_PDEATHSIG, SIGKILL);  // nobody waits for it any more
    engine::HttpGoOnInFork();
    if (!engine::OpenPlayerData(folder_)) _exit(1);
    const std::string found = find_out();
    std::ofstream(folder_ / kFound) << found;
    std::fflush(stdout);
    _exit(0);
}

std::string Copy::End() {
    int status = 1;
    if (process_ > 0) waitpid(process_, &status, 0);
    std::ifstream file(folder_ / kFound);
    std::string found{std::istreambuf_iterator<char>(file), {}};
    if (status != 0) found += "breaks down\n";
    std::error_code ignored;
    fs::remove_all(folder_, ignored);
    return found;
}

}  // namespace trial
