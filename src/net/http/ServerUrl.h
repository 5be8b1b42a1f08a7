#pragma once

// Where a server is, as settings and server lists say it: "10.0.0.5", "10.0.0.5:8080" or
// "https://play.example". What they leave out is plain HTTP and `port`. The path begins with "/" or is empty.
std::string ServerUrl(std::string_view server, std::string_view port, std::string_view path = {});
