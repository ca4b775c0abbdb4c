#pragma once
#include "engine/Fields.h"

// Enumerations that several tables and features share. The others stand beside the row that uses them.

NAMED_ENUM(ElementType, None, Physical, Magical, Fire, Water, Wind, Thunder, Earth)

// Rarity columns hold the number.
NAMED_ENUM(RarityType, Common, Uncommon, Rare, Elite, Hero, Epic, Legend, Myth)

// How a value grows with its level, and whether it is a share: the PER kinds are written as percentages.
NAMED_ENUM(AbilityValueType, FIX, PER, FIX_PERADD, PER_PERADD, FIX_Q, PER_Q, FIX_Q2, PER_Q2)

NAMED_ENUM(EquipType, Weapon, Armor, Accessory, Wallet, Bell, Sword, None)

// What can be collected, awakened and placed in a preset.
NAMED_ENUM(TacticsType, Skill, PassiveSkill, Pet, Costume, Stele)

NAMED_ENUM(PriceType, CASH, ITEM, FREE, AD, PACKAGE, EVENT, EVENT_ATTENDANCE)

// After how long a mission starts anew.
NAMED_ENUM(MissionCategory, Repeat, Daily, Weekly, Monthly, Season)
