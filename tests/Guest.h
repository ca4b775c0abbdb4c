#pragma once
#include "data/MetaInfoManager.h"
#include "engine/Asset.h"
#include "engine/Template.h"
#include "player/PlayerUtils.h"

// The game's own tables, a player without an account, and the scene on which popups open.
inline PlayerInfo& BeginAsGuest()
{
    MetaInfoManager::LoadContent();
    PlayerInfo& player = PlayerUtils::PlayWithoutAccount();
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    return player;
}
