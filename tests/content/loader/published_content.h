#pragma once
// Content in a temporary folder, which the game reads as if from a server, and an empty folder for the player's data.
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
#include "engine/platform/device.h"
#include "engine/platform/temporary_data.h"

namespace game {

// Runs frames until the condition holds; throws after 10 seconds. Another thread reads files in the meantime.
template <class Condition>
void WaitUntil(Condition condition) {
    const auto give_up = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > give_up) throw std::runtime_error("The condition never held");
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
        engine::Device().app_version = version_;
        engine::Package().Remove(folder_.Root() / "package");
        std::filesystem::remove_all(folder_.Root());
    }

    // Publishes a text under the path that the game uses. A second call for the same path replaces it by a newer one.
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

    // These take paths such as "bucket/...", "universal/..." or "package/...", and the bytes as they are stored.
    void Put(const std::string& file, std::string_view bytes) { EXPECT_TRUE(folder_.Write(file, bytes)); }
    std::string Read(const std::string& file) const { return folder_.Read(file).bytes; }
    void Remove(const std::string& file) { EXPECT_TRUE(folder_.Delete(file)); }

    void PutVersion(const std::string& row) {
        Put("universal/version_to_server.json", R"({"VersionToServerData":[)" + row + "]}");
    }

    // Publishes a bundle with these files and dependencies. Returns the path of its packed file.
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

    // Starts the game until it can read content. A second call restarts it; the player's folder keeps its files.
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

    const std::string version_ = std::exchange(engine::Device().app_version, "1.0.0");
    engine::Folder folder_{NewFolder()};
    engine::TemporaryData player_;
};

}  // namespace game
