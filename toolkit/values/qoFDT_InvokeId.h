#pragma once

#include "platform/platform.h"

// A new id for a request: a GUID as 36 characters without braces.
HRESULT CreateInvokeId(BSTR* invokeId);
