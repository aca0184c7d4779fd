#include "Src/sale/text-mode/DOSSalePrintDlgForm.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/ReportParameters.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QFontDatabase>
#include <QKeyEvent>
#include <QLabel>
#include <QScopedValueRollback>
#include <QScreen>
#include <QVBoxLayout>

void LookLikeTerminal(QWidget& Window)
{
    QFont Letters = QFontDatabase::systemFont(QFontDatabase::FixedFont);
    Letters.setPointSizeF(Window.font().pointSizeF() * 1.4);
    Letters.setBold(true);
    Window.setFont(Letters);
    QPalette Colours = Window.palette();
    for (const QPalette::ColorRole Role : {QPalette::Window, QPalette::Base})
        Colours.setColor(Role, Qt::darkBlue);
    for (const QPalette::ColorRole Role : {QPalette::WindowText, QPalette::Text})
        Colours.setColor(Role, Qt::white);
    Window.setPalette(Colours);
    Window.setWindowFlag(Qt::FramelessWindowHint);
    Window.setGeometry(Window.screen()->availableGeometry());
}

TDOSSalePrintDlgForm::TDOSSalePrintDlgForm(TSale& Sale, QWidget* Owner)
    : TTVNForm("РЕАЛИЗАЦИЯ НА СТОКИ - ДИРЕКТНА ПРОДАЖБА", Owner), FSale(Sale)
{
    FormStore.Enabled = false;
    LookLikeTerminal(*this);
    auto* Lines = new QVBoxLayout(this);
    Lines->addWidget(new QLabel(windowTitle()), 0, Qt::AlignHCenter);
    Lines->addStretch(1);
    Lines->addWidget(new QLabel("ИЗБЕРЕТЕ :"), 0, Qt::AlignHCenter);
    for (const char* Caption : {"1. ИЗХОД НА ЕКРАН", "2. ИЗХОД НА ПЕЧАТАЩО У-ВО", "3. ЗАПИС В ТЕКСТОВ ФАЙЛ",
                                "4. ПЕЧАТ НА ФИСКАЛЕН БОН"}) {
        auto* Item = FItems.emplace_back(new QLabel(Caption));
        Item->setAutoFillBackground(true);
        Item->setMargin(fontMetrics().height() / 3);
        Item->setFixedWidth(30 * fontMetrics().horizontalAdvance('0'));
        Lines->addWidget(Item, 0, Qt::AlignHCenter);
    }
    Lines->addStretch(2);
}

bool TDOSSalePrintDlgForm::OffersReceipt() const
{
    return !N18Mode && AppOptions->IsCashRegisterConnected() && !FSale.IsTicketPrinted();
}

void TDOSSalePrintDlgForm::Execute()
{
    if (OffersReceipt() && FSale.IsCreatedNew && GeneralOptions->PRINT_TICKET_REQUIRED())
        CarryOut(toReceipt);
    FItems[toReceipt]->setHidden(!OffersReceipt());
    Select(OffersReceipt() ? toReceipt : toScreen);
    if (ShowModal() == mrOk)
        CarryOut(FSelected);
}

void TDOSSalePrintDlgForm::Select(int Item)
{
    FSelected = std::clamp<int>(Item, toScreen, OffersReceipt() ? toReceipt : toTextFile);
    QPalette Selected = palette();
    Selected.setColor(QPalette::Window, Qt::lightGray);
    Selected.setColor(QPalette::WindowText, Qt::black);
    for (QLabel* Each : FItems)
        Each->setPalette(Each == FItems[FSelected] ? Selected : palette());
}

bool TDOSSalePrintDlgForm::KeyPreview(QKeyEvent& Key)
{
    if (Key.modifiers() & ~Qt::KeypadModifier)
        return false;
    const int Numbered = Key.key() - Qt::Key_1;
    if (Numbered >= toScreen && Numbered <= toReceipt) {
        Select(Numbered);
        if (FSelected == Numbered)
            CloseWith(mrOk);
    } else if (IsEnter(Key)) {
        CloseWith(mrOk);
    } else if (Key.key() == Qt::Key_Up || Key.key() == Qt::Key_Down) {
        Select(FSelected + (Key.key() == Qt::Key_Up ? -1 : 1));
    } else if (Key.key() == Qt::Key_Escape && OffersReceipt() && FSale.IsCreatedNew) {
        Select(toReceipt); // Esc leaves no new sale without its receipt
    } else {
        return false;
    }
    return true;
}

void TDOSSalePrintDlgForm::CarryOut(int Item)
{
    if (Item == toScreen)
        return FSale.PrintOnScreen(false);
    if (Item == toReceipt)
        return FSale.NoteReceipt(PrintReceipt(FSale.Receipt(), FSale.N18Document) == EReceipt::Printed);
    SharedReportParameters().Clear();
    for (const char* Flag : {"IsProforma", "IsPackingList"})
        SharedReportParameters().SetParameterValue(Flag, "F");
    const QScopedValueRollback<decltype(ReportController->Context)> Context(ReportController->Context,
                                                                            &FSale);
    const int Report = ReportController->IndexOfReportName("Директна продажба - на екран");
    if (Item == toPrinter)
        ReportController->PrintReport(Report, false);
    else
        ReportController->RunReport(Report, "ReportTextFile", {}, false);
}
