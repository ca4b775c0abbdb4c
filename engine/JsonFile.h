#pragma once
#include "engine/Name.h"
#include <boost/json.hpp>
#include <string>
#include <string_view>

// Reads the JSON files that designers write. What is missing or of another kind counts as empty, so that a wrong file
// leaves a hole in what it describes and not in the program. For .cpp files: the JSON library is a heavy header.
namespace JsonFile {
using boost::json::array;
using boost::json::object;
using boost::json::value;

object Read(const std::string& file); // from content; empty, with a line in the log, when it can't be read
bool Exists(const std::string& file);

inline const array& List(const value* of)
{
    static const array none;
    return of && of->is_array() ? of->as_array() : none;
}
inline const object& Object(const value* of)
{
    static const object none;
    return of && of->is_object() ? of->as_object() : none;
}
inline std::string_view Text(const value* of) { return of && of->is_string() ? std::string_view(of->as_string()) : std::string_view{}; }
inline float Number(const value* of, float otherwise = 0) { return of && of->is_number() ? of->to_number<float>() : otherwise; }
inline bool Flag(const value* of, bool otherwise = false) { return of && of->is_bool() ? of->as_bool() : otherwise; }

inline Name Key(boost::json::string_view name) { return std::string_view(name); } // of a member

// The same of an object's member and of a list's element.
inline const array& List(const object& of, std::string_view name) { return List(of.if_contains(name)); }
inline const object& Object(const object& of, std::string_view name) { return Object(of.if_contains(name)); }
inline std::string_view Text(const object& of, std::string_view name) { return Text(of.if_contains(name)); }
inline float Number(const object& of, std::string_view name, float otherwise = 0) { return Number(of.if_contains(name), otherwise); }
inline bool Flag(const object& of, std::string_view name, bool otherwise = false) { return Flag(of.if_contains(name), otherwise); }
inline std::string_view Text(const array& of, std::size_t place) { return Text(of.if_contains(place)); }
inline float Number(const array& of, std::size_t place, float otherwise = 0) { return Number(of.if_contains(place), otherwise); }
}
