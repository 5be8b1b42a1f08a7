/*
 * Runs two realms behind one web server, each on its own port, and answers channel requests, game
 * commands and realtime lines. Answer tries the channel paths first and passes other POSTs to
 * AnswerGame, which picks the realm by port, recognises repeated requests and has CarryOut run new
 * ones in a transaction. Both kinds of request go through AnswerWithTroubles, which can spoil a
 * reply on purpose. Calls from outside and the herder's ticks enter through the web server's Run,
 * so that they take turns with its requests instead of touching a realm at the same time.
 */
#include "server/LocalServer.h"

#include <iterator>
#include <random>
#include <sstream>

#include "core/ScriptExtensions.h"
#include "data/records/NewRecords.h"
#include "data/records/RecordReader.h"
#include "engine/core/Log.h"
#include "engine/crypto/Base64.h"
#include "engine/crypto/Digest.h"
#include "engine/net/DirectSockets.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/value/MessagePack.h"
#include "engine/value/Unicode.h"
#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Channel.h"
#include "server/Command.h"
#include "server/people/Inhabitants.h"
#include "server/people/Seasoned.h"

using namespace engine;

namespace server {

// How much is taken from whoever calls. The longest honest request is a letter.
static constexpr size_t kLongestRequest = 512 << 10;
static constexpr int32_t kLinesOfGame = 2;  // one for requests, one for what happens in the village
static constexpr ReadLimits kParameterLimits{.depth = 8, .values = 8192};
// Limits for texts from clients: a longer user is turned away, a longer host is cut, and further
// table versions are left out.
static constexpr size_t kLongestUser = 256, kLongestHost = 256, kMostTableVersions = 64;

static std::vector<int32_t> NumbersIn(const std::string& text) {
  std::istringstream words(ReplaceAll(text, ",", " "));
  // "3,5 8" gives 3, 5 and 8. Reading stops at the first word that is no number, so "3,x,8" gives
  // only 3, and an empty text gives an empty list.
  return {std::istream_iterator<int32_t>(words), {}};
}

LocalServer::Options LocalServer::From(const Settings& settings) {
  // What is not named here, such as the folder and the port, keeps the default of Options.
  return {.payload_key = settings.Text("payload_key"),
          .payload_vector = settings.Text("payload_vector"),
          .table_key = settings.Text("table_key"),
          .troubles = settings.Text("server_troubles"),
          .seasons_heroes = settings.Text("server_heroes") == "seasoned",
          .games_from_address = settings.Int("serve_games_from_address"),
          .field_monsters = NumbersIn(settings.Text("server_field_monsters")),
          .new_accounts = settings.Int("serve_accounts_from_address"),
          .seed = static_cast<uint64_t>(settings.Int("seed"))};
}

std::string LocalServer::WorldFolder(const Settings& settings) {
  const std::string folder = settings.Text("server_folder");
  // "none" becomes an empty folder, for which Realm passes its world an empty path. A setting that
  // is empty means the usual place.
  return folder == "none" ? "" : folder.empty() ? PersistentFolder() + "/server" : folder;
}

LocalServer::Realm::Realm(const char* file, const char* name, const Options& options)
    : name(name),
      world(options.folder.empty() ? "" : options.folder + "/" + file + ".sqlite"),
      newcomers(options.new_accounts) {
  world.payload_key = options.payload_key;
  world.payload_vector = options.payload_vector;
  world.seasons_heroes = options.seasons_heroes;
  // Key and version are joined, so a change of either gives KeepLogins a different text.
  if (options.keeps_logins) world.KeepLogins(options.payload_key + std::to_string(kVersion));
  realtime.field_monsters = options.field_monsters;
  // A seed of 0 means that none is set, and a random one is drawn.
  world.random.Seed(options.seed != 0 ? options.seed : std::random_device()());
}

bool LocalServer::Realm::Transact(const std::function<void()>& work, bool may_change) {
  // Settling is a transaction of its own, ahead of the work. If it fails, the work is not even
  // begun, so work never runs in a world that could not be settled.
  const bool is_saved = world.Transact([&] { SettleOnce(world); }, may_change) && world.Transact(work, may_change);
  // The list is emptied whatever the outcome, so that departures from a failed transaction are not
  // announced after a later one. Guilds hear only of what was saved.
  for (const auto& [guild_id, hero_id] : std::exchange(world.deleted_members, {}))
    if (is_saved) realtime.TellGuildOfLeaving(guild_id, hero_id);
  return is_saved;
}

WebHandlers LocalServer::MakeHandlers() {
  WebHandlers handlers;
  handlers.longest_request = kLongestRequest;
  constexpr int32_t kAnyNumber = std::numeric_limits<int32_t>::max();
  const int32_t games = _options.games_from_address;
  // Four games may have 2 * 4 = 8 lines. 0 or less means no limit, and so does a number so large
  // that the product would overflow.
  handlers.most_lines = games > 0 && games < kAnyNumber / kLinesOfGame ? kLinesOfGame * games : kAnyNumber;
  handlers.request = [this](const WebRequest& request) { return Answer(request); };
  handlers.accept = [this](const WebRequest& request) {
    // The path is compared first, so a request for another path uses up no trouble.
    return request.path == Realtime::kPath && !_troubles.Take(request.path);
  };
  // The port by which a peer came in tells which realm it belongs to.
  handlers.opened = [this](const auto& peer) { RealmAt(peer->Port()).realtime.Opened(peer); };
  handlers.closed = [this](const auto& peer) { RealmAt(peer->Port()).realtime.Closed(peer); };
  handlers.binary = [this](const auto& peer, const Bytes& frame) {
    RealmAt(peer->Port()).realtime.Received(peer, frame);
  };
  return handlers;
}

LocalServer::LocalServer(const Options& options) : _options(options), _troubles(options.troubles) {
  _web = std::make_unique<WebServer>(MakeHandlers(), options.port, options.address);
  // The second realm gets the next port. With port 0 the system picks a free one for each.
  const uint16_t second = _web->ListenToo(options.port ? options.port + 1 : 0);
  // The ports are written through Run because requests read them when they look for their realm.
  _web->Run([&] {
    _realms[0].port = _web->Port();
    _realms[1].port = second;
  });
  if (!options.field_monsters.empty())
    _herder = std::jthread([this](std::stop_token stop) {
      // Each tick is told the length of the pause, 0.1 seconds, and not the time that really went
      // by, so a slow machine makes the realms lag rather than jump. The jthread asks for the stop
      // and joins when it is destroyed.
      for (constexpr auto kBeat = std::chrono::milliseconds(100); !stop.stop_requested();
           std::this_thread::sleep_for(kBeat))
        _web->Run([&] {
          for (Realm& realm : _realms) realm.realtime.Tick(std::chrono::duration<float>(kBeat).count());
        });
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
    // `accept` turns away only new lines. A trouble for the realtime path is therefore taken here
    // as well, to hang up those that are already open.
    if (!_troubles.Take(Realtime::kPath)) return;
    for (Realm& realm : _realms) realm.realtime.HangUp();
  });
}

void LocalServer::Visit(const std::function<void(World&)>& visit) {
  // Visits the realm that the latest game request went to, as AnswerGame has noted it, and in a
  // transaction like a command.
  _web->Run([&] { _last_played->Transact([&] { visit(_last_played->world); }); });
}

void LocalServer::ReadAgain() {
  _web->Run([&] {
    for (Realm& realm : _realms) realm.world.ReadAgain();
  });
}

// These sockets get the same handlers as the web server's own, so they reach the same realms.
WebSocketMaker LocalServer::DirectSockets(Inbox& inbox) { return engine::DirectSockets(*_web, MakeHandlers(), inbox); }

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

WebReply LocalServer::AnswerWithTroubles(std::string_view path, const std::function<WebReply()>& answer) {
  const auto trouble = _troubles.Take(path);
  if (!trouble) return answer();
  WebReply reply;
  switch (trouble->kind) {
    case Troubles::Kind::Status: reply.status = trouble->status; break;
    // 0xC1 is the one byte that MessagePack never uses, so a client can't take this for a reply.
    case Troubles::Kind::Rubbish: reply.body = "\xC1 <html>What a day!</html>"; break;
    case Troubles::Kind::Stall: reply.manner = WebReply::Manner::Silence; break;
    // Lose carries out the request and then hangs up, so the client can't know that it was done
    // and AnswerAgain gets its use. Drop hangs up without carrying it out.
    case Troubles::Kind::Lose: answer(); [[fallthrough]];
    case Troubles::Kind::Drop: reply.manner = WebReply::Manner::HangUp; break;
  }
  return reply;
}

WebReply LocalServer::Answer(const WebRequest& request) {
  if (auto reply = AnswerChannel(request)) return std::move(*reply);
  // The path of a POST does not matter here, since the name of the command is inside the packet.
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
  // The count is checked before the next version is read, so the list ends at 64. All versions get
  // the same key: "7,8" gives two entries that differ only in their version.
  for (std::string version; keys.size() < kMostTableVersions && std::getline(list, version, ',');)
    keys.push_back(ValueMap{{"version", ScriptExtensions::AsInt(version)}, {"cryptoKey", key}});
  return {{"status", key.empty() ? 0 : 1}, {"tableCryptoInfos", std::move(keys)}};
}

ValueMap LocalServer::ListConfigs() {
  const auto service = MakeServers({}, 0);
  auto& configs = service->configs;
  configs["aos_ad_1"] = "iron";
  if (_troubles.maintenance) configs["maintenance"] = "true";
  // The trouble names a version far above our own, so that clients take themselves for outdated.
  configs["version_android"] = configs["version_ios"] = _troubles.version ? "9999" : std::to_string(kVersion);
  // What has happened to a world's file is the notice on the title screen.
  for (Realm& realm : _realms) {
    realm.world.LookForRoom();
    // There is room for one notice only, so the first realm with a mishap is the one that is told
    // of.
    if (realm.world.Mishap().empty() || configs["notice"] == "true") continue;
    configs["notice"] = configs["notice_stays"] = "true";
    configs["noti_en"] = realm.world.Mishap();
    configs["noti_en_from"] = "2000-01-01 00:00:00";
    configs["noti_en_to"] = "2037-01-01 00:00:00";
  }
  return service->ConfigsReply();
}

// Clients find them under the name by which they have reached us.
ValueMap LocalServer::ListServers(const WebRequest& request) {
  const std::string* host = request.Header("Host");
  // Drops the port: "myhost:7000" becomes "myhost". Without a colon rfind gives the largest
  // size_t, and the limit then cuts the name.
  const std::string name = host ? host->substr(0, std::min(host->rfind(':'), kLongestHost)) : _options.address;
  DBCMS all;
  for (const Realm& realm : _realms) {
    const auto added = MakeServers(name, realm.port);
    DBCMS_ServerGroup& group = *added->server_groups[0];
    DBCMS_server& server = *added->servers->api_servers[0];
    // Ids count from 1, as the group is added only afterwards: the first realm gets 0 + 1, the
    // second 1 + 1. Server and group share the number.
    server.id = server.server_id = server.server_group = group.server_group =
        static_cast<int32_t>(all.server_groups.size()) + 1;
    server.server_name = group.group_name = realm.name;
    all.server_groups.push_back(added->server_groups[0]);
    // One server does the work of all four kinds, so the same record goes into each list.
    for (auto list : {&DBCMS_servers::api_servers, &DBCMS_servers::game_servers, &DBCMS_servers::lobby_servers,
                      &DBCMS_servers::pvp_servers})
      ((*all.servers).*list).push_back(added->servers->api_servers[0]);
  }
  return all.ServersReply();
}

// None when the path is none of the channel server's.
std::optional<WebReply> LocalServer::AnswerChannel(const WebRequest& request) {
  const std::string& path = request.path;
  // Only chosen here and called further down, inside AnswerWithTroubles, so that a trouble can
  // keep it from running. It stays empty for the two paths that merely ask whether the server is
  // alive.
  std::function<ValueMap()> data;
  if (path == "/config") {
    data = [&] { return ListConfigs(); };
  } else if (path == "/servers") {
    data = [&] { return ListServers(request); };
  } else if (path == "/custom_token") {
    // Derived from the device id alone, so a device gets the same token each time.
    data = [&] { return ValueMap{{"token", HexText(Sha256(AsBytes("guest " + FormText(request, "deviceid"))))}}; };
  } else if (path == "/GetTableCryptoInfos") {
    data = [&] { return TableKeys(FormText(request, "tableVersions"), _options.table_key); };
  } else if (path != "/health-check" && path != "/check") {
    return std::nullopt;
  }

  return AnswerWithTroubles(path, [&] {
    // A fresh Clock shows the machine's time, since no realm is chosen yet. Game answers take the
    // time of their world, which may be ahead.
    if (data) return Reply({{"current_time", Clock().Now()}, {"data", data()}});
    WebReply alive;
    alive.body = "duskmere2 is alive";
    return alive;
  });
}

// ---- Game API ----

WebReply LocalServer::AnswerGame(const WebRequest& request) {
  // The form field holds Base64 of a protobuf packet. If either can't be read, there is no command
  // to answer, hence the 400.
  const auto bytes = FromBase64(FormText(request, "data"));
  const auto packet = bytes ? FromBytes<PlayerEvent::RestAPIPacket>(AsText(*bytes)) : std::nullopt;
  if (!packet) return Status(400);
  // Register, Login and CarryOut find their world through this, so it has to be set before they
  // run.
  _last_played = &RealmAt(request.port);

  const auto header = [&](std::string_view name) {
    const std::string* text = request.Header(name);
    return text ? *text : std::string();
  };
  const Caller caller{header("Authorization"), header("Cookie"), ScriptExtensions::AsInt64(header("Request-Number")),
                      request.address};
  const World::Session* session = _last_played->world.FindLine(caller.token, caller.cookie);
  // After number 7, both 7 and 5 count as repeated and 8 as new. A request without a number reads
  // as 0 and is carried out each time.
  const bool is_repeated = session && caller.number > 0 && caller.number <= session->last_number;
  return AnswerWithTroubles(
      packet->cmd(), [&] { return is_repeated ? AnswerAgain(*session, caller.number) : CarryOut(*packet, caller); });
}

// A client that has not heard the answer sends its request again, which must not be carried out twice.
WebReply LocalServer::AnswerAgain(const World::Session& session, int64_t number) {
  // Only the answer to the latest number is kept, so there is nothing to repeat for an earlier
  // one.
  if (number < session.last_number) return Status(409);  // was held up on the way: nobody waits for it any more
  WebReply reply;
  reply.body = session.last_answer;
  return reply;
}

WebReply LocalServer::CarryOut(const PlayerEvent::RestAPIPacket& packet, const Caller& caller) {
  const std::string& cmd = packet.cmd();
  const auto value = ReadMessagePack(AsBytes(packet.data()), kParameterLimits);
  // Parameters that can't be read count as none; the command still runs and finds its values
  // missing.
  const ValueMap data = value && value->Map() ? *value->Map() : ValueMap();
  World& world = _last_played->world;
  std::optional<ValueMap> result;
  WebReply reply;
  bool may_change = true;
  const auto carry_out = [&] {
    // This may run twice. A result or login cookie left from the first try must not get into the
    // second reply.
    result.reset();
    reply = {};
    if (cmd == "/register")
      result = Register(data, caller.address);
    else if (cmd == "/login")
      result = Login(data, reply, may_change);
    else if (Account* account = world.FindSession(caller.token, caller.cookie))
      result = RunCommand(world, *account, packet.player_id(), cmd, data, may_change);
    else
      reply = {.status = 401, .body = world.WasEndedByLogin(caller.token) ? "elsewhere" : ""};
  };
  bool is_saved = _last_played->Transact(carry_out);
  // On a full disk the day can't turn. What only asks for something is answered all the same, and nothing else done.
  if (!is_saved && !world.Mishap().empty()) {
    may_change = false;
    is_saved = _last_played->Transact(carry_out, may_change) || std::ranges::count(Questions(), cmd) > 0;
  }
  // Only the 401 gets here; it goes out as it is, without a MessagePack body.
  if (reply.status != 200) return reply;
  if (!is_saved) reply = {};  // nor does the login that it tells of stand

  ValueMap answer{{"current_time", world.clock.Now()}};
  // Has to be asked before the next line moves the result away.
  const bool tells_token = result && result->Contains("token");
  if (result && is_saved) answer["data"] = std::move(*result);
  reply.body = AsText(WriteMessagePack(answer));
  // Looked up again, because the command may have changed the sessions. Work that was not saved is
  // not remembered, so the same number can be tried once more.
  if (World::Session* session = world.FindLine(caller.token, caller.cookie); session && is_saved && caller.number > 0) {
    session->last_number = caller.number;
    session->last_answer = reply.body;
    session->tells_token = tells_token;
  }
  return reply;
}

// Empty when it can't be anybody.
static std::string UserIn(const ValueMap& data) {
  const std::string user = UserOf(TextOf(data, "gameservice_playerid"), TextOf(data, "deviceid"));
  // Turned away rather than cut, since two long names could become the same user when cut.
  return user.size() > kLongestUser ? std::string() : user;
}

// An older one stops at the version that we ask for; a newer one would find here neither its quests nor its items.
static bool IsOfLaterVersion(const ValueMap& data) {
  // A missing version reads as 0 and therefore passes.
  return ScriptExtensions::AsInt(TextOf(data, "version")) > LocalServer::kVersion;
}

std::optional<ValueMap> LocalServer::Register(const ValueMap& data, const std::string& address) {
  constexpr int32_t kNoRoom = -1, kServerIsOlder = -2;
  if (IsOfLaterVersion(data)) return ValueMap{{"result", 0}, {"error", kServerIsOlder}};
  World& world = _last_played->world;
  const std::string user = UserIn(data);
  if (user.empty()) return std::nullopt;
  // Registering a known user again succeeds without asking `newcomers`, so it takes up no room for
  // new accounts.
  if (world.Find(user)) return Result(1);
  Account* account = _last_played->newcomers.Register(world, user, address);
  // Only an account that has just been made gets these heroes; the return above keeps known users
  // from getting them again.
  if (account && world.seasons_heroes) AddSeasonedHeroes(world, *account);
  return account ? Result(1) : ValueMap{{"result", 0}, {"error", kNoRoom}};
}

std::optional<ValueMap> LocalServer::Login(const ValueMap& data, WebReply& reply, bool can_day_turn) {
  World& world = _last_played->world;
  const std::string user = UserIn(data);
  if (user.empty()) return std::nullopt;
  // A client that is too new gets the same 0 as an unknown user; only Register tells it the
  // reason.
  Account* account = IsOfLaterVersion(data) ? nullptr : world.Find(user);
  if (!account) return Result(0);
  if (can_day_turn) NoteVisit(world, *account);
  const World::Secrets secrets = world.Login(*account);
  // The cookie travels in a header and the token in the body, and FindSession asks for both. If
  // the login can't be saved, CarryOut drops this header along with the token.
  reply.headers.emplace_back("Set-Cookie", secrets.cookie + "; Path=/; HttpOnly");
  return ValueMap{{"token", secrets.token}};
}

}  // namespace server
