#pragma once
// What something brings, wherever it is promised, sold or fetched: a tile or a sign for each thing, and how many of it.
//
//   "Presents": "template:ui/present"              on a row, column or grid. Small signs: "template:ui/amount"
//
//   row.Part<Presents>("Gifts").Show(rewards);     a tap on a tile says what it is
//   row.Part<Presents>("Gifts").FlyHome();         once they are the player's: each flies to where it is kept, and the
//                                                  counter there counts as it lands
//   FlyHome(reward, chest);                        the same from anywhere else

#include <vector>

#include "content/catalogue/reward_data.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"
#include "engine/scene/reference.h"

namespace game {

class Presents final : public engine::Component {
public:
    void Show(std::vector<RewardData> rewards);
    const std::vector<RewardData>& Shown() const { return rewards_; }
    engine::Async<void> FlyHome();

private:
    void Explain(size_t which);

    engine::Ref<engine::Object> each;
    std::vector<engine::Ref<engine::Object>> tiles_;
    std::vector<RewardData> rewards_;

    DESCRIBE(Presents, base(engine::Component), fields(each))
};

// Fills a "ui/present" or "ui/amount" that stands alone.
void ShowPresent(engine::Object& tile, const RewardData& reward);

// To be called when the records have it already, in the same frame. Costs, with a negative quantity, don't fly.
// Home is the counter at the top, else what the screen shows as such, else the bag.
engine::Async<void> FlyHome(const RewardData& reward, engine::Ref<engine::Object> from,
                            engine::Ref<engine::Object> shown_home = {});

// A number at the top of the screen that says how much the player has. What still flies isn't counted yet.
class GainCounter {
public:
    virtual ~GainCounter() = default;
    virtual bool Counts(const RewardData& reward) const = 0;
    void Expect(int amount) { ChangeUnderway(amount); }
    void Land(int amount) { ChangeUnderway(-amount); }

protected:
    int Underway() const { return underway_; }
    virtual void ShowAmount() = 0;

private:
    void ChangeUnderway(int by) {
        underway_ += by;
        ShowAmount();
    }
    int underway_ = 0;
};

// While it exists, the counters at the top don't tell what the player is still to find: in a chest, on a wheel.
class Surprise {
public:
    explicit Surprise(const std::vector<RewardData>& rewards);  // before the records have them
    ~Surprise();
    Surprise(const Surprise&) = delete;
    Surprise& operator=(const Surprise&) = delete;
    static bool IsAwaited() { return count_ > 0; }  // whether there is one now

private:
    struct Kept {
        engine::Ref<engine::Component> counter;
        int amount = 0;
    };
    std::vector<Kept> kept_;
    static inline int count_ = 0;
};

}  // namespace game
