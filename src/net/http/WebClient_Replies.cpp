/*
 * Decides what becomes of a request once it is sent, and turns the bytes of a reply into values
 * for whoever asked. Send passes each response to OnReply or OnChannelReply, which answer, send
 * again, ask whether the servers are alive or show a failure. One shared Request travels along all
 * these paths, and the first Answer uses up its callback. _task_retry_count goes back to 0 on
 * success and when the retries run out, so it counts failures across requests and not for each
 * one.
 */
#include "core/EditorDebug.h"
#include "core/ScriptExtensions.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "engine/value/MessagePack.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"

using namespace engine;

static constexpr int kMostRetries = 10;

// ---- What a reply says ----

void WebClient::ProcessResult(const std::string& method, const std::string* body, const Reply& callback) {
  // A null body, unreadable bytes and a value that is no map all end the same way: a line in the
  // log and null data for the callback.
  const std::optional<Value> reply = body ? ReadMessagePack(AsBytes(*body)) : std::nullopt;
  const ValueMap* map = reply ? reply->Map() : nullptr;
  if (!map) EditorDebug::LogError("error cmd " + method);

  const Value* current_time = map ? map->Find("current_time") : nullptr;
  const auto& account = GlobalData::Instance()._database->account;
  // Set before the callback runs, so the callback already sees the server's time.
  if (account && current_time && !current_time->IsNothing())
    account->current_time = ScriptExtensions::AsInt(current_time->ToText());

  // The data lies inside `reply` and is gone when this method returns; a callback must copy what
  // it wants to keep.
  if (callback) callback(map ? map->FindMap("data") : nullptr);
}

WebClient::RawReply WebClient::Processed(std::string method, Reply callback, std::function<void()> given_up) {
  return [method = std::move(method), callback = std::move(callback),
          given_up = std::move(given_up)](const std::string* body) {
    // Only a null body counts as given up. Without a given_up function the callback hears of it
    // instead, with null data.
    if (!body && given_up) return given_up();
    ProcessResult(method, body, callback);
  };
}

// Whoever asked hears it now, and never again.
void WebClient::Answer(Request& request, const std::string* body) {
  // Emptied before the call, so a second Answer for this request, even from within the callback,
  // finds nothing to call.
  const RawReply callback = std::exchange(request.callback, nullptr);
  try {
    if (callback) callback(body);
  } catch (...) {
    LogException(request.method);
  }
}

void WebClient::Refuse(RawReply callback) {
  // Goes through the inbox instead of being called here, so the asker is not called back in the
  // middle of its own request.
  engine().inbox.Post([callback = std::move(callback)] {
    if (callback) callback(nullptr);
  });
}

// ---- What becomes of a request ----

void WebClient::Send(const RequestPtr& request) {
  engine().Get<HttpClient>().Send(request->http, Bind(this, [this, request](const HttpResponse& response) {
                                    request->to_channel ? OnChannelReply(request, response)
                                                        : OnReply(request, response);
                                  }));
}

// Sends again what the server had no time for, without end; from the fourth time on, a second later.
void WebClient::SendAfterTimeOut(const RequestPtr& request) {
  // Time-outs are counted in the request itself and use up none of the retries that MayRetry
  // grants.
  if (++request->time_outs < 4) return Send(request);
  engine().scheduler.CallLater(
      &object(), 1, [this, request] { Send(request); }, 0, true);
}

void WebClient::OnReply(const RequestPtr& request, const HttpResponse& response) {
  if (response.state != HttpState::Finished) return OnLost(request, response.state, "0", Leave::WithoutLogout);
  // Taken before the status is looked at, so refused replies renew the cookie too.
  if (response.set_cookie) _rest_api_cookie = *response.set_cookie;
  if (response.Succeeded()) {
    _task_retry_count = 0;
    _task_done_for_api = true;
    return Answer(*request, &response.body);
  }

  const int status = response.status;
  EditorDebug::LogError("RESTAPI ERROR (CMD) = " + request->http.url + request->method);
  EditorDebug::LogError("www StatusCode = " + std::to_string(status));
  EditorDebug::LogError("www Message = " + response.message);
  // These are shown at once, without a retry. Others, such as 403, go to CheckHealth, except 408,
  // which is simply sent again.
  if (status == 401 || status == 404 || (status >= 500 && status <= 600) || status == 999)
    ShowFailure(request,
                status != 401                  ? kNoAnswer
                : response.body == "elsewhere" ? kElsewhere
                                               : kUnknownHere,
                std::to_string(status), Leave::WithLogoutFromDungeonsToo);
  else if (status == 408)
    SendAfterTimeOut(request);
  else
    CheckHealth(request, status);
}

void WebClient::OnLost(const RequestPtr& request, HttpState state, const std::string& code, Leave leave) {
  // Indexed by the number of the state, so the order must be that of HttpState.
  static constexpr const char* kNames[] = {"Finished", "Error", "Aborted", "ConnectionTimedOut", "TimedOut"};
  EditorDebug::LogError(
      "HTTP REQUEST ERROR  originalRequest.State = " + std::string(kNames[static_cast<size_t>(state)]) +
      ", retry = " + std::to_string(_task_retry_count + 1));
  // The log above adds 1 because the failure is counted only here. With the count at 10 it says
  // 11, MayRetry refuses and the player is asked.
  if (MayRetry()) return Send(request);
  ShowFailure(request, kNoConnection, code, leave);
}

// The game server refuses something: is it only that, or are the servers gone?
void WebClient::CheckHealth(const RequestPtr& request, int status) {
  Around().show_wait(false, false);
  engine().Get<HttpClient>().Send(
      {.url = DefaultChannelUrl("/health-check")},
      Bind(this, [this, request, code = std::to_string(status)](const HttpResponse& response) {
        // Any success will do here, whereas CheckChannel also looks for the service id in the
        // body.
        if (!response.Succeeded()) return ShowFailure(request, kServersDown, code, Leave::WithLogout);
        if (MayRetry()) return Send(request);
        ShowFailure(request, kNoConnection, code, Leave::WithLogout);
      }));
}

// Counts one more failure. After the last the count begins anew.
bool WebClient::MayRetry() {
  if (++_task_retry_count <= kMostRetries) return true;
  _task_retry_count = 0;
  return false;
}

void WebClient::ShowFailure(const RequestPtr& request, int32_t text, const std::string& code, Leave leave) {
  Around().show_wait(false, false);
  std::string message = TableManager::GetString(text);
  if (message.empty()) message = "Please Check Your Internet.";  // the texts are not loaded yet
  if (!code.empty()) message += "\nCODE : " + code;

  // A question that is lost, because there is no screen or it changes, is no reason to wait for ever.
  auto lost = Bind(this, [this, request] {
    engine().scheduler.CallLater(
        &object(), 1, [this, request] { Send(request); }, 0, true);
  });
  // Shared with the button's callback below. If that callback is destroyed without having been
  // called, the last owner runs this deleter, finds false and has the request sent again after a
  // second.
  const std::shared_ptr<bool> answered(new bool(false), [lost](bool* answered) mutable {
    if (!*answered) lost();
    delete answered;
  });
  Around().show_error(message, TableManager::GetString(336 /* OK */), Bind(this, [this, request, leave, answered] {
                        *answered = true;
                        // In a dungeon the button means another try, so the run is not lost. Only
                        // the refusals that OnReply shows directly lead out of it.
                        if (leave != Leave::WithLogoutFromDungeonsToo && Around().in_dungeon()) return Send(request);
                        GiveUp(request, leave);
                      }));
}

void WebClient::GiveUp(const RequestPtr& request, Leave leave) {
  Around().show_wait(false, false);
  // Set just around Answer, so that CoStartCMSService refuses what the callback asks for on the
  // way out. Answer catches what the callback throws, so the flag is taken back.
  _is_leaving = true;
  Answer(*request, nullptr);
  _is_leaving = false;
  Around().back_to_logo(leave != Leave::WithoutLogout);
}
