#pragma once
#include "data/HeroTables.h"

// The names and icons of the elements.
namespace ElementUtils {
inline const MetaElementInfo* FindElementalInfo(ElementType elementType)
{
    for (const MetaElementInfo* row : MetaInfoManager::metaElementInfos)
        if (row->elementType == elementType)
            return row;
    return nullptr;
}
inline const MetaElementInfo* FindElementalInfo(int id)
{
    for (const MetaElementInfo* row : MetaInfoManager::metaElementInfos)
        if (row->id == id)
            return row;
    return nullptr;
}
}
