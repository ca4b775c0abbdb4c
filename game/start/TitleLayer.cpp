#include "start/TitleLayer.h"
#include "engine/Device.h"
#include "engine/Template.h"
#include "framework/LocalUtils.h"

COMPONENT(TitleLayer)
static const NeededTemplates screen{ [] { return std::vector{ NeededTemplate::With<TitleLayer>(TitleLayer::FILE_PATH) }; } };

Name TitleLayer::GetMainTitleImage(std::string_view packageId, std::string_view languageCode)
{
    const bool isKorean = languageCode == "ko";
    if (packageId == "com.ferrowisp.bramlow" || packageId == "com.ferrowisp.rudovazudi")
        return isKorean ? MAIN_TITLE_IMGAE_02 : MAIN_TITLE_IMGAE_03;
    return isKorean ? MAIN_TITLE_IMGAE_04 : MAIN_TITLE_IMGAE_05;
}

void TitleLayer::RefreshMainTitle()
{
    mainTitleSpriteChanger->ChangeSprite(GetMainTitleImage(Device::PackageId(), LocalUtils::GetSelectedLanguageTypeString()));
}
