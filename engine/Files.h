#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The files that the program keeps: preferences, downloaded tables. They lie in the data folder (`--data`), and a name is a
// path inside it ("GameData/ItemInfo.json"). Names that would lead out of it are refused.
namespace Files {
std::optional<std::string> Read(std::string_view name); // the whole file; empty when there is none
// The whole file or nothing of it, even if the program is killed or the power fails meanwhile: until it is finished, the
// former one stays. Makes the folders. False, with a line in the log and the reason in `errno`, when it can't be written.
bool Write(std::string_view name, std::string_view bytes);
// Over a file that is there: on a full disk, which has no room for a second one beside it, that succeeds as long as the file grows no longer.
bool Overwrite(std::string_view name, std::string_view bytes);
// The same out of pieces, for other threads: the file is named as `Path` tells, and nothing is logged.
bool Replace(const std::string& path, std::span<const std::string_view> pieces);
bool Delete(std::string_view name); // false when there was none
// By name, as `Read` takes them: List("GameData", ".json"). Folders inside that one are left out.
std::vector<std::string> List(std::string_view folder, std::string_view ending = {});

std::string Path(std::string_view name); // on the disk; empty for a refused name
std::string UsualFolder();               // where a player's data lies when nobody asks for another place
}
