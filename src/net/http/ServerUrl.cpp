#include "net/http/ServerUrl.h"

std::string ServerUrl(std::string_view server, std::string_view port, std::string_view path) {
  std::string url(server);
  if (url.find("://") == std::string::npos) url.insert(0, "http://");
  while (url.ends_with('/')) url.pop_back();
  const size_t host = url.find("://") + 3;
  // The colons inside the brackets of a long address name no port.
  const size_t end = url.find(']', host) == std::string::npos ? host : url.find(']', host);
  if (url.find(':', end) == std::string::npos && !port.empty()) url.append(":").append(port);
  return url.append(path);
}
