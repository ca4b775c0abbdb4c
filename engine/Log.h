#pragma once
#include <string>
#include <string_view>
#include <vector>

// The program's log. Texts arrive unchanged; begin them with the class in brackets: "[StageManager] ...".
// Main thread only. Lines also go to standard error unless the driver has taken them over.
namespace Log {
enum class Level { Information, Warning, Error };
struct Line {
    Level level;
    std::string text;
};

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
// Log a text once for each run, however often it comes.
void InfoOnce(std::string_view text);
void ErrorOnce(std::string_view text);

const std::vector<Line>& Lines();
int Count(Level level);      // lines of this level since the start, also those cleared
void Clear();                // forgets the lines, keeps the counts
void SetEcho(bool isEchoed); // of warnings and errors, to standard error
}
