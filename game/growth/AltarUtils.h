#pragma once

namespace AltarUtils {
bool IsAutoSummonTribute(); // tributes go on by themselves
}
