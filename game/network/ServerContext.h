#pragma once
#include "engine/Context.h"
#include "engine/DateTime.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include <string>
#include <vector>

// One of the game servers that an account can play on.
struct GameServerInfo {
    enum State { StateOpen, StateCreateClosed, StateMaintenance, StateClosed };

    explicit GameServerInfo(const Json& data);

    int serverId = 0;
    std::string serverName;
    int state = StateOpen;
    std::string openDate;
    std::string serverUrl; // where the game's requests go
    bool isRecommend = false;
    bool hasCharacter = false; // the account has played here
    bool canEnter = false, canCreate = false, canMove = false;
    FIELDS_ROOT(serverId, serverName, state, openDate, serverUrl)
};

// The account that is signed in.
struct UserAccountInfo {
    UserAccountInfo() = default;
    explicit UserAccountInfo(const Json& data);

    DateTime create_date;
    std::string country, nickname;
    std::string user_id;         // at the sign-in service
    std::string user_account_id; // in the game: the player's id
    bool isTosConfirm = false;
    std::string uid;
    bool isBlock = false;
    DateTime block_end_date;
    std::string block_reason;
    bool isReview = false;
    int start_server_id = 0, current_server_id = 0, pending_server_id = 0, server_session_epoch = 0;
    FIELDS_ROOT(create_date, country, nickname, user_id, user_account_id, isTosConfirm, uid, isBlock, block_end_date, block_reason, isReview, start_server_id,
        current_server_id, pending_server_id, server_session_epoch)
};

// Where the account plays, learned anew at each sign-in: State<ServerContext>().CurrentServerId
struct ServerContext {
    bool HasBootstrap = false; // the account look-up has told
    int StartServerId = 0;
    int CurrentServerId = 0;
    int PendingServerId = 0;  // the target of a move that isn't finished
    int SessionEpoch = 0;     // counts the account's sessions: replies of another one are stale
    std::string ShardSession; // shows the game server that the player has entered it
    int ShardServerId = 0;
    bool IsMoving = false;              // a move waits for its answer: the session that others still use may have ended with it
    bool MoveTerminationActive = false; // the account has moved away: nothing may reach this game server any more
    std::vector<GameServerInfo> Servers;

    void ApplyBootstrap(const Json& rawData);
    void SetShardSession(std::string session, int serverId, int sessionEpoch);
    void BeginMoveTermination() { MoveTerminationActive = true; }
    const GameServerInfo* FindServer(int serverId) const;
    // Whether the player's data in this reply comes from the present server and session.
    bool VerifyGameDataContext(const Json& rawData) const;
};
