/*
 * Keeps a guild's board up to date by polling, and shows the hero's own posts before the server
 * has returned them. Refresh sends a request, TakePosts merges the reply and sets the timer for
 * the next one, and RefreshForce starts the round again. Each Refresh cancels the waiting timer,
 * so one chain of calls runs at a time. BoardPosts keeps its list sorted, and both id lookups
 * depend on that.
 */
#include "ui/social/guild/UIGuildBoard.h"

#include "data/PlayedHero.h"
#include "game/commands/social/GuildCommands.h"
#include "records/Guild.h"
#include "ui/social/SocialScreens.h"

using namespace Social;

REGISTER_COMPONENT(UIGuildBoard);
OPERATIONS(UIGuildBoard, OnEndDragAction, OnClick_Write);

// ---- The posts ----

void BoardPosts::AddOwn(std::string player_name, std::string message) {
  _posts.insert(_posts.begin(), {0, std::move(player_name), std::move(message)});
}

bool BoardPosts::Merge(const std::vector<std::shared_ptr<DBGame_tb_guild_board>>& received) {
  // Taken before anything is added, this keeps old posts from replacing a new one. With own "hi"
  // above 12 and 9, a received 13 "hi" replaces it, but a 5 "hi" from further back does not.
  const int32_t oldest = OldestId();
  bool has_news = false;
  for (const auto& post : received) {
    if (post->id <= 0 || std::ranges::count(_posts, post->id, &Post::id) > 0) continue;
    has_news = true;
    const auto own = std::ranges::find_if(_posts, [&](const Post& shown) {
      return shown.id == 0 && post->id > oldest && shown.player_name == post->player_name &&
             shown.message == post->message;
    });
    if (own != _posts.end()) _posts.erase(own);
    _posts.push_back({post->id, post->player_name, post->message});
  }
  // Unnumbered posts sort as the highest id and so stay on top; the stable sort keeps their order
  // among themselves.
  std::ranges::stable_sort(_posts, std::greater(), [](const Post& post) { return post.id == 0 ? INT32_MAX : post.id; });
  return has_news;
}

int32_t BoardPosts::NewestId() const {
  const auto newest = std::ranges::find_if(_posts, [](const Post& post) { return post.id > 0; });
  return newest == _posts.end() ? 0 : newest->id;
}

// ---- Reading ----

void UIGuildBoard::Refresh(int32_t index, bool history) {
  CancelCall("RefreshForce");
  const DBGame_GuildInfo* own = Guilds::OwnGuild();
  if (!own) return;
  // Who was sent away from one guild does not bring its posts to the next.
  if (std::exchange(_guild_id, own->guild->id) != own->guild->id) ClearBoard();
  WebClientController::Guild_Get_Board_Contents(
      _offset, history ? 0 : _guild_board_contents.NewestId(),
      Bind(this, [=, this](const Received& received) { TakePosts(received, index, history); }));
}

void UIGuildBoard::RefreshForce() {
  _offset = 0;
  Refresh(0, false);
}

void UIGuildBoard::TakePosts(const Received& received, int32_t index, bool history) {
  constexpr float kShortestWait = 3, kLongestWait = 30;
  if (!received) {
    _arrived_first = true;
    return;
  }
  // Each empty reply adds a second to the wait, and any post sets it back to 3. After 27 empty
  // replies in a row it reaches 30 and no timer is set, until another Refresh brings posts. A
  // board without posts stays at 3.
  if (!history) _waittime = received->empty() && _guild_board_contents.Count() > 0 ? _waittime + 1 : kShortestWait;
  // Who reads further up is left there while nothing new comes.
  if (_guild_board_contents.Merge(*received)) ShowPosts(index);
  CancelCall("RefreshForce");
  if (_waittime < kLongestWait && IsRunning()) CallLater("RefreshForce", _waittime, [this] { RefreshForce(); });
}

void UIGuildBoard::ShowPosts(int32_t index) {
  if (!_looplistview->IsInitialized()) _looplistview->Init(0, Bind(this, &UIGuildBoard::OnGetItemByIndex));
  _looplistview->SetCount(_guild_board_contents.Count());
  _looplistview->MoveTo(index);
}

SceneObject* UIGuildBoard::OnGetItemByIndex(ListView& list, int32_t index) {
  if (index >= _guild_board_contents.Count()) return nullptr;
  const BoardPosts::Post& post = _guild_board_contents.All()[static_cast<size_t>(index)];
  SceneObject* row = list.NewRow("BoardMessage");
  row->GetComponentInChildren<Text>()->SetText(
      engine::Format("{0} : {1}", Shown(post.player_name), Shown(post.message, kLongestNotice)));
  return row;
}

void UIGuildBoard::OnEndDragAction() {
  constexpr int32_t kPostsOnPage = 100;
  const float position = _looplistview->Position().y;
  if (position < 0) return RefreshForce();
  if (position < 1 || _arrived_first) return;
  _offset += kPostsOnPage;
  // The present count is the index of the first older post: with 100 held, the list moves to index
  // 100 once more have come.
  Refresh(_guild_board_contents.Count(), true);
}

void UIGuildBoard::ClearBoard() {
  _guild_board_contents.Clear();
  _looplistview->SetCount(0);
}

// ---- Writing ----

void UIGuildBoard::OnClick_Write() {
  constexpr int32_t kMostRepeats = 3;
  PlayButtonSound();
  const std::string message = Utils::CleanWords(_input->GetText());
  if (!Guilds::OwnGuild()) return;
  if (message.empty()) return Tell(245904 /* Write something first */);
  // The first sending counts 0 and repeats count 1 to 3, so the same text passes four times in a
  // row and the fifth is refused.
  _last_msg_same_count = message == _last_msg ? _last_msg_same_count + 1 : 0;
  if (_last_msg_same_count > kMostRepeats) return Tell(245913 /* That is on the board already */);
  _last_msg = message;
  WebClientController::Guild_Write_Board_Contents(message);
  // Merge finds this copy again by name and text, so both must equal what the server sends back.
  _guild_board_contents.AddOwn(TheHero().name, message);
  _input->SetText("");
  ShowPosts(0);
}
