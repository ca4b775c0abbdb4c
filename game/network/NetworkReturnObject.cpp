#include "network/NetworkReturnObject.h"
#include "data/JsonUtils.h"

NetworkReturnObject::NetworkReturnObject(Json reply)
    : isSuccess(JsonUtils::GetBool(reply, "isSuccess")), message(JsonUtils::GetString(reply, "message")), code(JsonUtils::GetInt(reply, "code")),
      errorCode(JsonUtils::GetInt(reply, "errorCode")), errorKey(JsonUtils::GetString(reply, "errorKey")), returnValue(reply["returnValue"]),
      rawData(std::move(reply))
{
}

std::string NetworkReturnObject::ToString() const
{
    return Format("isSuccess: {0}, message: {1}, code: {2}, errorCode: {3}", isSuccess ? "True" : "False", message, code, errorCode)
         + (returnValue ? ", returnValue: " + returnValue.Text() : "");
}
