#pragma once
#include "engine/BigInteger.h"
#include "engine/DateTime.h"
#include "engine/Json.h"
#include "engine/Reactive.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How the values of the player's records travel: a bool as 1 or 0, a moment as "2024-03-05 07:08:09", a list as one text,
// "3,-5,8". Nothing is escaped, so a text with a comma or a blank comes back in pieces.
namespace ServerUtils {
inline int GetServerBoolValue(bool value) { return value; }
inline std::string GetServerDateTimeValue(DateTime value) { return value.Text(); }

std::string ComputeStringServerStringList(const std::vector<std::string>& list);
std::string ComputeStringServerStringList(const ObservableList<std::string>& list);
std::string ComputeStringServerIntList(const std::vector<int>& list);
std::string ComputeStringServerIntList(const std::vector<std::int64_t>& list);
std::string ComputeStringServerIntList(const std::vector<BigInteger>& list);
std::string ComputeStringServerBoolList(const std::vector<bool>& list); // "True,False"

// A list from a member of a row. A row without the member has an empty list. There is none at all when a piece is "null" or
// can't be read.
template<class T> using MaybeList = std::optional<std::vector<T>>;
MaybeList<std::string> GetStringList(const Json& row, std::string_view key);
std::optional<ObservableList<std::string>> GetReactiveStringList(const Json& row, std::string_view key);
MaybeList<int> GetIntList(const Json& row, std::string_view key);
MaybeList<float> GetFloatList(const Json& row, std::string_view key);
MaybeList<double> GetDoubleList(const Json& row, std::string_view key);
MaybeList<bool> GetBoolList(const Json& row, std::string_view key);
}
