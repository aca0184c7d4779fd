#pragma once

#include <QEvent>

class QWidget;

// Another workstation has changed something: every window hears it as soon as the program comes to rest, once
// for all that has happened by then. TTVNForm turns it into a call of DatabaseChanged.
constexpr QEvent::Type DatabaseEventMessage = static_cast<QEvent::Type>(QEvent::User + 1);
void PostDatabaseEventToForms();

bool IsBehindAnother(const QWidget& Window); // a dialog stands in front of it
