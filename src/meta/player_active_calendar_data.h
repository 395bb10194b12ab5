#pragma once
#include "data/records/player_active_calendar_data.h"
