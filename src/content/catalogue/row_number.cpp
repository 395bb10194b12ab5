#include "content/catalogue/row_number.h"

#include "engine/core/loop.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"

namespace game {
namespace {

using RowNumbers = engine::OrderedMap<std::string, unsigned>;

// The numbers of all rows by their names, as the content builder has written them for this build of the game. Empty in
// programs that don't open any published content.
RowNumbers row_numbers;
const bool reset_row_numbers = engine::Loop::OnReload([] { row_numbers.Clear(); });

const RowNumbers& AllRowNumbers() {
    const std::string file = "row_numbers.json";
    if (row_numbers.Empty())
        if (const auto numbers = engine::FromJson<RowNumbers>(engine::Package().Read(file).bytes, file))
            row_numbers = std::move(*numbers);
    return row_numbers;
}

}  // namespace
}  // namespace game

void engine::Codec<game::RowNumber>::Read(game::RowNumber& value, Reader& in) {
    if (!in.IsText()) return Codec<unsigned>::Read(value.value, in);
    const game::RowNumbers& numbers = game::AllRowNumbers();
    const std::string name(in.Text());
    if (const unsigned* number = numbers.Find(name)) {
        value.value = *number;
    } else if (!numbers.Empty()) {
        in.Report("the content has no row \"" + name + "\"");
    }
}
