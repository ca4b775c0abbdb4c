#pragma once
#include "engine/Image.h"

class UIButton;

// An image whose picture follows from a path: an item's, a skill's, a profile's.
class SpriteChanger : public Component {
public:
    void ChangeSprite(Name imgPath); // a path without a picture changes nothing
    template<class Row>
        requires requires(const Row& row) { row.imgPath; }
    void ChangeSprite(const Row* row) // of a table; none changes nothing
    {
        if (row)
            ChangeSprite(row->imgPath);
    }
    void SetEmpty(); // hidden until the next change
    void SetColor(Color32 color);

    Image* GetImage() const { return image.Get(); }
    PictureRef GetSprite() const { return image ? image->picture : nullptr; }
    void SetSpritePath(std::string atlasPath, std::string spriteName); // remembers them and shows nothing
    bool IsEqualSprite(std::string_view atlasPath, std::string_view spriteName) const;

    void OnSetUp() override;
    void OnDestroyed() override;
    FIELDS(Component, image, button, atlasPath, spriteName)

private:
    Ref<Image> image;
    Ref<UIButton> button; // takes the picture and the colour as its own
    std::string atlasPath, spriteName;
    Name imgPath;
};
