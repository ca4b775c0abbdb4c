#pragma once

// The event in which pieces of a picture are collected.
namespace EventCollectionUtils {
void AddExp(double exp); // the caller saves
}
