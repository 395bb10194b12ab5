#pragma once

#include "content/localisation/text_localiser.h"
