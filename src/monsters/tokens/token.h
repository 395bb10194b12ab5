#pragma once
// A token is something that the player carries from one slot to another, for example a creature into a team. The first
// slot generates it, the finger carries it, and another slot accepts it, or it goes back.
//
//   ITokenBase* token = slot->GenerateToken(place, parent);      // is SelectedToken::Selected until it is deposited
//   token->DepositToken(finger);                                 // into the slot below the finger, or back
//
// The caller also reports both steps to the TokenEventBroadcaster, so that screens can react.

#include "content/types/vocabulary.h"
#include "core/base/singleton.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/rect_transform.h"

namespace game {

class ITokenBase;
class ITokenSlot;
class MonsterData;
class SlotLayout;

// ---- What a token stands for ----

struct TokenData {
    virtual ~TokenData() = default;
};
struct MonsterTokenData final : TokenData {
    explicit MonsterTokenData(std::shared_ptr<game::MonsterData> monster) : MonsterData(std::move(monster)) {}
    std::shared_ptr<game::MonsterData> MonsterData;
};
struct IndexTokenData final : TokenData {
    explicit IndexTokenData(int index) : Index(index) {}
    int Index;  // a place in a team
};

struct TokenEventArgs {
    ITokenSlot* DestinationSlot = nullptr;  // null if the token went back
    std::shared_ptr<TokenData> Data;        // what that slot held before
};

// ---- Tokens ----

class ITokenBase : public engine::Component {
public:
    engine::Event<const TokenEventArgs&> FailedDepositEvent, SuccessfulDepositEvent;
    engine::Ref<engine::RectTransform> ReferenceCollider;  // defines the token's size; if null, the token itself does
    bool Valid = true;
    ITokenSlot* OriginatingSlot() const;
    void SetOriginatingSlot(ITokenSlot* slot);

    // Puts the token into the slot below it, or sends it back if there is none or the slot refuses it. Destroys the
    // token in both cases, perhaps after a short flight. Returns the slot, even if it has refused the token.
    ITokenSlot* DepositToken(engine::Vec2 screenPosition);
    void DepositTokenIntoSlot(ITokenSlot* slot);  // null: sends the token back
    ITokenSlot* BoxcastForSlot(engine::Vec2 screenPosition) const;
    void CancelToken();
    void Initialise();  // makes this token SelectedToken::Selected

    // How the token moves.
    virtual void GrabbedBy(engine::Vec2 screen_point) {}
    virtual void Follow(engine::Vec2 screen_point) {}
    virtual void Wait() {}  // no finger holds the token: it floats until the player taps a slot or cancels

    virtual const std::shared_ptr<TokenData>& Data() const = 0;
    virtual bool CheckDepositInternal(const ITokenSlot& slot) const { return true; }

    void OnDestroy() override;

    DESCRIBE(ITokenBase, base(engine::Component), optional(ReferenceCollider))

protected:
    virtual void Leave(ITokenSlot* slot) { GetObject()->Destroy(); }  // null: the token goes back

private:
    engine::Ref<engine::Component> originating_slot_;
};

template <class T>
class TokenBase : public ITokenBase {
public:
    std::shared_ptr<T> TokenData;
    const std::shared_ptr<game::TokenData>& Data() const override {
        data_ = TokenData;
        return data_;
    }

private:
    mutable std::shared_ptr<game::TokenData> data_;
};

// The token that the player is placing now; null if there is none.
struct SelectedToken {
    static inline engine::Ref<ITokenBase> Selected;
};

// ---- Slots ----

class ITokenSlot : public engine::Component {
public:
    std::string SlotName;
    int SlotID = 0;
    engine::Ref<SlotLayout> Layout;
    engine::Ref<engine::RectTransform> Collider;  // the area in which tokens land; null: the whole slot
    engine::Vec2 TokenOffset;
    engine::Ref<ITokenBase> TokenTemplate;
    bool Enabled = true, Initialised = false;
    engine::Event<ITokenSlot&> SlotPopulatedEvent, SlotDepopulatedEvent;

    bool IsPopulated() const { return is_populated_; }
    void SetIsPopulated(bool populated);

    ITokenBase* GenerateToken(engine::Vec3 worldPosition, engine::Object* parent);
    std::shared_ptr<TokenData> GenerateTokenData() const { return GenerateTokenDataInternal(); }
    void InitialiseSlot(const std::shared_ptr<TokenData>& data);
    void PopulateSlot(ITokenBase& token);
    virtual bool CanGive() const { return Enabled; }  // whether its content may be carried away now
    virtual bool CheckType(const ITokenBase& token) const = 0;
    void HandleFailedTokenDeposit(const TokenEventArgs& e) { HandleFailedTokenDepositInternal(e); }
    void HandleSuccessfulTokenDeposit(const TokenEventArgs& e);
    engine::Vec2 GetOffset() const { return TokenOffset; }

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(ITokenSlot, base(engine::Component), fields(SlotName, SlotID, TokenOffset, TokenTemplate, Enabled),
             optional(Layout, Collider))

protected:
    virtual void HandleFailedTokenDepositInternal(const TokenEventArgs& e) {}
    virtual void HandleSuccessfulTokenDepositInternal(const TokenEventArgs& e) {}
    virtual void InitialiseSlotInternal(const std::shared_ptr<TokenData>& data) {}
    virtual void PopulateSlotInternal(ITokenBase& token) {}
    virtual std::shared_ptr<TokenData> GenerateTokenDataInternal() const = 0;
    virtual ITokenBase* GenerateTokenInternal(engine::Vec3 worldPosition, engine::Object* parent) = 0;

private:
    bool is_populated_ = false;
};

// A slot that accepts tokens derived from TokenBase<T>.
template <class T>
class TokenSlotBase : public ITokenSlot {
public:
    bool CheckType(const ITokenBase& token) const override { return dynamic_cast<const TokenBase<T>*>(&token); }
};

// ---- Events for the screens ----

class TokenEventBroadcaster final : public MonoSingleton<TokenEventBroadcaster> {
public:
    struct TokenEventArgs {
        ITokenBase* Token = nullptr;
        ITokenSlot* Slot = nullptr;
    };
    engine::Event<const TokenEventArgs&> TokenGeneratedEvent, TokenDepositedEvent, TokenSlotTappedEvent;
    void OnTokenGenerated(const TokenEventArgs& e) { TokenGeneratedEvent.Raise(e); }
    void OnTokenDeposited(const TokenEventArgs& e) { TokenDepositedEvent.Raise(e); }
    void OnTokenSlotTapped(const TokenEventArgs& e) { TokenSlotTappedEvent.Raise(e); }

    DESCRIBE(TokenEventBroadcaster)
};

}  // namespace game
