#pragma once

#include <QFrame>
#include <QToolButton>

// Says that there is a new version: a click tells what has changed, the other button ends the notice.
class TWhatsNewNotice : public QFrame {
    Q_OBJECT

public:
    explicit TWhatsNewNotice(QWidget* Owner);

signals:
    void Opened();
    void Closed();
};
