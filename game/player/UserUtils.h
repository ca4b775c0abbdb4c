#pragma once
#include "network/ServerContext.h"
#include <optional>
#include <string>

// The account that is signed in. Without one every text is empty and every answer is no.
namespace UserUtils {
const std::optional<UserAccountInfo>& AccountInfo();
void SetAccountInfo(UserAccountInfo account);
std::string GetPlayerId();
std::string GetUserId();
std::string GetUserNickname();
bool GetTosConfirm(); // the terms are accepted
bool ExistPlayerId();
bool IsBlockUser();                     // now
std::int64_t DaysOfBlock(DateTime end); // that are left; one that has begun counts
}
