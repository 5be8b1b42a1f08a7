#pragma once
#include "engine/value/MessagePack.h"
#include "tests/game/OnServer.h"
#include "tests/net/http/FakeHttp.h"

// A callback that fits every command, and notes what it hears.
struct Heard {
  struct Notes {
    int32_t calls = 0;
    bool success = false;  // its first value was true
  };
  std::shared_ptr<Notes> notes = std::make_shared<Notes>();

  void operator()() const { ++notes->calls; }
  void operator()(const auto& first, const auto&...) const {
    ++notes->calls;
    if constexpr (std::is_same_v<std::decay_t<decltype(first)>, bool>) notes->success = first;
  }
};

// Sends commands against every kind of bad reply. Each time the callback must come once and tell of no success, the
// records must be as they were, and no spinner may be left.
struct BadReplies : OnServer {
  struct Command {
    const char* name;
    std::function<void(Heard)> send;  // one without a callback calls `heard` itself
    bool is_credulous = false;        // it is meant to believe replies that others would not
    bool heeds_refusals = false;      // ... but not a refusal or an error
  };

  BadReplies() : _around(WebClient::Around()) {
    must_agree = false;
    _http = static_cast<FakeHttp*>(&engine.Provide<engine::HttpClient>(std::make_unique<FakeHttp>()));
    WebClient::Around().show_wait = [this](bool show, bool) { _is_waiting = show; };
    WebClient::Around().show_error = [](auto, auto, auto closed) { closed(); };
    WebClient::Around().back_to_logo = [this](bool) { _has_left = true; };
  }
  ~BadReplies() override { WebClient::Around() = _around; }

  void Try(const std::vector<Command>& commands) {
    const engine::LogCapture complaints;
    for (const Command& command : commands)
      for (const BadReply& reply : Replies()) Try(command, reply);
  }

 private:
  struct BadReply {
    // Only the credulous believe a refusal or what is doubtful. A success lacks all that belongs to it.
    enum Kind { Failure, Refusal, Doubtful, Success };
    const char* name;
    engine::HttpResponse response;
    Kind kind = Failure;
  };

  static engine::HttpResponse Status(int status, std::string body = {}) {
    return {.state = engine::HttpState::Finished,
            .status = status,
            .message = "",
            .body = std::move(body),
            .set_cookie = {}};
  }
  static engine::HttpResponse Data(engine::Value data) {
    return Status(200,
                  std::string(engine::AsText(engine::WriteMessagePack(engine::ValueMap{{"data", std::move(data)}}))));
  }

  static std::vector<BadReply> Replies() {
    using engine::ValueMap;
    ValueMap wrong = hero().ToMap();
    for (const auto& [key, value] : ValueMap(wrong)) wrong[key] = "wrong";
    for (const char* key : {"result",
                            "items",
                            "item",
                            "player",
                            "players",
                            "raid",
                            "myinfo",
                            "rankers",
                            "myrank",
                            "reward",
                            "rewards",
                            "info",
                            "challenger_infos",
                            "ranklist",
                            "chest",
                            "supplydepot",
                            "supplydepot_member",
                            "my_coupons",
                            "pass_season",
                            "user_cash",
                            "user_cash_bonus"})
      wrong[key] = "wrong";
    return {{"a refusal", Data(ValueMap{{"result", -1}}), BadReply::Refusal},
            {"a refusal in a map", Data(ValueMap{{"result", ValueMap{{"result", -1}}}}), BadReply::Refusal},
            {"an error", Data(ValueMap{{"error", "no"}}), BadReply::Refusal},
            {"values of the wrong type", Data(wrong), BadReply::Doubtful},
            {"no data", Data({})},
            {"rubbish", Status(200, "\xC1 <html>")},
            {"a dropped line", {.state = engine::HttpState::Error}},
            {"status 500", Status(500)},
            {"a bare success", Data(ValueMap{{"result", 1}}), BadReply::Success},
            {"a bare success in a map", Data(ValueMap{{"result", ValueMap{{"result", 1}}}}), BadReply::Success}};
  }

  static std::pair<engine::ValueMap, engine::ValueMap> Records() { return {hero().ToMap(), account().ToMap()}; }

  // Gives every request the same response, until none follows.
  void AnswerAll(const engine::HttpResponse& response) {
    for (int32_t quiet_frames = 0; quiet_frames < 4; ++quiet_frames) {
      engine.Advance(0);  // so that no record counts down
      for (; !_http->waiting.empty(); quiet_frames = 0) _http->Answer(response);
      if (!std::exchange(_has_left, false)) continue;
      WebClient::Instance().Register({});  // the queue goes on after the next login
      _http->Answer(Data({}));
    }
  }

  void Try(const Command& command, const BadReply& reply) {
    SCOPED_TRACE(std::string(command.name) + " against " + reply.name);
    const auto before = Records();
    const auto old_account = std::make_shared<DBGame_tb_account>(account());
    const Heard heard;
    command.send(heard);
    AnswerAll(reply.response);
    EXPECT_EQ(heard.notes->calls, 1);
    EXPECT_FALSE(_is_waiting);
    const bool has_changed = !GlobalData::Instance()._selected_player || Records() != before;
    const bool is_heeded =
        reply.kind == BadReply::Failure || (reply.kind == BadReply::Refusal && command.heeds_refusals);
    if (is_heeded || (reply.kind != BadReply::Success && !command.is_credulous)) {
      EXPECT_FALSE(heard.notes->success);
      EXPECT_FALSE(has_changed);
    }
    if (!has_changed) return;
    GlobalData::Instance()._selected_player = std::make_shared<DBGame_tb_player>(&before.first);
    GlobalData::Instance()._database->account = old_account;
  }

  WebClient::Surroundings _around;
  FakeHttp* _http = nullptr;
  bool _is_waiting = false, _has_left = false;
};
