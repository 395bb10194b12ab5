#pragma once
// Content in a folder of its own, as the game finds it on a server, and an empty folder for the player.
//
//   PublishedContent content;
//   content.AddText("config/player_levels.json", R"({"DataList":[]})");
//   content.AddBinary("config/GlobalConfig.bde.encrypted", GlobalConfig());
//   content.Start();
//   const auto config = Wait(DataLoader::Instance()->StreamBsonDataAsync<GlobalConfig>(path));

#include <map>
#include <thread>

#include "content/config/build_settings.h"
#include "content/loader/data_loader.h"
#include "engine/core/engine_test.h"
#include "engine/platform/temporary_data.h"

namespace game {

// Runs as many frames as it takes. Another thread reads the files meanwhile.
template <class Condition>
void WaitUntil(Condition condition) {
    const auto give_up = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > give_up) throw std::runtime_error("It never came");
        engine::Loop::Step();
        std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
}
template <class T>
T Wait(const engine::Async<T>& async) {
    WaitUntil([&] { return async.IsDone(); });
    return async.Result();
}

class PublishedContent {
public:
    PublishedContent() {
        Put("keys.json", R"({"StartKey":"start-key-000001","StartVector":"start-vector-001",)"
                         R"("ContentKey":"content-key-0001","ContentVector":"content-vector-1"})");
        PutVersion(R"({"Version":"1.0.0","GCBucket":"bucket"})");
        Put("bucket/tallowin.txt.encrypted", Encrypted(kTextKey, "start-key-000001", "start-vector-001"));
        Put("bucket/literallyanythingelse.txt.encrypted",
            Encrypted(kTextVector, "start-key-000001", "start-vector-001"));
        for (const std::string list : {"assetbundle_info.json", "internal_assetbundle_info.json"})
            PutBundleList(list, {});
        std::filesystem::create_directories(folder_.PathOf("package"));
        EXPECT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
        EXPECT_TRUE(OpenContent(folder_.Root()));
        PublishHashes();
    }
    ~PublishedContent() {
        engine::Package().Remove(folder_.Root() / "package");
        std::filesystem::remove_all(folder_.Root());
    }

    // Under the name that the game asks for. The second time it is news.
    void AddText(const std::string& path, const std::string& text) {
        Put("bucket/" + path + ".encrypted", Encrypted(text, kTextKey, kTextVector));
        hashes[path] = engine::Md5(text);
        PublishHashes();
    }
    template <class T>
    void AddBinary(const std::string& path, const T& object) {
        const engine::Bytes bytes = BsonFileIO::EncryptObjectToBsonFile(object, folder_, "bucket/" + path);
        hashes[path] = engine::Md5(engine::AsText(bytes));
        PublishHashes();
    }

    // "bucket/...", "universal/...", "package/...", as they are stored.
    void Put(const std::string& file, std::string_view bytes) { EXPECT_TRUE(folder_.Write(file, bytes)); }
    std::string Read(const std::string& file) const { return folder_.Read(file).bytes; }
    void Remove(const std::string& file) { EXPECT_TRUE(folder_.Delete(file)); }

    void PutVersion(const std::string& row) {
        Put("universal/version_to_server.json", R"({"VersionToServerData":[)" + row + "]}");
    }

    // A bundle of these files, which needs some others. Gives where its one file lies.
    std::string AddBundle(const std::string& name, const std::map<std::string, std::string>& files,
                          const std::vector<std::string>& needs = {}) {
        for (const auto& [path, text] : files) Put("sources/" + name + "/" + path, text);
        const std::string packed = engine::PackFolder(engine::Folder(folder_.PathOf("sources/" + name)));
        bundles.DataList.push_back(
            {.Name = name + "_bundle", .NameHash = name, .Hash = engine::Md5(packed), .Dependencies = needs});
        PutBundleList("assetbundle_info.json", bundles);
        Put("bucket/bundles/android/" + name, packed);
        return "bucket/bundles/android/" + name;
    }

    static std::string Encrypted(std::string_view text, std::string_view key, std::string_view vector) {
        const auto cipher = engine::CipherKey::FromText(key, vector);
        return std::string(engine::AsText(engine::Encrypt(engine::AsBytes(text), *cipher)));
    }

    SerialisableDataList<AssetBundleInfo> bundles;
    engine::OrderedMap<std::string, std::string> hashes;
    void PublishHashes() {
        std::string list;
        for (const auto& [path, hash] : hashes)
            list += (list.empty() ? "" : ",") + (R"({"Filename":")" + path + R"(","Hash":")" + hash + R"("})");
        Put("bucket/hashes/hashes.json.encrypted", Encrypted(R"({"DataList":[)" + list + "]}", kTextKey, kTextVector));
        BsonFileIO::EncryptObjectToBsonFile(std::vector<int>(), folder_,
                                            "bucket/hashes_rollables/hashes_rollables.json");
    }

    // The game, up to the point where content can be read. Again: a new start, with what the player's folder has.
    static void Start() {
        engine::Loop::Restart();
        Wait(DataLoader::Instance()->Initialise());
    }

private:
    void PutBundleList(const std::string& file, const SerialisableDataList<AssetBundleInfo>& list) {
        Put("bucket/config/bundles/android/" + file + ".encrypted",
            Encrypted(engine::ToJson(list), kTextKey, kTextVector));
    }

    static constexpr const char *kTextKey = "text-key-0000001", *kTextVector = "text-vector-0001";

    static std::filesystem::path NewFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "content-XXXXXX").string();
        return mkdtemp(name.data());
    }

    engine::Folder folder_{NewFolder()};
    engine::TemporaryData player_;
};

}  // namespace game
