#pragma once
#include "data/MetaImageInfo.h"
#include "framework/ToastPopup.h"

class SpriteChanger;

// A toast with the picture of an item, most often to say that there isn't enough of it:
//     if (!ItemUtils::HasItem(priceId, price)) { ToastPopupWithImage::CreatePopupWithLackMsg(priceId).Forget(); return; }
class ToastPopupWithImage : public ToastBase {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/ToastPopupWithImage",
        .depthTag = UIUtils::DEPTH_50,
        .isUnRelease = true,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };
    static Task<Ref<ToastPopupWithImage>> CreatePopup(std::string localId, const MetaImageInfo* metaImageInfo, ToastOptions options = {});
    static Task<Ref<ToastPopupWithImage>> CreatePopup(LocalString localString, const MetaImageInfo* metaImageInfo, ToastOptions options = {});
    static Task<Ref<ToastPopupWithImage>> CreatePopupWithLackMsg(const MetaImageInfo* metaImageInfo, ToastOptions options = {});
    static Task<Ref<ToastPopupWithImage>> CreatePopupWithLackMsg(Name itemId, ToastOptions options = {});
    static Task<> OpenSample() { co_await CreatePopupWithLackMsg("item_dia"); }
    FIELDS(ToastBase, itemSpriteChanger, sourceText)

private:
    Needed<SpriteChanger> itemSpriteChanger;
    Needed<Label> sourceText; // where to get what is missing
};
