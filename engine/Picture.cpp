#include "engine/Picture.h"
#include "engine/Content.h"
#include "engine/Kind.h"
#include "engine/PictureFile.h"

std::shared_ptr<Picture> Picture::Read(Name path)
{
    std::string text = path.Text();
    auto made = std::make_shared<Picture>();
    made->path = path;
    if (text.starts_with("icon/")) {
        if (const std::size_t mark = text.find('#'); mark != std::string::npos) {
            made->isInlaid = FromText(text.substr(mark), made->tint);
            text.resize(mark);
        }
        text = "pictures/" + text;
    }
    std::optional<std::string> data;
    for (const char* ending : { ".svg", ".png", "" })
        if (made->file = text + ending; (data = Content::ReadText(made->file)))
            break;
    if (!data)
        return nullptr;
    const PictureFile file(std::move(*data));
    made->size = file.Size();
    made->nine = file.Borders();
    if (!file.IsSvg())
        made->mostScale = 1;
    made->hasBorders = made->nine.left + made->nine.top + made->nine.right + made->nine.bottom > 0;
    return made->size.x > 0 && made->size.y > 0 ? made : nullptr;
}

bool FromText(std::string_view path, PictureRef& picture)
{
    picture = Assets::Load<Picture>(path);
    return true; // a missing one has its line in the log
}
