#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/SpriteChanger.h"
#include "player/ItemUtils.h"

POPUP(ToastPopupWithImage)

Task<Ref<ToastPopupWithImage>> ToastPopupWithImage::CreatePopup(std::string localId, const MetaImageInfo* metaImageInfo, ToastOptions options)
{
    const Ref<ToastPopupWithImage> toast = co_await Shared<ToastPopupWithImage>();
    toast->itemSpriteChanger->ChangeSprite(metaImageInfo);
    toast->SetInfo(localId, options);
    co_return toast;
}

Task<Ref<ToastPopupWithImage>> ToastPopupWithImage::CreatePopup(LocalString localString, const MetaImageInfo* metaImageInfo, ToastOptions options)
{
    return CreatePopup(EnumName(localString), metaImageInfo, options);
}

Task<Ref<ToastPopupWithImage>> ToastPopupWithImage::CreatePopupWithLackMsg(const MetaImageInfo* metaImageInfo, ToastOptions options)
{
    const std::string name = metaImageInfo ? Text(metaImageInfo->localId) : "";
    return CreatePopup(Format(Text("lack_item"), name), metaImageInfo, options);
}

Task<Ref<ToastPopupWithImage>> ToastPopupWithImage::CreatePopupWithLackMsg(Name itemId) { return CreatePopupWithLackMsg(ItemUtils::FindImageInfo(itemId)); }
