#pragma once

#include <QDate>
#include <QString>

// Small windows that ask for dates. True when the user confirmed; otherwise the dates stay as they were.
bool SelectDate(const QString& Caption, const QString& Label,
                QDate& Date); // empty texts: "Изберете дата", "Дата :"
inline constexpr auto& AskDate = SelectDate;

bool SelectDatePeriod(QDate& Start, QDate& End, const QString& Caption = "Изберете период");
