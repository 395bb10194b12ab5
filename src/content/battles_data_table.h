#pragma once

#include "content/tables/battles_data_table.h"
