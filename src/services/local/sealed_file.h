#pragma once
// The file behind tree.h, and what keeps a bad disk from locking the player out: a seal over all rows, which a single
// changed letter breaks, and two copies: of the last start that went well, and of the last midnight, for whoever leaves
// the game open for weeks.
//
// A broken file is put aside, and the game goes on from the newest sound copy. When there is none, opening throws a
// DamagedRecords, each time, until somebody calls BeginAnew.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "services/local/database.h"

namespace services {

class SealedFile {
public:
    // That of the player's data. Throws a ServiceError when it can't be used.
    static SealedFile& Open();
    static void BeginAnew();  // puts aside what is there
    // After a failure that engine::WhyUnsaved tells of: whether there is a way to write again, be it into a new file.
    // Throws a ServiceError while there is none.
    static void TryAgain();

    std::vector<Database::Row> Below(const std::string& place);  // path and value, sorted by path
    std::optional<std::string> At(const std::string& path);

    // From now on the game goes back to what it holds now. False: it is damaged, and the copies stay as they were.
    bool KeepCopy(bool could_be_read);  // everything in it, by the game
    // Something in it can't be read: the next start goes back.
    void Distrust();
    // Whether the file had to make way for an older one. Said once; a kill in between loses nothing.
    bool TakeNewsOfOlderCopy();

    // What is written while it lives is written at Commit, or not at all.
    class Change {
    public:
        explicit Change(SealedFile& file) : file_(file), transaction_(file.database_) {}
        void Put(const std::string& path, const std::string& value);
        void Remove(const std::string& path);
        void Commit();

    private:
        SealedFile& file_;
        Transaction transaction_;
        uint64_t difference_ = 0;  // by which this change alters the seal
    };

    explicit SealedFile(const char* name);  // throws a DamagedFile when the seal is broken

private:
    static std::unique_ptr<SealedFile> OpenOrGoBack();
    static void GoBack(const std::string& reason);
    void Check();  // throws a DamagedFile
    void CheckLog(int written);
    void Mark(const char* path, bool set);

    Database database_;
    std::string seal_;
};

}  // namespace services
