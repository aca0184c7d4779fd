#pragma once

#include <QPixmap>
#include <QWidget>

// What the main window shows while nothing is open: whose
// pharmacy this is, on a picture of the user's choice.
class TBackdrop : public QWidget {
    Q_OBJECT

public:
    void LoadPicture();  // as the local settings say
    void ShowPharmacy(); // once the general settings are known

protected:
    void paintEvent(QPaintEvent*) override;

private:
    QString FName;
    QPixmap FPicture;
    bool FIsStretched = false;
};
