#pragma once
#include "engine/core/Bytes.h"

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// The SQLite file in which a world is kept: one row for each page of its books.
class Storage {
 public:
  struct Row {
    std::string book;
    int32_t id = 0;
    engine::Bytes data;  // MessagePack; empty takes the row out
  };

  // Opens the file, or makes it. A damaged one is set aside for a new one. Nothing is kept without a path, or when
  // the file cannot be used. On a full disk it is only read, and nothing can be written until there is room.
  explicit Storage(const std::string& path);
  Storage(const Storage&) = delete;
  ~Storage();

  // What the file held when it was opened; once.
  std::vector<Row> TakeRows() { return std::exchange(_rows, {}); }
  // What it holds now; none without a file.
  std::optional<std::vector<Row>> ReadAgain();
  // Writes all of them or none. What was written outlasts the end of this process, however it comes.
  bool Write(const std::vector<Row>& rows);
  // Takes back what `Mishap` says of a disk that was full, if something can be written by now.
  void LookForRoom();

  // Writes a whole copy, also of a file that a game has open and goes on writing to. False, with a line in the log, if
  // that can't be done; a copy that was there then stays.
  static bool BackUp(const std::string& path, const std::string& copy);

  // What players must be told about the file; empty when all is well.
  const std::string& Mishap() const { return _mishap.empty() ? _write_mishap : _mishap; }

 private:
  int Lock();
  int Open();
  int OpenOrRead();
  bool OpenAgain();
  int MakeFile();
  int OpenFile();
  int ReadRows();
  void Close();
  void SetAside();
  int Run(const char* sql);

  const std::string _path;
  int _lock = -1;
  sqlite3* _file = nullptr;
  sqlite3_stmt* _put = nullptr;
  sqlite3_stmt* _remove = nullptr;
  std::vector<Row> _rows;
  bool _is_other_world = false;
  size_t _rows_at_start = 0;  // on a full disk
  std::string _mishap;        // for as long as it is open
  std::string _write_mishap;  // until something can be written again
  size_t _unwritten = 0;      // bytes that have found no room
};

}  // namespace server
