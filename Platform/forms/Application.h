#pragma once

#include <QApplication>

// The program object. Slots, timers and events of the database run without anybody around them who could
// catch what they raise; it ends here, and the user is told.
class TApplication : public QApplication {
public:
    using QApplication::QApplication;

    bool notify(QObject* Target, QEvent* Event) override;
};
