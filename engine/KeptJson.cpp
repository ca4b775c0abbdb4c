#include "engine/KeptJson.h"
#include "engine/Files.h"
#include "engine/Log.h"

Json ReadKeptJson(std::string_view file)
{
    const auto text = Files::Read(file);
    std::string error;
    auto kept = text ? Json::TryParse(*text, &error) : std::nullopt;
    if (text && !kept) {
        Log::ErrorOnce("[Files] " + std::string(file) + " can't be read and is put aside: " + error);
        if (Files::Write(std::string(file) + ".broken", *text))
            Files::Delete(file);
    }
    return kept ? std::move(*kept) : Json();
}
