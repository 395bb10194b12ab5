#pragma once
// A letter from the notice board: the player chooses creatures for a task of the notice, and sends them away for good.
// The screen is the collection, with the letter (teams/drafts/letter.h) inside it:
//
//   TeamBuildingSystemSelect::Instance()->Open(draft, challenge);
//
// The rules for a task are in teams/drafts/draft_rules.h; data/monsters/promotion.h says which creatures can't be sent.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/drafts.h"
#include "engine/base/ordered_map.h"
#include "monsters/collection/collection_guest.h"
#include "navigation/state_handlers.h"

namespace game {

class ContentTBDraftData;
class PlayerTBDraftData;
class TeamBuildingSystemSelectContent;

class TeamBuildingSystemSelect final
    : public ListenerHandlerSingleton<TeamBuildingSystemSelect, IMessageHandler<MSubmitTeam, MsgSender::Server>,
                                      IStateHandler<State::TeamBuildingSelect>>,
      public ICollectionGuest {
public:
    using Monster = std::shared_ptr<MonsterData>;
    using Monsters = std::vector<Monster>;

    // Returns the PID of a species of this rarity, always the same one for a seed. Returns 0xFFFFFFFF if there is none.
    static unsigned GetMonsterPIDForRarity(ContentRarity rarity, int seed);

    // ---- The letter ----
    const ContentTBDraftData* CurrentDraft = nullptr;
    const ContentTBChallengeData* CurrentChallenge = nullptr;
    engine::Ref<TeamBuildingSystemSelectContent> Content;  // null while the screen is closed
    void Open(const ContentTBDraftData& draft, const ContentTBChallengeData& challenge);
    void GoToPreviousChallenge() { GoToChallenge(-1); }
    void GoToNextChallenge() { GoToChallenge(1); }
    void ShowChallenge(const ContentTBChallengeData& challenge);  // shows another task of the current letter
    void Choose();  // shows the player's creatures to choose from, unless the task is done
    void BackToChallenges();
    void ShowHelp();
    std::shared_ptr<PlayerTBDraftData> PlayerDraft() const;  // null if the notice is no longer on the board
    bool IsDone(const ContentTBChallengeData& challenge) const;
    bool IsLastTask() const;  // only one task is left: the reward of the whole notice comes with it

    // ---- The chosen creatures ----
    struct TeamBuildingSelectMonsterChangedArgs {
        int Index;
    };
    engine::Event<const TeamBuildingSelectMonsterChangedArgs&> MonsterChangedEvent;
    Monsters SelectedMonsters;  // one for each place; null: the place is free
    Monster GetMonsterData(int index) const;
    int GetFreeIndex() const;  // -1: none
    int GetMonsterIndex(int muid) const;
    bool SetMonster(int muid, int place) override;  // an unknown id, such as -1, frees the place
    bool IsTeamValid() const;

    // ---- All creatures (draft_lists.cpp), by their number in the register and their level ----
    Monsters ReadyMonsters, CompatibleMonsters, IncompatibleMonsters;
    void CalculateMonsterLists();
    Monster GetReadyMonster(int index) const;
    Monster GetCompatibleMonster(int index) const;  // one that could be sent once it has grown
    Monster GetIncompatibleMonster(int index) const;

    // ---- Sending the team ----
    std::vector<SetData> PendingResults;
    void QuerySubmit(bool ignoreLevel);
    void Submit(DonationOption option);

    // ---- For the collection, which shows the creatures ----
    std::shared_ptr<MonsterData> GetMonster(MonsterCollectionItem::DataSource source, int index) override;
    void UpdateSelected(MonsterCollectionItem& item) override;
    bool OnTap(MonsterCollectionItem& item) override;
    bool OnUse(MonsterCollectionItem& item) override;
    bool MayJoin(const MonsterCollectionItem& item) const override;
    void OnLockChanged() override;
    void OnEnhance(MonsterCollectionItem& item) override;
    const ContentTBChallengeData* Challenge() const override { return CurrentChallenge; }
    bool OnBack() override;

    int StateListenerPriority(State::TeamBuildingSelect) const override { return 2; }
    void OnEnterState(State::TeamBuildingSelect, State::Type previousState) override;
    void OnExitState(State::TeamBuildingSelect, State::Type nextState) override;

    DESCRIBE(TeamBuildingSystemSelect, base(engine::Component))

private:
    engine::Routine Handle(MSubmitTeam::SMsg reply) override;
    engine::Routine PlayFarewell();
    void NoteProgress(const MSubmitTeam::SMsg& reply);
    bool PrepareHatch();
    // If the notice is no longer on the board or the task is done, tells the player so, leaves, and returns true.
    bool LeaveIfGone();
    engine::Routine SayItIsGone();
    void GoToChallenge(int step);
    engine::Routine GoBackWithoutLetter();
    engine::Routine SetupChallengeUI();
    void InitSelectedMonsters();
    void RemoveUnavailable();  // frees the places of creatures that have left or can't be sent any more
    void ShowRemainingTeam();
    void CalculateSpecialParameters();
    engine::Routine OnTeamChanged();
    void RememberTeam();

    engine::OrderedMap<unsigned, Monsters> CachedChallengeTeams;  // by the PID of the challenge
    bool ChallengeChanging = false, is_submitting_ = false;
};

}  // namespace game
