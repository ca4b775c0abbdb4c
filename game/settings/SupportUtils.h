#pragma once

// The ways from a player to the people behind the game.
namespace SupportUtils {
bool HasCommunity(); // not every edition has one; players of the others write
void OpenCommunity();
void WriteMail(); // says who he is and what he plays on
}
