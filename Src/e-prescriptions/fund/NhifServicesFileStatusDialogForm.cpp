#include "Src/e-prescriptions/fund/NhifServicesFileStatusDialogForm.h"

#include "Platform/settings/Settings.h"
#include "Platform/values/Errors.h"

#include <QFontDialog>
#include <QKeyEvent>
#include <QPrinter>

TNhifServicesFileStatusDialogForm::TNhifServicesFileStatusDialogForm(const QString& StatusText,
                                                                     QWidget* Owner)
    : TTVNForm("Статус на отчетен файл към НЗОК", Owner)
{
    memStatus->setReadOnly(true);
    memStatus->setPlainText(StatusText);
    acPrint->setToolTip("Печат на текущият принтер");
    Lay({{memStatus}, {acPrint, acFont, acConfirm, acCancel}});
    resize(fontMetrics().averageCharWidth() * 110, fontMetrics().height() * 30);

    static const QString Key = "NhifServicesFileStatusFont";
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        QFont Font(R.Read(Key + "Name", QString("Courier New")), R.Read(Key + "Size", 8));
        Font.setBold(R.Read(Key + "StyleBold", false));
        Font.setItalic(R.Read(Key + "StyleItalic", false));
        memStatus->setFont(Font);
    };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        const QFont Font = memStatus->font();
        R.Write(Key + "Name", Font.family());
        R.Write(Key + "Size", Font.pointSize());
        R.Write(Key + "StyleBold", Font.bold());
        R.Write(Key + "StyleItalic", Font.italic());
    };
}

void TNhifServicesFileStatusDialogForm::acPrintExecute()
{
    QPrinter Printer;
    if (Printer.printerName().isEmpty())
        throw EError("На този компютър няма инсталиран принтер.");
    memStatus->print(&Printer);
}

void TNhifServicesFileStatusDialogForm::acFontExecute()
{
    memStatus->setFont(QFontDialog::getFont(nullptr, memStatus->font(), this));
}

void TNhifServicesFileStatusDialogForm::keyPressEvent(QKeyEvent* Event)
{
    if (memStatus->hasFocus() && (Event->key() == Qt::Key_Return || Event->key() == Qt::Key_Enter))
        CloseWith(mrOk);
    else
        TTVNForm::keyPressEvent(Event);
}
