#pragma once
#include "engine/Json.h"
#include <functional>
#include <string>

// The server's answer to one request. A refusal is an answer too; what its codes mean is for the one who asked.
struct NetworkReturnObject {
    NetworkReturnObject() = default;
    explicit NetworkReturnObject(Json reply); // throws when it is no object

    bool isSuccess = false;
    std::string message;
    int code = 0;
    int errorCode = 0;
    std::string errorKey;
    Json returnValue;
    Json rawData; // the whole reply, for members beside these

    std::string ToString() const;
};

using OnReply = std::function<void(const NetworkReturnObject&)>;
