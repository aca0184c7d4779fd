#pragma once

#include <QApplication>

// The program object. Slots, timers and events of the database run without anybody around them who could
// catch what they raise; it ends here, and the user is told.
class TApplication : public QApplication {
public:
    TApplication(int& Count, char** Words); // Qt's own dialogs and menus speak Bulgarian

    bool notify(QObject* Target, QEvent* Event) override;
};
