#pragma once

#include "core/clock/timer_manager.h"
