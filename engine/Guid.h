#pragma once
#include <string>

// A new id that nobody else will ever make.
std::string NewGuid();            // "1b9d6bcdbbfd4b2d9b5dab8dfbbd4bed"
std::string NewGuidWithHyphens(); // "1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed"
