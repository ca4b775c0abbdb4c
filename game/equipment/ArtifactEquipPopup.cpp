#include "equipment/ArtifactEquipPopup.h"
#include "engine/Context.h"
#include "equipment/ArtifactInfoPanel.h"
#include "equipment/ArtifactUtils.h"

POPUP(ArtifactEquipPopup)

Task<> ArtifactEquipPopup::OpenSample()
{
    struct Sample {
        ServerArtifactInfo found;
    };
    ServerArtifactInfo& found = State<Sample>().found;
    found.artifactId = found.part = 3;
    found.rarity = 29;
    found.sub_stat_id_0 = 31, found.sub_stat_id_1 = 32, found.sub_stat_id_2 = 33;
    co_await CreatePopup(found);
}

void ArtifactEquipPopup::SetInfo(const Ref<ServerArtifactInfo>& artifact)
{
    if (!artifact)
        return;
    ServerArtifactInfo* worn = ArtifactUtils::GetEquipped(artifact->part);
    currEquipInfoPanel->Object().SetActive(worn);
    if (worn)
        currEquipInfoPanel->SetInfo(*worn);
    newEquipInfoPanel->SetInfo(*artifact);
}
