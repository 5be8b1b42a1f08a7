#include "data/tables/TableLoaderBase.h"

#include "data/tables/AESCrypto.h"

void TableLoaderBase::ReadTbl(engine::ByteView data) {
  const std::optional<engine::Bytes> plain = AESCrypto::AESDecrypt(data, AESCrypto::GenerateKey(pCryptokey));
  if (!plain) Fail("cannot be deciphered: it is damaged, or the key is another");
  try {
    TableReader file(*plain);
    Read(file);
  } catch (const TableError& error) {
    Fail(error.what());
  }
}

void TableLoaderBase::Fail(std::string_view text) const {
  throw TableError(pFileName + ": " + std::string(text));
}
