#pragma once
#include "framework/PopupManager.h"
#include "network/ServerContext.h"

class Label;
class SlotGenerator;
class UIButton;

// One server of the list.
class ServerSelectSlot : public Component {
public:
    // A game server that the account may move to, or an address that the client may use.
    void SetInfo(const GameServerInfo& info, bool isCurrent, Handler<> onClick);
    void SetInfo(const std::string& serverUrlKey, std::string_view localId, Handler<> onClick);
    void ClickSlot() { onClick(); }
    FIELDS(Component, slotButton, nameText, focusObject, stateBadgeObject, stateBadgeText)
    OPERATIONS(ServerSelectSlot, Component, ClickSlot)

private:
    void Show(const std::string& name, bool isCurrent, bool canChoose, std::string_view badge);
    Needed<UIButton> slotButton;
    Needed<Label> nameText, stateBadgeText;
    Needed<GameObject> focusObject, stateBadgeObject;
    Handler<> onClick;
};

// The game servers. Once the account's list is known, another choice moves the player there with everything he has: the game
// then has to be started again. Before that it only changes the address that the client uses.
class ServerSelectPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/ServerSelectPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<ServerSelectPopup>> CreatePopup() { return PopupManager::CreatePopup<ServerSelectPopup>(); }

    void Show() override;
    void Refresh();
    void ClickSlot(const std::string& serverUrlKey);
    void ClickServer(int serverId);
    static Task<> MoveToServer(int targetServerId);
    FIELDS(CommonPopup, window, serverSlotGenerator)

private:
    Needed<RectTransform> window;
    Needed<SlotGenerator> serverSlotGenerator;
};
