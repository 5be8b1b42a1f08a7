/*
 * Turns rows into their keys, in order, for comparison as numbers; null rows are not allowed.
 */
#pragma once

template <class Row>
std::vector<int32_t> Keys(const std::vector<const Row*>& rows) {
  std::vector<int32_t> keys;
  for (const Row* row : rows) keys.push_back(static_cast<int32_t>(row->_key));
  return keys;
}
