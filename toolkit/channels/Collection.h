#pragma once

#include "fdt/channels.h"

// An empty collection. It answers IFdtChannelCollection too, which is what the frame gets.
HRESULT CreateChannelCollection(IFdtChannelCollectionOwner** collection);
