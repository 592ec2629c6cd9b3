/*
 * Registers the DTM class and the library, and gives the toolkit the pages, texts and documents of
 * the device. The two static objects do this in their constructors, while the library loads and
 * before a DTM object is created. Later, a DTM object asks Dictionary() for its parameters, which
 * are put together once from the device description and its side effects.
 */
#include "Tervin Dn7/Tervin_Dn7.h"

#include "Tervin Dn7/tables/Dn7Tables.h"
#include "toolkit/include/DeviceDictionary.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/LibraryPages.h"

// RegisterTables gets Profile and PageClasses as template arguments, that is, as functions and not
// as finished objects.
REGISTER_CLASS(CTervin_Dn7, .progId = "TervinDn7DTM.Tervin_Dn7", .description = "Tervin_Dz7 DTM",
               .categories = kDtmCategories,
               .updateRegistry = &RegisterTables<dn7::Profile, dn7::PageClasses>, .first = true);
IMPLEMENT_LIBRARY("51709910-F440-4334-83B2-038A3AA00751");

// Nothing refers to this object by name; it matters through its constructor and its lifetime.
// Profile() can be called this early because it builds its object on demand.
static const LibraryPages pageClasses(dn7::Profile(), dn7::PageClasses());
static const LibraryResources resources(dn7::Tables().texts, dn7::Tables().documents);

// The device type index is ignored: a Dn7 and a Dv7 get the same dictionary.
const ParamDictionary& CTervin_Dn7::Dictionary(LONG) {
    // Built on the first call and shared by all DTM objects in the process. It is const, so values
    // of a single device can't be kept in it.
    static const ParamDictionary dictionary =
        BuildParameterDictionary(dn7::Description(), SideEffectsOf<dn7::Description>());
    return dictionary;
}
