/*
 * Declares the sweep window, which is opened for one dungeon row and keeps row and ticket id while
 * it is shown.
 */
#pragma once
#include "framework/PopupManager.h"

class CountSelector;
class Label;
class PriceDisplay;
class SlotGenerator;
class SpriteChanger;
struct MetaContentsInfo;

// How often to sweep: the price and what comes follow the number. It is for all that can be swept.
class ContentsSweepPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/dungeons/ContentsSweepPopup" };
    // Passes the row by address, so it must stay alive as long as the window does.
    static Task<Ref<ContentsSweepPopup>> CreatePopup(const MetaContentsInfo& contents) { return PopupManager::ShowPopup<ContentsSweepPopup>(&contents); }
    static Task<> OpenSample();

    void SetInfo(const MetaContentsInfo* contents);
    void Refresh();
    void ClickClearButton();

    void OnEnabled() override;
    FIELDS(CommonPopup, ticketPicture, descText, countSelector, priceDisplay, rewardItemSlotGenerator)
    OPERATIONS(ContentsSweepPopup, CommonPopup, ClickClearButton)

private:
    // Called by the selector with its new count, and by Refresh with the current one.
    void ShowReward(double count);

    Needed<SpriteChanger> ticketPicture;
    Needed<Label> descText;
    Needed<CountSelector> countSelector;
    Needed<PriceDisplay> priceDisplay;
    Needed<SlotGenerator> rewardItemSlotGenerator;
    const MetaContentsInfo* metaContentsInfo = nullptr;
    // Set by Refresh, and used for the price and for the sweep itself.
    Name enterTicketId;
};
