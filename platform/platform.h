#pragma once

// Everything the platform layer offers, for code that stands on it.

#include "platform/automation/bstr.h"
#include "platform/automation/errors.h"
#include "platform/automation/locale.h"
#include "platform/automation/owners.h"
#include "platform/automation/safearray.h"
#include "platform/automation/types.h"
#include "platform/automation/variant.h"
#include "platform/com/unknown.h"
#include "platform/system/debug.h"
#include "platform/system/files.h"
#include "platform/system/format.h"
#include "platform/system/registry.h"
#include "platform/system/resources.h"
#include "platform/system/text.h"
#include "platform/xml/dom.h"
