#pragma once

#include "content/localisation/localisation_manager.h"
