/*
 * Fills the inbox, keeps it up to date and runs the sheet on which one letter is open. Messages
 * holds the rows in the order in which they are on the screen, and the sheet follows whichever row
 * has IsExpanded set. RunPopulate() builds the list; later, new letters and changes to the pending
 * rewards go through UpdateVisibility(), for the buttons and labels around the list, and
 * ShowSheet(), for the open letter. While the loading icon is active, those later updates are
 * skipped, because RunPopulate() will add everything itself.
 */
#include "notify/message_menu_content.h"

#include <algorithm>
#include <ranges>

#include "content/global.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/object_extensions.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_message.h"
#include "data/rules/prices.h"
#include "engine/anim/motion.h"
#include "engine/scene/template.h"
#include "engine/ui/rect_transform.h"
#include "frame/pop_up_handler.h"
#include "notify/ig_notification_system.h"
#include "notify/letter_sheet.h"
#include "notify/message_item.h"
#include "notify/message_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/hud/presents.h"
#include "rewards/stash_content.h"
#include "rewards/stashed_reward.h"
#include "shop/purchase_confirmation.h"

using engine::Object;
using engine::Routine;

namespace game {

REGISTER(MessageMenuContent)

namespace {

template <class M>
using Replies = IMessageHandler<M, MsgSender::Server>;

void SetShown(const engine::Ref<Object>& object, bool shown) {
    if (object) object->SetActive(shown);
}

// Returns the unread messages before the others, and newer ones before older ones.
std::vector<std::shared_ptr<UserMessage>> InOrder() {
    std::vector<std::shared_ptr<UserMessage>> messages = DataLayer::Instance()->Messages.List();
    // Compares pairs, in which false comes before true and the negated time puts the newest first.
    // Unread letters from 100 and 300 and a read one from 500 come out as 300, 100, 500. Letters
    // with equal keys keep their order.
    std::ranges::stable_sort(messages, {}, [](const auto& message) {
        return std::pair(bool(message->Read), -std::int64_t(message->TimeStamp));
    });
    return messages;
}

// What is in Lost Property.
struct Left {
    int count = 0;
    bool can_take = false;  // false if there are only creatures, and no room for them
};

Left CountStash() {
    Left left;
    for (const auto& [id, reward] : DataLayer::Instance()->PendingRewards) {
        // Rewards that haven't expired aren't in Lost Property yet; they can still be taken from
        // their letter.
        if (!reward->IsExpired() || reward->IsToBeRemoved()) continue;
        ++left.count;
        // One reward that can be taken is enough, so a single item among creatures without room
        // makes this true.
        left.can_take |= reward->PendingReward.RewardType != ZXObjectType::Monster ||
                         UtilityMethods::GetMonsterCollectionSpace() > 0;
    }
    return left;
}

}  // namespace

void MessageMenuContent::Awake() {
    DataLayer::Instance()->PendingRewards.CollectionChanged.Add(this, [this](const auto& change) {
        if (change.Action != CollectionAction::Reset) WhenPresentsChange();  // after a Reset, all records are reloaded
    });
    DataLayer::Instance()->MessagesArrived.Add(this, &MessageMenuContent::AddArrived);
}

void MessageMenuContent::OnDestroy() {
    Replies<MDevUserMessageWrite>::Remove(this);
}

// ---- The rows ----

Routine MessageMenuContent::RunPopulate() {
    // Messages is emptied before the old rows are destroyed, so it doesn't refer to them while the
    // routine waits below.
    for (const auto& item : std::exchange(Messages, {}))
        if (item) item->GetObject()->Destroy();
    SetShown(InboxLoadingIcon, true);
    SetShown(NoMessages, false);
    Stash = MessageSystem::Instance()->Stash();

    DataLayer& layer = *DataLayer::Instance();
    if (layer.DevMessages.Count() > 0) {
        // The flag is reset and the handler registered before the message goes out, so that the
        // reply can't be missed.
        HasWrittenDevMessages = false;
        Replies<MDevUserMessageWrite>::Register(this);
        Dispatcher::Send(MDevUserMessageWrite::CMsg{.MessagesToWrite = layer.DevMessages.List()});
        layer.DevMessages.Clear();
        co_await WaitForServerResponse([this] { return HasWrittenDevMessages; }, "MDevUserMessageWrite",
                                       Global::NetworkTimeOut);
    }
    if (Stash) co_await Stash->PopulateItems();
    // There is no wait from here to the end, so hiding the icon, which lets AddArrived() work
    // again, can't lead to rows being added twice.
    SetShown(InboxLoadingIcon, false);

    for (const auto& message : InOrder())
        if (MessageItem* item = AddRow(message)) Messages.emplace_back(item);
    engine::Motion::ArriveInTurn(InboxItemContent);
    UpdateVisibility();
}

MessageItem* MessageMenuContent::AddRow(const std::shared_ptr<UserMessage>& message) {
    Object* row = engine::Copy(InboxItemTemplate, InboxItemContent.Get());
    auto* item = row ? row->Get<MessageItem>() : nullptr;
    if (!item) return nullptr;
    // This comes before SetData(), so that it deals with the template's texts and not with those
    // of the letter.
    ExtensionMethods::LocaliseAllTexts(row);
    item->SetData(message);
    return item;
}

void MessageMenuContent::AddArrived() {
    if (InboxLoadingIcon && InboxLoadingIcon->ActiveSelf()) return;  // RunPopulate() is about to add all rows
    // Each new row goes to the top, so the list is walked from its end: of two unread letters from
    // 5 and 7, 5 is added first and 7 lands above it.
    for (const auto& message : InOrder() | std::views::reverse) {
        const auto is_there = [&](const auto& item) { return item && *item->Message->ID == *message->ID; };
        MessageItem* item = std::ranges::any_of(Messages, is_there) ? nullptr : AddRow(message);
        if (!item) continue;
        // The place on the screen and the place in Messages must agree, because Turn() and the
        // Before and Next buttons go by the latter.
        item->GetObject()->SetSiblingIndex(0);
        Messages.emplace(Messages.begin(), item);
    }
    UpdateVisibility();
    // An open letter has moved down the list, so it may now have one before it.
    ShowSheet();
}

Routine MessageMenuContent::Handle(MDevUserMessageWrite::SMsg) {
    HasWrittenDevMessages = true;
    co_return;
}

void MessageMenuContent::UpdateVisibility() {
    // Drops the rows that were destroyed, so that the checks for an empty list below are right.
    std::erase_if(Messages, [](const auto& item) { return !item; });
    const auto [left, can_take] = CountStash();
    IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    // The listener only runs until something is in Lost Property, so it is started anew when the
    // badge goes out.
    if (left == 0 && badges.IsNotificationActive(IGNType::StashedReward)) {
        badges.Clear(IGNType::StashedReward);
        badges.Start(badges.RegisterStashedRewardListener());
    }
    // This button also empties Lost Property. With no letters and only creatures that there is no
    // room for, it would do nothing and stays hidden, though LostProperty is still shown.
    SetShown(ClearAll, !Messages.empty() || can_take);
    SetShown(NoMessages, Messages.empty() && left == 0);
    const bool is_only_lost = Messages.empty() && left > 0;
    SetShown(OnlyLost, is_only_lost);
    if (ClearLabel) ClearLabel->SetContent(Localise(is_only_lost ? "LOC_STASH_TAKE_ALL" : "LOC_POST_DELETE_ALL"));
    SetShown(LostProperty, left > 0);
    if (LostCount) LostCount->SetContent(engine::ToText(left));

    std::vector<RewardData> presents;
    for (const auto& reward : AllClaims()) presents.push_back(reward->PendingReward);
    SetShown(TakeAll, !presents.empty());
    constexpr float kTakeAllHeight = 176;  // of the button at the bottom; the list of letters ends above it
    // With presents, the list gets 176 shorter and moves by 88. Half the height is right for a
    // pivot in the middle: the upper edge stays where it is and the lower one makes room.
    const float taken = presents.empty() ? 0 : kTakeAllHeight;
    auto& letters = GetObject()->Part<engine::RectTransform>("Content/Letters");
    letters.SetSizeDelta({0, -taken});
    letters.SetAnchoredPosition({0, taken / 2});
    if (TakeAllLabel)
        TakeAllLabel->SetContent(presents.size() == 1 ? Localise("LOC_POST_TAKE_ONE")
                                                      : Localise("LOC_POST_TAKE_ALL", presents.size()));
    // The button has no room for more.
    constexpr size_t kMaxShownPresents = 6;
    // Merging comes after the label, which counts the presents one by one, while the pictures may
    // stand for several.
    presents = RewardReceiver::MergeRewardsByObjectID(std::move(presents));
    if (presents.size() > kMaxShownPresents) presents.resize(kMaxShownPresents);
    if (AllPresents) AllPresents->Show(std::move(presents));
}

void MessageMenuContent::Close() {
    MessageSystem::Instance()->Close();
}

void MessageMenuContent::RemoveItem(MessageItem& item) {
    // A copy, because the id is still needed after the row is destroyed.
    const std::string id = item.Message->ID;
    Dispatcher::Send(MDeleteMessage::CMsg{.UserID = OrvaneAccounts::UserID(), .MessageIDs = {id}});
    std::erase_if(Messages, [&](const auto& other) { return other == &item; });
    item.GetObject()->Destroy();
    DataLayer::Instance()->Messages.Remove(id);
    UpdateVisibility();
    if (Messages.empty()) MessageSystem::Instance()->PutOutBadge();
}

// Only the letters are deleted. What is in Lost Property, presents from letters included, goes to the player, except
// for creatures that they have no room for.
void MessageMenuContent::AskToClear() {
    // Without letters there is nothing to lose, so the player isn't asked.
    if (Messages.empty()) return ClearAllMessages();
    const char* words = CountStash().count > 0 ? "LOC_POST_CLEAR_WORDS_GIFTS" : "LOC_POST_CLEAR_WORDS";
    PurchaseConfirmation* question = PopUpHandler::Instance()->RequestPopUp(
        PopUpHandler::PopUpType::BasicConfirmation, "LOC_POST_CLEAR", words, "LOC_POST_CLEAR_YES");
    // The rows are copied when the question appears. Letters that arrive before the answer aren't
    // in the copy and survive.
    if (question) question->WhenAnswered(this, [this, seen = Messages] { Clear(seen); });
}

void MessageMenuContent::Clear(std::vector<engine::Ref<MessageItem>> letters) {
    std::vector<std::string> ids;
    for (const auto& item : letters) {
        // The row may have gone while the question was open.
        if (!item) continue;
        ids.push_back(item->Message->ID);
        DataLayer::Instance()->Messages.Remove(ids.back());
        item->GetObject()->Destroy();
    }
    Dispatcher::Send(MDeleteMessage::CMsg{.UserID = OrvaneAccounts::UserID(), .MessageIDs = ids});
    if (Stash) {
        Stash->Show();  // something may have come since the inbox was opened
        Stash->ClaimAllRewards();
    }
    // Messages still refers to the destroyed rows until this call drops them.
    UpdateVisibility();
    MessageSystem::Instance()->PutOutBadge();
}

void MessageMenuContent::ShowStash() {
    MessageSystem::Instance()->ShowStash();
}

// ---- The open letter ----

MessageItem* MessageMenuContent::Opened() const {
    const auto open = std::ranges::find_if(Messages, [](const auto& item) { return item && item->IsExpanded; });
    return open == Messages.end() ? nullptr : open->Get();
}

void MessageMenuContent::CollapseAll() {
    // Walks a copy, so that the loop holds even if closing a row changes Messages.
    for (const auto& item : std::vector(Messages))
        if (item) item->CollapseItem();
}

void MessageMenuContent::Open(MessageItem& item) {
    if (!Sheet) return;
    // The row must have set IsExpanded by now: ShowSheet() looks for that flag and doesn't get the
    // item from here. The sheet is filled before it opens.
    ShowSheet();
    Sheet->Open();
}

void MessageMenuContent::CloseSheet() {
    if (Sheet && Sheet->IsActiveAndEnabled()) Sheet->Close();
}

void MessageMenuContent::ShowSheet() {
    const MessageItem* item = Opened();
    if (!item || !Sheet) return;
    if (auto* paper = Sheet->GetObject()->Get<LetterSheet>()) paper->Show(ReadLetter(*item->Message));
    const Claims presents = PresentsOf(*item->Message);
    // TakenFrom() returns nothing while a present is waiting, so at most one of the two lists has
    // entries. The parcel shows whichever it is, and Light and Taken are never on together.
    const Claims taken = TakenFrom(*item->Message), &parcel = presents.empty() ? taken : presents;
    SetShown(Parcel, !parcel.empty());
    SetShown(Light, !presents.empty());
    SetShown(Taken, !taken.empty());
    if (!parcel.empty()) {
        // Only the first present gets a picture and a name. A quantity of 1 isn't written.
        const StashedReward shown(*parcel[0]);
        if (Gift) Gift->SetSprite(shown.RewardIcon);
        const int count = parcel[0]->PendingReward.Quantity;
        if (What) What->SetContent(shown.RewardTitle + (count == 1 ? "" : " " + WriteAmount(count)));
    }
    SetShown(Take, !presents.empty());
    // Takes the place of the Take button, so a letter can't be deleted from the sheet while it has
    // a present.
    SetShown(Delete, presents.empty());
    SetShown(Reply, item->Message->ShowReply);
    // The item came from Messages, so it is found, and the step to the next place below stays
    // within the list.
    const auto place = std::ranges::find(Messages, item, &engine::Ref<MessageItem>::Get);
    if (Before) Before->SetInteractable(place != Messages.begin());
    if (Next) Next->SetInteractable(place + 1 != Messages.end());
}

void MessageMenuContent::Turn(int by) {
    MessageItem* item = Opened();
    const auto place = std::ranges::find(Messages, item, &engine::Ref<MessageItem>::Get) - Messages.begin() + by;
    // With three letters and the last one open, a step of 1 gives place 3 and nothing happens;
    // neither does it for -1 at the first. If no letter is open, the place means nothing and isn't
    // used.
    if (!item || place < 0 || place >= std::ssize(Messages)) return;
    item->IsExpanded = false;  // not CollapseItem(), which would close the sheet
    // Tap() also marks the letter as read, and then fills the sheet again through Open().
    Messages[size_t(place)]->Tap();
}

void MessageMenuContent::DeleteOpen() {
    MessageItem* item = Opened();
    if (!item) return;
    // The sheet is closed while the row still exists, as the row is what leads to it.
    item->CollapseItem();
    item->DeleteItem();
}

void MessageMenuContent::ReplyToOpen() {
    if (MessageItem* item = Opened()) item->Reply();
}

// ---- Presents ----

MessageMenuContent::Claims MessageMenuContent::AllClaims() const {
    // Follows the order of the rows, so the presents of the topmost letters come first.
    Claims all;
    for (const auto& item : Messages)
        if (item) std::ranges::move(PresentsOf(*item->Message), std::back_inserter(all));
    return all;
}

void MessageMenuContent::TakePresents() {
    MessageSystem::Instance()->TakePresents(AllClaims(), AllPresents ? AllPresents->GetObject() : nullptr);
}

void MessageMenuContent::TakePresent() {
    if (const MessageItem* item = Opened())
        MessageSystem::Instance()->TakePresents(PresentsOf(*item->Message), Gift ? Gift->GetObject() : nullptr);
}

// The player has taken presents, here or in Lost Property, or new ones have come.
void MessageMenuContent::WhenPresentsChange() {
    if (InboxLoadingIcon && InboxLoadingIcon->ActiveSelf()) return;  // RunPopulate() is about to show all of them
    // Rows, buttons and sheet each look up the presents anew. When the last present of the open
    // letter is taken, the sheet changes from Take to Delete.
    for (const auto& item : Messages)
        if (item) item->Refresh();
    UpdateVisibility();
    ShowSheet();
}

}  // namespace game
