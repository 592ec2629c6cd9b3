#include "Tervin Dq7 DTM/pages/PointTable.h"

int PointTable::HeightOf(LONG points) const {
    return dq7::kFirstLine + dq7::kLineHeight * static_cast<int>(points) + dq7::kBelowLines;
}
