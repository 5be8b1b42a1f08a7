/*
 * Carries one table between its enciphered file and its rows. Reading deciphers the whole file and
 * hands the plain bytes to the loader's own Read; writing collects the bytes from Write and
 * enciphers them. Both make the cipher key from the key text, which must be set before.
 */
#include "data/tables/TableLoaderBase.h"

#include <filesystem>

#include "data/tables/AESCrypto.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"

void TableLoaderBase::ReadTbl(engine::ByteView data) {
  const std::optional<engine::Bytes> plain = AESCrypto::AESDecrypt(data, AESCrypto::GenerateKey(pCryptokey));
  if (!plain) Fail("cannot be deciphered: it is damaged, or the key is another");
  try {
    TableReader file(*plain);
    Read(file);
    // Bytes left over are only reported; the rows that were read stay.
    if (file.Left() > 0) {
      engine::LogWarning("tables", pFileName + ": " + std::to_string(file.Left()) + " bytes after the last row");
    }
  } catch (const TableError& error) {
    // The reader and the row list do not know the file, so its name is added here.
    Fail(error.what());
  }
}

void TableLoaderBase::ReadTbl(const std::string& directoryPath) {
  const std::string path = (std::filesystem::path(directoryPath) / pFileName).string();
  const std::optional<engine::Bytes> data = engine::ReadFile(path);
  if (!data) throw TableError("File not found, path : " + path);
  ReadTbl(*data);
}

void TableLoaderBase::WriteTbl(const std::string& directoryPath) const {
  TableWriter file;
  Write(file);
  const std::optional<engine::Bytes> data = AESCrypto::AESEncrypt(file.Written(), AESCrypto::GenerateKey(pCryptokey));
  const std::string path = (std::filesystem::path(directoryPath) / pFileName).string();
  if (!data || !engine::WriteFile(path, *data)) Fail("cannot be written");
}

void TableLoaderBase::Fail(std::string_view text) const { throw TableError(pFileName + ": " + std::string(text)); }
