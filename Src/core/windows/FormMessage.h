#pragma once

#include <QEvent>

// Something that every window should know at once, such as changed data. Windows take it in event():
//
//     bool event(QEvent* Event) override
//     {
//         if (Event->type() == TFormMessage::Type && static_cast<TFormMessage*>(Event)->Message == ...)
class TFormMessage : public QEvent {
public:
    static constexpr QEvent::Type Type = static_cast<QEvent::Type>(QEvent::User + 1);

    TFormMessage(int Message, qint64 First, qint64 Second)
        : QEvent(Type), Message(Message), First(First), Second(Second)
    {}

    const int Message;
    const qint64 First, Second; // mean what the message says
};

// Returns when all windows have dealt with it.
void BroadcastMessageToForms(int Message, qint64 First = 0, qint64 Second = 0);

// Another workstation has changed something: every window hears it as soon as the program comes to rest, once
// for all that has happened by then. TTVNForm turns it into a call of DatabaseChanged.
constexpr int DatabaseEventMessage = 1025;
void PostDatabaseEventToForms();
