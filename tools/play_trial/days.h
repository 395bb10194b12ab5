#pragma once
// People who live with the game: each comes back day after day, for as long as a person of his kind would, looks into
// the screens that are open to him, does what he finds there, and fights. The clock moves on between his visits.

namespace trial {

// Prints how each of them fares, week by week, and what none of them has met. False when somebody couldn't go on.
bool LiveForDays(int days);

}  // namespace trial
