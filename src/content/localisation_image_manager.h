#pragma once

#include "content/localisation/localisation_image_manager.h"
