#pragma once

// The whole contract between frame and DTM.

#include "fdt/channels.h"
#include "fdt/communication.h"
#include "fdt/dtm.h"
#include "fdt/dtm_data.h"
#include "fdt/frame.h"
