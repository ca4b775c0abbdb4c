#pragma once
#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class Json;

// What designers edit: templates, pictures, figures, sounds, tables, texts. Files are named by their path inside the
// folder `content`, which is found wherever the program was started. What the build makes out of them (sounds from their
// scores) lies in `made` and is found by the same paths.
namespace Content {
std::string Path(std::string_view file);                    // on the disk, there or not
std::unique_ptr<std::istream> Open(std::string_view file);  // null when there is none
std::optional<std::string> ReadText(std::string_view file); // the whole file; empty when there is none
Json ReadJson(std::string_view file);                       // missing, with a line in the log, when it holds no object
void Replace(std::string_view file, std::string text);      // during this run: a text in place of the file's own
}
