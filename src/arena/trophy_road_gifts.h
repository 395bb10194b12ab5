#pragma once
// The gifts beside the trophy road. Each of them needs a number of trophies, and has a card for each reward in it.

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

// The card of a reward. A tap explains the reward, unless the gift can be claimed: then it claims the gift.
class TrophyRewardCard final : public engine::Component {
public:
    unsigned RewardObjectId = 0;
    int RewardType = 0;  // a ZXObjectType
    int Rarity = 0;      // 0 to 4

    void PopulateRewardCard(const RewardData& r);
    void OnClick();

    DESCRIBE(TrophyRewardCard, base(Component), fields(IconSprite, BGSprite, BGBorder, Desc, MonsterCoin, Name),
             method(OnClick))

private:
    engine::Ref<engine::Image> IconSprite, BGSprite, BGBorder;
    engine::Ref<engine::Text> Desc, Name;
    engine::Ref<game::MonsterCoin> MonsterCoin;
};

// A gift, and whether it can be claimed.
class MilestoneReward final : public engine::Component {
public:
    void Set(const ContentTrophyRoadData& milestone);
    void Show();  // updates the gift from the player's record
    void SetState(eMilestoneRewardState state);
    void OnClickClaimButton();

    bool CanBeTaken() const { return MileStoneRewardState == eMilestoneRewardState::Claim; }
    int TrophiesRequired() const;
    unsigned GetPID() const;
    engine::RectTransform* GetRectTransform() const { return Get<engine::RectTransform>(); }
    void SetContentActive(bool active) { Content->SetActive(active); }  // inactive while it is out of view
    int GetSiblingIndex() const { return GetObject()->SiblingIndex(); }
    void SetSiblingIndex(int index) { GetObject()->SetSiblingIndex(index); }
    const engine::Ref<engine::Object>& Rewards() const { return RewardsTransform; }  // they fly from here when claimed

    DESCRIBE(MilestoneReward, base(Component),
             fields(Content, Trophies, IncompleteState, ClaimState, CompleteState, ClaimButton, RewardsTransform,
                    RewardCardPrefab, OnlyCardPrefab, Look, OpenLook, ClosedLook, TakenLook),
             method(OnClickClaimButton))

private:
    engine::Ref<engine::Object> Content, RewardsTransform;
    engine::Ref<engine::Object> IncompleteState, ClaimState, CompleteState;  // one of them is shown
    engine::Ref<engine::Text> Trophies;
    engine::Ref<engine::Button> ClaimButton;
    engine::Ref<TrophyRewardCard> RewardCardPrefab, OnlyCardPrefab;  // OnlyCardPrefab: larger, for a single reward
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
    int ArrangeSiblings(int playerTrophies) const;  // returns how many gifts the player hasn't reached

    DESCRIBE(ArenaMilestoneCollection, base(Component), fields(MilestoneRewardPrefab))

private:
    engine::Ref<MilestoneReward> MilestoneRewardPrefab;
};

}  // namespace game
