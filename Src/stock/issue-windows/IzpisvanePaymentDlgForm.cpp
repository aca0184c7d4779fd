#include "Src/stock/issue-windows/IzpisvanePaymentDlgForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/stock/issues/Izpisvane.h"

TIzpisvanePaymentDlgForm::TIzpisvanePaymentDlgForm(TIzpisvane& Document, QWidget* Owner)
    : TTVNForm(Format("Данни за изписване - протокол %d", {Document.DocumentNo}), Owner), FDocument(Document)
{
    constexpr int MostDays = 9999;
    const QDate Issued = Document.DocumentDate.date();
    edPayAfter->setRange(0, MostDays);
    edPayAfter->setToolTip("След колко дена ще се извърши отложеното плащане");
    dtpPayDate->setSpecialValueText({}); // shows the earliest day as a date, too
    dtpPayDate->setKeyboardTracking(false);
    dtpPayDate->LooksAhead = true;
    dtpPayDate->setDateRange(Issued, Issued.addDays(MostDays));
    dtpPayDate->setDate(Issued);
    dtpPayDate->setToolTip("Дата на отложеното плащане");
    connect(edPayAfter, &QSpinBox::valueChanged, this,
            [=, this](int Days) { dtpPayDate->setDate(Issued.addDays(Days)); });
    connect(dtpPayDate, &QDateTimeEdit::dateChanged, this,
            [=, this](QDate Day) { edPayAfter->setValue(int(Issued.daysTo(Day))); });
    dtpPayDate->setDate(Document.InvPaymentDate);

    for (const TKeyItem& Type :
         FillKeyedListsFromQuery("SELECT ID, NAME FROM N_INV_COR_PAYMENT_TYPE ORDER BY ID", "ID", "NAME"))
        cbPaymentTypeID->AddKeyItem(Type.Text, Type.Key);
    cbPaymentTypeID->SetKeyValue(Document.InvPaymentTypeID);

    Lay({{"Плащане след:", edPayAfter, "дни"},
         {"на дата:", dtpPayDate},
         {"Начин на плащ:", cbPaymentTypeID},
         {acOk}});
    edPayAfter->selectAll();
}

bool TIzpisvanePaymentDlgForm::CloseQuery(int& Result)
{
    dtpPayDate->CommitEntry();
    const QDate Day = dtpPayDate->date();
    if (Day != FDocument.InvPaymentDate && Day == FDocument.DocumentDate.date() && FDocument.HasPayments()) {
        ShowInfo(
            "При промяна на типа на плащане на от отложено плащане\r\nкъм плащане в брой, не трябва да съществуват "
            "въведени плащания по това изписване на протокол.\r\nПрограмата установи, че имате извършени частични или "
            "пълни плащания по този протокол.\r\nИзлезте от тук, влезте в точка Плащания към изписване протокол, и "
            "изтрийте тези плащания.");
        dtpPayDate->setDate(FDocument.InvPaymentDate);
        return false;
    }
    FDocument.InvPaymentDate = Day;
    FDocument.InvPaymentTypeID = cbPaymentTypeID->KeyValue();
    Result = mrOk;
    return true;
}
