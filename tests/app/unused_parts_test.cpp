// Every component must be used in a scene or created by the code. The exceptions are listed in unused_parts.txt, with
// the reason.

#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "engine/base/text.h"
#include "engine/core/object.h"
#include "engine/platform/files.h"

namespace {

using Names = std::set<std::string, std::less<>>;

void AddWords(const std::string& text, const std::regex& word, Names& to) {
    for (std::sregex_iterator found(text.begin(), text.end(), word), end; found != end; ++found) to.insert((*found)[1]);
}

// Returns all names in scenes, templates and content, and the components that the code creates.
Names Used() {
    const std::regex word(R"re((\w+))re"),
        created(R"re((?:Add|GetOrAdd|Instance|make_shared)<(?:game::|engine::)?(\w+)>)re"),
        instance(R"re((\w+)::Instance\(\))re"), system(R"re(SYSTEM\((\w+)\))re");
    Names used;
    const engine::Folder assets(ASSETS_FOLDER, true), code("src", true);
    for (const std::string& file : assets.List())
        if (file.ends_with(".json")) AddWords(assets.Read(file).bytes, word, used);
    for (const std::string& file : code.List())
        for (const std::regex& way : {created, instance, system}) AddWords(code.Read(file).bytes, way, used);
    return used;
}

// Returns the components in unused_parts.txt. A line that begins with # gives the reason for those below it.
Names ListedAsUnused() {
    Names names;
    bool has_reason = false;
    for (const std::string& line :
         engine::Split(engine::Folder("tests/app", true).Read("unused_parts.txt").bytes, '\n', engine::Empty::Drop)) {
        if (line.starts_with("#")) {
            has_reason = line.size() > 10;
            continue;
        }
        EXPECT_TRUE(has_reason) << line;
        for (const std::string& name : engine::Split(line, ' ', engine::Empty::Drop)) names.insert(name);
    }
    return names;
}

// Returns the file in which a component is registered.
std::string FileOf(const std::string& name) {
    const engine::Folder code("src", true);
    const std::regex registered("REGISTER\\([^)]*\\b" + name + "\\b");
    for (const std::string& file : code.List())
        if (file.ends_with(".cpp") && std::regex_search(code.Read(file).bytes, registered)) return file;
    return "";
}

}  // namespace

TEST(UnusedParts, AreListedWithTheirReason) {
    const Names used = Used(), listed = ListedAsUnused();
    ASSERT_FALSE(used.empty());
    const engine::TypeInfo& component = engine::TypeOf<engine::Component>();
    const auto& types = engine::TypeRegistry::Instance().All();
    const auto is_base = [&](const engine::TypeInfo& type) {  // whether a type that is used derives from this one
        return std::ranges::any_of(types, [&](const auto* other) {
            return other != &type && other->IsA(type) && used.contains(other->Name());
        });
    };
    Names known;
    for (const engine::TypeInfo* type : types) {
        const std::string name(type->Name());
        known.insert(name);
        if (!type->IsA(component) || type->IsAbstract() || used.contains(name) || listed.contains(name) ||
            is_base(*type))
            continue;
        const std::string file = FileOf(name);
        if (file.empty()) continue;  // registered by a test
        ADD_FAILURE() << name << " (" << file
                      << ") isn't used in any scene. If it is meant for later, add it to tests/app/unused_parts.txt";
    }
    for (const std::string& name : listed) {
        EXPECT_TRUE(known.contains(name)) << name << " doesn't exist";
        EXPECT_FALSE(used.contains(name)) << name << " is used now: remove it from tests/app/unused_parts.txt";
    }
}
