#include "engine/JsonFile.h"
#include "engine/Content.h"
#include "engine/Log.h"

bool JsonFile::Exists(const std::string& file) { return Content::ReadText(file).has_value(); }

JsonFile::object JsonFile::Read(const std::string& file)
{
    const auto text = Content::ReadText(file);
    boost::system::error_code error;
    value read = text ? boost::json::parse(*text, error) : value{};
    if (read.is_object())
        return std::move(read.as_object());
    Log::Error("[JsonFile] " + file + (!text ? " is missing" : error ? " can't be read: " + error.message() : " holds no object"));
    return {};
}
