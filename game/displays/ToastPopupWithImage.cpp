/*
 * Fills a toast with a picture and a text, and for a missing item also with a line that tells
 * where to get it. The overloads lead into one another: an item's id becomes its picture row, the
 * row becomes name and source, and the first CreatePopup shows the toast.
 */
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/SpriteChanger.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"

POPUP(ToastPopupWithImage)

Task<Ref<ToastPopupWithImage>> ToastPopupWithImage::CreatePopup(std::string localId, const MetaImageInfo* metaImageInfo, ToastOptions options)
{
    const Ref<ToastPopupWithImage> toast = co_await Shared<ToastPopupWithImage>();
    toast->itemSpriteChanger->ChangeSprite(metaImageInfo);
    // Hidden for each toast at first; CreatePopupWithLackMsg switches it on again once this has
    // returned.
    toast->sourceText->Object().SetActive(false);
    toast->SetInfo(localId, options);
    co_return toast;
}

Task<Ref<ToastPopupWithImage>> ToastPopupWithImage::CreatePopup(LocalString localString, const MetaImageInfo* metaImageInfo, ToastOptions options)
{
    return CreatePopup(EnumName(localString), metaImageInfo, options);
}

// "From: Whetstone Quarry, Smithy", "2 more a day, up to 5". Not everything has one.
static std::string SourceOf(const MetaImageInfo& thing)
{
    // An id "item_dia" would look for the text "item_dia_source". Where the language has none, the
    // empty result keeps the line hidden.
    const std::string* text = findLocalText(Name(std::string(thing.dataId.Text()) + "_source"), LocalUtils::CurrLanguage());
    return text ? ContentsTimerUtils::TellSupply(*text, thing.dataId) : "";
}

Task<Ref<ToastPopupWithImage>> ToastPopupWithImage::CreatePopupWithLackMsg(const MetaImageInfo* metaImageInfo, ToastOptions options)
{
    // Without a row the name and the source stay empty, and the toast still comes.
    const std::string name = metaImageInfo ? Text(metaImageInfo->localId) : "", source = metaImageInfo ? SourceOf(*metaImageInfo) : "";
    const Ref<ToastPopupWithImage> toast = co_await CreatePopup(Format(Text("lack_item"), name), metaImageInfo, options);
    // This has to follow the wait, because CreatePopup hides the line.
    toast->sourceText->SetText(source);
    toast->sourceText->Object().SetActive(!source.empty());
    co_return toast;
}

Task<Ref<ToastPopupWithImage>> ToastPopupWithImage::CreatePopupWithLackMsg(Name itemId, ToastOptions options)
{
    return CreatePopupWithLackMsg(ItemUtils::FindImageInfo(itemId), options);
}
