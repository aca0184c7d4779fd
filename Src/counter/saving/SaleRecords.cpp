#include "Src/counter/saving/SaleRecords.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentNumbers.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/communicator/DevicePayments.h"
#include "Src/fiscal/documents/PaymentTypes.h"

bool IsPaymentTypeAllowedForSale(TPaymentType PaymentType)
{
    const TAppOptions& Options = *AppOptions;
    const bool IsCard =
        PaymentType != ptCash && PaymentType != ptMixed && IsFiscalReceiptPaymentType(PaymentType);
    if (N18Mode) {
        const int Kind = SalePaymentTypeToFDPayment(PaymentType);
        return !Options.N18FDUseCashRegNZOKPaymentTicket() || Kind == 0 ||
               MapFDPaymentIndex(Kind) != MapFDPaymentIndex(Options.N18FDCashRegisterNZOKPaymentType());
    }
    const int OfFund = Options.CashRegNZOKPaymentTypeID();
    if (!Options.UseCashRegNZOKPaymentTicket() || PaymentType == ptCash)
        return true;
    if (!IsCard)
        return int(PaymentType) != OfFund;
    const bool HasTwoCardPayments = Options.CashRegisterType() == -3 || Options.CashRegisterType() == -6;
    return OfFund != 3 && !(HasTwoCardPayments && OfFund == 4);
}

int NextDocumentNo(int SaleType)
{
    return NextNumber("SALE", {{"SALE_TYPE_ID", SaleType}});
}

int GetFirstCorrectionNo(int SaleID)
{
    return GetQueryValue("SELECT MIN(DOCUMENT_NO) FROM SALE_COR WHERE SALE_ID = :ID", {{"ID", SaleID}})
        .toInt();
}

void SetSalePaymentType(int SaleID, TPaymentType PaymentType)
{
    ChangeDatabase({lkSales}, [&] {
        ExecSQL("UPDATE SALE SET PAYMENT_TYPE_ID = :TYPE WHERE ID = :ID",
                {{"TYPE", int(PaymentType)}, {"ID", SaleID}});
        ExecSQL("DELETE FROM SALE_MIXED_PAYMENT WHERE SALE_ID = :ID", {{"ID", SaleID}});
    });
}

QStringList ListFutureDatedSales(bool Retail)
{
    constexpr int Shown = 11;
    const auto Sales = OpenQuery(R"(SELECT S.SALE_DATE, COALESCE(P.PRESCRIPTION_NO, S.DOCUMENT_NO) NUMBER
                                    FROM SALE S
                                    LEFT JOIN PRESCRIPTION P ON P.ID = S.ID
                                    WHERE S.SALE_TYPE_ID + 0 = :TYPE AND S.SALE_DATE > :NOW
                                    ORDER BY S.SALE_DATE)",
                                 {{"TYPE", Retail ? 1 : 2}, {"NOW", N18Now()}});
    const int Count = Sales->RowCount();
    if (Count == 0)
        return {};
    const QString What = Retail ? "продажби" : "рецепти";
    QStringList Lines{"ВНИМАНИЕ! Съществуват " + What +
                      " с дата по-късна\r\n от датата и часа на компютъра:\r\n"};
    for (int Row = 0; Row < std::min(Count, Shown); ++Row)
        Lines << Format(Retail ? "прод.No: %d дата: %s" : "Rp.No: %d дата: %s",
                        {Sales->Value(Row, "NUMBER"),
                         FormatDateTime("dd.mm.yyyy hh:nn:ss", Sales->Value(Row, "SALE_DATE").toDateTime())});
    return Lines << Format("\r\nОбщо: %d %s", {Count, What});
}

TPaymentType AllowedPaymentType(TPaymentType Type)
{
    if (IsPaymentTypeAllowedForSale(Type))
        return Type;
    ShowError("Избраният тип плащане се използва за отразяване на реимбурсните суми във фискалното "
              "устройство!\r\nНе се разрешава използването му!");
    return ptCash;
}

TKeyItems SinglePaymentTypeItems()
{
    return FillKeyedListsFromQuery("SELECT ID, NAME FROM N_PAYMENT_TYPE WHERE ID <> :MIXED ORDER BY ID", "ID",
                                   "NAME", {{"MIXED", int(ptMixed)}});
}
