#include "engine/Driver.h"
#include "framework/ObjectPoolManager.h"

static const Fill countPools{ pooledCounts, +[] {
    std::vector<PooledCount> counts;
    if (const auto* pools = ObjectPoolManager::ExistingInstance())
        for (const auto& [key, active] : pools->GetActiveCountAll())
            counts.push_back({ key.Text(), static_cast<int>(pools->GetObjects(key).size()), active });
    return counts;
} };
