#pragma once
// A letter from the notice board, and who is to go: one task of a notice, the player's creatures by how well they fit
// it, and the places for them. Whoever is sent leaves for good. The screen is that of the collection with this in it:
//
//   TeamBuildingSystemSelect::Instance()->Open(draft, challenge);
//
// What a task asks for is decided in teams/drafts/draft_rules.h, who stays in data/monsters/promotion.h.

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

    // A creature of that rarity, always the same for a seed. All bits are set when there is none.
    static unsigned GetMonsterPIDForRarity(ContentRarity rarity, int seed);

    // ---- The letter ----
    const ContentTBDraftData* CurrentDraft = nullptr;
    const ContentTBChallengeData* CurrentChallenge = nullptr;
    engine::Ref<TeamBuildingSystemSelectContent> Content;  // while the screen is open
    void Open(const ContentTBDraftData& draft, const ContentTBChallengeData& challenge);
    void GoToPreviousChallenge() { GoToChallenge(-1); }
    void GoToNextChallenge() { GoToChallenge(1); }
    void ShowChallenge(const ContentTBChallengeData& challenge);  // another one of the same letter
    void Choose();                                                // confirms who is given away
    void BackToChallenges();
    void ShowHelp();
    std::shared_ptr<PlayerTBDraftData> PlayerDraft() const;  // null when the notice is gone
    bool IsDone(const ContentTBChallengeData& challenge) const;
    bool IsLastTask() const;  // the last open task of a notice: its reward is added

    // ---- Who goes ----
    struct TeamBuildingSelectMonsterChangedArgs {
        int Index;
    };
    engine::Event<const TeamBuildingSelectMonsterChangedArgs&> MonsterChangedEvent;
    Monsters SelectedMonsters;  // one for each place; null: it is free
    Monster GetMonsterData(int index) const;
    int GetFreeIndex() const;  // -1: none
    int GetMonsterIndex(int muid) const;
    bool SetMonster(int muid, int place) override;  // nobody of that id: the place is free again
    bool Suggest();                                 // fills the free places with those who cost least. False: nobody
    bool IsTeamValid() const;

    // ---- Who could: draft_lists.cpp. Those who suit best and cost least come first ----
    Monsters ReadyMonsters, CompatibleMonsters, IncompatibleMonsters;
    void CalculateMonsterLists();
    Monster GetReadyMonster(int index) const;
    Monster GetCompatibleMonster(int index) const;  // once they have grown
    Monster GetIncompatibleMonster(int index) const;

    // ---- Off they go ----
    std::vector<SetData> PendingResults;
    void QuerySubmit(bool ignoreLevel);
    void Submit(DonationOption option);

    // ---- For the collection around it ----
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
    engine::Routine SeeThemOff();
    void NoteProgress(const MSubmitTeam::SMsg& reply);
    bool PrepareHatch();
    bool IsGone();  // the notice, or its task is done: then he is told so and comes back to the board
    void GoToChallenge(int step);
    engine::Routine GoBackWithoutLetter();
    engine::Routine SetupChallengeUI();
    void InitSelectedMonsters();
    void LetStay();  // whoever isn't his any more, or has found a reason
    void ShowWhoStays();
    void CalculateSpecialParameters();
    engine::Routine OnTeamChanged();
    void RememberTeam();

    engine::OrderedMap<unsigned, Monsters> CachedChallengeTeams;  // by the challenge
    bool ChallengeChanging = false, is_submitting_ = false;
};

}  // namespace game
