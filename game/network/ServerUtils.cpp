/*
 * Writes lists as texts joined by commas and reads them back from a member of a row. Each writer
 * is an overload that leaves the work to WriteList, and the readers share one template that turns
 * the pieces from JsonUtils into values.
 */
#include "network/ServerUtils.h"
#include "data/JsonUtils.h"
#include "network/SavedText.h"

using namespace SavedText;

std::string ServerUtils::ComputeStringServerStringList(const std::vector<std::string>& list) { return WriteList(list, ","); }
std::string ServerUtils::ComputeStringServerStringList(const ObservableList<std::string>& list) { return WriteList(list.Items(), ","); }
std::string ServerUtils::ComputeStringServerIntList(const std::vector<int>& list) { return WriteList(list, ","); }
std::string ServerUtils::ComputeStringServerIntList(const std::vector<std::int64_t>& list) { return WriteList(list, ","); }
std::string ServerUtils::ComputeStringServerIntList(const std::vector<BigInteger>& list) { return WriteList(list, ","); }
// Items are written as the words True and False, unlike a single bool, which GetServerBoolValue
// sends as 1 or 0.
std::string ServerUtils::ComputeStringServerBoolList(const std::vector<bool>& list) { return WriteList(list, ","); }

namespace {
// One bad piece gives up the whole list instead of being skipped, so the items of a list that is
// returned keep their positions: "3,null,8" gives no list, not 3 and 8.
template<class T>
ServerUtils::MaybeList<T> ReadList(const Json& row, std::string_view key)
{
    std::vector<T> list;
    for (const std::string& piece : JsonUtils::GetStringList(row, key)) {
        T value{};
        // The word has to be checked before Read, because Read takes any text for a string and
        // would make "null" an item.
        if (piece == "null" || piece == "Null" || !Read(piece, value))
            return std::nullopt;
        list.push_back(value);
    }
    return list;
}
}

ServerUtils::MaybeList<std::string> ServerUtils::GetStringList(const Json& row, std::string_view key) { return ReadList<std::string>(row, key); }
ServerUtils::MaybeList<int> ServerUtils::GetIntList(const Json& row, std::string_view key) { return ReadList<int>(row, key); }
ServerUtils::MaybeList<float> ServerUtils::GetFloatList(const Json& row, std::string_view key) { return ReadList<float>(row, key); }
ServerUtils::MaybeList<double> ServerUtils::GetDoubleList(const Json& row, std::string_view key) { return ReadList<double>(row, key); }
// Pieces must be the words true or false in any letter case; a "1" gives no list.
ServerUtils::MaybeList<bool> ServerUtils::GetBoolList(const Json& row, std::string_view key) { return ReadList<bool>(row, key); }

std::optional<ObservableList<std::string>> ServerUtils::GetReactiveStringList(const Json& row, std::string_view key)
{
    const auto read = GetStringList(row, key);
    // Passes on the difference between no list and an empty one, which an ObservableList alone
    // couldn't show.
    if (!read)
        return std::nullopt;
    ObservableList<std::string> list;
    for (const std::string& item : *read)
        list.Add(item);
    return list;
}
