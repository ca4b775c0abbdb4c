#include "engine/DeveloperCommand.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsRules.h"

// Into the preset in force, so that the fight shows it at once.
static const DeveloperCommand equip{ "equip",
    "PIECE [PLACE]: wears a skill, a passive, a pet or a stele, which the player gets if he lacks it; "
    "places count from 1",
    [](const Arguments& arguments) {
        const Name piece = arguments.Text(0);
        const int preset = PlayerUtils::GetCurrentPresetId(), place = static_cast<int>(arguments.Number(1, 1)) - 1;
        if (!ItemUtils::FindTacticsInfo(piece))
            throw std::runtime_error("there is no piece " + piece.Text());
        const auto own = [piece](const CollectedPieces& pieces) {
            const MetaTacticsInfo* row = pieces.FindMetaInfo(piece);
            if (row && !pieces.IsOwn(row->id))
                ItemUtils::AddItemWithEvent(piece, 1);
            return row;
        };
        TacticsKinds::ForEach([&](TacticsType, auto kind) { kind()->Equip(own(*kind()), place, preset, TacticsRules::MythRule::Ignored); });
        SteleUtils.Equip(own(SteleUtils), place, preset);
    } };
