#include "server/Storage.h"

#include <fcntl.h>
#include <filesystem>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/crypto/Digest.h"
#include "engine/storage/Files.h"
#include "engine/value/MessagePack.h"

namespace server {

static constexpr int kPatience = 3000;  // milliseconds, for who has the file open only for a moment
static constexpr char kPrepareFile[] =
    "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
    "BEGIN EXCLUSIVE;"
    "CREATE TABLE IF NOT EXISTS pages (book TEXT NOT NULL, id INTEGER NOT NULL, data BLOB NOT NULL,"
    "                                  PRIMARY KEY (book, id));"
    "COMMIT";
// Pages written before there were checksums have none.
static constexpr char kAddChecksums[] = "ALTER TABLE pages ADD COLUMN checksum INTEGER";
static constexpr char kSelect[] = "SELECT book, id, data, checksum FROM pages",
                      kSelectWithoutChecksums[] = "SELECT book, id, data, NULL FROM pages";
static constexpr char kPut[] =
    "INSERT INTO pages (book, id, data, checksum) VALUES (?1, ?2, ?3, ?4)"
    " ON CONFLICT DO UPDATE SET data = ?3, checksum = ?4";
// Writes a page that says nothing, as a full disk otherwise shows only once somebody plays.
static constexpr char kTryToWrite[] = "PRAGMA user_version = 1";
static constexpr char kTryToRead[] = "PRAGMA schema_version";
// SQLite then keeps in memory what it otherwise writes beside the file to share it.
static constexpr char kShareWithNobody[] = "PRAGMA locking_mode = EXCLUSIVE";

static std::string TextOfWriteMishap(bool is_full) {
  return std::string(is_full ? "The disk is full." : "The saved world cannot be written to.") +
         "\nUntil that is mended, nothing that you do can be kept, and so nothing will work.";
}

// Whether the last call has failed because no room is left.
static bool LacksRoom(sqlite3* file) {
  const int status = sqlite3_errcode(file), error = sqlite3_system_errno(file);
  return status == SQLITE_FULL || (status == SQLITE_IOERR && (error == ENOSPC || error == EDQUOT || error == EFBIG));
}

// SQLite finds damage to the order of the file, but not to what a page says.
static int64_t ChecksumOf(const Storage::Row& row) {
  const std::string place = row.book + " " + std::to_string(row.id) + " ";
  engine::Bytes all(place.begin(), place.end());
  all.insert(all.end(), row.data.begin(), row.data.end());
  int64_t checksum = 0;
  std::memcpy(&checksum, engine::Sha256(all).data(), sizeof(checksum));
  return checksum;
}

Storage::Storage(const std::string& path) : _path(path) {
  if (path.empty()) return;
  engine::MakeFolderOf(path);
  std::error_code error;
  const bool is_cut_off = std::filesystem::file_size(path, error) == 0 && !error;
  int status = Lock();
  if (status == SQLITE_OK) status = is_cut_off ? SQLITE_CORRUPT : OpenOrRead();
  if (status == SQLITE_CORRUPT || status == SQLITE_NOTADB || status == SQLITE_ERROR) {
    SetAside();
    if (!_mishap.empty()) status = OpenOrRead();
  }
  if (status != SQLITE_OK) {
    Close();
    _mishap = "The saved world " + path +
              (status == SQLITE_BUSY ? " is in use by another game." : " cannot be opened.") +
              "\nYou can play, but nothing of it will be kept.";
  }
  if (!Mishap().empty()) engine::LogError("server", Mishap());
}

Storage::~Storage() {
  Close();
  if (_lock >= 0) close(_lock);
}

// Keeps a second game out for as long as this one has the file open. SQLite's own lock would keep backups out, too.
int Storage::Lock() {
  _lock = open((_path + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (_lock < 0) return SQLITE_CANTOPEN;
  return flock(_lock, LOCK_EX | LOCK_NB) == 0 ? SQLITE_OK : SQLITE_BUSY;
}

int Storage::Open() {
  int status = OpenFile();
  if (status == SQLITE_OK) status = Run(kPrepareFile);
  if (status == SQLITE_OK) status = ReadRows();
  if (status == SQLITE_OK) status = Run(kTryToWrite);
  if (status == SQLITE_OK && sqlite3_prepare_v2(_file, kPut, -1, &_put, nullptr) != SQLITE_OK) {
    status = Run(kAddChecksums);
    if (status == SQLITE_OK) status = sqlite3_prepare_v2(_file, kPut, -1, &_put, nullptr);
  }
  if (status == SQLITE_OK)
    status = sqlite3_prepare_v2(_file, "DELETE FROM pages WHERE book = ?1 AND id = ?2", -1, &_remove, nullptr);
  if (status == SQLITE_OK) status = sqlite3_db_config(_file, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
  return status;
}

int Storage::OpenFile() {
  const int status = sqlite3_open(_path.c_str(), &_file);
  sqlite3_busy_timeout(_file, kPatience);
  // Until the file is known to be sound, closing it must not write to it.
  return status == SQLITE_OK ? sqlite3_db_config(_file, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr) : status;
}

// On a full disk the file is closed again once it is read: so it can be backed up, and opened when there is room.
int Storage::OpenOrRead() {
  int status = Open();
  if (status == SQLITE_OK || !LacksRoom(_file)) return status;
  Close();
  status = OpenFile();
  if (status == SQLITE_OK) status = Run(kShareWithNobody);
  if (status == SQLITE_OK) status = ReadRows();
  if (status == SQLITE_ERROR) status = SQLITE_OK;  // it has no table: there was no room for that either
  if (status == SQLITE_OK) _write_mishap = TextOfWriteMishap(true);
  auto rows = TakeRows();
  CloseForLackOfRoom();
  _rows = std::move(rows);
  return status;
}

int Storage::ReadRows() {
  bool is_sound = true;
  const auto hear_verdict = [](void* sound, int, char** words, char**) {
    *static_cast<bool*>(sound) &= words[0] && std::string_view(words[0]) == "ok";
    return 0;
  };
  if (const int status = sqlite3_exec(_file, "PRAGMA integrity_check", hear_verdict, &is_sound, nullptr)) return status;

  sqlite3_stmt* select = nullptr;
  int status = sqlite3_prepare_v2(_file, kSelect, -1, &select, nullptr);
  if (status == SQLITE_ERROR) status = sqlite3_prepare_v2(_file, kSelectWithoutChecksums, -1, &select, nullptr);
  if (status != SQLITE_OK) return status;
  while (is_sound && sqlite3_step(select) == SQLITE_ROW) {
    const auto* book = reinterpret_cast<const char*>(sqlite3_column_text(select, 0));
    const auto* data = static_cast<const uint8_t*>(sqlite3_column_blob(select, 2));
    _rows.push_back({book ? book : "", sqlite3_column_int(select, 1), {data, data + sqlite3_column_bytes(select, 2)}});
    const auto page = engine::ReadMessagePack(_rows.back().data);
    const bool has_checksum = sqlite3_column_type(select, 3) != SQLITE_NULL;
    is_sound = page && page->Map() && (!has_checksum || sqlite3_column_int64(select, 3) == ChecksumOf(_rows.back()));
  }
  status = sqlite3_finalize(select);
  return is_sound ? status : SQLITE_CORRUPT;
}

std::optional<std::vector<Storage::Row>> Storage::ReadAgain() {
  if (!_file) return std::nullopt;
  if (ReadRows() != SQLITE_OK) engine::LogError("server", "the saved world cannot be read again");
  return TakeRows();
}

void Storage::Close() {
  sqlite3_finalize(std::exchange(_put, nullptr));
  sqlite3_finalize(std::exchange(_remove, nullptr));
  sqlite3_close(std::exchange(_file, nullptr));
  _rows.clear();
}

// A new file may have found no room for a single byte, and would be taken for a damaged one.
void Storage::CloseForLackOfRoom() {
  Close();
  std::error_code error;
  if (std::filesystem::file_size(_path, error) == 0) std::filesystem::remove(_path, error);
}

// Renames the file and its journal; says so in `_mishap` if that could be done.
void Storage::SetAside() {
  Close();
  std::error_code error;
  std::string aside = _path + ".damaged";
  for (int number = 2; std::filesystem::exists(aside, error); ++number)
    aside = _path + ".damaged-" + std::to_string(number);
  std::filesystem::rename(_path, aside, error);
  if (error) return;
  std::filesystem::rename(_path + "-wal", aside + "-wal", error);
  std::filesystem::remove(_path + "-shm", error);
  _mishap = "The saved world was damaged, so a new one has begun.\nThe old file is kept as " + aside;
}

bool Storage::BackUp(const std::string& path, const std::string& copy) {
  const std::string unfinished = copy + ".unfinished";
  engine::MakeFolderOf(copy);
  std::error_code error;
  std::filesystem::remove(unfinished, error);

  sqlite3* file = nullptr;
  sqlite3_stmt* write = nullptr;
  const auto open = [&](const char* first) {
    const int status = sqlite3_open_v2(path.c_str(), &file, SQLITE_OPEN_READWRITE, nullptr);
    sqlite3_busy_timeout(file, kPatience);
    return status == SQLITE_OK ? sqlite3_exec(file, first, nullptr, nullptr, nullptr) : status;
  };
  int status = open(kTryToRead);
  if (status != SQLITE_OK && LacksRoom(file)) {
    sqlite3_close(file);
    status = open(kShareWithNobody);
  }
  if (status == SQLITE_OK) status = sqlite3_prepare_v2(file, "VACUUM INTO ?1", -1, &write, nullptr);
  if (status == SQLITE_OK) {
    sqlite3_bind_text(write, 1, unfinished.c_str(), -1, SQLITE_STATIC);
    sqlite3_step(write);
    status = sqlite3_finalize(write);
  }
  if (status != SQLITE_OK) engine::LogError("server", "no backup of " + path + ": " + sqlite3_errmsg(file));
  sqlite3_close(file);
  if (status != SQLITE_OK) return false;

  std::filesystem::rename(unfinished, copy, error);
  if (error) engine::LogError("server", "no backup in " + copy + ": " + error.message());
  return !error;
}

int Storage::Run(const char* sql) { return sqlite3_exec(_file, sql, nullptr, nullptr, nullptr); }

bool Storage::Write(const std::vector<Row>& rows) {
  if (rows.empty() || (!_file && _write_mishap.empty())) return true;
  if (!_file && Open() != SQLITE_OK) {
    CloseForLackOfRoom();
    return false;
  }
  _rows.clear();  // the world has had them
  const auto write = [&](const Row& row) {
    sqlite3_stmt* statement = row.data.empty() ? _remove : _put;
    sqlite3_bind_text(statement, 1, row.book.c_str(), -1, SQLITE_STATIC);
    sqlite3_bind_int(statement, 2, row.id);
    if (!row.data.empty()) {
      sqlite3_bind_blob64(statement, 3, row.data.data(), row.data.size(), SQLITE_STATIC);
      sqlite3_bind_int64(statement, 4, ChecksumOf(row));
    }
    sqlite3_step(statement);
    return sqlite3_reset(statement) == SQLITE_OK;
  };
  if (Run("BEGIN") == SQLITE_OK && std::ranges::all_of(rows, write) && Run("COMMIT") == SQLITE_OK) {
    _write_mishap.clear();
    return true;
  }
  const bool is_full = LacksRoom(_file);
  engine::LogError("server", std::string("the world cannot be saved: ") + sqlite3_errmsg(_file));
  _write_mishap = TextOfWriteMishap(is_full);
  Run("ROLLBACK");
  return false;
}

}  // namespace server
