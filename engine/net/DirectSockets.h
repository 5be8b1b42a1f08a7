#pragma once
#include "engine/net/WebServer.h"
#include "engine/net/WebSocket.h"

namespace engine {

// Makes sockets that call a server's handlers, on its thread, without a network between. Each call returns when the
// server is through with it, so that all it answers comes with the inbox's next delivery. Server and inbox must outlive
// them.
WebSocketMaker DirectSockets(WebServer& server, WebHandlers handlers, Inbox& inbox);

}  // namespace engine
