#pragma once
#include "framework/ObjectPoolManager.h"
#include "framework/SingletonBehaviour.h"
#include "player/PlayerUtils.h"
#include <array>

// Keeps one object on the field for each piece that the preset in force wears. It is made once for each piece, and shown again whenever the
// piece comes back.
template<class Self, const auto& rules, class Piece>
class WornPieces : public SingletonBehaviour<Self> {
public:
    void Refresh()
    {
        const int preset = PlayerUtils::GetCurrentPresetId();
        for (std::size_t place = 0; place < worn.size(); place++) {
            const int id = rules.GetEquipDataId(static_cast<int>(place), preset);
            if (id == worn[place].id)
                continue;
            if (const Piece* old = worn[place].piece.Get())
                old->Object().SetActive(false);
            Piece* own = nullptr; // that has come here from a later place
            for (std::size_t later = place + 1; later < worn.size(); later++)
                if (worn[later].id == id)
                    own = std::exchange(worn[later], {}).piece.Get();
            worn[place] = { id, Show(id, static_cast<int>(place), own) };
        }
    }
    // What could not be shown is tried again, but not in each frame.
    void BeginFight()
    {
        for (Worn& one : worn)
            if (!one.piece)
                one = {};
        Refresh();
    }
    void OnFrame() override
    {
        if (PlayerUtils::IsServerInfo())
            Refresh();
    }

private:
    struct Worn { int id = -1; Ref<Piece> piece; };

    static Piece* Show(int id, int place, Piece* own)
    {
        const auto* row = rules.FindMetaInfo(id);
        Piece* piece = own;
        if (!piece && row && row->prefabPath)
            piece = ObjectPoolManager::Instance()->template CreateObject<Piece>(row->dataId, row->prefabPath, nullptr);
        if (piece)
            piece->SetInfo(*row, place);
        return piece;
    }
    std::array<Worn, 6> worn; // a kind with fewer places leaves the rest empty
};
