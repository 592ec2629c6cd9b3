// The process values that every instance offers: the primary variable and its unit.

#include "family/Tables.h"

namespace family {
namespace {

// clang-format off
constexpr char16_t kUnit[] =
    uR"(<?xml version="1.0" ?> <FDT xmlns="x-schema:FDTHARTChannelParameterSchema.xml" )"
    uR"(xmlns:fdt="x-schema:FDTDataTypesSchema.xml">   <FDTChannelType>     <fdt:VersionInformation )"
    uR"(name="ProcessChannel" vendor="KEMRA" version="1.0" date="2013-02-19" />   </FDTChannelType>   )"
    uR"(<FDTChannel fdt:tag="ChannelTag_PV_Unit" fdt:id="PV_Unit" protectedByChannelAssignment="0"           )"
    uR"(    fdt:dataType="byte" byteLength="1" fdt:signalType="output">     <ReadCommand )"
    uR"(commandNumber="1">       <Reply>          <fdt:ChannelReference idref="PV_UNIT"/>         )"
    uR"(<fdt:ChannelReference idref="PV"/>       </Reply>     </ReadCommand>     <fdt:Ranges>       )"
    uR"(<fdt:Range>         <fdt:LowerRange>            <fdt:NumberData number="0"/>          )"
    uR"(</fdt:LowerRange>          <fdt:UpperRange>            <fdt:NumberData number="255"/>          )"
    uR"(</fdt:UpperRange>        </fdt:Range>     </fdt:Ranges>   </FDTChannel> </FDT> )";

// Both channels are read with command 1, whose reply lists PV_UNIT before PV, so this ReadCommand
// block has to stay equal to the one in kUnit. The limits refer to two other channels by id, where
// kUnit has the fixed numbers 0 and 255. Adjacent literals join into one string without a
// separator, so the blank at the end of a piece is what keeps two attributes apart.
constexpr char16_t kPrimaryVariable[] =
    uR"(<?xml version="1.0" ?> <FDT xmlns="x-schema:FDTHARTChannelParameterSchema.xml" )"
    uR"(xmlns:fdt="x-schema:FDTDataTypesSchema.xml">   <FDTChannelType>     <fdt:VersionInformation )"
    uR"(name="ProcessChannel" vendor="KEMRA" version="1.0" date="2013-02-19" />   </FDTChannelType>   )"
    uR"(<FDTChannel fdt:tag="ChannelTag_PV" fdt:id="PV" protectedByChannelAssignment="0"               )"
    uR"(fdt:dataType="float" byteLength="4" fdt:signalType="output">     <ReadCommand )"
    uR"(commandNumber="1">       <Reply>          <fdt:ChannelReference idref="PV_UNIT"/>         )"
    uR"(<fdt:ChannelReference idref="PV"/>       </Reply>     </ReadCommand>     <fdt:Ranges>       )"
    uR"(<fdt:Range>         <fdt:LowerRange>            <fdt:ChannelReference )"
    uR"(idref="PV_LOWER_RANGE_VALUE"/>          </fdt:LowerRange>          <fdt:UpperRange>            )"
    uR"(<fdt:ChannelReference idref="PV_UPPER_RANGE_VALUE"/>          </fdt:UpperRange>        )"
    uR"(</fdt:Range>     </fdt:Ranges>   </FDTChannel> </FDT> )";

// A fragment, not a document: it uses the fdt prefix without declaring it, so a namespace-aware
// parser needs the binding from its surroundings.
constexpr char16_t kInformation[] =
    uR"(<fdt:ChannelInformation>   <fdt:BusCategories>     <fdt:BusCategory )"
    uR"(busCategory="036D1498-387B-11D4-86E1-00E0987270B9" busCategoryName="HART"/>   )"
    uR"(</fdt:BusCategories>   <fdt:ChannelModes>     <fdt:ChannelMode channelMode="processValue"/>   )"
    uR"(</fdt:ChannelModes> </fdt:ChannelInformation>)";

// Each row pairs a channel id with its description and the shared bus information. The row id,
// such as ChannelId_PV, differs from the fdt:id PV inside the XML, which is what the
// ChannelReference elements name.
constexpr ChannelDefinition kChannels[] = {
    {u"ChannelId_PV_Unit", kUnit, kInformation},
    {u"ChannelId_PV", kPrimaryVariable, kInformation},
};
// clang-format on

}  // namespace

// The span views a static array, so it stays valid for the whole run and the caller frees nothing.
std::span<const ChannelDefinition> Channels() {
    // The length comes from the array type, so a new row needs no change here.
    return kChannels;
}

}  // namespace family
