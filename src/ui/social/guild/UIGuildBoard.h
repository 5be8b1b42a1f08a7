#pragma once
#include "ui/social/guild/GuildView.h"

struct DBGame_tb_guild_board;

// The posts of a guild's board, the newest first. What the hero writes stands there at once, and gives way to the
// server's copy when that comes.
class BoardPosts {
 public:
  struct Post {
    int32_t id = 0;  // 0 until the server has numbered it
    std::string player_name, message;
  };

  void AddOwn(std::string player_name, std::string message);
  // Puts the server's posts into their places. False when all were known.
  bool Merge(const std::vector<std::shared_ptr<DBGame_tb_guild_board>>& received);
  void Clear() { _posts.clear(); }

  const std::vector<Post>& All() const { return _posts; }
  int32_t Count() const { return static_cast<int32_t>(_posts.size()); }
  int32_t OldestId() const { return _posts.empty() ? 0 : _posts.back().id; }
  int32_t NewestId() const;

 private:
  std::vector<Post> _posts;
};

// Where members leave short messages. It asks for new ones every few seconds, ever less often while none come, and
// for older ones when the list is pulled past its top.
class UIGuildBoard final : public OwnGuildView {
 public:
  void Init() { _offset = 0; }
  // Asks for new posts, or with `history` for older ones, and then shows that of `index`.
  void Refresh(int32_t index, bool history);
  void ClearBoard();

  void OnEndDragAction();
  void OnClick_Write();

  FIELDS(OwnGuildView, _input, _looplistview)

 private:
  using Received = std::optional<std::vector<std::shared_ptr<DBGame_tb_guild_board>>>;

  void RefreshForce();
  void TakePosts(const Received& received, int32_t index, bool history);
  void ShowPosts(int32_t index);
  SceneObject* OnGetItemByIndex(ListView& list, int32_t index);

  Ref<TextInput> _input;
  Ref<ListView> _looplistview;
  BoardPosts _guild_board_contents;
  int32_t _guild_id = 0;  // whose posts these are
  int32_t _offset = 0;
  float _waittime = 3;          // seconds until it asks again
  bool _arrived_first = false;  // there are no older posts to be had
  std::string _last_msg;
  int32_t _last_msg_same_count = 0;
};
