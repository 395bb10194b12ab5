#pragma once
// A file of values by their paths, under a seal: a single changed letter breaks it, be it by a bad disk, a power cut or
// a curious tool.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "services/local/database.h"

namespace services {

class SealedFile {
public:
    // Both throw a DamagedFile as Check does.
    explicit SealedFile(const char* name);
    SealedFile(const char* name, std::string_view bytes);  // only in memory, as the file would be with these bytes

    // Throws a DamagedFile when a value has changed by itself, or somebody distrusts the file.
    void Check();
    // Something in it can't be read. False: that is known.
    bool Distrust();
    bool LacksLastChanges() const { return lacks_last_changes_; }  // since its log was damaged when it was opened

    std::vector<Database::Row> Below(const std::string& place);  // path and value, sorted by path
    std::optional<std::string> At(const std::string& path);
    void Mark(const char* path, bool set);  // puts a value there, or removes it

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

    const std::string& Seal() const { return seal_; }  // two files with the same one hold the same
    std::string Bytes() { return database_.Bytes(); }
    void EmptyLog();  // what has been written until now no longer depends on it
    bool IsAway() const { return database_.IsAway(); }

private:
    SealedFile(const char* name, int written);  // frames in its log, before it is opened

    const std::string name_;
    Database database_;
    bool lacks_last_changes_ = false;
    std::string seal_;
};

}  // namespace services
