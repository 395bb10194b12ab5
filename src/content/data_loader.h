#pragma once

#include "content/loader/data_loader.h"
