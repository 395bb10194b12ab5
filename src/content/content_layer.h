#pragma once

#include "content/catalogue/content_layer.h"
