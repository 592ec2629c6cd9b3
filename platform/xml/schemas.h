#pragma once

// The schema collection, as documents see it.

#include "platform/com/unknown.h"
#include "platform/xml/schema.h"

// Only collections of this library have it.
struct ISchemaAccess : IUnknown {
    // Valid as long as the collection; changes when schemas are added.
    virtual const SchemaMap& Schemas() = 0;

protected:
    ~ISchemaAccess() = default;
};
DECLARE_UUID(ISchemaAccess, "0B6C3C3A-52E1-4B38-9A51-2B2B3BBD5C70");
