#pragma once
// What waits beside the trophy road: a gift at every few trophies, with a card for each thing in it.

#include "content/catalogue/reward_data.h"
#include "data/records/user_pvp_data.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ContentLeagueData;
class ContentTrophyRoadData;
class MonsterCoin;

// One thing of a gift. Tapped, it says what it is.
class TrophyRewardCard final : public engine::Component {
public:
    unsigned RewardObjectId = 0;
    int RewardType = 0;  // a ZXObjectType
    int Rarity = 0;      // 0 to 4

    void PopulateRewardCard(const RewardData& r);
    void OnClick();

    DESCRIBE(TrophyRewardCard, base(Component), fields(IconSprite, BGSprite, BGBorder, Desc, Name, MonsterCoin),
             method(OnClick))

private:
    engine::Ref<engine::Image> IconSprite, BGSprite, BGBorder;
    engine::Ref<engine::Text> Desc, Name;
    engine::Ref<game::MonsterCoin> MonsterCoin;
};

// A gift, and whether it can be taken.
class MilestoneReward final : public engine::Component {
public:
    void Set(const ContentTrophyRoadData& milestone);
    void Show();  // as its record says
    void SetState(eMilestoneRewardState state);
    void OnClickClaimButton();

    bool CanBeTaken() const { return MileStoneRewardState == eMilestoneRewardState::Claim; }
    int TrophiesRequired() const;
    unsigned GetPID() const;
    engine::RectTransform* GetRectTransform() const { return Get<engine::RectTransform>(); }
    void SetContentActive(bool active) { Content->SetActive(active); }  // off while it is out of sight
    int GetSiblingIndex() const { return GetObject()->SiblingIndex(); }
    void SetSiblingIndex(int index) { GetObject()->SetSiblingIndex(index); }
    const engine::Ref<engine::Object>& Rewards() const { return RewardsTransform; }  // from there they fly

    DESCRIBE(MilestoneReward, base(Component),
             fields(Content, Trophies, IncompleteState, ClaimState, CompleteState, ClaimButton, RewardsTransform,
                    RewardCardPrefab, OnlyCardPrefab, Look, OpenLook, ClosedLook, TakenLook),
             method(OnClickClaimButton))

private:
    engine::Ref<engine::Object> Content, RewardsTransform;
    engine::Ref<engine::Object> IncompleteState, ClaimState, CompleteState;  // one of them is shown
    engine::Ref<engine::Text> Trophies;
    engine::Ref<engine::Button> ClaimButton;
    engine::Ref<TrophyRewardCard> RewardCardPrefab, OnlyCardPrefab;  // one of several; a larger one that lies alone
    engine::Ref<engine::Image> Look;
    engine::Sprite OpenLook, ClosedLook, TakenLook;

    const ContentTrophyRoadData* _mileStoneData = nullptr;
    eMilestoneRewardState MileStoneRewardState = eMilestoneRewardState::Incomplete;
};

// All gifts of a league.
class ArenaMilestoneCollection final : public engine::Component {
public:
    unsigned LeaguePID = 0;
    std::vector<engine::Ref<MilestoneReward>> MilestoneRewards;  // the highest first

    void SetMilestones(const ContentLeagueData& leagueData, engine::Object* milestoneCollectionObj);
    void Show();
    int ArrangeSiblings(int playerTrophies) const;  // so many of them the player hasn't reached

    DESCRIBE(ArenaMilestoneCollection, base(Component), fields(MilestoneRewardPrefab))

private:
    engine::Ref<MilestoneReward> MilestoneRewardPrefab;
};

}  // namespace game
