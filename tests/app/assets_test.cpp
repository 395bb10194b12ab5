// The asset check: finds faults in scenes and templates, and missing texts and signs.

#include <gtest/gtest.h>

#include <algorithm>
#include <regex>

#include "bundles.h"
#include "content/catalogue/arena.h"
#include "content/localisation/text_localiser.h"
#include "content/types/modifier_type.h"
#include "content/types/vocabulary.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/descriptions.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "engine/data/enums.h"
#include "engine/draw/markup.h"
#include "engine/platform/files.h"
#include "engine/scene/asset_check.h"
#include "engine/scene/atlas.h"
#include "engine/scene/bundle.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/section_tabs.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "navigation/state_root_component.h"
#include "texts.h"
#include "ui/kit_check.h"

namespace {

// Returns a message if a sign in the text doesn't exist. Signs are written as <sprite name=bullet>.
std::string MissingSign(const std::string& text) {
    // Plain runs have an empty sprite and are skipped. The search ends at the first unknown sign,
    // so a text with two of them names only the first. An empty result means that nothing is
    // wrong, as with the other checks here, which lets a test compare it with "".
    for (const engine::TextRun& run : engine::ParseMarkup(text, {}))
        if (!run.sprite.empty() && !engine::FindTextSprite(run.sprite))
            return "there is no sign \"" + run.sprite + "\"";
    return "";
}

// Each test gets a fresh instance. Its members are built before SetUp runs, so they read the asset
// folders directly and can't rely on the package that SetUp opens.
class Assets : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
        for (const auto& folder : std::filesystem::directory_iterator(ASSETS_FOLDER "/content/bundles"))
            bundles_.push_back(engine::Bundle::Open(folder));
    }
    // Returns "" for a known id. Otherwise the message also carries what DidYouMean makes of the
    // known ids, so that a typo is easy to spot.
    std::string NoSuchText(const std::string& id) const {
        return texts_.Ids().contains(id) ? ""
                                         : "there is no text \"" + id + "\"" + engine::DidYouMean(id, texts_.Ids());
    }

    // Holds the opened bundles for as long as the test runs.
    std::vector<std::shared_ptr<engine::Bundle>> bundles_;
    const engine::Folder game_{ASSETS_FOLDER, true}, content_{ASSETS_FOLDER "/content", true};
    // Members are built in the order of their declaration, and these depend on it: pictures_ reads
    // content_ and game_, and texts_ reads sources_ and pictures_. Moving one above what it needs
    // would make it use an object that doesn't exist yet.
    const std::unordered_set<std::string> pictures_ = builder::Pictures(content_, game_);
    builder::Sources sources_{content_, {}};
    const builder::Texts texts_{sources_, sources_.Verbatim("config/client.json"), pictures_};
};

// Each check gets one object and returns its fault, or "" if it finds none or if the object lacks
// the component in question. CheckAssets runs them all, and the faults are joined into one string,
// so that a single failure lists them together.
TEST_F(Assets, HaveNoFaults) {
    // An object whose localiser has an empty id passes.
    const engine::ObjectCheck texts = [&](const engine::Object& object) -> std::string {
        const auto* localiser = object.Get<game::TextLocaliser>();
        return localiser && !localiser->localisedID.empty() ? texts_.FaultOnScreen(localiser->localisedID) : "";
    };
    const engine::ObjectCheck signs = [](const engine::Object& object) -> std::string {
        const auto* text = object.Get<engine::Text>();
        return text ? MissingSign(text->Content()) : "";
    };
    const engine::ObjectCheck smooth = [](const engine::Object& object) -> std::string {
        const auto* screen = object.Get<game::StateRootComponent>();
        return screen && screen->FPS < 60 ? "a screen without \"FPS\": 60 stutters beside the others" : "";
    };
    // Shapes are sorted out before Pixels() is asked for. A picture is blank only if every pixel
    // is 0 in all its bits, so one faint pixel is enough to pass. A bitmap without any pixels
    // counts as blank too, because all_of is true for an empty range.
    const engine::ObjectCheck pictures = [](const engine::Object& object) -> std::string {
        const auto* image = object.Get<engine::Image>();
        const engine::Sprite::Picture* picture = image ? image->Sprite().Content() : nullptr;
        const auto is_clear = [](uint32_t pixel) { return pixel == 0; };
        const bool is_blank = picture && !picture->IsShape() && std::ranges::all_of(picture->Pixels().pixels, is_clear);
        return is_blank ? "the picture \"" + picture->name + "\" is empty" : "";
    };
    // The object's direct children are the tabs. With three sections and four children, the check
    // reports it.
    const engine::ObjectCheck tabs = [](const engine::Object& object) -> std::string {
        const auto* column = object.Get<engine::SectionTabs>();
        const bool fits = !column || column->SectionCount() == object.Children().size();
        return fits ? "" : "there must be as many tabs as \"sections\"";
    };
    // These references are properties, which templates may leave out, so their loading doesn't report them.
    const engine::ObjectCheck widgets = [](const engine::Object& object) -> std::string {
        // Get returns null for a component that the object doesn't have, so each condition below
        // applies only to its own kind of widget. The first fault ends the check. An object with
        // two faults shows the second one once the first is mended.
        const auto* view = object.Get<engine::ScrollView>();
        const auto* slider = object.Get<engine::Slider>();
        const auto* toggle = object.Get<engine::Toggle>();
        const auto* dropdown = object.Get<engine::Dropdown>();
        const auto* input = object.Get<engine::InputField>();
        if (view && !view->Content()) return "this scroll view needs \"content\"";
        // One of the two is enough for a slider, so it is reported only if both are missing.
        if (slider && !slider->FillRect() && !slider->Handle()) return "this slider needs \"fill\" or \"handle\"";
        if (toggle && !toggle->Mark()) return "this toggle needs \"mark\"";
        if (dropdown && !dropdown->Label()) return "this dropdown needs \"label\"";
        return input && !input->Label() ? "this input field needs \"label\"" : "";
    };
    const engine::ObjectCheck buttons = [](const engine::Object& object) -> std::string {
        // The search starts at the parent, because the button would otherwise find itself. A
        // button inside another one is exempt from the check.
        const bool is_in_another = object.Parent() && object.Parent()->GetInParents<engine::Button>();
        if (!object.Get<engine::Button>() || is_in_another) return "";
        const auto parts = object.GetAllInChildren<engine::Graphic>(true);
        // A button without any graphics is reported as well, because any_of is false for an empty
        // range.
        return std::ranges::any_of(parts, &engine::Graphic::TakesTaps) ? "" : "no tap reaches this button";
    };
    const std::vector<engine::ObjectCheck> checks = {texts, signs,   smooth,  pictures,
                                                     tabs,  widgets, buttons, game::FindOwnLook};
    EXPECT_EQ(engine::Join(engine::CheckAssets(checks), "\n"), "");
}

TEST_F(Assets, HaveATextForEachIdInTheCode) {
    // The quotes belong to the pattern, so only a literal that is an id from end to end matches.
    // The last character must be a letter or digit: "LOC_MONTH_" is passed over, since it is just
    // the beginning of an id. Group 1 is the whole id, group 2 its prefix.
    const std::regex id(R"re("((LOC|TOOLTIP|HINT|CLASS|NAME|FILTER|ICON|MOD)_[A-Z0-9_]*[A-Z0-9])")re");
    const engine::Folder code("src", true);
    // Without files the loop would check nothing and the test would pass.
    ASSERT_FALSE(code.List().empty());
    for (const std::string& file : code.List()) {
        // The iterator keeps pointing into this string and to the regex, so both need a name and
        // must outlive the loop.
        const std::string text = code.Read(file).bytes;
        for (std::sregex_iterator found(text.begin(), text.end(), id), end; found != end; ++found)
            EXPECT_EQ(NoSuchText((*found)[1]), "") << file;
    }
}

// Some ids of texts are put together from the names of enum values. Each of these values needs its text.
TEST_F(Assets, HaveATextForEachIdThatTheCodePutsTogether) {
    using namespace game;
    // Every name is put in place of the * in every text, so a kind asks for names times texts ids.
    struct Kind {
        std::vector<std::string_view> names;
        std::vector<const char*> texts;
    };
    // Only the type of `last` selects the enum; its value is the upper limit and is included, so
    // names_to(Region::None) keeps None. Negative values are left out.
    const auto names_to = [](auto last) {  // values after `last`, such as "All", need no text
        std::vector<std::string_view> names;
        for (const auto value : engine::EnumValues<decltype(last)>())
            if (int(value) >= 0 && value <= last) names.push_back(engine::EnumName(value));
        return names;
    };
    // A new value in one of these enums, up to the limit given here, needs all the texts of its
    // row. The row with the names "1" to "5" has six patterns and so asks for 30 ids, from
    // FILTER_RARITY_1 to LOC_DRAFT_DIFFICULTY_5_TIP.
    const Kind kinds[] = {
        {names_to(ElementType::Inert),
         {"FILTER_*", "TOOLTIP_ELEMENT_*", "TOOLTIP_MANASTONE_*", "TOOLTIP_REWARD_MANASTONE_*"}},
        {names_to(MonsterCategory::Spirit), {"FILTER_CAT_*", "TOOLTIP_TYPE_*"}},
        {names_to(MonsterClass::Boss), {"CLASS_*", "CLASS_*_INFO", "*_ABILITY_NAME", "TOOLTIP_*"}},
        {names_to(ContentRarity::Mythical),
         {"TOOLTIP_RARITY_*", "LOC_MONSTERDEX_*_TITLE", "LOC_MONSTERDEX_WILD_*_BODY", "LOC_RUNE_*_1", "LOC_RUNE_*_4"}},
        {{"1", "2", "3", "4", "5"},
         {"FILTER_RARITY_*", "LOC_RUNE_INFO_CHARGE_*", "LOC_RUNE_INFO_RARITY_*", "LOC_RUNE_AFFINITY_DESC_*",
          "LOC_DRAFT_DIFFICULTY_*", "LOC_DRAFT_DIFFICULTY_*_TIP"}},
        {names_to(BattleTier::Extreme), {"LOC_DIFFICULTY_*"}},
        {names_to(BoosterType::KeysRefillTime2x), {"LOC_BOOSTER_*", "LOC_BOOSTER_*_EFFECT", "LOC_BOOSTER_*_DESC"}},
        {names_to(PushNotificationCategory::Other), {"LOC_PN_*", "LOC_PN_*_NOTE"}},
        {names_to(Region::None), {"LOC_ARENA_REGION_*"}},
        {names_to(SeasonLeaderboardCategory::Champion), {"LOC_ARENA_LEAGUE_*"}},
        {{"January", "February", "March", "April", "May", "June", "July", "August", "September", "October", "November",
          "December"},
         {"LOC_MONTH_*"}},
    };
    for (const Kind& kind : kinds) {
        // Guards against an enum whose list of names comes out empty or nearly so, for which the
        // loops below would find no fault.
        EXPECT_GE(kind.names.size(), 3u);
        for (const char* text : kind.texts)
            for (const std::string_view name : kind.names)
                EXPECT_EQ(NoSuchText(engine::Replace(text, "*", engine::ToUpper(name))), "");
    }
}

// Words that are written into a template would stay English in every language.
TEST_F(Assets, HaveNoUntranslatedWordsInTemplates) {
    // Group 2 is the value. It must contain two letters in a row, so "12", "+" or "x3" don't count
    // as words.
    const std::regex words(R"re("(Text\.)?text": "([^"]*[A-Za-z]{2}[^"]*)")re");
    const engine::Folder templates(ASSETS_FOLDER "/templates", true);
    ASSERT_FALSE(templates.List().empty());
    for (const std::string& file : templates.List()) {
        if (file.starts_with("devtools/")) continue;  // players don't see these
        const std::string text = templates.Read(file).bytes;
        // "Duskmere" is the one text that may stand in a template as it is. Any other match fails.
        for (std::sregex_iterator found(text.begin(), text.end(), words), end; found != end; ++found)
            EXPECT_EQ((*found)[2], "Duskmere") << file << ": give it a \"TextLocaliser\": \"LOC_...\"";
    }
}

// Amounts look like "x3" everywhere, because only WriteAmount writes them.
TEST_F(Assets, AmountsAreOnlyWrittenByWriteAmount) {
    // Finds "3×" and "× 3", also with a placeholder or the edge of a literal in place of the
    // digit, and code that puts "x" in front of something with +. The × stays outside the brackets
    // because it takes several bytes in UTF-8, and brackets match single bytes here.
    const std::regex another_way(R"re([0-9}"] ?×|× ?[0-9{"]|"x" \+ )re");
    for (const char* place : {"src", ASSETS_FOLDER "/templates", ASSETS_FOLDER "/content/texts"}) {
        const engine::Folder folder(place, true);
        ASSERT_FALSE(folder.List().empty());
        for (const std::string& file : folder.List()) {
            // Names are relative to the folder being searched, so this leaves out a file of src.
            if (file == "content/localisation/localise.cpp") continue;
            const std::string text = folder.Read(file).bytes;
            std::smatch found;
            // The search stops at the first match, so a file is reported once, with the text that
            // was found.
            EXPECT_FALSE(std::regex_search(text, found, another_way)) << file << ": " << found.str();
        }
    }
}

TEST_F(Assets, HaveAnIconForEveryModifier) {
    using namespace game;
    // The sign may depend on the value and the lifetime, so each type is tried with a negative, a
    // zero and a positive value and with three lifetimes, nine combinations in all.
    for (const ModifierType type : engine::EnumValues<ModifierType>())
        for (const float value : {-1.0f, 0.0f, 1.0f})
            for (const int lifetime : {-1, 0, 2})
                if (type != ModifierType::Invalid)
                    EXPECT_EQ(MissingSign(UtilityMethods::GetModSpriteString(type, value, lifetime) +
                                          UtilityMethods::GetLifetimSpriteString(lifetime)),
                              "");
    for (const ModifierScope scope : engine::EnumValues<ModifierScope>())
        EXPECT_EQ(MissingSign(UtilityMethods::GetScopeSpriteSpring(scope)), "");
    // These signs are checked by their literal markup, the last of them by number instead of by
    // name.
    EXPECT_EQ(MissingSign("<sprite name=bullet><sprite name=arrow><sprite name=damage_icon><sprite=54>"), "");
}

}  // namespace
