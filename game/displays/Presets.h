#pragma once
#include "framework/ToastPlace.h"

// Of what the player keeps several sets, one of them in force: what he takes along, random options, perks.
enum class PresetKind : int { Tactics, Options, Perks };

// Presets count from 1.
namespace Presets {
int Current(PresetKind kind);
int Next(PresetKind kind); // that holds something; the present one if no other does
// Not while a boss or a dungeon is fought. The player hears which one is in force now, and that it is empty.
bool Choose(PresetKind kind, int preset, ToastPlace place = ToastPlace::middle);
void ChooseNext(PresetKind kind);
void TellChosen(PresetKind kind, int preset, ToastPlace place = ToastPlace::middle); // for a dungeon's preset, too
}
