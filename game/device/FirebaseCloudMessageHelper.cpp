#include "device/FirebaseCloudMessageHelper.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "network/NetworkHelper.h"

// This machine has no service that sends them: the choice is kept, and what he would hear of.
Task<> FirebaseCloudMessageHelper::RegisterPushNotification()
{
    SaveUtils::Set(SaveUtils::PUSH_TOPIC_KEY, NetworkHelper::GetServerUrlKey() + "_" + LocalUtils::GetLanguageTypeToString());
    SaveUtils::Set(SaveUtils::PUSH_KEY, true);
    co_return;
}
Task<> FirebaseCloudMessageHelper::UnRegisterPushNotification()
{
    SaveUtils::DeleteKey(SaveUtils::PUSH_TOPIC_KEY);
    SaveUtils::Set(SaveUtils::PUSH_KEY, false);
    co_return;
}
bool FirebaseCloudMessageHelper::IsRegistered() { return SaveUtils::Get(SaveUtils::PUSH_KEY, false); }
