#pragma once
#include "framework/LayerManager.h"
#include "framework/SpriteChanger.h"

// The picture with the game's name. It stands from the program's first moment until the game begins: the title screen and the
// loading screen show the same one.
class TitleLayer : public CommonLayer {
public:
    static constexpr const char* FILE_PATH = "templates/layers/TitleLayer";
    static Task<Ref<CommonLayer>> ChangeLayer() { return LayerManager::Instance()->ChangeLayer(FILE_PATH); }
    Name FilePath() const override { return FILE_PATH; }

    // The name differs by language and by the edition that is published.
    static constexpr const char *MAIN_TITLE_IMGAE_02 = "pictures/title/img_Main_title_02", *MAIN_TITLE_IMGAE_03 = "pictures/title/img_Main_title_03",
                                *MAIN_TITLE_IMGAE_04 = "pictures/title/img_Main_title_04", *MAIN_TITLE_IMGAE_05 = "pictures/title/img_Main_title_05";
    static Name GetMainTitleImage(std::string_view packageId, std::string_view languageCode);
    void RefreshMainTitle();

    void OnCreated() override { RefreshMainTitle(); }
    FIELDS(CommonLayer, mainTitleSpriteChanger)

private:
    Needed<SpriteChanger> mainTitleSpriteChanger;
};
