#pragma once

#include <QLabel>

// What the main window shows while nothing is open: whose
// pharmacy this is, on a picture of the user's choice.
class TBackdrop : public QWidget {
    Q_OBJECT

public:
    TBackdrop();
    void LoadPicture();  // as the local settings say
    void ShowPharmacy(); // once the general settings are known

signals:
    void ChainOpened(); // by a double click on the name of a pharmacy in a chain

protected:
    void paintEvent(QPaintEvent*) override;
    void mouseDoubleClickEvent(QMouseEvent* Event) override;

private:
    QString FName;
    QRect FNamePlace;
    QLabel* const imUseCentralVirelan;
    QPixmap FPicture;
    bool FIsStretched = false;
};
