/*
 * Fetches the configuration, the server list, a token and the keys of the tables from the channel
 * server. The loaders ask through AskChannel, which goes through CoStartCMSService to build one
 * Request and hand it to Send. The response arrives in OnChannelReply, which answers the asker,
 * sends the same Request again or shows a failure. Repetition happens on two levels: AskChannel
 * counts replies without data, while _task_retry_count counts failures and belongs to no single
 * request.
 */
#include "core/EditorDebug.h"
#include "data/GlobalData.h"
#include "data/records/RecordReader.h"
#include "data/tables/TableLoaderList.h"
#include "engine/device/SignIn.h"
#include "engine/storage/DeviceId.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "net/http/ServerUrl.h"
#include "net/http/WebClient.h"
#include "records/Channel.h"
#include "records/Database.h"

using namespace engine;

static constexpr std::string_view kPort = "12210";
static constexpr std::string_view kServiceId = "duskmere2";  // how a living channel server answers "/check"
static constexpr int kAttempts = 10;

static std::string SettingText(std::string_view name) {
  // Without a Settings object the text is empty, which CoStartCMSService takes for an address
  // still to be found.
  const Settings* settings = Engine::Current().Peek<Settings>();
  return settings ? settings->Text(name) : std::string();
}

std::string WebClient::DefaultChannelUrl(std::string_view path) {
  return ServerUrl(SettingText("channel_host"), kPort, path);
}

void WebClient::CoStartCMSService(std::string_view path, HttpFields form, RawReply callback) {
  // True while GiveUp tells an asker of its failure: a new request made from that callback gets a
  // null body instead of being sent.
  if (_is_leaving) return Refuse(std::move(callback));
  // Looked up once and then kept. While the setting gives an empty text, the next request looks
  // again.
  if (_channel_server_address.empty())
    _channel_server_address =
        SettingText(GlobalData::Instance()._is_test_version ? "channel_test_host" : "channel_host");
  // Leading slashes go and one is put back below, so "config" and "//config" both become
  // "/config". For a path of slashes alone the search gives npos; the min turns that into the full
  // length, and "/" remains.
  path.remove_prefix(std::min(path.find_first_not_of('/'), path.size()));

  auto request = std::make_shared<Request>();
  request->method = "/" + std::string(path);
  // The headers are made once, so a request that is sent again carries the cookie of this moment.
  request->http = {.url = ServerUrl(_channel_server_address, kPort, request->method),
                   .headers = MakeHeaders(_cms_api_cookie),
                   .form = std::move(form)};
  request->callback = std::move(callback);
  request->to_channel = true;
  Send(request);
}

void WebClient::OnChannelReply(const RequestPtr& request, const HttpResponse& response) {
  if (response.state != HttpState::Finished) return OnLost(request, response.state, "4", Leave::WithLogout);
  if (response.Succeeded()) {
    _task_retry_count = 0;
    Answer(*request, &response.body);
  } else if (response.status == 401) {
    ShowFailure(request, kNoConnection, "401", Leave::WithLogout);
  } else if (response.status == 408) {
    SendAfterTimeOut(request);
  } else {
    CheckChannel(request, response.status);
  }
  // Reached by refused replies too, but not by lost ones, which have returned above.
  if (response.set_cookie) _cms_api_cookie = *response.set_cookie;
}

// It refuses something: is it the channel server at all?
void WebClient::CheckChannel(const RequestPtr& request, int status) {
  // Goes straight to HttpClient and not through Send, so a lost check is not retried but shown at
  // once.
  engine().Get<HttpClient>().Send(
      {.url = DefaultChannelUrl("/check")},
      Bind(this, [this, request, code = std::to_string(status)](const HttpResponse& response) {
        if (response.state != HttpState::Finished) return ShowFailure(request, kServersDown, "", Leave::WithoutLogout);
        // Something else may answer at this address, so the body decides here and not the status.
        if (response.body.find(kServiceId) == std::string::npos)
          return ShowFailure(request, kServersDown, code, Leave::WithoutLogout);
        if (MayRetry()) return Send(request);
        ShowFailure(request, kNoConnection, code, Leave::WithoutLogout);
      }));
}

// A reply without data is asked for again, a second later.
void WebClient::AskChannel(std::string path, HttpFields form, int attempts, Reply callback) {
  CoStartCMSService(path, form, [=, this](const std::string* body) {
    // ProcessResult calls this before it returns, so references are enough here. The delayed call
    // below outlives them and takes copies.
    ProcessResult(path, body, [&](const ValueMap* data) {
      // A null body means that the request was given up, so nothing is asked again. Starting from
      // 10 attempts, the tenth reply is passed on even if it has no data.
      if (data || !body || attempts <= 1) return callback(data);
      engine().scheduler.CallLater(
          &object(), 1, [=, this] { AskChannel(path, form, attempts - 1, callback); }, 0, true);
    });
  });
}

void WebClient::LoadConfig(std::function<void(Loaded)> callback) {
  AskChannel("/config", {}, kAttempts, [callback = std::move(callback)](const ValueMap* data) {
    if (!data) return callback(Loaded::Nothing);
    // Part means that data came but ReadConfigs returned false; Nothing means that no data came at
    // all.
    callback(GlobalData::Instance()._database->cmsDB->ReadConfigs(*data) ? Loaded::All : Loaded::Part);
  });
}

void WebClient::LoadServers(std::function<void(Loaded)> callback) {
  const HttpFields form{{"deviceid", DeviceId(PersistentFolder())},
                        {"gameservice_playerid", engine().Get<SignIn>().UserId()}};
  AskChannel("/servers", form, kAttempts, [callback = std::move(callback)](const ValueMap* data) {
    if (!data) return callback(Loaded::Nothing);
    callback(GlobalData::Instance()._database->cmsDB->ReadServers(*data) ? Loaded::All : Loaded::Part);
  });
}

void WebClient::GetTokenByDeviceId(std::function<void(const std::string&)> callback) {
  // With one attempt a reply without data is final, and the callback gets an empty token.
  AskChannel("/custom_token", {{"deviceid", DeviceId(PersistentFolder())}}, 1,
             [callback = std::move(callback)](const ValueMap* data) {
               callback(data ? TextOf(*data, "token") : std::string());
             });
}

// ---- Keys of the tables ----

// False unless the reply has a key for every version asked for, and nothing else.
static bool TakeKeys(const ValueMap& reply, std::map<int32_t, std::string>& keys) {
  const Value* status = reply.Find("status");
  const ValueList* infos = reply.FindList("tableCryptoInfos");
  if (!status || AsInt32(*status) != 1 || !infos) return false;
  for (const Value& info : *infos) {
    const Value* version = info.Map() ? info.Map()->Find("version") : nullptr;
    // An entry without a version looks for -1, and its text stays empty, so the test below turns
    // it down in any case.
    const auto key = keys.find(version ? AsInt32(*version) : -1);
    const std::string text = version ? TextOf(*info.Map(), "cryptoKey") : std::string();
    if (key == keys.end() || text.find_first_not_of(" \t\r\n") == std::string::npos) return false;
    key->second = text;
  }
  // A key still empty belongs to a version that the reply left out: asked for 3 and 5 and told
  // only 3, this gives false.
  return std::none_of(keys.begin(), keys.end(), [](const auto& entry) { return entry.second.empty(); });
}

void WebClient::LoadTablesCryptoKey(std::function<void(bool)> callback) {
  auto& keys = GlobalData::Instance()._dicTableCryptoKey;
  keys.clear();
  std::string versions;
  // Each version starts with an empty key, the mark for "not answered" in TakeKeys. emplace
  // succeeds once per version, so tables with 3, 3 and 5 ask for "3,5".
  for (const auto& table : TableLoaderList::Instance().Tables())
    if (keys.emplace(table->pCryptoVersion, "").second)
      versions += (versions.empty() ? "" : ",") + std::to_string(table->pCryptoVersion);

  AskChannel("/GetTableCryptoInfos", {{"tableVersions", versions}}, 1,
             [&keys, callback = std::move(callback)](const ValueMap* data) {
               // After a bad reply the map may be half filled, but no table has been given a key
               // from it.
               if (!data || !TakeKeys(*data, keys)) return callback(false);
               for (const auto& table : TableLoaderList::Instance().Tables())
                 table->pCryptokey = keys[table->pCryptoVersion];
               callback(true);
             });
}
