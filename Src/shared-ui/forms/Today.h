#pragma once

#include <QDateTimeEdit>

#include <functional>

// Runs the work when another day has come while the program was open, even if the computer slept meanwhile.
// The work waits until nothing stands in front of the window.
void OnNextDay(QWidget& Window, std::function<void()> Work);

// Fields that begin with today. Where their window stays open overnight they go on to the next day, except
// those in which the user has chosen another one.
void ShowToday(const QList<QDateTimeEdit*>& Fields);
