#include "services/record_store.h"

#include <map>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "services/local/local_service.h"

namespace services {
namespace {

class LocalRecords final : public LocalService<RecordStore> {
public:
    explicit LocalRecords(const std::string& environment) : root_("records/" + environment + '/') {}

    Async<std::optional<Json>> Get(std::string path) override {
        return Now([&] { return tree::Get(root_ + path); });
    }
    Async<void> Set(std::string path, Json value) override {
        return Write([&] { tree::Set(root_ + path, value); });
    }
    Async<void> Remove(std::string path) override {
        return Write([&] { tree::Set(root_ + path, nullptr); });
    }
    Async<void> Update(std::string path, Json children) override {
        return Write([&] { tree::Update(root_ + path, children); });
    }

    Async<bool> MakeBackup() override { return Now(&records_file::MakeBackup); }
    Async<bool> MakeDailyBackup() override { return Now(&records_file::MakeDailyBackup); }
    Async<void> MarkDamaged() override { return Now(&records_file::MarkDamaged); }
    Async<void> BeginAnew() override { return Now(&records_file::BeginAnew); }
    Async<bool> TakeRestoreNotice() override { return Now(&records_file::TakeRestoreNotice); }

    Subscription OnChildAdded(std::string path, std::function<void(std::string, Json)> call) override {
        return tree::Watch(root_ + path, [call = std::move(call)](const tree::News& news) {
            if (!news.now || !news.now->is_object()) return;
            for (const auto& [key, child] : news.now->items())
                if (news.wanted && !(news.before && news.before->contains(key))) call(key, child);
        });
    }
    Subscription OnValueChanged(std::string path, std::function<void(std::optional<Json>)> call) override {
        return tree::Watch(root_ + path, [call = std::move(call)](const tree::News& news) { call(news.now); });
    }

private:
    template <class Work>
    Async<void> Write(Work work) {
        return Now([&] {
            if (!Forgets()) work();
        });
    }

    const std::string root_;
};

}  // namespace

RecordStore& RecordStore::Of(const std::string& environment) {
    static std::map<std::string, LocalRecords> stores;
    return stores.try_emplace(environment, environment).first->second;
}

bool RecordStore::HasPlayer(const std::filesystem::path& folder) {
    return records_file::IsIn(folder);
}

// On a full disk the first attempt fails, but deletes files that can be restored. So the second one may succeed.
engine::FileStatus RecordStore::Check() {
    if (records_file::IsLost())
        engine::LogError(
            "The player's progress is missing, and so are all backups, so the game begins anew. Only a "
            "copy of this file can bring it back: " +
            engine::PlayerData().PathOf("cloud.db").string());
    std::string reason;
    for (int attempt = 0; attempt < 2; ++attempt) {
        try {
            records_file::Open();
            return {};
        } catch (const DamagedRecords&) {
            return {};  // the player is asked later what to do
        } catch (const ServiceError& error) {
            reason = error.what();
        }
    }
    const bool is_full = engine::WhyUnsaved() == engine::FileProblem::Full;
    return {is_full ? engine::FileProblem::Full : engine::FileProblem::Refused,
            (engine::PlayerData().Root() / reason).string()};
}

void RecordStore::TryAgain() {
    try {
        records_file::TryAgain();
    } catch (const ServiceError& error) {
        engine::LogWarning(std::string("The player's progress still can't be saved: ") + error.what());
    }
}

}  // namespace services
