#include "Src/shared-ui/messages/SystemRecoveryWarningForm.h"

#include "Src/core/Messages.h"

#include <QApplication>

TSystemRecoveryWarningForm::TSystemRecoveryWarningForm(const QString& Message, const QColor& Background,
                                                       const std::function<void()>& AskForSupport)
    : TForm("ВНИМАНИЕ!"), FAskForSupport(AskForSupport)
{
    QPalette Colors = palette();
    Colors.setColor(QPalette::Window, Background);
    Colors.setColor(QPalette::WindowText, Qt::white);
    setPalette(Colors);
    setWindowState(Qt::WindowFullScreen);
    QFont Large = font();
    Large.setPointSize(19);
    Large.setBold(true);
    lblMessage->setFont(Large);
    lblMessage->setAlignment(Qt::AlignCenter);
    lblMessage->setWordWrap(true);
    lblMessage->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    lblMessage->setText(QString(Message).remove('\r'));
    acSupport->setVisible(AskForSupport != nullptr);
    acSupport->setEnabled(AskForSupport != nullptr);
    acIgnore->setVisible(false);
    Lay({{lblMessage}, {acIgnore, acSupport, acClose}});
}

void TSystemRecoveryWarningForm::acIgnoreExecute()
{
    if (ConfirmWithCare("Сигурни ли сте, че желаете да игнорирате предупреждението?") &&
        ConfirmWithCare(
            "!!!!!!! ВНИМАНИЕ !!!!!!!\r\n\r\n\r\n\r\n"
            "Игнорирането на предупреждението може да доведе до ЗАГУБВАНЕТО на данни за доставки, продажби и "
            "други документи за неопределен период от време.\r\n\r\n\r\n\r\n"
            "НАИСТИНА ЛИ СТЕ СИГУРНИ, ЧЕ ЖЕЛАЕТЕ ДА ИГНОРИРАТЕ ПРЕДУПРЕЖДЕНИЕТО?"))
        CloseWith(mrOk);
}

bool TSystemRecoveryWarningForm::ShowRecoveryWarning(const std::function<void()>& AskForSupport)
{
    return TSystemRecoveryWarningForm(
               "ВНИМАНИЕ!\r\nСъстоянието на Базата Данни на \"" + QApplication::applicationDisplayName() +
                   "\" е неактуално!\r\n"
                   "Това е вследствие на възстановяване на предишно състояние на Windows или "
                   "възстановяване на архивно копие на базата.\r\n"
                   "Моля, свържете се със софтуерния отдел на \"КВАРНЕЛ Фарма\", "
                   "за да съобщите за проблема и да получите съдействие по отстраняването му!",
               QColor(150, 30, 30), AskForSupport)
               .ShowModal() == mrOk;
}

bool TSystemRecoveryWarningForm::ShowGDPRWarning(int Customers)
{
    return TSystemRecoveryWarningForm(
               "В номенклатура \"Клиенти, пациенти и фактури\" на Вашата аптечна програма съществуват "
               "клиенти, за които няма получено писмено съгласие за съхранение и обработка на личните им "
               "данни. \r\nТова е в разрез с регламента на ЕС за защита на данните \r\n"
               "GDPR (General Data Protection Regulation)! \r\n"
               "Можете да коригирате данните индивидуално или чрез използване на \r\n"
               "съветника за изчистване на \"чувствителни\" клиентски данни \r\n"
               "(от меню Настройки -> Номенклатури -> Клиенти, пациенти и фактури).\r\n"
               "\"КВАРНЕЛ Фарма\" не носи отговорност за състоянието на Вашата номенклатура \"Клиенти\" и "
               "данните, които съхранявате.\r\n\r\n"
               "Брой клиенти с \"чувствителни\" данни без съгласие: " +
                   QString::number(Customers),
               QColor(200, 69, 69), {})
               .ShowModal() == mrOk;
}
