#pragma once

// The player's guild.
namespace GuildUtils {
double ComputeGuildBuffEnhanceAmount(); // points that are still free for buffs
}
