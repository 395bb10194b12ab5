#pragma once
// Shows rewards that are promised, sold or claimed: a tile or a small sign for each, with its quantity.
//
//   "Presents": "template:ui/present"              on a row, column or grid. Small signs: "template:ui/amount"
//
//   row.Part<Presents>("Gifts").Show(rewards);     a tap on a tile explains the reward
//   row.Part<Presents>("Gifts").FlyHome();         when the player has received them: each flies to its counter, which
//                                                  goes up as it lands
//   FlyHome(reward, chest);                        the same from any other place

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

// Fills a single "ui/present" or "ui/amount".
void ShowPresent(engine::Object& tile, const RewardData& reward);

// Lets a reward fly to its counter. Without a counter it flies to `shown_home`, or if that is null, to the menu button;
// creatures and their tokens fly to the button of the collection. Call this in the frame in which the reward was added
// to the records. Costs (negative quantities) don't fly.
engine::Async<void> FlyHome(const RewardData& reward, engine::Ref<engine::Object> from,
                            engine::Ref<engine::Object> shown_home = {});

// A number on the screen that says how much the player has of something. Rewards that FlyHome() is still bringing
// aren't included.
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

}  // namespace game
