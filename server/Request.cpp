/*
 * Keeps the table from path names to the functions that answer them, and reads a request's fields
 * strictly. Static Paths objects elsewhere fill the table, and the server looks up each call in
 * it. The number readers all go through Request::Text, so a missing field, a wrong kind and
 * unreadable digits end in the same Refusal.
 */
#include "server/Request.h"
#include "engine/Format.h"
#include "server/Limits.h"
#include <algorithm>
#include <cmath>
#include <map>

using namespace GameServer;

static std::map<std::string_view, Path>& AllPaths()
{
    // Built at first use, as a static Paths object of another file may be constructed before this
    // file's own statics.
    static std::map<std::string_view, Path> paths;
    return paths;
}

Paths::Paths(std::initializer_list<Path> paths)
{
    // The key only views the name, whose characters must outlive the table, as a literal's do. A
    // name given again gets the later row.
    for (const Path& path : paths)
        AllPaths().insert_or_assign(path.name, path);
}

const Path* Paths::Find(std::string_view name)
{
    const auto found = AllPaths().find(name);
    return found == AllPaths().end() ? nullptr : &found->second;
}

std::vector<std::string_view> Paths::Names()
{
    std::vector<std::string_view> names;
    for (const auto& [name, path] : AllPaths())
        names.push_back(name);
    return names;
}

static Refusal Odd(std::string_view field) { return Refusal("the field " + std::string(field) + " is missing or odd"); }

std::string Request::Text(std::string_view field) const
{
    if (!fields[field].IsText() && !fields[field].IsNumber())
        throw Odd(field);
    return fields[field].Plain();
}
template<class Number>
static Number Read(const Request& request, std::string_view field)
{
    Number number{};
    if (!ReadNumber(request.Text(field), number))
        throw Odd(field);
    return number;
}
int Request::Integer(std::string_view field) const { return Read<int>(*this, field); }
std::int64_t Request::Id(std::string_view field) const { return Read<std::int64_t>(*this, field); }
double Request::Number(std::string_view field) const
{
    const double number = Read<double>(*this, field);
    // A NaN fails this comparison too, so it is refused like a number that is too large.
    return std::abs(number) < Limits::number ? number : throw Odd(field);
}
std::vector<std::int64_t> Request::Ids(std::string_view field) const
{
    std::vector<std::int64_t> ids;
    const std::string text = Text(field);
    for (std::string_view left = text; !left.empty();) {
        // From "3,5,5" the piece "3" takes its comma along and leaves "5,5"; the min below stops
        // at the end, where no comma follows.
        const std::string_view piece = left.substr(0, left.find(','));
        if (ids.size() == Limits::rows || !ReadNumber(piece, ids.emplace_back()))
            throw Odd(field);
        left.remove_prefix(std::min(left.size(), piece.size() + 1));
    }
    return ids;
}
