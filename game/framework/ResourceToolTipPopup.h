#pragma once
#include "engine/Label.h"
#include "framework/PopupManager.h"

// Explains a thing beside the place where it was tapped, for a few seconds. There is one: the next replaces it, and it goes with
// the window that closes, the page that is turned, or the list that moves.
class ResourceToolTipPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/ResourceToolTipPopup",
        .depthTag = UIUtils::DEPTH_50,
        .isUnRelease = true,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };
    // The texts are ids or finished. A description with values that nobody has filled in, "{0}", isn't shown. `away` is half the height of what
    // was tapped, which stays in sight.
    static Task<Ref<ResourceToolTipPopup>> CreatePopup(
        std::string localId, std::string desc, Vec3 position, std::string_view depth = kind.depthTag, float away = 60);
    static Task<Ref<ResourceToolTipPopup>> CreatePopupBeside(
        std::string localId, std::string desc, const GameObject& tapped, std::string_view depth = kind.depthTag);
    static Task<> OpenSample() { co_await CreatePopup("item_gold_name", "item_gold_desc", {}); }

    void SetInfo(const std::string& localId, const std::string& desc, Vec3 position);
    void SetInfo(const std::string& desc, Vec3 position); // without a title, and as it stands
    void HidePopup();

    void OnEnabled() override;
    void OnFrame() override;
    FIELDS(CommonPopup, duration, rectTransform, pivotRectTransform, nameText, descText, tail)

private:
    void OnPopup(CommonPopup& popup);
    void PlaceAt(Vec3 position);
    LifeTask CloseLater();

    float duration = 3;                       // scaled seconds
    Needed<RectTransform> rectTransform;      // stands where it was tapped
    Needed<RectTransform> pivotRectTransform; // the sheet: it opens from there towards the middle of the screen
    Needed<Label> nameText, descText;
    Needed<RectTransform> tail; // points there
    float away = 60;
    LifeRef<const GameObject> tapped;
    bool isBeside = false; // of what was tapped, else of a place
    CancelSource closing;
};
