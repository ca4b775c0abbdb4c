#include "framework/LitIcon.h"

COMPONENT(LitIcon)

void LitIcon::OnEnabled()
{
    if (!of->picture)
        return;
    const std::string path = of->picture->Path().Text();
    Get<Image>()->SetPicture(tint.empty() || !path.starts_with("icon/") ? path : path.substr(0, path.find('#')) + tint);
}
