/*
 * Fills the small widgets from which creature screens are built: rune slots, stars, coins, bars
 * and icons. Most are passive: a setter takes a value or a species and picks sprites, from the
 * widget's own fields or from MonsterFactory. The rune slot and the stats toggle also act on the
 * MonsterInfoPanel, one around a change of runes, the other to switch the figures. A rune slot
 * needs Setup before its other methods have anything to show.
 */
#include "monsters/view/monster_widgets.h"

#include <array>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/rune_effect.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/feature_controller.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "monsters/runes/rune_panel.h"
#include "monsters/view/monster_info_panel.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(InfoRuneSlot)
REGISTER(MonsterInfoPanelStatsToggle)
REGISTER(RarityStars)
REGISTER(MonsterCoin)
REGISTER(MonsterTokenBar)
REGISTER(MonsterStarIcon)
REGISTER(MonsterStatIcon)
REGISTER(MonsterTypeIcon)
REGISTER(MonsterBackground)
REGISTER(MonsterItem)
REGISTER(AnimationDrivenFrameSetter)

namespace {

// Shows the picture for a value. A value outside the list changes nothing.
template <size_t count>
void Choose(const engine::Ref<engine::Image>& image, const std::array<const engine::Sprite*, count>& sprites,
            int value) {
    // Callers cast an enum to the index, so the order of their sprites must follow the enum's
    // values. With five sprites, 4 picks the last and 5 keeps the old picture.
    if (value >= 0 && size_t(value) < count) SetPicture(image, *sprites[size_t(value)]);
}

}  // namespace

// ---- Runes ----

void InfoRuneSlot::Setup(std::shared_ptr<MonsterData> monster, SlotMode mode, bool refreshMonsterWithSelf) {
    // The creature must not be null. With refreshMonsterWithSelf, the player's own record with the
    // same MUID replaces it; if there is none, the given one stays.
    RuenSlotMode = mode;
    if (refreshMonsterWithSelf)
        if (const auto own = DataLayer::Instance()->PlayerMonsters.Find(monster->MUID)) monster = own;
    Monster = monster;
    // Index counts from 0. With 2 current and 4 possible slots, 0 and 1 are open, 2 and 3 are
    // locked, and 4 and above are hidden.
    GetObject()->SetActive(Index < monster->MaxRuneSlots());
    // Leaving here also keeps a slot beyond the maximum from reading past the creature's runes.
    if (Index >= monster->MaxRuneSlots()) return;
    Content = monster->Runes()[size_t(Index)];
    const bool is_open = Index < monster->CurrentRuneSlots();
    SetShown(Populated, Content);
    SetShown(Locked, !is_open);
    SetShown(Empty, is_open && !Content);
    // The hint to fill a slot appears only if the player can act on it: the creature is their own,
    // the slot is open and empty, and crafting is available.
    SetShown(EmptySlotNotification, is_open && !Content && mode == SlotMode::OwnedMonster &&
                                        FeatureController::IsPlaceOpen(State::Crafting()));
    // The pictures of an earlier rune may remain, but Populated has just been hidden.
    if (!Content) return;
    SetPicture(IconFrame, engine::FindSprite("ui/frame_" + engine::ToText(int(Content->Rarity))));
    SetPicture(RuneIcon, CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Rune, 0, Content->PID));
    // One result drives both the marker and the variant of the affinity icon, so the two can't
    // disagree.
    const bool suits = UtilityMethods::DoesMoreFor(*Content, *monster);
    SetShown(ActiveAffinity, suits);
    SetPicture(AffinityIcon, MonsterFactory::Instance()->GetMonsterCategoryIcon(Content->_Affinty, suits));
    ShowEffect(*monster);
}

// The wearer is a parameter because the effect's text depends on it. A caller can thus show the
// rune on a creature other than the stored one, without another Setup.
void InfoRuneSlot::ShowEffect(const MonsterData& wearer) {
    if (Content) SetWords(EffectString, UtilityMethods::WriteRuneEffect(*Content, wearer));
}

void InfoRuneSlot::Reset() {
    Content = nullptr;
    Monster = nullptr;
    GetObject()->SetActive(false);
}

void InfoRuneSlot::OnClick() {
    ToolTipManager& tips = *ToolTipManager::Instance();
    // Without a creature the slot counts as open, which also avoids reading its slot count through
    // a null pointer.
    const bool is_open = !Monster || Index < Monster->CurrentRuneSlots();
    if (!is_open) {
        // The table counts slots from 1, so Index 2 asks for the grade that opens the third slot.
        const MonsterGrade grade = MonsterUpgradeDataTable::Instance()->GetRuneUnlockGrade(Index + 1);
        return tips.Show(Localise("LOC_RUNE_UNLOCK_TOOLTIP", UtilityMethods::GetMonsterGradeLoc(grade)), this, {},
                         false);
    }
    // In this mode empty slots open the rune pop-up too, since that is where a rune is chosen.
    // Otherwise a tap only describes the rune.
    if (RuenSlotMode == SlotMode::OwnedMonster && GlobalRunePopup::Panel()) {
        auto* info = GetObject()->GetInParents<MonsterInfoPanel>();
        // If the player has just changed the lock, the server should know that before it changes the creature's runes.
        if (info) info->SendLock();
        ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
        // The slot may stand outside an info panel, so info can be null and is tested here as
        // well. The refresh makes the panel take the newest record after the runes have changed.
        return GlobalRunePopup::Panel()->Show(Index, Monster, [info = engine::Ref<MonsterInfoPanel>(info)] {
            if (info) info->RefreshMonster();
        });
    }
    if (!Content) return;
    tips.Show(Localise("TOOLTIP_REWARD_RUNE_SPECIFIC", Content->InterfaceName,
                       UtilityMethods::DescribeRune(*Content, Monster.get()),
                       UtilityMethods::DescribeRuneAffinity(*Content, Monster.get())),
              this, {}, false);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

// ---- Strength now, and at the highest grade and level ----

void MonsterInfoPanelStatsToggle::SetStatsState(eMonsterInfoPanelStatsState state) {
    // The visible button is the one that leads to the other view: in the Current state it offers
    // the highest values. Nothing is redrawn here, so a caller that fills in the figures itself
    // can use this just to set the buttons.
    PanelStatsState = state;
    SetShown(ViewMaxStatsButton, state == eMonsterInfoPanelStatsState::Current);
    SetShown(ViewCurrentStatsButton, state == eMonsterInfoPanelStatsState::Maxed);
}

void MonsterInfoPanelStatsToggle::ShowMaxStats() {
    SetStatsState(eMonsterInfoPanelStatsState::Maxed);
    if (monsterInfoPanel) monsterInfoPanel->ShowMaxStats();
}

void MonsterInfoPanelStatsToggle::ShowCurrentStats() {
    SetStatsState(eMonsterInfoPanelStatsState::Current);
    // The panel shows its stored creature again, and false says that this isn't the view of the
    // register.
    if (monsterInfoPanel) monsterInfoPanel->ShowCurrentStats(false);
}

// ---- Rarity and tokens ----

void RarityStars::Setup(int rarity) {
    if (rarity < 0 || size_t(rarity) >= StarContainers.size()) return;
    // Each container is a complete picture for one rarity, so rarity 2 shows only the third and
    // not the first three. A rarity out of range leaves the earlier one visible.
    for (size_t i = 0; i < StarContainers.size(); ++i) SetShown(StarContainers[i].Root, int(i) == rarity);
}

// A coin has two faces, the creature's picture and the rarity stars, and is_wild decides which is
// visible. The frame and background follow the rarity in both cases.
void MonsterCoin::Dress(ContentRarity rarity, bool is_wild) {
    if (Monster) Monster->GetObject()->SetActive(!is_wild);
    if (Rarity) Rarity->GetObject()->SetActive(is_wild);
    SetPicture(FrameImage, MonsterFactory::Instance()->GetTokenFrameByRarity(rarity));
    SetPicture(BGImage, MonsterFactory::Instance()->GetTokenBGByRarity(rarity));
}

void MonsterCoin::SetMonster(const ContentMonsterData& mon) {
    // The coin keeps a pointer, so the species record must outlive its use here.
    Content = &mon;
    Dress(mon.Rarity, false);
    SetPicture(Monster, MonsterFactory::Instance()->GetMonsterSprite(mon));
}

void MonsterCoin::SetMonster(const MonsterInitData& mon) {
    // If the species isn't found, the coin keeps its earlier look.
    if (const ContentMonsterData* species = mon.Content()) SetMonster(*species);
}

void MonsterCoin::SetRarity(ContentRarity rarity) {
    // A null Content marks a wild coin. TokenRarity is meaningful only then, as SetMonster doesn't
    // update it.
    Content = nullptr;
    TokenRarity = rarity;
    Dress(rarity, true);
    if (Rarity) Rarity->Setup(int(rarity));
}

void MonsterCoin::SetToken(unsigned pid) {
    // Species are tried first; every other number is taken for a wild token and turned into its
    // rarity.
    if (const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(pid))
        SetMonster(*species);
    else
        SetRarity(UserCurrencyData::GetWCTokenRarity(pid));
}

void MonsterTokenBar::SetRarity(ContentRarity rarity) {
    // Kept for the tooltip, so that a tap can name the rarity even when there is no coin.
    CachedRarity = rarity;
    if (Coin) Coin->SetRarity(rarity);
}

void MonsterTokenBar::RarityTokenPressed() {
    ToolTipManager::Instance()->Show(
        Localise("TOOLTIP_REWARD_MONSTERTOKEN_RARITY", MonsterFactory::GetMonsterRarityText(int(CachedRarity) + 1)),
        TooltipZone ? TooltipZone.Get() : this, {}, false);
}

// ---- Pictures by value ----

void MonsterStarIcon::SetNumStars(int numStars) {
    static const engine::Sprite none;
    // The empty sprite at index 0 makes the number of stars the index itself: 3 gives threeStar,
    // while 6 changes nothing.
    Choose(imageHolder,
           std::array<const engine::Sprite*, 6>{&none, &oneStar, &twoStar, &threeStar, &fourStar, &fiveStar}, numStars);
}

void MonsterStatIcon::SetStatIcon(PlaceHolderStatEnum theStat) {
    Choose(imageHolder,
           std::array<const engine::Sprite*, 10>{&attackIcon, &blindIcon, &confusionIcon, &empowerIcon, &fearIcon,
                                                 &healIcon, &poisonIcon, &shieldIcon, &stunIcon, &weakenIcon},
           int(theStat));
}

void MonsterTypeIcon::SetElementType(ElementType element) {
    Choose(imageHolder, std::array<const engine::Sprite*, 5>{&lightIcon, &darkIcon, &fireIcon, &earthIcon, &waterIcon},
           int(element));
}

// The order of elements is the same as in MonsterTypeIcon, and a change to the enum's order has to
// be made in both lists.
void MonsterBackground::SetElementType(ElementType element) {
    Choose(imageHolder,
           std::array<const engine::Sprite*, 5>{&lightBackground, &darkBackground, &fireBackground, &earthBackground,
                                                &waterBackground},
           int(element));
}

void MonsterItem::Set(const ContentMonsterData& monsterData) {
    MonsterFactory& factory = *MonsterFactory::Instance();
    SetPicture(ElementIcon, factory.GetMonsterElementIcon(monsterData.Element));
    SetPicture(ClassIcon, factory.GetMonsterClassIcon(monsterData.Class));
    // The frame and background are the same for every species, whatever its rarity; only the
    // element, class and portrait vary.
    SetPicture(RarityFrame, factory.GetAtlasSprite("collection_frame_grade_1_mythical"));
    SetPicture(RarityBackground, factory.GetAtlasSprite("collection_bg_grade_1_mythical"));
    SetPicture(MonsterIcon, factory.GetMonsterSprite(monsterData));
}

void AnimationDrivenFrameSetter::SetSpriteFrame(int frame) {
    // The number is appended without padding, so frame 7 of a sequence named walk_ needs a sprite
    // named walk_7, not walk_07.
    SetPicture(TargetImage, MonsterFactory::Instance()->GetAtlasSprite(SpriteSequenceName + std::to_string(frame)));
}

}  // namespace game
