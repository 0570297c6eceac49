#pragma once

#include <string>
#include <vector>

/// The text of a table that spreadsheets open: a line for each row, commas between the fields.
///
/// A field that a spreadsheet would take for a formula gets an apostrophe in front, since names and paths
/// can come from anyone. Numbers below 0 get it, too. Bytes that are no text show as U+FFFD.
std::string csvTable(const std::vector<std::vector<std::string>>& rows);
