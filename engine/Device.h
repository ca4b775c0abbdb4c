#pragma once
#include "engine/Fields.h"
#include <string>
#include <string_view>

// Languages by the numbers that preferences hold. The game speaks all of these but French; a device may have others too.
NAMED_ENUM(SystemLanguage, Chinese = 6, English = 10, French = 14, Indonesian = 20, Japanese = 22, Korean = 23, Thai = 36, Vietnamese = 39,
    ChineseSimplified = 40, ChineseTraditional = 41, Unknown = 42)

enum class Reachability { None, Carrier, LocalNetwork }; // of the internet, as far as the device knows

struct NumberFormat {
    std::string point = ".", thousands = ",";
};

// What the game asks of the device that it runs on. Scripts can change some answers: `do network none`.
namespace Device {
const std::string& Id();        // made at the first start and kept; --device is another one
std::string Version();          // of the program: "1.0.0"
std::string PackageId();        // under which it was published (QUORVANE_PACKAGE)
SystemLanguage Language();      // of --lang, or else of the system
NumberFormat Numbers();         // for the few texts that follow the device; all others have a point
Reachability GetReachability(); // may be asked every frame
// Shows a web page or begins a mail in the player's own program. Without a window it only says so in the log. False for any
// other kind of address.
bool OpenAddress(const std::string& address);

SystemLanguage LanguageOf(std::string_view locale); // "ko", "zht", "pt_BR.UTF-8"
}
