#pragma once
// The inbox: a row for each message, the newest unread one first, and the sheet that shows the open one. Presents that
// come with letters can be taken either here or in Lost Property.

#include "core/base/dispatcher.h"
#include "data/messages/player.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/popup.h"
#include "engine/ui/text.h"

namespace game {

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

    // ---- The open message ----
    void Open(MessageItem& item);
    void CloseSheet();
    void Turn(int by);  // 1: to the next message, -1: to the previous one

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
    void AddArrived();  // adds letters that have come since the inbox was opened, above the others
    MessageItem* AddRow(const std::shared_ptr<UserMessage>& message);
    void ShowSheet();
    MessageItem* Opened() const;

    // ---- Buttons ----
    void AskToClear();
    void Clear(std::vector<engine::Ref<MessageItem>> letters);  // also takes all that it can from Lost Property
    void TakePresents();
    void TakePresent();
    void ShowStash();
    void DeleteOpen();
    void ReplyToOpen();
    void GoBefore() { Turn(-1); }
    void GoNext() { Turn(1); }

    engine::Ref<engine::Object> ClearAll, NoMessages, InboxLoadingIcon, InboxItemTemplate, InboxItemContent;
    engine::Ref<engine::Object> TakeAll, LostProperty;
    engine::Ref<engine::Object> OnlyLost;  // shown if there are no letters, but something in Lost Property
    engine::Ref<engine::Text> TakeAllLabel, LostCount, ClearLabel;
    engine::Ref<Presents> AllPresents;

    engine::Ref<engine::Popup> Sheet;  // the open letter, on a LetterSheet, with buttons for it
    engine::Ref<engine::Object> Parcel, Take, Delete, Reply;
    engine::Ref<engine::Object> Light, Taken;  // in the parcel: before and after the player has taken the present
    engine::Ref<engine::Image> Gift;
    engine::Ref<engine::Text> What;
    engine::Ref<engine::Button> Before, Next;

    std::vector<engine::Ref<MessageItem>> Messages;
    engine::Ref<StashContent> Stash;
    bool HasWrittenDevMessages = false;
};

}  // namespace game
