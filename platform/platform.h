#pragma once

// Everything the platform layer offers, for code that stands on it.

#include "platform/automation/types.h"
#include "platform/system/debug.h"
#include "platform/system/files.h"
#include "platform/system/registry.h"
#include "platform/system/resources.h"
