#pragma once
// The post: a row for each message, the newest unread one first, and the sheet on which one is read. Presents that lie
// beside letters are taken here or in Lost Property, each once.

#include "core/base/dispatcher.h"
#include "data/messages/player.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/popup.h"
#include "engine/ui/text.h"

namespace game {

class LetterSheet;
class MessageItem;
class PendingRewardsData;
class Presents;
class StashContent;
class UserMessage;

class MessageMenuContent final : public engine::Component,
                                 public IMessageHandler<MDevUserMessageWrite, MsgSender::Server> {
public:
    void Show() { Populate(); }
    void Populate() { Start(RunPopulate()); }
    engine::Routine RunPopulate();
    void Close();

    void ClearAllMessages() { Clear(Messages); }
    void RemoveItem(MessageItem& item);
    void CollapseAll();
    void UpdateVisibility();

    // ---- One of them ----
    void Open(MessageItem& item);
    void CloseSheet();
    void Turn(int by);  // to the next one, or the one before

    void Awake() override;
    void OnDestroy() override;

    DESCRIBE(MessageMenuContent, base(engine::Component),
             fields(ClearAll, ClearLabel, OnlyLost, NoMessages, InboxLoadingIcon, InboxItemTemplate, InboxItemContent,
                    TakeAll, TakeAllLabel, AllPresents, LostProperty, LostCount, Sheet, Parcel, Light, Taken, Gift,
                    What, Take, Delete, Reply, Before, Next),
             method(Close, AskToClear, TakePresents, ShowStash, CollapseAll, TakePresent, DeleteOpen, ReplyToOpen,
                    GoBefore, GoNext))

private:
    engine::Routine Handle(MDevUserMessageWrite::SMsg reply) override;
    using Claims = std::vector<std::shared_ptr<PendingRewardsData>>;
    Claims AllClaims() const;
    void WhenPresentsChange();
    void AddArrived();  // letters that have come meanwhile, above the others
    MessageItem* AddRow(const std::shared_ptr<UserMessage>& message);
    void ShowSheet();
    MessageItem* Opened() const;

    // ---- Buttons ----
    void AskToClear();
    void Clear(std::vector<engine::Ref<MessageItem>> letters);  // and takes what waits in Lost Property
    void TakePresents();
    void TakePresent();
    void ShowStash();
    void DeleteOpen();
    void ReplyToOpen();
    void GoBefore() { Turn(-1); }
    void GoNext() { Turn(1); }

    engine::Ref<engine::Object> ClearAll, NoMessages, InboxLoadingIcon, InboxItemTemplate, InboxItemContent;
    engine::Ref<engine::Object> TakeAll, LostProperty;
    engine::Ref<engine::Object> OnlyLost;  // no letters, but something in Lost Property
    engine::Ref<engine::Text> TakeAllLabel, LostCount, ClearLabel;
    engine::Ref<Presents> AllPresents;

    engine::Ref<engine::Popup> Sheet;  // with a LetterSheet, and what can be done with the letter
    engine::Ref<engine::Object> Parcel, Take, Delete, Reply;
    engine::Ref<engine::Object> Light, Taken;  // in the parcel, before and after
    engine::Ref<engine::Image> Gift;
    engine::Ref<engine::Text> What;
    engine::Ref<engine::Button> Before, Next;

    std::vector<engine::Ref<MessageItem>> Messages;
    engine::Ref<StashContent> Stash;
    bool HasWrittenDevMessages = false;
};

}  // namespace game
