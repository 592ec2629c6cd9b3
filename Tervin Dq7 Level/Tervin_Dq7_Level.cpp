/*
 * Registers the DTM class and sets up what the library needs once: its pages, its texts and
 * documents, and the parameter dictionary. Pages and resources are handed over by static objects
 * while the library loads, whereas the dictionary waits for the first device that asks.
 */
#include "Tervin Dq7 Level/Tervin_Dq7_Level.h"

#include "Tervin Dq7 Level/tables/LevelTables.h"
#include "toolkit/include/DeviceDictionary.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/LibraryPages.h"

REGISTER_CLASS(CTervin_Dq7_Level, .progId = "TervinDq7LvlDTM.Tervin_Dq7_Level",
               .description = "Tervin_Dq7_Level DTM", .categories = kDtmCategories,
               .updateRegistry = &RegisterTables<level::Profile, level::PageClasses>, .first = true);
IMPLEMENT_LIBRARY("80DBA221-3A69-463B-A96D-563EDA9E6B81");

// These objects exist for the work of their constructors, which run at load time; nothing else in
// this source uses them.
static const LibraryPages pageClasses(level::Profile(), level::PageClasses());
static const LibraryResources resources(level::Tables().texts, level::Tables().documents);

// The device type index is ignored, as the level and the pressure transmitter share one
// dictionary.
const ParamDictionary& CTervin_Dq7_Level::Dictionary(LONG) {
    // Built once, from the description and its side effects, and then shared by all device
    // objects, so it must not hold anything that belongs to a single device.
    static const ParamDictionary dictionary =
        BuildParameterDictionary(level::Description(), SideEffectsOf<level::Description>());
    return dictionary;
}
