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
#include "engine/value/Unicode.h"

namespace server {

static constexpr int kPatience = 3000;  // milliseconds, for who has the file open only for a moment
static constexpr char kKeepLog[] = "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL";
static constexpr char kMakeTable[] =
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
static constexpr char kForgetLogins[] = "PRAGMA journal_mode = MEMORY; DELETE FROM pages WHERE book = 'account/login'";
// Writes a page that says nothing, as a full disk otherwise shows only once somebody plays.
static constexpr char kTryToWrite[] = "PRAGMA user_version = 1";
static constexpr char kTryToRead[] = "PRAGMA schema_version";
// SQLite then keeps in memory what it otherwise writes beside the file to share it.
static constexpr char kReadAlone[] = "PRAGMA locking_mode = EXCLUSIVE; PRAGMA schema_version";

static std::string TextOfWriteMishap(bool is_full) {
  return std::string(is_full ? "The disk is full." : "The saved world cannot be written to.") +
         "\nUntil that is mended, nothing that you do can be kept, and so nothing will work.";
}

// Why no file of so many bytes can be made beside the world's; 0 if one can.
static int TryToMakeFile(const std::string& path, size_t size) {
  const std::string trial = path + ".trial";
  const int file = open(trial.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
  if (file < 0) return errno;
  unlink(trial.c_str());
  const int error = size > 0 ? posix_fallocate(file, 0, static_cast<off_t>(size)) : 0;
  close(file);
  return error;
}

// Whether the last call has failed because no room is left.
static bool LacksRoom(sqlite3* file, const std::string& path) {
  const int status = sqlite3_errcode(file);
  if (status != SQLITE_IOERR && status != SQLITE_CANTOPEN) return status == SQLITE_FULL;
  // Of a file that it cannot make, SQLite tells only that it isn't there.
  const int error = status == SQLITE_IOERR ? sqlite3_system_errno(file) : TryToMakeFile(path, 0);
  return error == ENOSPC || error == EDQUOT || error == EFBIG;
}

// Opens a file that is there, also on a full disk.
static int OpenToRead(const std::string& path, sqlite3*& file) {
  const auto open = [&file](const std::string& name, int manner, const char* read) {
    sqlite3_close(std::exchange(file, nullptr));
    const int status = sqlite3_open_v2(name.c_str(), &file, manner, nullptr);
    sqlite3_busy_timeout(file, kPatience);
    return status == SQLITE_OK ? sqlite3_exec(file, read, nullptr, nullptr, nullptr) : status;
  };
  int status = open(path, SQLITE_OPEN_READWRITE, kTryToRead);
  if (status == SQLITE_OK || !LacksRoom(file, path)) return status;
  status = open(path, SQLITE_OPEN_READWRITE, kReadAlone);
  std::error_code error;
  if (status != SQLITE_CANTOPEN || std::filesystem::exists(path + "-wal", error)) return status;
  // Where it has no log and none can be made, SQLite reads it only if nobody changes it, which it then believes.
  std::string name = std::filesystem::absolute(path);
  for (const auto& [letter, code] : {std::pair{"%", "%25"}, {"?", "%3f"}, {"#", "%23"}})
    name = engine::ReplaceAll(name, letter, code);
  return open("file://" + name + "?immutable=1", SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, kTryToRead);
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
  int status = MakeFile();
  if (status == SQLITE_OK) status = OpenFile();
  if (status == SQLITE_OK) status = Run(kKeepLog);
  if (status == SQLITE_OK) status = Run(kMakeTable);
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

// A new one gets its name when it is whole, or who is killed meanwhile would leave what looks like a damaged one.
int Storage::MakeFile() {
  std::error_code error;  // a link stays, also one to a disk that isn't there
  if (std::filesystem::symlink_status(_path, error).type() != std::filesystem::file_type::not_found) return SQLITE_OK;
  const std::string unfinished = _path + ".unfinished";
  for (const std::string& left : {unfinished, _path + "-wal"}) std::filesystem::remove(left, error);
  int status = sqlite3_open(unfinished.c_str(), &_file);
  if (status == SQLITE_OK) status = Run(kMakeTable);
  if (status != SQLITE_OK) return status;
  Close();
  std::filesystem::rename(unfinished, _path, error);
  return error ? SQLITE_CANTOPEN : SQLITE_OK;
}

int Storage::OpenFile() {
  // Whoever can read a device's id can play its heroes.
  constexpr auto kOthers = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
  std::error_code error;
  std::filesystem::permissions(_path, kOthers, std::filesystem::perm_options::remove, error);
  const int status = sqlite3_open(_path.c_str(), &_file);
  sqlite3_busy_timeout(_file, kPatience);
  // Until the file is known to be sound, closing it must not write to it.
  return status == SQLITE_OK ? sqlite3_db_config(_file, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr) : status;
}

// On a full disk the file is closed again once it is read: so it can be backed up, and opened when there is room.
int Storage::OpenOrRead() {
  int status = Open();
  if (status == SQLITE_OK || !LacksRoom(_file, _path)) return status;
  Close();
  status = SQLITE_OK;
  std::error_code error;
  if (std::filesystem::exists(_path, error)) {
    status = OpenToRead(_path, _file);
    sqlite3_db_config(_file, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    if (status == SQLITE_OK) status = ReadRows();
    if (status == SQLITE_ERROR) status = SQLITE_OK;  // it has no table: there was no room for that either
  }
  if (status == SQLITE_OK) _write_mishap = TextOfWriteMishap(true);
  auto rows = TakeRows();
  Close();
  _rows = std::move(rows);
  _rows_at_start = _rows.size();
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
  int status = OpenToRead(path, file);
  if (status == SQLITE_OK) status = sqlite3_prepare_v2(file, "VACUUM INTO ?1", -1, &write, nullptr);
  if (status == SQLITE_OK) {
    sqlite3_bind_text(write, 1, unfinished.c_str(), -1, SQLITE_STATIC);
    sqlite3_step(write);
    status = sqlite3_finalize(write);
  }
  if (status != SQLITE_OK) engine::LogError("server", "no backup of " + path + ": " + sqlite3_errmsg(file));
  sqlite3_close(file);
  if (status != SQLITE_OK) return false;

  // Whoever still plays when the copy is put back must load what it holds.
  status = sqlite3_open(unfinished.c_str(), &file);
  if (status == SQLITE_OK) status = sqlite3_exec(file, kForgetLogins, nullptr, nullptr, nullptr);
  if (status != SQLITE_OK) engine::LogError("server", "no backup in " + copy + ": " + sqlite3_errmsg(file));
  sqlite3_close(file);
  if (status != SQLITE_OK) return false;

  std::filesystem::rename(unfinished, copy, error);
  if (error) engine::LogError("server", "no backup in " + copy + ": " + error.message());
  return !error;
}

int Storage::Run(const char* sql) { return sqlite3_exec(_file, sql, nullptr, nullptr, nullptr); }

// Opens the file that was closed for lack of room, if there is some by now. One that holds more than was read from it,
// such as on a disk that was mounted later, is another world, which this one must not be written over.
bool Storage::OpenAgain() {
  if (_file || _is_other_world) return _file != nullptr;
  int status = Open();
  if (status == SQLITE_OK && _rows.size() != _rows_at_start) {
    status = SQLITE_MISMATCH;
    _is_other_world = true;
    _write_mishap = "The saved world " + _path +
                    " has only now been found.\nUntil the game or its server is started again, nothing will work.";
    engine::LogError("server", _write_mishap);
  }
  status == SQLITE_OK ? _rows.clear() : Close();  // the world has had the rows
  return status == SQLITE_OK;
}

void Storage::LookForRoom() {
  if (_write_mishap.empty() || TryToMakeFile(_path, _unwritten) != 0) return;
  if (OpenAgain() && Run(kTryToWrite) == SQLITE_OK) _write_mishap.clear();
}

bool Storage::Write(const std::vector<Row>& rows) {
  if (rows.empty() || (!_file && _write_mishap.empty())) return true;
  if (!OpenAgain()) return false;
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
  const bool is_full = LacksRoom(_file, _path);
  engine::LogError("server", std::string("the world cannot be saved: ") + sqlite3_errmsg(_file));
  _write_mishap = TextOfWriteMishap(is_full);
  constexpr size_t kPages = 2 * 4096;  // of the file, that a row begins and ends in
  _unwritten = 0;
  for (const Row& row : rows) _unwritten += row.data.size() + kPages;
  Run("ROLLBACK");
  return false;
}

}  // namespace server
