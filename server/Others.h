#pragma once

// Players who don't exist.
namespace GameServer::Others {
// What somebody who has come to this stage does to a boss in a minute.
double DamageAt(int stage);
}
