#include "Src/sale/corrections/CreditNotes.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/documents/FundReports.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/fiscal/receipts/PendingReceipt.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/sale/corrections/N18StornoSaleForm.h"
#include "Src/sale/corrections/SaleCorrectionEditForm.h"
#include "Src/sale/corrections/SaleCorrectionParamDialogForm.h"
#include "Src/sale/Sale.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/DocumentNo.h"

#include <QGuiApplication>

namespace {

const QString GoesBackToFund =
    "Тя е отчетена към НЗОК: сумата ѝ ще бъде върната с коригиращата спецификация и кредитното "
    "известие за нейния период. Издайте ги отново, ако вече са готови.\n";

const QString IsLoyaltySale = "Избраната продажба е по програма \"Лоялност\"!\n";

bool HasPoints(int SaleID)
{
    return QueryHasRows("SELECT 1 FROM LOYALTY_SALE WHERE ID = :ID AND LOYALTY_EVENT_ID >= 0",
                        {{"ID", SaleID}});
}

void WarnOfPoints(int SaleID)
{
    if (HasPoints(SaleID))
        ShowWarning(IsLoyaltySale +
                    "Коригирането на позиции няма да доведе до промяна на натрупаните точки за клиента.\n"
                    "Вашият администратор по програма \"Лоялност\" трябва да редактира точките чрез служебна "
                    "корекция!");
}

bool MayBeginCreditNote()
{
    if (IsN18AuditorLoggedIn) {
        ShowN18Error("Не се позволява издаване на нови документи през одиторския профил!");
        return false;
    }
    return CheckN18DeviceBeforeSale();
}

bool StampCreditNote(TSaleCorrection& Note)
{
    // Without the sale's receipt the device would pay out money that it has never taken in.
    const TSaleDocument& Sale = Note.Sale();
    const bool OwesReceipt =
        N18Mode && !Sale.N18Document.N18UNP().isEmpty() && IsFiscalReceiptPaymentType(Sale.PaymentType());
    const EReceipt Receipt = OwesReceipt ? SettleReceipt(Sale.ID()) : EReceipt::Printed;
    if (Receipt == EReceipt::NotPrinted && IsReportedToFund(Sale.ID()))
        return true; // it can't be annulled any more, and a note without a number needs no receipt
    if (Receipt != EReceipt::Printed) {
        ShowN18Error("Продажбата няма отпечатан фискален бон и не може да бъде сторнирана.\n"
                     "Отпечатайте бона от списъка с F3 или я анулирайте с Ctrl+Shift+X.");
        return false;
    }
    return AssignN18DocumentUNP(Note.N18Document, Note.UserID, Sale.ID());
}

bool BeginStorno(TSaleCorrection& Note, int SaleID)
{
    const qint64 Document = FundDocumentNoOf(SaleID);
    const QString Reported =
        IsReportedToFund(SaleID) ? GoesBackToFund
        : Document > 0           ? QString("За периода ѝ вече е издаден документ № %1 към НЗОК, и сумата му ще "
                                                     "намалее. Издайте го отново.\n")
                             .arg(Document)
                       : "";
    if (GetSaleDocumentKind(SaleID) == sdkPrescription &&
        !AskN18(
            "ВНИМАНИЕ: Сторнирането на рецепта НЗОК се извършва единствено за всички позиции от рецептата.\n" +
            Reported + "Сигурни ли сте, че желаете да продължите?"))
        return false;
    WarnOfPoints(SaleID);
    if (!MayBeginCreditNote())
        return false;
    if (Note.PrepareStorno(SaleID))
        return StampCreditNote(Note);
    ShowN18Error("Всички позиции по продажбата вече са били кредитирани количествено!\n"
                 "Не можете да създадете друг сторно документ към нея.");
    return false;
}

} // namespace

void CheckPointsOfSale(int SaleID)
{
    if (HasPoints(SaleID) && !GeneralOptions->AllowSaleCorrectionForLoyaltySale())
        throw EError(IsLoyaltySale + "Не се допуска създаването на корекционен документ.");
    WarnOfPoints(SaleID);
}

void OpenSaleCorrection()
{
    const auto Chosen = SelectDocumentNo({
        .Caption = "Корекции на продажби",
        .Key = "SaleCorSelect",
        .Sql = R"(SELECT C.DOCUMENT_NO, C.DOCUMENT_DATE, C.INVOICE_NO, S.DOCUMENT_NO SALE_NO, C.REMARK
                  FROM SALE_COR C
                  LEFT JOIN SALE S ON S.ID = C.SALE_ID
                  ORDER BY C.DOCUMENT_NO DESC)",
        .Columns = {{"DOCUMENT_NO", "Номер", 8, SortedBy("C.DOCUMENT_NO")},
                    {"DOCUMENT_DATE", "Дата", 17},
                    {"INVOICE_NO", "Кредитно известие", 16, "0000000000", SortedBy("C.INVOICE_NO")},
                    {"SALE_NO", "Към продажба", 12},
                    {"REMARK", "Забележка", 30}},
        .KeyField = "DOCUMENT_NO",
    });
    if (!Chosen)
        return;

    TSaleCorrection Note;
    if (Chosen->IsNew) {
        Note.DocumentNo = Chosen->No;
        if (!MayBeginCreditNote() || !TSaleCorrectionParamDialogForm(Note).Execute() ||
            !StampCreditNote(Note))
            return;
    } else {
        Note.Load(Chosen->No);
    }
    const bool IsConfirmed = TSaleCorrectionEditForm(Note).ShowModal() == mrOk;
    RefreshOpenSalesLists();
    if (IsConfirmed || QGuiApplication::queryKeyboardModifiers() == (Qt::ControlModifier | Qt::ShiftModifier))
        Note.PrintIfInvoiced();
}

bool TakeBackReportedPrescription(int SaleID)
{
    if (!ConfirmWithCare(GoesBackToFund + "Рецептата остава в списъка, а стоките ѝ се връщат в наличността.\n"
                                          "Желаете ли да я сторнирате?"))
        return false;
    TSaleCorrection Note;
    if (!Note.PrepareStorno(SaleID))
        throw EError("Рецептата вече е сторнирана.");
    Note.Save();
    return true;
}

bool OpenStornoOfSale(int SaleID, int CorrectionID)
{
    TSaleCorrection Note;
    if (CorrectionID >= 0)
        Note.LoadByID(CorrectionID);
    else if (!BeginStorno(Note, SaleID))
        return false;
    const bool IsConfirmed = TN18StornoSaleForm(Note).ShowModal() == mrOk;
    Note.PrintIfInvoiced();
    return IsConfirmed;
}
