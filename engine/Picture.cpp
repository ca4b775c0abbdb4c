#include "engine/Picture.h"
#include "engine/Content.h"
#include "engine/FontFace.h"
#include "engine/Kind.h"
#include "engine/Log.h"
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
    made->content = std::hash<std::string>()(*data);
    const PictureFile file(std::move(*data));
    if (!file.IsWhole()) {
        Log::ErrorOnce("[Picture] The file is empty or cut: " + made->file);
        return nullptr;
    }
    made->size = file.Size();
    made->nine = file.Borders();
    made->mostScale = file.MostScale();
    made->hasBorders = made->nine.left + made->nine.top + made->nine.right + made->nine.bottom > 0;
    return made;
}

const Picture& Picture::Shape() const
{
    if (!shape) {
        shape = std::make_shared<Picture>(*this);
        shape->rasters.clear();
        shape->isShape = true;
        shape->content = ~content; // other texels, so another picture to whoever keeps what is drawn
    }
    return *shape;
}

std::shared_ptr<Picture> Picture::StandIn(Name path)
{
    constexpr float side = 160, margin = 8;
    const std::string name = path.Text().substr(path.Text().rfind('/') + 1);
    std::string letters;
    if (FontFace* face = FontFace::Find("NotoSans-Bold.ttf")) {
        std::vector<FontFace::Letter> shaped;
        face->Shape(name, "", shaped);
        const float width = shaped.empty() ? 1 : shaped.back().x + shaped.back().advance, size = std::min(32.0f, (side - 2 * margin) / width);
        letters = face->SvgPath(shaped, { (side - width * size) / 2, side / 2 + size * 0.35f }, size);
    }
    const std::string file = "stand-ins/" + path.Text() + ".svg";
    Content::Replace(file,
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="160" height="160">)"
        R"(<path d="M2 2H158V158H2Z" fill="#E05CC0" fill-opacity="0.4" stroke="#16202A" stroke-width="4"/><path d=")"
            + letters + R"(" fill="#16202A"/></svg>)");
    auto made = Read(file);
    made->path = path;
    return made;
}

bool FromText(std::string_view path, PictureRef& picture)
{
    picture = Assets::Load<Picture>(path);
    return true; // a missing one has its line in the log
}
