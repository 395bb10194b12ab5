#pragma once
#include "data/records/player_achievement_data.h"
