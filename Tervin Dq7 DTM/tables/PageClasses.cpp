/*
 * Supplies the list of page classes, which is an empty span.
 */
#include "Tervin Dq7 DTM/tables/Dq7Tables.h"

namespace dq7 {

std::span<const pages::PageEntry> PageClasses() {
    return {};
}

}  // namespace dq7
