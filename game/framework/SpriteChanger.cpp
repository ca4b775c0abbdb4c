#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "framework/VResources.h"

COMPONENT(SpriteChanger)

void SpriteChanger::OnSetUp()
{
    if (!image)
        image = Get<Image>();
    if (!button)
        button = Get<UIButton>();
}

void SpriteChanger::ChangeSprite(Name path)
{
    if (!image)
        return;
    image->SetOn(true);
    if (path.IsEmpty() || path == imgPath)
        return;
    const PictureRef sprite = VResources::Load<Picture>(path);
    if (!sprite)
        return;
    image->picture = sprite;
    if (button)
        button->SetBaseSprite(sprite);
    if (const Name previous = std::exchange(imgPath, path))
        VResources::ReleaseAsset(previous);
}

void SpriteChanger::SetEmpty()
{
    if (image)
        image->SetOn(false);
}

void SpriteChanger::SetColor(Color32 color)
{
    if (button)
        button->SetColor(color);
    else if (image)
        image->color = color;
}

void SpriteChanger::SetSpritePath(std::string atlas, std::string sprite) { atlasPath = std::move(atlas), spriteName = std::move(sprite); }
bool SpriteChanger::IsEqualSprite(std::string_view atlas, std::string_view sprite) const { return atlasPath == atlas && spriteName == sprite; }

void SpriteChanger::OnDestroyed()
{
    image = nullptr;
    if (imgPath)
        VResources::ReleaseAsset(imgPath);
}
