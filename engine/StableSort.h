// The compiler reads this before each file. The installed library's std::stable_sort uses a function that the library itself calls
// deprecated; only there the warning is silenced, so that it still tells of everything else.
#pragma once
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
#include <algorithm>
#pragma GCC diagnostic pop
