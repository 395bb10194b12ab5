#pragma once
// A file that stores values by their paths, with a checksum of all of them. It shows if anything was changed
// by a bad disk, a power cut or another program.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "services/local/database.h"

namespace services {

class ChecksummedFile {
public:
    // Both call Check, and throw a DamagedFile if the file is damaged.
    explicit ChecksummedFile(const char* name);
    ChecksummedFile(const char* name, std::string_view bytes);  // in memory, with the content of a file

    // Throws a DamagedFile if SQLite or the checksum reveals damage, or if MarkDamaged was called for this file.
    void Check();
    // Marks the file because a value in it can't be read. Returns false if it is already marked.
    bool MarkDamaged();
    bool LacksLastChanges() const { return lacks_last_changes_; }  // the log was damaged when the file was opened

    std::vector<Database::Row> Below(const std::string& place);  // path and value, sorted by path
    std::optional<std::string> At(const std::string& path);
    void Mark(const char* path, bool set);  // sets or removes a flag

    // Several changes that take effect together at Commit, or not at all.
    class Change {
    public:
        explicit Change(ChecksummedFile& file) : file_(file), transaction_(file.database_) {}
        void Put(const std::string& path, const std::string& value);
        void Remove(const std::string& path);
        void Commit();

    private:
        ChecksummedFile& file_;
        Transaction transaction_;
        uint64_t difference_ = 0;  // added to the checksum at Commit
    };

    const std::string& Seal() const { return seal_; }  // the checksum; equal for files with the same content
    std::string Bytes() { return database_.Bytes(); }
    void EmptyLog();  // moves everything from the log to the file itself
    bool IsUnavailable() const { return database_.IsUnavailable(); }

private:
    ChecksummedFile(const char* name, int written);  // written: CountFrames() before SQLite opens the file

    const std::string name_;
    Database database_;
    bool lacks_last_changes_ = false;
    std::string seal_;
};

}  // namespace services
