#include "server/LocalServer.h"

#include "core/ScriptExtensions.h"
#include "data/records/NewRecords.h"
#include "data/records/RecordReader.h"
#include "engine/core/Log.h"
#include "engine/crypto/Base64.h"
#include "engine/crypto/Digest.h"
#include "engine/storage/Settings.h"
#include "engine/value/MessagePack.h"
#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Channel.h"
#include "server/Command.h"

using namespace engine;

namespace server {

LocalServer::Options LocalServer::From(const Settings& settings) {
  return {.payload_key = settings.Text("payload_key"),
          .payload_vector = settings.Text("payload_vector"),
          .table_key = settings.Text("table_key"),
          .troubles = settings.Text("server_troubles")};
}

LocalServer::LocalServer(const Options& options) : _options(options), _troubles(options.troubles) {
  for (Realm& realm : _realms) {
    realm.world.payload_key = options.payload_key;
    realm.world.payload_vector = options.payload_vector;
  }
  WebHandlers handlers;
  handlers.request = [this](const WebRequest& request) { return Answer(request); };
  handlers.accept = [this](const WebRequest& request) {
    return request.path == Realtime::kPath && !_troubles.Take(request.path);
  };
  handlers.opened = [this](const auto& peer) { RealmAt(peer->Port()).realtime.Opened(peer); };
  handlers.closed = [this](const auto& peer) { RealmAt(peer->Port()).realtime.Closed(peer); };
  handlers.binary = [this](const auto& peer, const Bytes& frame) {
    RealmAt(peer->Port()).realtime.Received(peer, frame);
  };
  _web = std::make_unique<WebServer>(std::move(handlers), options.port, options.address);
  const uint16_t second = _web->ListenToo(options.port ? options.port + 1 : 0);
  _web->Run([&] {
    _realms[0].port = _web->Port();
    _realms[1].port = second;
  });
  LogInfo("server", "the local server listens on " + Address());
}

// No line may outlive the web server, on whose thread it works.
LocalServer::~LocalServer() {
  _web->Run([this] {
    for (Realm& realm : _realms) realm.realtime.Forget();
  });
}

void LocalServer::Misbehave(const std::string& troubles) {
  _web->Run([&] {
    _troubles = Troubles(troubles);
    if (!_troubles.Take(Realtime::kPath)) return;
    for (Realm& realm : _realms) realm.realtime.HangUp();
  });
}

void LocalServer::Visit(const std::function<void(World&)>& visit) {
  _web->Run([&] { visit(_realms[0].world); });
}

// ---- HTTP ----

static WebReply Reply(const ValueMap& map) {
  WebReply reply;
  reply.body = AsText(WriteMessagePack(map));
  return reply;
}
static WebReply Status(int status) {
  WebReply reply;
  reply.status = status;
  return reply;
}

std::optional<WebReply> LocalServer::Misbehaved(std::string_view path) {
  const auto trouble = _troubles.Take(path);
  if (!trouble) return std::nullopt;
  WebReply reply;
  if (trouble->kind == Troubles::Kind::Status) reply.status = trouble->status;
  if (trouble->kind == Troubles::Kind::Rubbish) reply.body = "\xC1 <html>What a day!</html>";
  if (trouble->kind == Troubles::Kind::Stall) reply.manner = WebReply::Manner::Silence;
  if (trouble->kind == Troubles::Kind::Drop) reply.manner = WebReply::Manner::HangUp;
  return reply;
}

WebReply LocalServer::Answer(const WebRequest& request) {
  if (auto reply = AnswerChannel(request)) return std::move(*reply);
  return request.method == "POST" ? AnswerGame(request) : Status(404);
}

// ---- Channel server ----

static std::string FormText(const WebRequest& request, std::string_view name) {
  for (auto& [key, value] : request.Form())
    if (key == name) return value;
  return {};
}

static ValueMap TableKeys(const std::string& versions, const std::string& key) {
  ValueList keys;
  std::istringstream list(versions);
  for (std::string version; std::getline(list, version, ',');)
    keys.push_back(ValueMap{{"version", ScriptExtensions::AsInt(version)}, {"cryptoKey", key}});
  return {{"status", key.empty() ? 0 : 1}, {"tableCryptoInfos", std::move(keys)}};
}

// Clients find them under the name by which they have reached us.
ValueMap LocalServer::ListServers(const WebRequest& request) {
  const std::string* host = request.Header("Host");
  const std::string name = host ? host->substr(0, host->rfind(':')) : _options.address;
  DBCMS all;
  for (const Realm& realm : _realms) {
    const auto added = MakeServers(name, realm.port);
    DBCMS_ServerGroup& group = *added->server_groups[0];
    DBCMS_server& server = *added->servers->api_servers[0];
    server.id = server.server_id = server.server_group = group.server_group =
        static_cast<int32_t>(all.server_groups.size()) + 1;
    server.server_name = group.group_name = realm.name;
    all.server_groups.push_back(added->server_groups[0]);
    for (auto list : {&DBCMS_servers::api_servers, &DBCMS_servers::game_servers, &DBCMS_servers::lobby_servers,
                      &DBCMS_servers::pvp_servers})
      ((*all.servers).*list).push_back(added->servers->api_servers[0]);
  }
  return all.ServersReply();
}

// None when the path is none of the channel server's.
std::optional<WebReply> LocalServer::AnswerChannel(const WebRequest& request) {
  const std::string& path = request.path;
  std::function<ValueMap()> data;
  if (path == "/config") {
    data = [&] {
      const auto service = MakeServers({}, 0);
      if (_troubles.maintenance) service->configs["maintenance"] = "true";
      if (_troubles.version) service->configs["version_android"] = service->configs["version_ios"] = "9999";
      return service->ConfigsReply();
    };
  } else if (path == "/servers") {
    data = [&] { return ListServers(request); };
  } else if (path == "/custom_token") {
    data = [&] { return ValueMap{{"token", HexText(Sha256(AsBytes("guest " + FormText(request, "deviceid"))))}}; };
  } else if (path == "/GetTableCryptoInfos") {
    data = [&] { return TableKeys(FormText(request, "tableVersions"), _options.table_key); };
  } else if (path != "/health-check" && path != "/check") {
    return std::nullopt;
  }

  if (auto trouble = Misbehaved(path)) return trouble;
  if (data) return Reply({{"current_time", Now()}, {"data", data()}});
  WebReply alive;
  alive.body = "duskmere2 is alive";
  return alive;
}

// ---- Game API ----

WebReply LocalServer::AnswerGame(const WebRequest& request) {
  const auto bytes = FromBase64(FormText(request, "data"));
  const auto packet = bytes ? FromBytes<PlayerEvent::RestAPIPacket>(AsText(*bytes)) : std::nullopt;
  if (!packet) return Status(400);
  World& world = RealmAt(request.port).world;
  const std::string& cmd = packet->cmd();
  if (auto trouble = Misbehaved(cmd)) return std::move(*trouble);

  const auto value = ReadMessagePack(AsBytes(packet->data()));
  const ValueMap data = value && value->Map() ? *value->Map() : ValueMap();
  ValueMap answer{{"current_time", Now()}};
  std::optional<ValueMap> result;
  WebReply reply;
  if (cmd == "/login" || cmd == "/register") {
    result = Login(world, cmd, data, reply);
  } else {
    const std::string* token = request.Header("Authorization");
    const std::string* cookie = request.Header("Cookie");
    Account* account = token && cookie ? world.FindSession(*token, *cookie) : nullptr;
    if (!account) return Status(401);
    if (const Command* command = FindCommand(cmd))
      result = (*command)({world, *account, account->heroes.Find(packet->player_id()), data});
    else
      LogWarning("server", "the local server does not know " + cmd);
  }
  if (result) answer["data"] = std::move(*result);
  reply.body = AsText(WriteMessagePack(answer));
  return reply;
}

std::optional<ValueMap> LocalServer::Login(World& world, const std::string& cmd, const ValueMap& data,
                                           WebReply& reply) {
  const std::string user = UserOf(TextOf(data, "gameservice_playerid"), TextOf(data, "deviceid"));
  if (user.empty()) return std::nullopt;
  if (cmd == "/register") {
    world.Register(user);
    return Result(1);
  }
  Account* account = world.Find(user);
  if (!account) return Result(0);
  const World::Session& session = world.Login(*account);
  reply.headers.emplace_back("Set-Cookie", session.cookie + "; Path=/; HttpOnly");
  return ValueMap{{"token", session.token}};
}

}  // namespace server
