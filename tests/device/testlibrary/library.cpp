/*
 * Makes a COM library out of the meter's profile and description. The toolkit's thread, connection
 * and channel templates take MeterProfile as an argument and get a CLSID each, and the
 * registrations below pair those classes with their ProgIDs. The parameter dictionary, the texts
 * and the documents come from the same MeterDescription.
 */
#include "platform/com/marshal.h"
#include "tests/device/testlibrary/MeterDtm.h"
#include "toolkit/include/DeviceDictionary.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/LibraryClasses.h"

using MeterThread = LibraryThread<MeterProfile, &CLSID_MeterThread>;
using MeterConnection = LibraryConnection<MeterProfile, &CLSID_MeterConnection>;
using MeterChannel = LibraryChannel<MeterProfile, &CLSID_MeterChannel>;

const ParamDictionary& MeterDtm::Dictionary(LONG) {
    // Built on the first call and shared by the MeterDtm objects after that. The argument is
    // ignored, as there is a single dictionary for the single device type.
    static const ParamDictionary dictionary =
        BuildParameterDictionary(MeterDescription(), SideEffectsOf<MeterDescription>());
    return dictionary;
}

MARSHAL_INTERFACE(IMeterDtm, &IMeterDtm::CheckDevice, &IMeterDtm::StartOnlineParamAction);

REGISTER_CLASS(MeterDtm, .progId = "MeterDtm.MeterDtm", .description = "Meter DTM",
               .categories = kDtmCategories, .updateRegistry = &RegisterTables<MeterProfile>, .first = true);
REGISTER_CLASS(MeterThread, .progId = "MeterDtm.Thread", .description = "Meter DTM thread");
REGISTER_CLASS(MeterConnection, .progId = "MeterDtm.Connection", .description = "Meter connection");
REGISTER_CLASS(MeterChannel, .progId = "MeterDtm.Channel", .description = "Meter channel");
IMPLEMENT_LIBRARY("3E0F7B52-6C1A-4D7E-8B94-52A1D0C7E806");
static const LibraryResources resources(MeterDescription().Tables().texts,
                                        MeterDescription().Tables().documents);
