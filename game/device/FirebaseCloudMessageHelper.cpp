#include "device/FirebaseCloudMessageHelper.h"
#include "engine/DeveloperCommand.h"
#include "framework/SaveUtils.h"

static Task<> Choose(bool isOn)
{
    SaveUtils::Set(SaveUtils::PUSH_KEY, isOn);
    NotBuilt("FirebaseCloudMessageHelper::SubscribeTopics");
    co_return;
}

Task<> FirebaseCloudMessageHelper::RegisterPushNotification() { return Choose(true); }
Task<> FirebaseCloudMessageHelper::UnRegisterPushNotification() { return Choose(false); }
bool FirebaseCloudMessageHelper::IsRegistered() { return SaveUtils::Get(SaveUtils::PUSH_KEY, false); }
