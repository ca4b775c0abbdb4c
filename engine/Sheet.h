#pragma once
#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

// An area of a texture. It is cut in two until a picture fits into a half; once neither half holds anything, it is whole again.
class Sheet {
public:
    Sheet(int width, int height) : Sheet(0, 0, width, height, nullptr) {}
    int X() const { return x; }
    int Y() const { return y; }

    // The part of it that the picture takes; null when none that is free is large enough.
    Sheet* Add(int picture, int width, int height);
    std::vector<int> Empty(); // the pictures that lay there. The area may be a part of a larger one from then on

    // What is lost by emptying an area: first what is seen of it now, then what was seen lately.
    struct Loss {
        std::size_t seen = 0; // texels
        std::uint32_t lastFrame = 0;
        auto operator<=>(const Loss&) const = default;
    };
    struct Choice {
        Sheet* area = nullptr;
        Loss loss;
    };
    // The part, large enough for so much, by which the least is lost.
    Choice Cheapest(int width, int height, const std::function<Loss(int picture)>& lossOf);

private:
    Sheet(int x, int y, int width, int height, Sheet* whole) : x(x), y(y), width(width), height(height), freeWidth(width), freeHeight(height), whole(whole) {}
    bool IsEmpty() const { return picture < 0 && !halves; }
    void Measure();
    void List(std::vector<int>& pictures) const;
    Loss Look(int wide, int high, const std::function<Loss(int picture)>& lossOf, Choice& best);

    int x, y, width, height;
    int freeWidth, freeHeight; // no free part is wider or higher
    int picture = -1;
    Sheet* whole; // whose half it is
    std::unique_ptr<Sheet[]> halves;
};
