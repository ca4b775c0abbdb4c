#pragma once
#include "equipment/ArtifactInfo.h"
#include "framework/PopupManager.h"

class ArtifactInfoPanel;

// An artifact out of the bag beside the one that is worn in its part.
class ArtifactEquipPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/ArtifactEquipPopup" };
    static Task<Ref<ArtifactEquipPopup>> CreatePopup(Ref<ServerArtifactInfo> artifact) { return PopupManager::ShowPopup<ArtifactEquipPopup>(artifact); }
    static Task<> OpenSample();

    void SetInfo(const Ref<ServerArtifactInfo>& artifact);
    FIELDS(CommonPopup, currEquipInfoPanel, newEquipInfoPanel)

private:
    Needed<ArtifactInfoPanel> currEquipInfoPanel, newEquipInfoPanel;
};
