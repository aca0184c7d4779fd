#pragma once

#include <QDate>

// Days on which rules of the fund or of the revenue agency
// changed. A document follows the rules of its own date.
inline const QDate CutoverDate20090601(2009, 6, 1);
inline const QDate CutoverDate20090816(2009, 8, 16);
inline const QDate CutoverDate20121116(2012, 11, 16);
inline const QDate CutoverDate20130101(2013, 1, 1);
inline const QDate CutoverDate20130401(2013, 4, 1);
inline const QDate CutoverDate20140501(2014, 5, 1);
