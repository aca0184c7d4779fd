#include "Src/documents/InvoiceNumbers.h"

#include "Library/texts/Texts.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QGuiApplication>

int CheckInvoiceNo(qint64 Number)
{
    return GetQueryValue("SELECT ANO_EXISTS + 2 * AHIGHER_EXISTS FROM SP_CHECK_INVOICE_NO(:NUMBER)",
                         {{"NUMBER", Number}})
        .toInt();
}

static bool MayBeginInvoicesAt(const QString& Text)
{
    if (Text.size() > 10 || !IsDigitsOnly(Text) || Text.toLongLong() < 1) {
        ShowError("Въведеният от вас номер на фактура е невалиден.\r\n"
                  "Номера трябва да е число до 10 цифри от 0000000001 до 9999999999");
        return false;
    }
    const int Found = CheckInvoiceNo(Text.toLongLong());
    if (Found & InvoiceNoExists) {
        ShowError("Съществува вече издаденa фактурa с такъв номер!");
        return false;
    }
    return !(Found & HigherInvoiceNoExists) ||
           ConfirmWithCare("Съществуват вече издадени фактури с по-големи номера!\r\n\r\n"
                           "Сигурни ли сте, че желаете да започнете от този номер?");
}

bool AskFirstInvoiceNo(qint64& Number)
{
    const bool AreLost = QueryHasRows("SELECT 1 FROM COMPANY_DATA WHERE ARE_NUMBERS_LOST = 'T'");
    const QString Prompt =
        AreLost
            ? QString("Базата данни е възстановена от архив. След него може да са издадени още фактури.\r\n"
                      "Въведете номера на следващата: последният издаден и едно.")
            : "Това ще бъде първата издадена фактура от програма " +
                  QGuiApplication::applicationDisplayName() +
                  ".\r\nВъведете начален номер на фактура (номер на следващата фактура): ";
    QString Text = QString::number(AreLost ? PeekInvoiceNo() : 1).rightJustified(10, '0');
    do {
        if (!InputQueryDlg("Начален номер на фактура", Prompt, Text, mtInformation))
            return false;
    } while (!MayBeginInvoicesAt(Text));
    Number = Text.toLongLong();
    return true;
}

qint64 GetMaxRZOKInvoiceNo()
{
    return GetQueryValue(R"(SELECT MAXVALUE(COALESCE(LAST_FUND_DOCUMENT_NO, 0),
                                            COALESCE((SELECT MAX(DOCUMENT_NO) FROM FUND_DOCUMENT), 0))
                            FROM COMPANY_DATA)")
        .toLongLong();
}

qint64 DrawFundDocumentNo(qint64 Wanted, qint64 SameDocument)
{
    if (Wanted < 1 || Wanted > 9'999'999'999)
        throw EError("Номерът на документа към НЗОК трябва да е число от 1 до 9999999999.");
    if (Wanted != SameDocument &&
        QueryHasRows("SELECT 1 FROM FUND_DOCUMENT WHERE DOCUMENT_NO = :NUMBER", {{"NUMBER", Wanted}}))
        throw EError(QString("Вече има документ към НЗОК с номер %1. Следващият свободен номер е %2.")
                         .arg(Wanted)
                         .arg(GetMaxRZOKInvoiceNo() + 1));
    return Wanted;
}

bool BeginInvoiceNumbering()
{
    GeneralOptions->Load(); // another workstation may have begun the numbering
    if (GeneralOptions->ISSUE_INVOICES_FROM_PROGRAM())
        return true;
    qint64 First = 1;
    if (!AskFirstInvoiceNo(First))
        return false;
    ChangeDatabase({lkSettings}, [&] {
        ExecSQL("UPDATE COMPANY_DATA SET NEXT_INVOICE_NO = :NUMBER, ISSUE_INVOICES_FROM_PROGRAM = 'T'",
                {{"NUMBER", First}});
    });
    GeneralOptions->Load();
    return true;
}

// The lowest number above all that were issued, found by halving: the gap may be millions wide.
static qint64 FirstNoAboveAll(qint64 Low)
{
    for (qint64 High = 9'999'999'999; Low < High;)
        if (const qint64 Middle = (Low + High) / 2; CheckInvoiceNo(Middle) == 0)
            High = Middle;
        else
            Low = Middle + 1;
    return Low;
}

static qint64 FirstFreeInvoiceNo(qint64 From)
{
    if (CheckInvoiceNo(From) != 0 && !IsUseBlankInvNoLowerThanMaxOn())
        return FirstNoAboveAll(From);
    while (CheckInvoiceNo(From) & InvoiceNoExists)
        ++From;
    return From;
}

qint64 PeekInvoiceNo()
{
    return FirstFreeInvoiceNo(
        std::max<qint64>(GetQueryValue("SELECT NEXT_INVOICE_NO FROM COMPANY_DATA").toLongLong(), 1));
}

qint64 DrawInvoiceNo()
{
    const qint64 Drawn = DM->GetNextInvoiceNo(), Number = FirstFreeInvoiceNo(Drawn);
    if (Number != Drawn)
        ExecSQL("UPDATE COMPANY_DATA SET NEXT_INVOICE_NO = :NEXT", {{"NEXT", Number + 1}});
    return Number;
}

void DeleteSaleInvoice(const QVariant& InvoiceNo, int Kind, int UserID)
{
    if (InvoiceNo.isNull())
        return;
    ChangeDatabase({lkSales}, [&] {
        const QString Answer = GetQueryValue("SELECT ARES FROM SP_DELETE_SALE_INVOICE(:NO, :KIND, :USER_ID)",
                                             {{"NO", InvoiceNo}, {"KIND", Kind}, {"USER_ID", UserID}})
                                   .toString();
        if (Answer != "ФАКТУРАТА Е ИЗТРИТА!")
            throw EError(Answer);
    });
}
