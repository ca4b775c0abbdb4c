#pragma once
#include "engine/Json.h"

namespace GameServer {

// "data=a%2Bb&os=0" as an object of texts.
Json ReadForm(std::string_view text);

}
