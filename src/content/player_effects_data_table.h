#pragma once

#include "content/tables/player_effects_data_table.h"
