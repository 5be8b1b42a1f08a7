/*
 * Runs HTTP requests through libcurl on a thread of its own and answers through the inbox. Send
 * builds a Transfer on the caller's thread and hands it over under a lock; Run gives it to curl's
 * multi handle, drives it and posts a response when it ends, fails or takes too long. The
 * callbacks stay behind in Waiting and are found by ticket, so the first answer delivered for a
 * ticket counts and later ones find nothing.
 */
#include "engine/net/Http.h"

#include <atomic>
#include <curl/curl.h>
#include <thread>

#include "engine/core/Log.h"
#include "engine/net/Inbox.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;
using Ticket = HttpClient::Ticket;

// Makes a deleter of a C function, so that a unique_ptr can own what curl hands out.
template <auto kFree>
struct Free {
  void operator()(auto* thing) const { kFree(thing); }
};

// The address for the log: without sign-in names, query and fragment, which may hold secrets.
std::string Loggable(const std::string& url) {
  std::string shown = url.substr(0, url.find_first_of("?#"));
  const size_t host = shown.find("//") == std::string::npos ? 0 : shown.find("//") + 2;
  const size_t sign = shown.substr(0, shown.find('/', host)).rfind('@');
  if (sign != std::string::npos && sign >= host) shown.erase(host, sign + 1 - host);
  return shown;
}

HttpResponse NoReply(HttpState state) {
  HttpResponse response;
  response.state = state;
  return response;
}

// One request on its way. Belongs to the client's thread once it is handed over.
struct Transfer {
  Ticket ticket = 0;
  HttpSettings settings;
  std::unique_ptr<CURL, Free<curl_easy_cleanup>> easy{curl_easy_init()};
  // An empty "Expect" keeps curl from asking leave before it sends a long form.
  std::unique_ptr<curl_slist, Free<curl_slist_free_all>> headers{curl_slist_append(nullptr, "Expect:")};
  std::string form, log_name;
  HttpResponse response;
  Clock::time_point deadline = Clock::time_point::max();  // set once the connection stands

  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(easy.get(), option, value);
  }
  // False when a name or value could break out of its line.
  bool AddHeader(const std::string& name, const std::string& value);
  void Prepare(const HttpRequest& request);

  static size_t OnHeader(const char* data, size_t, size_t size, Transfer* self);
  static size_t OnBody(const char* data, size_t, size_t size, Transfer* self);
  static int OnConnected(Transfer* self, char*, char*, int, int);
};

bool Transfer::AddHeader(const std::string& name, const std::string& value) {
  // The length is given because the view would otherwise end before the zero byte.
  static constexpr std::string_view kBreaks("\r\n\0", 3);
  if (name.find_first_of(kBreaks) != std::string::npos || value.find_first_of(kBreaks) != std::string::npos)
    return false;
  // curl takes "Name;" for a header with an empty value; "Name:" would mean leaving the header
  // out.
  const std::string line = value.empty() ? name + ';' : name + ": " + value;
  // Appending extends the same list, so the old pointer is released, not freed.
  headers.reset(curl_slist_append(headers.release(), line.c_str()));
  return true;
}

// Hands curl pointers to this transfer, its form and its headers. It must therefore stay at its
// address until it is removed from the multi handle.
void Transfer::Prepare(const HttpRequest& request) {
  Set(CURLOPT_PRIVATE, this);
  Set(CURLOPT_URL, request.url.c_str());
  Set(CURLOPT_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_FOLLOWLOCATION, 1L);
  Set(CURLOPT_MAXREDIRS, 5L);
  Set(CURLOPT_PROXY, "");  // straight to the server, as the realtime connection goes
  // Without this, curl may use signals to time out name look-ups, which goes wrong with several
  // threads.
  Set(CURLOPT_NOSIGNAL, 1L);
  Set(CURLOPT_QUICK_EXIT, 1L);  // a name look-up that hangs does not hold up the end
  // Covers the connecting only; the time for the reply is counted from OnConnected.
  Set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(settings.connect_timeout.count()));
  Set(CURLOPT_MAXAGE_CONN, static_cast<long>(settings.keep_alive.count()));
  Set(CURLOPT_HTTPHEADER, headers.get());
  // Setting the fields makes the request a POST; without a form it stays a GET.
  if (!request.form.empty()) {
    form = EncodeForm(request.form);
    Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(form.size()));
    // curl doesn't copy the text, which is why it is kept in the transfer.
    Set(CURLOPT_POSTFIELDS, form.c_str());
  }
  Set(CURLOPT_HEADERFUNCTION, &OnHeader);
  Set(CURLOPT_HEADERDATA, this);
  Set(CURLOPT_WRITEFUNCTION, &OnBody);
  Set(CURLOPT_WRITEDATA, this);
  Set(CURLOPT_PREREQFUNCTION, &OnConnected);
  Set(CURLOPT_PREREQDATA, this);
}

size_t Transfer::OnHeader(const char* data, size_t, size_t size, Transfer* self) {
  std::string_view line(data, size);
  while (line.ends_with('\n') || line.ends_with('\r')) line.remove_suffix(1);
  HttpResponse& response = self->response;
  if (line.starts_with("HTTP/")) {  // a new reply begins: what came before was a redirection or "continue"
    response = {};
    // In "HTTP/1.1 404 Not Found" the second space is at 12, and the message is what follows.
    // Without a second space it stays empty.
    const size_t reason = line.find(' ', line.find(' ') + 1);
    if (reason != std::string_view::npos) response.message = line.substr(reason + 1);
    return size;
  }
  static constexpr std::string_view kCookie = "set-cookie:";
  // Header names may come in any case. Only the line is lowered here, so `kCookie` must be lower
  // case.
  const bool is_cookie = line.size() >= kCookie.size() &&
                         std::equal(kCookie.begin(), kCookie.end(), line.begin(),
                                    [](char a, char b) { return a == (b >= 'A' && b <= 'Z' ? b + 32 : b); });
  if (is_cookie && !response.set_cookie) {
    line.remove_prefix(kCookie.size());
    // A value of nothing but blanks gives npos, which the minimum turns into the whole rest.
    line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
    response.set_cookie = line;
  }
  return size;
}

size_t Transfer::OnBody(const char* data, size_t, size_t size, Transfer* self) {
  // The body never exceeds the limit, so the subtraction can't wrap, as a sum might. With a limit
  // of 100 and 90 stored, 10 more bytes pass and 11 don't.
  if (size > self->settings.max_body - self->response.body.size()) return 0;  // ends the transfer
  self->response.body.append(data, size);
  return size;
}

// curl calls this when a connection is ready, just before it sends, and again after a redirection.
// Only the first call sets the deadline, so all redirections share one timeout.
int Transfer::OnConnected(Transfer* self, char*, char*, int, int) {
  if (self->deadline == Clock::time_point::max()) self->deadline = Clock::now() + self->settings.timeout;
  return CURL_PREREQFUNC_OK;
}

// Who waits for which answer. Only the game thread touches it, so that callbacks, and what they hold, are
// called and freed there; answers that arrive after the client's end find it gone.
struct Waiting {
  std::unordered_map<Ticket, HttpClient::Done> callbacks;

  void Finish(Ticket ticket, const HttpResponse& response) {
    // Taken out before it is called, so that the callback may itself send or abort, and a second
    // answer finds no entry.
    auto entry = callbacks.extract(ticket);
    if (entry && entry.mapped()) entry.mapped()(response);
  }
};

class CurlHttpClient : public HttpClient {
 public:
  CurlHttpClient(Inbox& inbox, const HttpSettings& settings) : _inbox(inbox), _settings(settings) {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _multi.reset(curl_multi_init());
    // Comes last, since Run uses the multi handle at once.
    _thread = std::thread([this] { Run(); });
  }

  // The wake-up ends a poll that could sleep for up to 30 seconds. Requests still under way get no
  // answer.
  ~CurlHttpClient() override {
    _stopping = true;
    curl_multi_wakeup(_multi.get());
    _thread.join();
  }

  Ticket Send(const HttpRequest& request, Done done) override {
    auto transfer = std::make_unique<Transfer>();
    const Ticket ticket = transfer->ticket = ++_last_ticket;
    _waiting->callbacks.emplace(ticket, std::move(done));
    transfer->settings = _settings;
    transfer->log_name = Loggable(request.url);
    for (const auto& [name, value] : request.headers) {
      if (transfer->AddHeader(name, value)) continue;
      LogError("http", transfer->log_name + ": not sent, the header " + name.substr(0, name.find_first_of("\r\n")) +
                           " holds a line break");
      // Goes through the inbox like any other answer, so `done` is not called before Send has
      // returned the ticket.
      Answer(ticket, NoReply(HttpState::Error));
      return ticket;
    }
    transfer->Prepare(request);
    Hand([&] { _new.push_back(std::move(transfer)); });
    return ticket;
  }

  void Abort(Ticket ticket) override {
    if (!_waiting->callbacks.contains(ticket)) return;
    // A real answer may already be queued; whichever is delivered first counts.
    Answer(ticket, NoReply(HttpState::Aborted));
    Hand([&] { _aborted.push_back(ticket); });
  }

 private:
  template <class F>
  void Hand(F&& add) {
    {
      std::lock_guard guard(_lock);
      add();
    }
    // Wakes the thread after the lock is released, so that it needn't wait for it.
    curl_multi_wakeup(_multi.get());
  }

  void Answer(Ticket ticket, HttpResponse response) {
    // The weak pointer lets an answer be delivered after the client is gone: it then does nothing.
    _inbox.Post([waiting = std::weak_ptr(_waiting), ticket, response = std::move(response)] {
      if (auto alive = waiting.lock()) alive->Finish(ticket, response);
    });
  }

  void Run() {
    while (!_stopping) {
      TakeOver();
      int running = 0;
      curl_multi_perform(_multi.get(), &running);
      CollectFinished();
      curl_multi_poll(_multi.get(), nullptr, 0, EndOverdue(), nullptr);
    }
    // Handles have to leave the multi handle before either is freed.
    for (auto& [easy, transfer] : _running) curl_multi_remove_handle(_multi.get(), easy);
  }

  void TakeOver() {
    std::vector<std::unique_ptr<Transfer>> added;
    std::vector<Ticket> aborted;
    {
      std::lock_guard guard(_lock);
      // Swapping keeps the lock short: curl is called without it.
      added.swap(_new);
      aborted.swap(_aborted);
    }
    for (auto& transfer : added) {
      CURL* easy = transfer->easy.get();
      curl_multi_add_handle(_multi.get(), easy);
      _running.emplace(easy, std::move(transfer));
    }
    // Comes after the adding, so that a request sent and aborted between two rounds is found and
    // removed.
    for (Ticket ticket : aborted)
      std::erase_if(_running, [&](auto& entry) {
        if (entry.second->ticket != ticket) return false;
        curl_multi_remove_handle(_multi.get(), entry.first);
        return true;
      });
  }

  void CollectFinished() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(_multi.get(), &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      // Copied now, because the message is no longer valid once Finish removes the handle.
      const CURLcode code = message->data.result;
      // The extracted entry owns the transfer until the end of this round, so Finish can still use
      // it.
      auto entry = _running.extract(message->easy_handle);
      Finish(*entry.mapped(),
             code == CURLE_OK                   ? HttpState::Finished
             : code == CURLE_OPERATION_TIMEDOUT ? HttpState::ConnectionTimedOut
                                                : HttpState::Error,
             curl_easy_strerror(code));
    }
  }

  // Ends what has taken too long; the milliseconds until the next look.
  int EndOverdue() {
    const Clock::time_point now = Clock::now();
    Clock::time_point next = now + std::chrono::seconds(30);
    std::erase_if(_running, [&](auto& entry) {
      // Before a connection stands the deadline is the greatest time there is, so such a transfer
      // is not ended here.
      if (entry.second->deadline > now) {
        next = std::min(next, entry.second->deadline);
        return false;
      }
      Finish(*entry.second, HttpState::TimedOut, "no whole reply in time");
      return true;
    });
    // Rounded up: 1.2 ms becomes 2. Rounded down, the last fraction would be 0 and the loop would
    // spin until the deadline.
    return static_cast<int>(std::chrono::ceil<std::chrono::milliseconds>(next - now).count());
  }

  // Finished means that a whole reply came, whatever its status, so a 404 is Finished too. After a
  // failure, the part of the reply that had arrived is thrown away.
  void Finish(Transfer& transfer, HttpState state, const char* reason) {
    if (state == HttpState::Finished) {
      long status = 0;
      curl_easy_getinfo(transfer.easy.get(), CURLINFO_RESPONSE_CODE, &status);
      transfer.response.status = static_cast<int>(status);
      transfer.response.state = state;
    } else {
      LogWarning("http", transfer.log_name + ": " + reason);
      transfer.response = NoReply(state);
    }
    curl_multi_remove_handle(_multi.get(), transfer.easy.get());
    Answer(transfer.ticket, std::move(transfer.response));
  }

  Inbox& _inbox;
  const HttpSettings _settings;
  Ticket _last_ticket = 0;
  const std::shared_ptr<Waiting> _waiting = std::make_shared<Waiting>();

  std::mutex _lock;
  std::vector<std::unique_ptr<Transfer>> _new;
  std::vector<Ticket> _aborted;
  std::atomic<bool> _stopping = false;

  // Declared before `_running`, so it is destroyed after the transfers.
  std::unique_ptr<CURLM, Free<curl_multi_cleanup>> _multi;
  std::unordered_map<CURL*, std::unique_ptr<Transfer>> _running;  // of the client's thread
  std::thread _thread;
};

}  // namespace

// The fields a = "1 2" and b = "" give "a=1%202&b=".
std::string EncodeForm(const HttpFields& form) {
  auto escaped = [](const std::string& text) {
    std::unique_ptr<char, Free<curl_free>> result(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())));
    return text.empty() ? std::string() : std::string(result.get());
  };
  std::string body;
  for (const auto& [name, value] : form) {
    if (!body.empty()) body += '&';
    body += escaped(name) + '=' + escaped(value);
  }
  return body;
}

std::unique_ptr<HttpClient> MakeHttpClient(Inbox& inbox, const HttpSettings& settings) {
  return std::make_unique<CurlHttpClient>(inbox, settings);
}

}  // namespace engine
