#include "start/ServerCheckInfo.h"
#include "framework/LocalUtils.h"
#include "network/ReadFields.h"

ServerCheckInfo::ServerCheckInfo(const Json& row)
{
    ReadFields(row, *this);
    const char* language = LocalUtils::CurrLanguage() == SystemLanguage::Korean ? "maintenance_message" : "maintenance_message_en";
    maintenance_message = JsonUtils::GetString(row, LocalUtils::IsGreaterChina() ? "maintenance_message_zhcht" : language);
}
