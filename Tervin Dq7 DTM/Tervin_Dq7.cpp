/*
 * Registers the main class of the DTM with its categories and tables, and builds the parameter
 * dictionary that its objects work with. The profile and the tables come from functions that make
 * them on demand.
 */
#include "Tervin Dq7 DTM/Tervin_Dq7.h"

#include "Tervin Dq7 DTM/tables/Dq7Tables.h"
#include "toolkit/include/DeviceDictionary.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/LibraryPages.h"

REGISTER_CLASS(CTervin_Dq7, .progId = "TervinDq7DTM.Tervin_Dq7", .description = "Tervin_Dq7 DTM",
               .categories = kDtmCategories,
               .updateRegistry = &RegisterTables<dq7::Profile, dq7::PageClasses>, .first = true);
IMPLEMENT_LIBRARY("1690E2C3-C99E-408A-80B1-13FA7BACF45F");

// Both globals are constructed while the library loads. They may call into other source files at
// that time because Profile() and Tables() keep their objects in local statics.
static const LibraryPages pageClasses(dq7::Profile(), dq7::PageClasses());
static const LibraryResources resources(dq7::Tables().texts, dq7::Tables().documents);

const ParamDictionary& CTervin_Dq7::Dictionary(LONG) {
    // Built at the first call and shared by all objects of the class. The device type index is
    // ignored, as this DTM has one device type.
    static const ParamDictionary dictionary =
        BuildParameterDictionary(dq7::Description(), SideEffectsOf<dq7::Description>());
    return dictionary;
}
