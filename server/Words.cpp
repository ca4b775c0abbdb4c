#include "server/Words.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Utf8.h"
#include <algorithm>
#include <sstream>

static GameServer::Words Read(const char* file)
{
    std::istringstream lines(Content::ReadText(std::string("server/") + file).value_or(""));
    std::vector<std::string> columns;
    GameServer::Words rows;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream cells(line);
        std::vector<std::string> values;
        for (std::string cell; std::getline(cells, cell, '\t');)
            values.push_back(cell);
        if (columns.empty()) {
            columns = values;
            continue;
        }
        std::map<std::string, std::string>& row = rows.emplace_back();
        for (std::size_t i = 0; i < std::min(columns.size(), values.size()); i++)
            row[columns[i]] = values[i];
    }
    return rows;
}

const GameServer::Words& GameServer::ReadWords(const char* file)
{
    struct Files {
        std::map<std::string_view, Words> known;
    };
    const auto [found, isNew] = State<Files>().known.try_emplace(file);
    if (isNew)
        found->second = Read(file);
    return found->second;
}

bool GameServer::IsReadable(std::string_view text, int mostLetters, Lines lines)
{
    const auto breaksUp = [lines](char letter) { return static_cast<unsigned char>(letter) < ' ' && (letter != '\n' || lines == Lines::One); };
    const bool mayBeEmpty = lines == Lines::Several;
    return Utf8::Length(text) <= mostLetters && std::ranges::none_of(text, breaksUp) && (mayBeEmpty || !Utf8::IsBlank(text));
}

bool GameServer::IsName(std::string_view text, int mostLetters)
{
    const bool isReadable = IsReadable(text, mostLetters);
    while (!text.empty())
        if (Utf8::IsBlank(Utf8::TakeLetter(text)))
            return false;
    return isReadable;
}
