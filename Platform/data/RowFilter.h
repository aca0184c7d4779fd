#pragma once

#include "Platform/data/FieldDef.h"

#include <QStringList>

#include <functional>
#include <optional>

// What a row has to fulfil to be shown: one of its fields compares in this way with the value, or none does
// (ByNone). Texts are compared without regard to case; a null compares with nothing.
//
//     DataSet.SetFilter({{{"NAME", "CODE"}, EIs::Containing, "асп"}, {{"PRICE"}, EIs::AtLeast, 5}});
enum class EIs { Containing, OneOf, Above, Below, AtLeast, AtMost };

struct TRowCondition {
    QStringList Fields;
    EIs Is = EIs::Containing;
    QVariant Value; // a list for OneOf
    bool ByNone = false;

    // Rows where one of these fields begins with the word come before the others. The database must find such
    // rows at once: name only columns with an index, which for names is one over UPPER(...).
    QStringList First = {};

    bool Holds(const QVariant& FieldValue) const;
    bool operator==(const TRowCondition&) const = default;
};

using TRowFilter = std::vector<TRowCondition>; // a row fulfils all of them

bool Passes(const TRowFilter& Filter, const std::function<QVariant(const QString& Field)>& ValueOf);

// What a user types to narrow a list by one column:
//
//     аспирин 500 !сироп           both words, anywhere in the text, and not the third
//     12                           in numbers, any that holds these digits
//     10-20   >5   <=7,50          a range, a bound
//     15.05.2024   05.2024   2024  a day, a month, a year; also as a range or a bound
//
// Nothing for a text that says nothing about such a field, such as a date that isn't finished yet.
std::optional<TRowFilter> ReadFilter(const TFieldDef& Field, const QString& Typed);

// Words that may each stand in any of the fields.
TRowFilter WordsFilter(const QStringList& Fields, const QString& Typed);
