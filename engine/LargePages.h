#pragma once

// The system gives memory page by page, at its first use, and takes its time for each: for a new screen that can be more than all the
// rest. So the heap lies in pages of 2 MB, and grows between the frames.
namespace LargePages {
void Begin();    // before anything is allocated in earnest
void MakeRoom(); // for the next frame
void GiveBack(); // what lies free at the heap's end, as after loading
}
