#pragma once

#include "Platform/forms/Form.h"

#include <QLabel>

// A warning that fills the screen and that only who knows how may ignore: Ctrl+Shift+S brings up the button.
class TSystemRecoveryWarningForm : public TForm {
    Q_OBJECT
    CONTROL(QLabel, lblMessage);
    ACTION(acSupport, "&Поддръжка", "F1");
    ACTION(acIgnore, "&Игнорирай", "");
    ACTION(acClose, "&Затвори", "Esc");
    ACTION(acShowIgnore, "Покажи „Игнорирай“", "Ctrl+Shift+S");

public:
    // The database is older than what this workstation has seen. True when the user goes on with it.
    static bool ShowRecoveryWarning(const std::function<void()>& AskForSupport);

    // Customers' personal data are kept without their consent.
    static bool ShowGDPRWarning(int Customers);

private:
    TSystemRecoveryWarningForm(const QString& Message, const QColor& Background,
                               const std::function<void()>& AskForSupport);

    void acSupportExecute() { FAskForSupport(); }
    void acIgnoreExecute();
    void acShowIgnoreExecute() { acIgnore->setVisible(true); }
    void acCloseExecute() { CloseWith(mrCancel); }

    const std::function<void()> FAskForSupport;
};
