#include "player/UserUtils.h"
#include "framework/GameUtils.h"
#include "network/NetworkAPI.h"
#include <algorithm>

namespace {
struct Account {
    std::optional<UserAccountInfo> info;
};

const Fill nickname{ accountNickname, &UserUtils::GetUserNickname };

template<class T>
T Of(T UserAccountInfo::* field)
{
    const auto& account = UserUtils::AccountInfo();
    return account ? (*account).*field : T();
}
}

const std::optional<UserAccountInfo>& UserUtils::AccountInfo() { return State<Account>().info; }
void UserUtils::SetAccountInfo(UserAccountInfo account) { State<Account>().info = std::move(account); }
std::string UserUtils::GetPlayerId() { return Of(&UserAccountInfo::user_account_id); }
std::string UserUtils::GetUserId() { return Of(&UserAccountInfo::user_id); }
std::string UserUtils::GetUserNickname() { return Of(&UserAccountInfo::nickname); }
bool UserUtils::GetTosConfirm() { return Of(&UserAccountInfo::isTosConfirm); }
bool UserUtils::ExistPlayerId() { return !GetPlayerId().empty(); }
bool UserUtils::IsBlockUser() { return Of(&UserAccountInfo::isBlock) && Of(&UserAccountInfo::block_end_date) > GameUtils::GetTime(); }
std::int64_t UserUtils::DaysOfBlock(DateTime end) { return std::max<std::int64_t>(end.DayNumber() - GameUtils::GetTime().DayNumber(), 1); }
