// Encryption of the game's files and of cached records.
#include "content/catalogue/content_data_object.h"
#include "data/records/user_key_data.h"
#include "data/storage/bson_file_io.h"
#include "data/storage/cached_user_data.h"
#include "data/storage/data_encryption.h"
#include "data/storage/data_saver.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/temporary_data.h"

using namespace game;

namespace {

struct Shape {
    // Needed twice: the list deletes a Circle through a pointer to Shape, and dynamic_cast works
    // only on types with a virtual function.
    virtual ~Shape() = default;
    int size = 1;
    DESCRIBE(Shape, fields(size))
};
struct Circle : Shape {
    float radius = 2;
    DESCRIBE(Circle, base(Shape), fields(radius))
};
// The list knows its objects only as Shape, so the type of each one has to be stored with it, or a
// Circle would come back without its radius.
struct Drawing {
    std::vector<std::unique_ptr<Shape>> shapes;
    DESCRIBE(Drawing, fields(shapes))
};
REGISTER(Shape, Circle)

class CodecTest : public EngineTest {
protected:
    engine::TemporaryData data;
};

}  // namespace

TEST_F(CodecTest, TextsAreOnlyDecryptedWithTheSameKey) {
    DataEncryption& cipher = *DataEncryption::Instance();
    // The lengths lie around the block size of 16 bytes: empty, one byte short of a block, exactly
    // a block, and characters of several bytes each.
    for (const std::string text : {"", "fifteen letters", "sixteen letters!", "Mühle 🔥"}) {
        const engine::Bytes sealed = cipher.Encrypt(text);
        // 15 bytes give one block of 16, but 16 bytes give 32, because a full block is followed by
        // a block of padding.
        EXPECT_EQ(sealed.size(), text.size() / 16 * 16 + 16) << "there is always padding";
        EXPECT_EQ(cipher.Encrypt(text), sealed);
        EXPECT_EQ(cipher.Decrypt(sealed), text);
        // 15 bytes aren't a whole block. The result is null, not an exception or an empty text.
        EXPECT_EQ(cipher.Decrypt(engine::ByteView(sealed).first(15)), std::nullopt);
    }
    const engine::Bytes sealed = cipher.Encrypt("");
    cipher.Tallowin[0] ^= 1;
    // The sealed text is empty, so the right key would give "". Both null and a wrong text differ
    // from that, and the check holds either way.
    EXPECT_NE(cipher.Decrypt(sealed), "") << "with a wrong key, the result is null or, rarely, a wrong text";
}

TEST_F(CodecTest, BinaryFilesKeepTheTypesOfTheirObjects) {
    Drawing drawing;
    drawing.shapes.push_back(std::make_unique<Shape>());
    drawing.shapes.push_back(std::make_unique<Circle>());
    // Set through the base class and different from the default of 1, so the check at the end
    // shows that inherited fields are stored for a Circle too.
    drawing.shapes[1]->size = 7;
    engine::Folder& folder = engine::PlayerData();
    // One call writes two files into the folder: the encrypted one, whose name gets the suffix
    // .encrypted, and readable JSON under the last name. It returns the bytes of the encrypted
    // file.
    const engine::Bytes bytes = BsonFileIO::EncryptObjectToBsonFile(drawing, folder, "art/drawing.bde", "drawing.json");
    EXPECT_EQ(bytes.size() % 16, 0u);
    EXPECT_EQ(folder.Read("art/drawing.bde.encrypted").bytes, engine::AsText(bytes));
    EXPECT_NE(folder.Read("drawing.json").bytes.find("\"radius\": 2"), std::string::npos);

    const auto copy = BsonFileIO::DecryptObjectFromBsonFile<Drawing>(folder, "art/drawing.bde.encrypted");
    ASSERT_EQ(copy->shapes.size(), 2u);
    EXPECT_EQ(dynamic_cast<Circle*>(copy->shapes[0].get()), nullptr);
    ASSERT_NE(dynamic_cast<Circle*>(copy->shapes[1].get()), nullptr);
    EXPECT_EQ(copy->shapes[1]->size, 7);
}

// The top level of BSON is a document of named elements, so a value that is itself a list or a map
// is an edge case of the format.
TEST_F(CodecTest, FileCanConsistOfOneListOrMap) {
    using Map = engine::OrderedMap<std::string, int>;
    engine::Folder& folder = engine::PlayerData();
    BsonFileIO::EncryptObjectToBsonFile(std::vector<int>{4, 5}, folder, "list");
    BsonFileIO::EncryptObjectToBsonFile(Map{{"one", 1}}, folder, "map");
    // The name is given without a suffix here, and the file is found all the same.
    EXPECT_EQ(*BsonFileIO::DecryptObjectFromBsonFile<std::vector<int>>(folder, "list"), (std::vector<int>{4, 5}));
    EXPECT_EQ(*BsonFileIO::DecryptObjectFromBsonFile<Map>(folder, "map"), (Map{{"one", 1}}));
}

TEST_F(CodecTest, DamagedBinaryFileIsReadAsNullAndLogged) {
    // Forty numbers take up many blocks, so the shortened copies below really lack a part of the
    // list.
    const engine::Bytes good = BsonFileIO::EncryptObjectToBsonFile(std::vector<int>(40, 7), engine::PlayerData(), "x");
    // Returns whether the bytes could be read. Each call has a log capture of its own, so a
    // message from an earlier call can't satisfy the check: a failure must be logged with the
    // name, and a success must not.
    const auto read = [](engine::ByteView bytes) {
        engine::LogCapture log;
        const auto list = BsonFileIO::DecryptObjectFromByteArray<std::vector<int>>(bytes, "config/x");
        EXPECT_EQ(log.Has("config/x: "), !list);
        return bool(list);
    };
    engine::Bytes changed = good;
    changed[0] ^= 1;
    EXPECT_TRUE(read(good));
    EXPECT_FALSE(read(changed));
    EXPECT_FALSE(read({}));
    // 15 bytes break a block, while 16 and 32 are whole blocks with the rest of the content
    // missing. Both kinds of damage must give null.
    for (const size_t size : {15, 16, 32}) EXPECT_FALSE(read(engine::ByteView(good).first(size))) << size;
}

TEST_F(CodecTest, CachedRecordsAreCopies) {
    CachedUserData cache;
    EXPECT_EQ(cache.GetData<UserKeyData>(), nullptr);
    UserKeyData keys;
    keys.keys = 5;
    cache.AddData(keys);
    // Changes a temporary copy only, so the next read still finds 5. To change a cached record, it
    // has to be added again.
    cache.GetData<UserKeyData>()->keys = 9;
    EXPECT_EQ(cache.GetData<UserKeyData>()->keys, 5);
    EXPECT_EQ(engine::AsText(cache.CachedData.at("UserKeyData").EncryptedData).find("_keys"), std::string::npos);

    // 16 bytes are a whole block, so the length alone doesn't give the damage away.
    cache.CachedData["UserKeyData"].EncryptedData.resize(16);
    EXPECT_THROW(cache.GetData<UserKeyData>(), std::runtime_error) << "a damaged record must not seem to be missing";
}

TEST_F(CodecTest, RemovedKeysAreListedOnce) {
    CachedUserData cache;
    cache.RegisterRemovedKey<UserKeyData>("a");
    cache.RegisterRemovedKey<UserKeyData>("a");
    EXPECT_EQ(cache.GetRemovedKeys<UserKeyData>(), std::vector<std::string>{"a"});
    // Registering a removed key creates neither a record nor a list.
    EXPECT_EQ(cache.GetData<UserKeyData>(), nullptr);
    EXPECT_TRUE(cache.GetDataList<UserKeyData>().DataList.empty());

    cache.AddDataList(SerialisableDataList<UserKeyData>({std::make_shared<UserKeyData>()}));
    EXPECT_EQ(cache.GetDataList<UserKeyData>().DataList.size(), 1u);
    // Adding a list leaves the removed keys as they are; they stay until ClearRemovedKeys().
    EXPECT_EQ(cache.GetRemovedKeys<UserKeyData>().size(), 1u);
    cache.ClearRemovedKeys<UserKeyData>();
    EXPECT_TRUE(cache.GetRemovedKeys<UserKeyData>().empty());
}

TEST_F(CodecTest, FileNameDoesntDependOnEncryption) {
    DataSaver& saver = *DataSaver::Instance();
    EXPECT_TRUE(saver.SaveJsonData("records/keys.json", "{}", true));
    EXPECT_TRUE(saver.SaveJsonData("records/keys.json", "{}", false));
    // The name is the MD5 of the path alone, so the second call replaces the encrypted file
    // instead of leaving an outdated one beside it.
    EXPECT_EQ(engine::PlayerData().List(), std::vector<std::string>{engine::Md5("records/keys.json")});
    EXPECT_EQ(engine::PlayerData().Read(engine::Md5("records/keys.json")).bytes, "{}");
    EXPECT_TRUE(saver.DeleteData("records/keys.json"));
    // Deleting a file that is already gone counts as success.
    EXPECT_TRUE(saver.DeleteData("records/keys.json"));
    EXPECT_TRUE(engine::PlayerData().List().empty());
}
