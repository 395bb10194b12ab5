#include "content/tables/drop_collection_config_data_table.h"

namespace game {

SYSTEM(DropCollectionConfigDataTable)

}  // namespace game
