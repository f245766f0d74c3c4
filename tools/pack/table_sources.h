#pragma once

#include <filesystem>

#include "asset_tree.h"

namespace pack {

/// Tables and texts are written by hand in a short form. This writes them out in full, so that every row has
/// all the fields that the game's record of that table asks for:
///
///   // a comment
///   "*": {"initLevel": 1, "icon": "Assets/HotRes/SglPic/Hero_{key}.png"}   what each row has unless told
///   "2001..2012*": {"skill_type": 8}                                       the same for some rows
///   "1001": {"rare": 3, "hero_name": ["折门奥多", "Odo Gatefold"]}         a text, in Chinese and English
///   "100101..100104": {"hpMax": [30, 48], "cost": [2, 5, 9, -1]}           four rows: numbers from first
///                                                                          to last, or one for each
///   "10010..10200+10": {"heroId": "{key/10}"}                              every tenth key
///
/// {key} is the row's key, {rare} the field of that name; "{key/100%10}" calculates with it, from left to
/// right. "{key+682 months}" is the time at which a month begins, so many after January 1970. A field that
/// begins with $ only serves the others: "$voice": "Deep". `texts`/*.json hold the other texts:
/// "mail_4": ["删除", "Delete"]. Tables of the game without a source are empty. What is wrong is reported
/// with file and line.
void WriteOutTables(AssetTree& assets, const std::filesystem::path& texts, Faults& faults);

}  // namespace pack
