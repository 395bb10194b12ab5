/*
 * Lets the player edit name, region and avatar in a popup and saves them together. Open() fills
 * the pending values from OwnProfile(), the controls change only those, and OnOKButtonPressed()
 * checks the name, then writes the records, publishes them and closes. The avatar picker is a
 * second screen shown in place of the content, and it passes its choice back through
 * UpdateAvatar(). Which of the two is showing decides what Close() does.
 */
#include "arena/name_region_menu.h"

#include <algorithm>

#include "arena/arena_view.h"
#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "content/catalogue/profanity_table.h"
#include "content/localisation/localise.h"
#include "core/base/dispatcher.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/rules/arena_rules.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "engine/ui/popup.h"
#include "navigation/busy.h"
#include "tutorial/tutorial_data.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(RegionDropDown)
REGISTER(NameRegionMenu)
REGISTER(AvatarSelectionScreen)
REGISTER(AvatarSelect)

namespace {

constexpr std::u32string_view kForbiddenCharacters = U"~!#$%^&*()+{}:\"<>?.";
constexpr int kMostOthers = 2;    // limit for characters that are neither letters nor digits
constexpr size_t kShortWord = 3;  // shorter words aren't checked for profanity

bool IsDigit(char32_t c) {
    return c >= U'0' && c <= U'9';
}
// Accepts letters of all alphabets: beyond ASCII, everything outside the ranges of punctuation, symbols and emoji.
bool IsLetter(char32_t c) {
    // Setting bit 32 folds capitals onto small letters: 'A' (0x41) becomes 0x61. Neighbours stay
    // out, as '@' becomes 0x60 and '[' becomes 0x7b.
    if (c < 0x80) return (c | 32) >= U'a' && (c | 32) <= U'z';
    constexpr std::pair<char32_t, char32_t> kNoLetters[] = {{0x80, 0xbf},     {0xd7, 0xd7},      {0xf7, 0xf7},
                                                            {0x2000, 0x2bff}, {0x3000, 0x303f},  {0xd800, 0xf8ff},
                                                            {0xfe00, 0xffff}, {0x1f000, 0x1ffff}};
    return std::ranges::none_of(kNoLetters, [c](const auto& range) { return range.first <= c && c <= range.second; });
}

}  // namespace

// ---- Rules for names ----

bool NameRegionMenu::IsNameValid(const std::string& name) {
    // The trimmed name has to be long enough too, so that spaces can't pad a short one: " ab " has
    // length 4 but only 2 after trimming, and is refused.
    const size_t length = engine::ToUtf16(name).size();
    return length >= MinNameLength && length <= MaxNameLength &&
           engine::ToUtf16(engine::Trim(name)).size() >= MinNameLength;
}

// One forbidden character is enough. Other signs, spaces included, are counted: "a_b-c" has two
// and passes, "a_b-c_d" has three and doesn't.
bool NameRegionMenu::HaveAnySpecialCharacter(const std::string& name) {
    const std::u32string characters = engine::ToCharacters(name);
    return characters.find_first_of(kForbiddenCharacters) != characters.npos ||
           std::ranges::count_if(characters, [](char32_t c) { return !IsLetter(c) && !IsDigit(c); }) > kMostOthers;
}

// Cuts the name wherever letters and non-letters meet, so that digits can't hide a word:
// "Dark77lord" gives the runs Dark, 77 and lord, and 77 is dropped as too short. In "abc1234" the
// run 1234 is long enough but is dropped as a number.
std::vector<std::string> NameRegionMenu::GetStringsForProfanityCheck(const std::string& input) {
    if (engine::ParseNumber<std::int64_t>(input)) return {""};
    std::vector<std::u32string> runs;
    for (const char32_t c : engine::ToCharacters(input)) {
        if (runs.empty() || IsLetter(runs.back().back()) != IsLetter(c)) runs.emplace_back();
        runs.back() += c;
    }
    std::vector<std::string> words;
    for (const std::u32string& run : runs)
        if (run.size() >= kShortWord && !engine::ParseNumber<int>(engine::ToUtf8(run)))
            words.push_back(engine::ToUtf8(run));
    return words;
}

// ---- Opening and closing ----

void NameRegionMenu::Open() {
    const UserPvPData& player = OwnProfile();
    GetObject()->SetActive(true);
    // If the picker is still open, this calls UpdateAvatar() with its old choice, so it has to
    // come before the avatar is set below.
    AvatarSelectionScreen->SetActive(false);
    SetShown(ContentScreen, true);
    _selectedRegion = player.GetRegion();
    RegionDropDown->SetQuietly(int(_selectedRegion));
    _selectedName = player.Name;
    NameField->SetQuietly(_selectedName);
    const bool is_male = DataLayer::Instance()->UserGameData->gender == Gender::Male;
    // A record without an avatar falls back to one by gender. The picker gets the same value next,
    // since it hands SelectedAvatar back when it closes.
    UpdateAvatar(!player.Avatar->empty() ? player.GetAvatar() : is_male ? Avatar::Clay : Avatar::Claudia);
    AvatarSelectionScreen->SelectedAvatar = _selectedAvatar;
    SetShown(SaveHighlight, false);
}

void RegionDropDown::Awake() {
    std::vector<engine::Dropdown::Option> options;
    // Relies on the values of Region running from 0 to None without gaps; None is offered as the
    // last option.
    for (int i = 0; i <= int(Region::None); ++i) {
        const std::string name(engine::EnumName(Region(i)));
        options.push_back({.text = Localise("LOC_ARENA_REGION_" + engine::ToUpper(name)),
                           .picture = PvPArenaSystem::Instance()->GetRegionSprite(name)});
    }
    Get<engine::Dropdown>()->SetOptions(options);
}

void NameRegionMenu::Close() {
    // With the content showing, the whole popup closes. With the picker in front the content is
    // hidden, so this part is skipped and the lines below only return to the profile.
    if (ContentScreen->ActiveSelf() && GetObject()->ActiveSelf()) {
        Get<engine::Popup>()->Close();
        PvPArenaSystem& arena = *PvPArenaSystem::Instance();
        if (arena.ArenaView) arena.ArenaView->UpdateProfile();
        arena.OnArenaButtonsTapped.Raise(TutorialCompletionType::ArenaProfileSaved);
    }
    AvatarSelectionScreen->SetActive(false);
    SetShown(ContentScreen, true);
}

void NameRegionMenu::UpdateAvatar(Avatar avatar) {
    _selectedAvatar = avatar;
    SetPicture(AvatarImage, PvPArenaSystem::Instance()->GetAvatarIconSprite(std::string(engine::EnumName(avatar))));
}

// ---- Controls ----

void NameRegionMenu::OnNameChanged(std::string name) {
    _selectedName = std::move(name);
    if (!IsTutorialRunning()) return;
    const size_t length = engine::ToUtf16(_selectedName).size();
    SetShown(SaveHighlight, length >= MinNameLength && length <= MaxNameLength);
}

void NameRegionMenu::OnRegionChanged(int selection) {
    // An index outside the enum is ignored and the earlier region kept.
    if (selection >= 0 && selection <= int(Region::None)) _selectedRegion = Region(selection);
}

void NameRegionMenu::OnClickAvatarSelectionButton() {
    AvatarSelectionScreen->SetActive(true);
    // Hiding the content is also what makes the next Close() return to it instead of closing the
    // popup.
    SetShown(ContentScreen, false);
}

void NameRegionMenu::OnCloseButtonPressed() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
    Close();
}

// The first failed check shows its message and returns before the records are touched.
void NameRegionMenu::OnOKButtonPressed() {
    const auto refuse = [](const char* why) {
        InformationPopUp::ShowInfoPopUp("LOC_ARENA_PROFILE_NAME_ERRORTITLE", why, InformationType::Negative);
    };
    if (!IsNameValid(_selectedName)) return refuse("LOC_ARENA_PROFILE_NAME_ERROR");
    if (HaveAnySpecialCharacter(_selectedName)) return refuse("LOC_ARENA_PROFILE_NAME_INVAILD");
    for (const std::string& word : GetStringsForProfanityCheck(_selectedName))
        if (ProfanityTable::Instance()->IsWordProfane(word)) return refuse("LOC_ARENA_PROFILE_NAME_BADWORDS");
    UserPvPData& player = OwnProfile();
    // An unchanged name skips this check, so that region or avatar can be changed alone.
    if (_selectedName != *player.Name && UtilityMethods::IsNameTaken(_selectedName))
        return refuse("LOC_ARENA_PROFILE_NAME_TAKEN");
    player.Name = _selectedName;
    player.Region = std::string(engine::EnumName(_selectedRegion));
    player.Avatar = std::string(engine::EnumName(_selectedAvatar));
    // Sends what is in the records, so it has to follow the three assignments.
    PublishProfile();
    Close();
}

// ---- Avatars ----

void AvatarSelectionScreen::Awake() {
    for (int i = 0; i <= int(Avatar::Mercury); ++i) {
        avatarSelection.emplace_back(engine::Copy(AvatarPrefab, GridTransform.Get()));
        avatarSelection.back()->SetAvatar(Avatar(i));
    }
}

void AvatarSelectionScreen::SetActive(bool active) {
    // Read before the object is switched, as ActiveSelf() would no longer tell whether it was
    // open.
    const bool closes = !active && GetObject()->ActiveSelf();
    GetObject()->SetActive(active);
    if (active) RefreshScreen(SelectedAvatar);
    if (closes) NameMenu->UpdateAvatar(SelectedAvatar);
}

void AvatarSelectionScreen::RefreshScreen(Avatar avatar) {
    SelectedAvatar = avatar;
    for (const auto& face : avatarSelection) {
        if (face->Avatar == avatar)
            face->SelectedAvatar();
        else
            face->DefaultAvatar();
    }
}

void AvatarSelectionScreen::SelectAvatar(Avatar avatar) {
    // Set before Close(), which leads to SetActive(false) and hands SelectedAvatar to the menu
    // once more; an old value would undo the choice.
    SelectedAvatar = avatar;
    NameMenu->UpdateAvatar(avatar);
    NameMenu->Close();  // closes only the avatars, and returns to the profile
}

void AvatarSelect::SetAvatar(game::Avatar avatar) {
    Avatar = avatar;
    SetPicture(AvatarIcon, PvPArenaSystem::Instance()->GetAvatarIconSprite(std::string(engine::EnumName(avatar))));
}

void AvatarSelect::Mark(bool selected) {
    for (const auto& part : {SelectedBG, Tick}) SetShown(part, selected);
}

void AvatarSelect::OnClickAvatarButton() {
    if (auto* all = GetObject()->GetInParents<AvatarSelectionScreen>()) all->SelectAvatar(Avatar);
}

}  // namespace game
