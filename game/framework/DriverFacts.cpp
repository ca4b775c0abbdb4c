#include "engine/DeveloperCommand.h"
#include "engine/Driver.h"
#include "framework/ObjectPoolManager.h"

static const Fill countPools{ pooledCounts,
    +[] {
        std::vector<PooledCount> counts;
        if (const auto* pools = ObjectPoolManager::ExistingInstance())
            for (const auto& [key, active] : pools->GetActiveCountAll())
                counts.push_back({ key.Text(), static_cast<int>(pools->GetObjects(key).size()), active });
        return counts;
    } };

static const DeveloperCommand pools{ "pools", "logs how many objects each pool has", [](const Arguments&) { ObjectPoolManager::Instance()->LogPoolStatus(); } };
