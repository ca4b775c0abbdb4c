#pragma once
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"

// Shows the text of an id on the label beside it, anew when the language changes. Without an id of its own it takes what the
// template has written on the label: label.text="ui_close". A text that code has set meanwhile stays.
class LabelParser : public Component {
public:
    void SetText(std::string localId); // blanks in the id don't count
    void Refresh();
    std::string GetText() const;

    void OnSetUp() override;
    void OnCreated() override { Refresh(); }
    FIELDS(Component, localId, label)

private:
    std::string localId;
    std::string shown; // as it wrote it last
    Ref<Label> label;
};

// Fills the placeholders of a label's text: "{0} left".
class StringFormatter : public Component {
public:
    template<class... A>
    void SetText(const A&... arguments)
    {
        KeepFormat();
        if (text)
            text->SetText(Format(originFormat, arguments...));
    }
    void ChangeFormat(std::string newFormat) { originFormat = std::move(newFormat); } // shown at the next SetText
    void ChangeColor(Color color)
    {
        if (text)
            text->color = color;
    }
    void RefreshOriginFormat();

    void OnSetUp() override
    {
        if (!text)
            text = Get<Label>();
    }
    FIELDS(Component, text, originFormat)

private:
    void KeepFormat(); // the first time it is what the label shows
    Ref<Label> text;
    std::string originFormat;
};

// Another picture in place of the one in the template.
class LocalizeImageParser : public Component {
public:
    void OnSetUp() override
    {
        if (!image)
            image = Get<Image>();
    }
    void OnCreated() override;
    FIELDS(Component, image, koSpritePath)

private:
    Ref<Image> image;
    Name koSpritePath;
};
