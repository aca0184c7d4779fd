#pragma once

#include <QString>

#include <string>

// Keys compare as the database orders their texts, so that all reports list names alike: signs and digits,
// Latin letters, Cyrillic ones, the rest. Between texts that are the same but for capitals, small letters
// come first.
std::string DictionaryKey(const QString& Text);
