#pragma once
#include "data/records/faction_data.h"
