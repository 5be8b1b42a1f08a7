#pragma once

// What players typed is cleaned before it is shown, sent or used as a name. Nothing here changes its
// argument.
namespace Utils {

// Letters from U+1F000 to U+1F7FF, and what was damaged on the way.
std::string ClearEmoji(std::string_view text);
// Quotes and other marks that servers would stumble over become their full-width look-alikes.
std::string ReplaceSpecialCharacter(std::string_view text, bool except_comma = false);
// The marks as they were typed: what is shown are the look-alikes only where a script's own marks are as wide.
std::string PlainSigns(std::string_view text);
// Letters, posts, prayers and introductions, as they go to the server: trimmed, and every word stays but the bad ones.
std::string CleanWords(std::string_view typed);
// All of it, for names and codes: trimmed, and without words of the database's language.
std::string ReplaceWrongCharacter(std::string_view text, bool except_comma = false, bool except_space = false);

// What names are compared by, so that none passes for another: without regard to case, to signs that look alike, and to
// the script they come from. "I", "l" and "1" are one sign. It is not to be shown.
std::string Skeleton(std::string_view name);

// By the filters of bad words, row by row: later rows see what earlier ones wrote.
std::string ReplaceCursedText(std::string_view text);
std::string ReplaceCursedName(std::string_view text);

// True for a JSON object or array only. Mistakes inside go to the log.
bool IsValidJson(std::string_view strInput);

}  // namespace Utils
