/*
 * Converts a NumberList to and from a single comma-separated text value.
 */
#include "content/tables/number_list.h"

#include "content/util/parsing.h"

namespace engine {

void Codec<game::NumberList>::Read(game::NumberList& numbers, Reader& in) {
    std::string text;
    in.Get(text);
    // Without this, reading into a list that already has numbers would append to them.
    numbers.clear();
    for (int number : game::UtilityMethods::SplitToInts(text, ',')) numbers.push_back(number);
}

void Codec<game::NumberList>::Write(const game::NumberList& numbers, Writer& out) {
    out.Put(game::UtilityMethods::ListToString(numbers, ','));
}

}  // namespace engine
