/*
 * Declares the profile popup, its region list, its avatar picker and the picker's buttons. A click
 * on an avatar goes from the button up to the picker and from there to the menu, which holds the
 * choice until OK is pressed.
 */
#pragma once
// The player's profile, as other players see it: name, region and avatar.

#include "data/records/user_pvp_data.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"

namespace game {

// The menu refers to the picker and the picker to the menu, so one of them has to be declared
// ahead.
class AvatarSelectionScreen;

class AvatarSelect final : public engine::Component {
public:
    // Within this class the member hides the enum of the same name, hence game::Avatar here and in
    // SetAvatar().
    game::Avatar Avatar = game::Avatar::Claudia;

    void SetAvatar(game::Avatar avatar);
    void SelectedAvatar() { Mark(true); }
    void DefaultAvatar() { Mark(false); }
    void OnClickAvatarButton();

    DESCRIBE(AvatarSelect, base(Component), fields(AvatarIcon, SelectedBG, Tick), method(OnClickAvatarButton))

private:
    void Mark(bool selected);
    engine::Ref<engine::Image> AvatarIcon, SelectedBG, Tick;
};

// The regions that a player can choose. The index of each option is the value of its Region.
class RegionDropDown final : public engine::Component {
public:
    void Awake() override;
    DESCRIBE(RegionDropDown, base(Component))
};

class NameRegionMenu final : public engine::Component {
public:
    // Both bounds are allowed. They count UTF-16 units, so a character beyond U+FFFF takes two of
    // the twelve.
    static constexpr size_t MinNameLength = 4, MaxNameLength = 12;

    void Open();
    void Close();
    void UpdateAvatar(Avatar avatar);

    // ---- Controls ----
    void OnNameChanged(std::string name);
    void OnRegionChanged(int selection);
    void OnClickAvatarSelectionButton();
    void OnCloseButtonPressed();
    void OnOKButtonPressed();

    // ---- Rules for names ----
    static bool IsNameValid(const std::string& name);
    static bool HaveAnySpecialCharacter(const std::string& name);
    static std::vector<std::string> GetStringsForProfanityCheck(const std::string& input);

    DESCRIBE(NameRegionMenu, base(Component),
             fields(NameField, RegionDropDown, AvatarImage, ContentScreen, AvatarSelectionScreen, SaveHighlight),
             method(OnNameChanged, OnRegionChanged, OnClickAvatarSelectionButton, OnCloseButtonPressed,
                    OnOKButtonPressed))

private:
    engine::Ref<engine::InputField> NameField;
    // An engine::Dropdown, not the component RegionDropDown, whose name it hides within this
    // class.
    engine::Ref<engine::Dropdown> RegionDropDown;
    engine::Ref<engine::Image> AvatarImage;
    engine::Ref<engine::Object> ContentScreen, SaveHighlight;
    engine::Ref<game::AvatarSelectionScreen> AvatarSelectionScreen;

    // Pending choices, refilled by Open(). They reach the records only in OnOKButtonPressed(), so
    // closing without it drops them.
    std::string _selectedName;
    Region _selectedRegion = Region::None;
    Avatar _selectedAvatar = Avatar::Claudia;
};

class AvatarSelectionScreen final : public engine::Component {
public:
    // Has to match the menu's _selectedAvatar, because closing this screen hands the value back to
    // the menu.
    Avatar SelectedAvatar = Avatar::Claudia;

    void SetActive(bool active);
    void RefreshScreen(Avatar avatar);
    void SelectAvatar(Avatar avatar);

    void Awake() override;

    DESCRIBE(AvatarSelectionScreen, base(Component), fields(AvatarPrefab, GridTransform, NameMenu))

private:
    engine::Ref<AvatarSelect> AvatarPrefab;
    engine::Ref<engine::Object> GridTransform;
    engine::Ref<NameRegionMenu> NameMenu;
    std::vector<engine::Ref<AvatarSelect>> avatarSelection;
};

}  // namespace game
