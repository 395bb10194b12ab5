#pragma once

#include "content/catalogue/achievements.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
