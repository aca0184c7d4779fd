#pragma once

#include "Platform/forms/Form.h"

#include <QLabel>
#include <QPixmap>

// Stays in front while the program starts and says what it is doing; shown modally, it is the About box.
//
//     TSplashForm Splash;
//     Splash.show();
//     Splash.SetStatus("Установяване на връзка с Базата Данни ...");
class TSplashForm : public TForm {
    Q_OBJECT
    CONTROL(QLabel, lblAppVersion);
    CONTROL(QLabel, lblDBVersion);
    CONTROL(QLabel, lblStatus);

public:
    TSplashForm();

    // These can be read at once, also while the program is busy.
    void SetStatus(const QString& Text) { ShowText(*lblStatus, Text); }
    QString GetStatus() const { return lblStatus->text(); }
    void SetAppVersion(const QString& Version) { ShowText(*lblAppVersion, "Версия " + Version); }
    void SetDBVersion(const QString& Version) { ShowText(*lblDBVersion, "База данни " + Version); }

    // The picture of a partner, where one lies in the program's folder.
    void LoadPartnerLogo();

protected:
    void DoAfterShow() override;
    bool eventFilter(QObject* Target, QEvent* Event) override; // makes way for whatever is asked meanwhile
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent*) override { CloseIfModal(); }
    void keyPressEvent(QKeyEvent*) override { CloseIfModal(); }

private:
    static void ShowText(QLabel& Label, const QString& Text);
    void CloseIfModal();

    QPixmap FPicture;
};
