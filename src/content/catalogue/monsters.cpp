/*
 * Prepares species and characters after they are read, writes the text that tells players where a
 * species is found, and picks species by seed. OnPreProcess() derives enum values, the prefab path
 * and, if needed, a plain body from the raw fields. ProcessLocationString() has to run later, once
 * MonsterContentTable has added hatcheries and drafts to ObtainedFrom, because it looks up their
 * names in the loaded tables.
 */
#include "content/catalogue/monsters.h"

#include "bodies/plain.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/gachas.h"
#include "content/localisation/localise.h"
#include "content/util/parsing.h"
#include "engine/base/random.h"

namespace game {

REGISTER(ContentMonsterData, ContentCharacterData, ContentPromoMonsterData, ContentTokensData)

namespace {

// Turns "the old mill" into "The Old Mill".
std::string TitleCase(const std::string& text) {
    std::string title;
    bool starts = true;
    for (const char32_t character : engine::ToCharacters(engine::ToLower(text))) {
        const std::string letter = engine::ToUtf8({&character, 1}), upper = engine::ToUpper(letter);
        title += starts ? upper : letter;
        // After ToLower(), a character equal to its upper case has no case, such as a space or
        // hyphen, so the next letter begins a word. The apostrophe is excepted: "miller's" becomes
        // "Miller's", not "Miller'S".
        starts = upper == letter && character != '\'';
    }
    return title;
}

}  // namespace

void ContentMonsterData::OnPreProcess() {
    if (InfoScale == 0) InfoScale = 1;
    // The plain body is added only if no creature is known under MonsterID, so an existing one is
    // not replaced.
    if (!Body.empty() && !bodies::FindCreature(MonsterID)) bodies::AddCreature(MonsterID, bodies::PlainBody(Body));
    if (AssetBundleName.empty()) PrefabResourcePath = "Prefabs/Monsters/" + PrefabResourcePath;
    Element = engine::ParseEnum(ElementType, game::ElementType::None);
    Category = engine::ParseEnum(CategoryType, MonsterCategory::None);
    Class = engine::ParseEnum(Profile, MonsterClass::Invalid);
    BaseGrade = engine::ParseEnum(MonsterGrade, game::MonsterGrade::D);
}

void ContentMonsterData::ProcessLocationString() const {
    const std::vector<std::string> parts = UtilityMethods::SplitToStrings(ObtainedFrom);
    // Kinds and numbers come in pairs; if one is left over, LocationString keeps its previous
    // value.
    if (parts.size() % 2 != 0) return;

    std::string text;
    const auto add = [&](const std::string& place) { text += place + ", "; };
    for (const std::string& id : UtilityMethods::SplitToStrings(AdditionalLocations)) add(LocaliseOr(id));
    for (size_t i = 0; i < parts.size(); i += 2) {
        const auto number = engine::ParseNumber<unsigned>(parts[i + 1]);
        if (!number) continue;
        const std::string chapter = "A1_C" + engine::ToText(*number);
        // A kind that cannot be parsed is treated as Cavern. "Cavern" with "2" leads to the text
        // id "A1_C2".
        switch (engine::ParseEnum(parts[i], Location::Cavern)) {
            case Location::Cavern:
                add(LocaliseOr(chapter));
                break;
            case Location::CavernBonus:
                add(engine::Format(LocaliseOr("COL_BONUS_CAVERN"), LocaliseOr(chapter)).value_or(""));
                break;
            case Location::Gacha:
                // Hatcheries can share a name, which is then listed once.
                if (const auto* gacha = ContentLayer::GetDataObject<ContentGachaData>(*number);
                    gacha && !engine::Contains(text, gacha->InterfaceName))
                    add(gacha->InterfaceName);
                break;
            case Location::Draft:
                if (const auto* draft = ContentLayer::GetDataObject<ContentTBDraftData>(*number))
                    add(TitleCase(draft->InterfaceName));
                break;
        }
    }
    // Removes the comma and space after the last place.
    if (text.size() > 2) text.resize(text.size() - 2);
    LocationString = text;
}

void ContentCharacterData::OnPreProcess() {
    // An empty PID gives ~0, an unreadable one gives 0.
    _AssociatedPID = AssociatedPID.empty() ? ~0u : engine::ParseNumber<unsigned>(AssociatedPID).value_or(0);
}

unsigned SpeciesFor(ContentRarity rarity, int seed) {
    std::vector<unsigned> species;
    for (const auto& [pid, monster] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (!monster->IsBoss && !monster->IsExcludedFromSeededMonster && monster->Rarity == rarity)
            species.push_back(pid);
    // The seed picks an index into this list, so adding a species to the table can change the
    // result for the same seed.
    return species.empty() ? ~0u : species[size_t(engine::Random(seed).Next(int(species.size())))];
}

}  // namespace game
