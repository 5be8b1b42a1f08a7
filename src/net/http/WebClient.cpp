/*
 * Queues commands for the game API and wraps each in its envelope. Post adds a command, and the
 * coroutine started in OnStarted takes them out one by one, waiting for `_task_done_for_api` in
 * between. StartRestAPIService builds the packet, address and headers and passes the request to
 * Send. Login and Register go there directly, past the queue. Once `_is_leaving` is set, new
 * requests are refused instead.
 */
#include "net/http/WebClient.h"

#include "core/Analytics.h"
#include "core/Singleton.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/crypto/Base64.h"
#include "engine/device/SignIn.h"
#include "engine/storage/DeviceId.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "net/http/ServerUrl.h"
#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Player.h"

using namespace engine;

WebClient& WebClient::Instance() { return LastingInstance<WebClient>("_WebClient"); }

WebClient::Surroundings& WebClient::Around() {
  static Surroundings around;
  return around;
}

void WebClient::OnCreated() {
  // Without a Settings service the address stays as it was.
  if (const Settings* settings = engine().Peek<Settings>()) api_server_address = settings->Text("game_api_host");
}

void WebClient::OnStarted() { engine().scheduler.Run(Segment::Frame, &object(), CoSequenceAPIService()); }

// A request that is already built keeps its old address, even when it is sent again.
void WebClient::SetApiServerAddress(const std::string& address, const std::string& port) {
  Instance().api_server_address = address;
  Instance().api_server_port = port;
}

// ---- The queue ----

void WebClient::Post(std::string method, std::optional<ValueMap> data, Reply callback, bool show_loading,
                     bool visible_loading_bar, std::function<void()> given_up) {
  // Wrapped before the check, so that a refused command is answered through the same wrapper.
  // `method` is copied here because the queue still needs it.
  RawReply processed = Processed(method, std::move(callback), std::move(given_up));
  if (_is_leaving) return Refuse(std::move(processed));
  if (show_loading) Around().show_wait(true, visible_loading_bar);
  _queueAPIService.push_back({std::move(method), std::move(data), std::move(processed), show_loading,
                              visible_loading_bar, engine().Get<SignIn>().UserId()});
}

Task<> WebClient::CoSequenceAPIService() {
  for (;;) {
    while (!SendNextTask()) co_await NextFrame();
    // The flag is looked at one frame after sending at the earliest. A command sent in frame 10
    // and answered at once is noticed in frame 11, and the next one goes out in frame 12.
    do {
      co_await NextFrame();
    } while (!_task_done_for_api);
    Around().show_wait(false, false);
    co_await NextFrame();
  }
}

// False when there is none.
bool WebClient::SendNextTask() {
  // What another user left behind must not be sold, deleted or spent for this one.
  while (!_queueAPIService.empty() && _queueAPIService.front().user != engine().Get<SignIn>().UserId()) {
    // Refused rather than dropped, so that whoever queued the command still gets an answer.
    Refuse(std::move(_queueAPIService.front().callback));
    _queueAPIService.pop_front();
  }
  if (_queueAPIService.empty()) return false;

  // Taken off the queue before it is sent, which is why an empty queue doesn't mean that the last
  // reply is in.
  APIServiceTask task = std::move(_queueAPIService.front());
  _queueAPIService.pop_front();
  StartRestAPIService(task.method, task.data, std::move(task.callback));
  // The newest waiting command decides what the screen shows: if A is sent while B and C wait, C's
  // flags count. With nothing left waiting, A's own do.
  const APIServiceTask& newest = _queueAPIService.empty() ? task : _queueAPIService.back();
  Around().show_wait(newest.show_loading, newest.visible_loading_bar);
  return true;
}

void WebClient::WaitForTaskAllDone(std::function<void()> finishCallback) {
  engine().scheduler.Run(Segment::Frame, &object(), CoWaitForTaskAllDone(std::move(finishCallback)));
}

Task<> WebClient::CoWaitForTaskAllDone(std::function<void()> finishCallback) {
  Around().show_wait(true, true);
  co_await Until([this] { return IsAllTaskDone(); });
  Around().show_wait(false, false);
  if (finishCallback) finishCallback();
}

// ---- One request ----

void WebClient::StartRestAPIService(const std::string& method, const std::optional<ValueMap>& data, RawReply callback) {
  if (_is_leaving) return Refuse(std::move(callback));
  // Login and Register clear this flag too, so IsIdle() also covers them.
  _task_done_for_api = false;

  // The data is packed as MessagePack inside a protobuf packet, and the whole goes out as Base64
  // in a single form field. The player's id is set only if there is a hero.
  PlayerEvent::RestAPIPacket packet;
  packet.set_time(Utils::GetCurrentTimestamp());
  packet.set_version(GlobalData::Instance()._version);
  if (auto* player = HeroOrNull()) packet.set_player_id(player->id);
  packet.set_cmd(method);
  if (data) packet.set_data(std::string(AsText(WriteMessagePack(*data))));

  // Before the login the command stands in the address as well.
  const std::string path = _jwt_token == "" ? method : "";
  auto request = std::make_shared<Request>();
  request->method = method;
  request->http = {.url = ServerUrl(api_server_address, api_server_port, path),
                   .headers = MakeHeaders(_rest_api_cookie),
                   .form = {{"data", ToBase64(AsBytes(ToBytes(packet)))}}};
  // Counted where the request is built, not where it is sent, so a repeat carries the same number.
  request->http.headers.emplace_back("Request-Number", std::to_string(++_last_request_number));
  request->callback = std::move(callback);
  Send(request);
}

HttpFields WebClient::MakeHeaders(const std::string& cookie) const {
  HttpFields headers;
  if (!cookie.empty()) headers.emplace_back("Cookie", cookie);
  // No token and an empty one both mean no header, but they differ for the address: only the empty
  // text makes StartRestAPIService add the command to it.
  if (_jwt_token && !_jwt_token->empty()) headers.emplace_back("Authorization", *_jwt_token);
  return headers;
}

// ---- Login ----

ValueMap WebClient::GetLoginData() {
  const GlobalData& global = GlobalData::Instance();
  return {{"deviceid", DeviceId(PersistentFolder())},
          {"language", TableManager::GetLanguageCode()},
          {"gameservice_playerid", Engine::Current().Get<SignIn>().UserId()},
          {"push_user_id", global._push_user_id},
          {"push_token", global._push_token},
          {"version", std::to_string(global._version)}};
}

void WebClient::Login(Reply callback) {
  Analytics::LogEvent("login");
  // Emptied before the request is built, so that "/login" stands in the address and no old token
  // goes along.
  _jwt_token = "";
  StartRestAPIService("/login", GetLoginData(), Processed("/login", std::move(callback)));
}

// Sends the same data as Login and empties the token for the same reason, but logs no event.
void WebClient::Register(Reply callback) {
  _jwt_token = "";
  StartRestAPIService("/register", GetLoginData(), Processed("/register", std::move(callback)));
}
