#pragma once

struct NetworkReturnObject;

// For requests whose button would else do nothing: says why the server refused, in its own words if it has some. Replies that end the game
// do that here, too. A success says nothing.
//     NetworkAPI::TakeConquestReward(amounts, &TellRefusal)
void TellRefusal(const NetworkReturnObject& reply);
