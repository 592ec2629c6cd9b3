#pragma once

// Everything the platform layer offers, for code that stands on it.

#include "platform/automation/types.h"
