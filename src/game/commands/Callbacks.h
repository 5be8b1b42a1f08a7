#pragma once

// The commands of the game API, one header a family. Each sends a request, applies the reply to the records, tells
// the player of a refusal, and calls back exactly once: with its failure value when the server refused or said nothing
// of use, when the request was given up, and, at once, when it was not even sent. Every callback may be left out.
namespace WebClientController {

template <class... Answers>
using Callback = std::function<void(Answers...)>;

// The records of a reply, in its order. Where a command gives an optional list, none means that it failed.
template <class Record>
using Records = std::vector<std::shared_ptr<Record>>;

}  // namespace WebClientController
