// A DTM library as small as one can be.

#include "tests/dtm/testlibrary/TestDtm.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/LibraryClasses.h"

using TestThread = LibraryThread<TestProfile, &CLSID_TestThread>;
using TestConnection = LibraryConnection<TestProfile, &CLSID_TestConnection>;
using TestChannel = LibraryChannel<TestProfile, &CLSID_TestChannel>;

// The DTM alone gets categories and a hook for registry changes; the three classes after it are
// registered with just a name and a description.
REGISTER_CLASS(TestDtm, .progId = "TestDtm.TestDtm", .description = "Test DTM", .categories = kDtmCategories,
               .updateRegistry = &AnnounceDtmChange, .first = true);
REGISTER_CLASS(TestThread, .progId = "TestDtm.Thread", .description = "Test DTM thread");
REGISTER_CLASS(TestConnection, .progId = "TestDtm.Connection", .description = "Test connection");
REGISTER_CLASS(TestChannel, .progId = "TestDtm.Channel", .description = "Test channel");
IMPLEMENT_LIBRARY("7A1C0B8E-53D4-4C77-9A60-1B7D5E2F9C06");
// This constructor runs while the library is being loaded. It can rely on both spans because they
// are constinit and so have their values before any constructor runs.
static const LibraryResources resources(kTestTexts, kTestDocuments);
