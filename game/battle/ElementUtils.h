#pragma once
#include "data/HeroTables.h"
#include "engine/FirstOf.h"

// The names and icons of the elements.
namespace ElementUtils {
inline const MetaElementInfo* FindElementalInfo(ElementType elementType)
{
    return FirstOf(MetaInfoManager::metaElementInfos, elementType, &MetaElementInfo::elementType);
}
inline const MetaElementInfo* FindElementalInfo(int id) { return FirstOf(MetaInfoManager::metaElementInfos, id, &MetaElementInfo::id); }
}
