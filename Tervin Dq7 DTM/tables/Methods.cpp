// What the buttons of the pages do with this transmitter alone.

#include "Tervin Dq7 DTM/tables/Tables.h"

namespace dq7 {

std::span<const tables::Method> Methods() {
    return {};
}

}  // namespace dq7
