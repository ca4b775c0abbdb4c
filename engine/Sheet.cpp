#include "engine/Sheet.h"
#include <algorithm>

static constexpr int leastSide = 16; // what is narrower isn't cut off

Sheet* Sheet::Add(int added, int wide, int high)
{
    if (freeWidth < wide || freeHeight < high)
        return nullptr;
    if (halves) { // the fuller one first, so that large areas stay free
        const auto room = [](const Sheet& half) { return half.freeWidth * half.freeHeight; };
        const int fuller = room(halves[1]) < room(halves[0]);
        Sheet* const found = halves[fuller].Add(added, wide, high);
        return found ? found : halves[!fuller].Add(added, wide, high);
    }
    const int right = width - wide, below = height - high;
    if (std::max(right, below) < leastSide) {
        picture = added;
        Measure();
        return this;
    }
    halves.reset(right > below ? new Sheet[2]{ { x, y, wide, height, this }, { x + wide, y, right, height, this } }
                               : new Sheet[2]{ { x, y, width, high, this }, { x, y + high, width, below, this } });
    return halves[0].Add(added, wide, high);
}

// After a change, what it is a part of, too.
void Sheet::Measure()
{
    for (Sheet* area = this; area; area = area->whole) {
        if (area->halves && area->halves[0].IsEmpty() && area->halves[1].IsEmpty())
            area->halves.reset();
        const Sheet* const halves = area->halves.get();
        area->freeWidth = halves ? std::max(halves[0].freeWidth, halves[1].freeWidth) : area->IsEmpty() ? area->width : 0;
        area->freeHeight = halves ? std::max(halves[0].freeHeight, halves[1].freeHeight) : area->IsEmpty() ? area->height : 0;
    }
}

std::vector<int> Sheet::Empty()
{
    std::vector<int> gone;
    List(gone);
    picture = -1;
    halves.reset();
    Measure();
    return gone;
}

void Sheet::List(std::vector<int>& pictures) const
{
    if (picture >= 0)
        pictures.push_back(picture);
    for (int i = 0; halves && i < 2; i++)
        halves[i].List(pictures);
}

Sheet::Choice Sheet::Cheapest(int wide, int high, const std::function<Loss(int)>& lossOf)
{
    Choice best;
    Look(wide, high, lossOf, best);
    return best;
}

Sheet::Loss Sheet::Look(int wide, int high, const std::function<Loss(int)>& lossOf, Choice& best)
{
    Loss loss;
    if (picture >= 0)
        loss = lossOf(picture);
    for (int i = 0; halves && i < 2; i++) {
        const Loss half = halves[i].Look(wide, high, lossOf, best);
        loss = { loss.seen + half.seen, std::max(loss.lastFrame, half.lastFrame) };
    }
    if (width >= wide && height >= high && (!best.area || loss <= best.loss)) // of equal ones the larger: more will come
        best = { this, loss };
    return loss;
}
