#pragma once
#include "core/MonoSingleton.h"
#include "engine/net/Http.h"
#include "engine/value/Value.h"

// An older way to ask a server, which belongs to the studio's own utilities: a form goes to one web agent,
// and JSON comes back. The game itself asks through the other `WebClient`.
namespace PelmUtilities {

struct ServerInfo : NativeSingleton<ServerInfo> {
  ServerInfo();  // from the settings
  std::string game_host, webagent_ip;
  std::string webagent_url;  // every request goes there
};

struct IResult {
  virtual ~IResult() = default;
};
struct ResultBase : IResult {
  explicit ResultBase(std::string text);
  int32_t Error = 0;  // -1: there is no result
  engine::ValueMap ResultDictionary;
  std::string RawResult;
};
struct ResultError {
  std::string RequestID, WebErrorMessage;
};
using WebClientDelegate = std::function<void(const IResult&)>;
using WebClientErrorDelegate = std::function<void(const ResultError&)>;

// Both are secret, and Base64 texts of 32 bytes.
struct CryptoKeys {
  static std::string Key();
  static std::string IV();
};
struct AES {
  // Empty when there is nothing to encipher, or no key.
  static std::string EncryptString(const std::string& text);
};

class WebClient final : public engine::Component {
 public:
  static WebClient& Instance();

  // Further fields of all requests from now on. Each name is taken once.
  void AddFieldData(const std::string& key, const std::string& value);
  void AddBinaryData(const std::string& key, engine::ByteView value);
  void ClearField();

  // For this device, or for a user by his number. A refusal in the reply is only logged.
  void RequestData(const std::string& reqid);
  void RequestData(const std::string& reqid, WebClientDelegate success, WebClientErrorDelegate failed);
  void RequestData(const std::string& reqid, const std::string& userno, WebClientDelegate success,
                   WebClientErrorDelegate failed);
  void RequestData(const std::string& reqid, int32_t userno, WebClientDelegate success, WebClientErrorDelegate failed);

  // These hear of all requests.
  struct Hooks {
    std::function<void(bool)> eventWebRequestShowLoading;
    std::function<void(const engine::Value& result)> eventWebRequestSuccess;
    std::function<void(const std::string& reqid, engine::ByteView form)> eventWebRequestFailed;
  };
  static Hooks& Events();

 private:
  struct Request {
    std::string id, client, user;
    WebClientDelegate success;
    WebClientErrorDelegate failed;
    engine::HttpFields form;
  };
  void Send(Request request);
  static void OnSuccess(const Request& request, const std::string& text);
  static void OnFailed(const Request& request, const std::string& error, const std::string& text);

  std::map<std::string, std::string> field_string, field_binary;
};

}  // namespace PelmUtilities
