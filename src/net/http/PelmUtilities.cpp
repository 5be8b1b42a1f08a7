/*
 * Sends forms to one web agent and sorts out the JSON that comes back. Each RequestData overload
 * settles who is asking and passes a Request to Send, which adds the enciphered ids and the
 * standing fields. The reply goes to OnSuccess or OnFailed, which call the shared hooks first and
 * the request's own delegate after them. The standing fields stay with the client from one request
 * to the next until ClearField.
 */
#include "net/http/PelmUtilities.h"

#include "core/EditorDebug.h"
#include "core/GameUtils.h"
#include "engine/crypto/Base64.h"
#include "engine/crypto/WideCipher.h"
#include "engine/storage/Settings.h"

using namespace engine;

namespace PelmUtilities {

static std::string Setting(std::string_view name) { return Engine::Current().Get<Settings>().Text(name); }

// Read once, when the object is made, whereas CryptoKeys asks the settings at each call.
ServerInfo::ServerInfo()
    : game_host(Setting("utility_game_host")),
      webagent_ip(Setting("utility_webagent_ip")),
      webagent_url(Setting("utility_webagent_url")) {}

// ---- Results ----

static int32_t ErrorOf(const ValueMap& reply) {
  // A missing error and one that isn't an integer both count as 0, which means no error.
  const Value* error = reply.Find("error");
  const int64_t* number = error ? error->Int() : nullptr;
  return number ? static_cast<int32_t>(*number) : 0;
}

ResultBase::ResultBase(std::string text) : RawResult(std::move(text)) {
  // `text` has been moved into the member by now, so the member is what gets parsed. It keeps the
  // raw reply even when parsing fails.
  const std::optional<Value> reply = ReadJson(RawResult);
  if (!reply || !reply->Map() || !reply->Map()->Contains("result")) {
    EditorDebug::LogError("HAS NO RESULT FIELD");
    Error = -1;
    return;
  }
  Error = ErrorOf(*reply->Map());
  // A result that is there but is no map, such as a plain number, leaves the dictionary empty
  // without setting an error; it can still be found in RawResult.
  if (const ValueMap* result = reply->Map()->FindMap("result")) ResultDictionary = *result;
}

// ---- Cipher ----

std::string CryptoKeys::Key() { return Setting("utility_key"); }
std::string CryptoKeys::IV() { return Setting("utility_vector"); }

std::string AES::EncryptString(const std::string& text) {
  if (text.empty()) return {};
  const auto key = FromBase64(CryptoKeys::Key()), vector = FromBase64(CryptoKeys::IV());
  // Both settings must decode before they are dereferenced. A bad key, a bad vector and a failed
  // encipherment all end the same way: a logged error and an empty text.
  const auto cipher = key && vector ? EncipherWide(*key, *vector, AsBytes(text)) : std::nullopt;
  if (!cipher) EditorDebug::LogError("a text could not be enciphered: check the utilities' key and vector");
  return cipher ? ToBase64(*cipher) : std::string();
}

// ---- Requests ----

WebClient& WebClient::Instance() { return LastingInstance<WebClient>("_WebClient"); }

WebClient::Hooks& WebClient::Events() { return Engine::Current().Get<Hooks>(); }

void WebClient::AddFieldData(const std::string& key, const std::string& value) {
  if (key.empty()) return EditorDebug::LogError("AddFieldData Error : no key");
  if (value.empty()) return EditorDebug::LogError("AddFieldData Error : no value , key=" + key);
  field_string.emplace(key, value);
}

void WebClient::AddBinaryData(const std::string& key, ByteView value) {
  if (key.empty()) return EditorDebug::LogError("AddFieldData Error : no key");
  // Tests the pointer, not the length: an empty view that points somewhere is accepted.
  if (!value.data()) return EditorDebug::LogError("AddFieldData Error : no value");
  field_binary.emplace(key, AsText(value));
}

void WebClient::ClearField() {
  field_string.clear();
  field_binary.clear();
}

void WebClient::RequestData(const std::string& reqid) { RequestData(reqid, {}, {}); }

// The device's id stands in for the user. The user stays empty, and OnFailed then leaves "userno"
// out of its log.
void WebClient::RequestData(const std::string& reqid, WebClientDelegate success, WebClientErrorDelegate failed) {
  EditorDebug::Log("1 reqid " + reqid);
  Send({reqid, GameUtils::GetUniqueID(), "", std::move(success), std::move(failed), {}});
}

void WebClient::RequestData(const std::string& reqid, const std::string& userno, WebClientDelegate success,
                            WebClientErrorDelegate failed) {
  if (userno.empty()) return EditorDebug::LogError("RequestData() Invalid Userno : " + userno);
  EditorDebug::Log("2 reqid " + reqid);
  Send({reqid, userno, userno, std::move(success), std::move(failed), {}});
}

void WebClient::RequestData(const std::string& reqid, int32_t userno, WebClientDelegate success,
                            WebClientErrorDelegate failed) {
  // Converted before the check so that the log can name the refused number. With 0 or less nothing
  // is sent, and neither delegate is called.
  const std::string number = std::to_string(userno);
  if (userno <= 0) return EditorDebug::LogError("RequestData() Invalid Userno : " + number);
  EditorDebug::Log("3 reqid " + reqid);
  Send({reqid, number, number, std::move(success), std::move(failed), {}});
}

void WebClient::Send(Request request) {
  if (Events().eventWebRequestShowLoading) Events().eventWebRequestShowLoading(true);
  // One timestamp serves both ids: a request "shop" at time 1000 is enciphered as "shop:1000".
  const std::string time = std::to_string(GameUtils::GetCurrentTimestamp());
  request.form = {{"clientid", AES::EncryptString(request.client + ":" + time)},
                  {"requestid", AES::EncryptString(request.id + ":" + time)}};
  // The fields are copied as they are now, so later additions reach later requests only. Within
  // each map they go out in the order of their keys.
  request.form.insert(request.form.end(), field_string.begin(), field_string.end());
  request.form.insert(request.form.end(), field_binary.begin(), field_binary.end());

  engine().Get<HttpClient>().Send(
      {.url = ServerInfo::Instance().webagent_url, .form = request.form},
      Bind(this, [request](const HttpResponse& response) {
        // Status 0 means that no reply came at all; otherwise the text reads like "404 Not Found".
        const std::string error =
            response.status ? std::to_string(response.status) + " " + response.message : "no reply";
        response.Succeeded() ? OnSuccess(request, response.body) : OnFailed(request, error, response.body);
        if (Events().eventWebRequestShowLoading) Events().eventWebRequestShowLoading(false);
      }));
}

// A success status isn't enough. A body that is no JSON map is passed on to OnFailed, and a
// nonzero error in it ends here, before any hook or delegate.
void WebClient::OnSuccess(const Request& request, const std::string& text) {
  EditorDebug::Log("WEB RequestData : " + text);
  const std::optional<Value> reply = ReadJson(text);
  const ValueMap* map = reply ? reply->Map() : nullptr;
  if (!map) return OnFailed(request, "the reply is no JSON", text);
  if (const int32_t error = ErrorOf(*map)) return EditorDebug::Log(std::to_string(error));
  const Value* result = map->Find("result");
  // Without a "result" the hook gets an empty Value, and the delegate still runs, with a
  // ResultBase whose Error is -1.
  if (Events().eventWebRequestSuccess) Events().eventWebRequestSuccess(result ? *result : Value());
  if (request.success) request.success(ResultBase(text));
}

void WebClient::OnFailed(const Request& request, const std::string& error, const std::string& text) {
  EditorDebug::LogError("URL " + ServerInfo::Instance().webagent_url);
  EditorDebug::LogError("reqid " + request.id + (request.user.empty() ? "" : " userno " + request.user));
  EditorDebug::LogError("Error : " + request.id + " - " + error);
  EditorDebug::LogError("ErrorTEXT : " + text);
  EditorDebug::LogError("Web Server Error");
  // The hook gets a view of this local text, so it must copy what it wants to keep after the call.
  const std::string body = EncodeForm(request.form);
  if (Events().eventWebRequestFailed) Events().eventWebRequestFailed(request.id, AsBytes(body));
  if (request.failed) request.failed({request.id, error});
}

}  // namespace PelmUtilities
