#pragma once

#include "content/tables/player_levels_data_table.h"
