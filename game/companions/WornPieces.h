#pragma once
#include "framework/ObjectPoolManager.h"
#include "framework/SingletonBehaviour.h"
#include "player/PlayerUtils.h"
#include <algorithm>
#include <array>

// Keeps one object on the field for each piece that the preset in force wears. It is made once for each piece, and shown again whenever the
// piece comes back.
template<class Self, const auto& rules, class Piece>
class WornPieces : public SingletonBehaviour<Self> {
public:
    void Refresh()
    {
        std::array<int, 6> next;
        for (std::size_t place = 0; place < next.size(); place++)
            next[place] = rules.GetEquipDataId(static_cast<int>(place), PlayerUtils::GetCurrentPresetId());
        if (std::ranges::equal(next, worn, {}, {}, &Worn::id))
            return; // as in nearly every frame
        const std::array<Worn, 6> before = worn;
        for (const Worn& old : before)
            if (old.piece && std::ranges::find(next, old.id) == next.end())
                old.piece->Object().SetActive(false);
        for (std::size_t place = 0; place < next.size(); place++)
            if (next[place] != before[place].id) {
                const auto own = std::ranges::find(before, next[place], &Worn::id); // it goes on at another place
                worn[place] = { next[place], Show(next[place], static_cast<int>(place), own == before.end() ? nullptr : own->piece.Get()) };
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
    struct Worn {
        int id = -1;
        Ref<Piece> piece;
    };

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
