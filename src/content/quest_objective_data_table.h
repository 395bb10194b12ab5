#pragma once

#include "content/tables/quest_objective_data_table.h"
