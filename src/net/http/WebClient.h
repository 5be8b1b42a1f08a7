#pragma once
#include "engine/core/Component.h"
#include "engine/net/Http.h"
#include "engine/value/Value.h"

struct DBGame_tb_player_tickets;

// Carries all requests to the servers. Commands to the game API wait in a queue and go out one at a time;
// those to the channel server, and the login, go at once. There is one for the whole process.
//
// It sends again what got lost, ten times, and then tells the player. A request that cannot succeed ends on
// the way back to the logo scene. In every case it calls back exactly once, in a later frame.
class WebClient final : public engine::Component {
 public:
  // The "data" of the reply; none when the reply had none, or when the request was given up.
  using Reply = std::function<void(const engine::ValueMap* data)>;

  // Made at its first use.
  static WebClient& Instance();

  // ---- Game API ----

  // Queues a command, such as "/player/get". While it waits the screen shows that it does, if `show_loading`.
  // If the request is given up, `given_up` is called in place of `callback`, where there is one.
  void Post(std::string method, std::optional<engine::ValueMap> data, Reply callback, bool show_loading = true,
            bool visible_loading_bar = true, std::function<void()> given_up = {});
  // Neither of them waits for the reply to what was sent last.
  bool IsAllTaskDone() const { return _queueAPIService.empty(); }
  void WaitForTaskAllDone(std::function<void()> finishCallback = {});
  // Whether all commands have been answered, too.
  bool IsIdle() const { return IsAllTaskDone() && _task_done_for_api; }

  // Sent at once, without the token there was.
  void Login(Reply callback);
  void Register(Reply callback);
  // Who this device and its user are.
  static engine::ValueMap GetLoginData();
  static void SetApiServerAddress(const std::string& address, const std::string& port);

  // Asks how many tickets for the boss rush there are by now; the callback follows in every case.
  void Player_GetTickets(std::function<void()> callback = {});

  // From the reply to the login, and sent exactly as it came. Empty before a login; none after one whose
  // reply had no token.
  std::optional<std::string> _jwt_token = "";

  // ---- Channel server ----

  enum class Loaded {
    Nothing,  // no reply could be read
    Part,     // the reply lacks something vital
    All,
  };
  // Loads the service's settings, and its servers, into `GlobalData`.
  void LoadConfig(std::function<void(Loaded)> callback);
  void LoadServers(std::function<void(Loaded)> callback);
  // For signing in a guest; empty if there is none to be had.
  void GetTokenByDeviceId(std::function<void(const std::string&)> callback);
  // The keys of the table files, into their loaders.
  void LoadTablesCryptoKey(std::function<void(bool)> callback);

  // ---- What the game does for it: app/Connections.cpp sets all of these. ----
  struct Surroundings {
    // By the panels. Both are ignored while there is no screen.
    std::function<void(bool show, bool loading_bar)> show_wait = [](bool, bool) {};
    // A message with one button. When `closed` is forgotten, the request is sent again.
    std::function<void(std::string text, std::string button, std::function<void()> closed)> show_error = [](auto, auto,
                                                                                                            auto) {};
    // The HUD's badge for the roulette is up, or its panel is open.
    std::function<bool()> shows_roulette = [] { return false; };

    // By the app. A dungeon is never left because of the network: its requests are sent again and again.
    std::function<bool()> in_dungeon = [] { return false; };
    // Loads the scene "Logo", after signing out if `log_out`.
    std::function<void(bool log_out)> back_to_logo = [](bool) {};
  };
  static Surroundings& Around();

  void OnCreated() override;
  void OnStarted() override;
  void OnFixedStep() override;

 private:
  // The body of a reply with a success status; none when the request was given up.
  using RawReply = std::function<void(const std::string* body)>;

  struct APIServiceTask {
    std::string method;
    std::optional<engine::ValueMap> data;
    RawReply callback;
    bool show_loading, visible_loading_bar;
    std::string user;  // who was signed in: nobody else may send it
  };
  // One request on its way, as it was first built: that is how it is sent again.
  struct Request {
    std::string method;
    engine::HttpRequest http;
    RawReply callback;
    bool to_channel = false;
    int time_outs = 0;  // answers with status 408
  };
  using RequestPtr = std::shared_ptr<Request>;
  static constexpr int32_t kServersDown = 334, kNoConnection = 335, kNoAnswer = 343, kUnknownHere = 260010,
                           kElsewhere = 260011;  // texts
  enum class Leave { WithLogout, WithoutLogout, WithLogoutFromDungeonsToo };

  // Queue and envelope: WebClient.cpp
  engine::Task<> CoSequenceAPIService();
  engine::Task<> CoWaitForTaskAllDone(std::function<void()> finishCallback);
  bool SendNextTask();
  void StartRestAPIService(const std::string& method, const std::optional<engine::ValueMap>& data, RawReply callback);
  engine::HttpFields MakeHeaders(const std::string& cookie) const;

  // What becomes of a request: WebClient_Replies.cpp
  static void ProcessResult(const std::string& method, const std::string* body, const Reply& callback);
  static RawReply Processed(std::string method, Reply callback, std::function<void()> given_up = {});
  void Send(const RequestPtr& request);
  void SendAfterTimeOut(const RequestPtr& request);
  void OnReply(const RequestPtr& request, const engine::HttpResponse& response);
  void OnLost(const RequestPtr& request, engine::HttpState state, const std::string& code, Leave leave);
  void CheckHealth(const RequestPtr& request, int status);
  bool MayRetry();
  void ShowFailure(const RequestPtr& request, int32_t text, const std::string& code, Leave leave);
  void GiveUp(const RequestPtr& request, Leave leave);
  static void Answer(Request& request, const std::string* body);
  void Refuse(RawReply callback);

  // Channel server: WebClient_Channel.cpp
  static std::string DefaultChannelUrl(std::string_view path);
  void CoStartCMSService(std::string_view path, engine::HttpFields form, RawReply callback);
  void OnChannelReply(const RequestPtr& request, const engine::HttpResponse& response);
  void CheckChannel(const RequestPtr& request, int status);
  void AskChannel(std::string path, engine::HttpFields form, int attempts, Reply callback);

  // Countdowns: WebClient_Clock.cpp
  void CountDown(int32_t seconds);
  void CountTickets(DBGame_tb_player_tickets& tickets, int32_t seconds);
  static void CountRoulette(float& remaining, int32_t seconds);

  std::string _channel_server_address;  // set by the first request to it
  std::string api_server_address, api_server_port = "12113";
  std::string _cms_api_cookie, _rest_api_cookie;
  int64_t _last_request_number = 0;  // to the game API: by it the server knows a request that is sent again
  bool _task_done_for_api = false;   // the last request to the game API has succeeded
  int _task_retry_count = 0;
  bool _is_leaving = false;  // a request is being given up: nothing new is sent
  std::deque<APIServiceTask> _queueAPIService;
  float _tick_delta_time = 0;
};
