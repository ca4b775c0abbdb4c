#include "framework/LabelParser.h"
#include "framework/LocalUtils.h"
#include "framework/VResources.h"

COMPONENT(LabelParser)
COMPONENT(StringFormatter)
COMPONENT(LocalizeImageParser)

void LabelParser::OnSetUp()
{
    if (!label)
        label = Get<Label>();
    if (localId.empty() && label)
        shown = localId = label->Text();
}

void LabelParser::SetText(std::string id)
{
    if (!label)
        return;
    std::string known = id;
    std::erase(known, ' ');
    const std::string text = LocalUtils::GetLocalText(known);
    label->SetText(shown = text == known ? id : text); // a finished text keeps its blanks
}

void LabelParser::Refresh()
{
    if (!localId.empty() && label && (shown.empty() || shown == label->Text()))
        SetText(localId);
}

std::string LabelParser::GetText() const { return LocalUtils::GetLocalText(localId); }

void StringFormatter::KeepFormat()
{
    if (originFormat.empty() && text)
        originFormat = text->Text();
}

void StringFormatter::RefreshOriginFormat()
{
    if (const auto* parser = Get<LabelParser>())
        originFormat = parser->GetText();
}

void LocalizeImageParser::OnCreated()
{
    if (image && koSpritePath)
        if (auto picture = VResources::Load<Picture>(koSpritePath))
            image->picture = picture;
}
