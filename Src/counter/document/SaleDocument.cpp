#include "Src/counter/document/SaleDocument.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRandomGenerator>

TSaleDocument::TSaleDocument()
{
    ClearDocument();
}

void TSaleDocument::ClearDocument()
{
    Check(GetCurrentUserID() > 0, "A sale is made by a user who is logged in");
    FID = FDocumentNo = FReservedID = -1;
    DrawEntryKey();
    FUserID = GetCurrentUserID();
    FSaleDate = FInvoiceDate = N18Now();
    FPaymentDate = FSaleDate.date();
    FIsTaxed = GeneralOptions->IS_TAX_REGISTERED();
    FIsTicketPrinted = HasCorrection = false;
    FInvoiceNo = {};
    FDiscount = 0;
    FDiscountMethod = dmMathematical;
    FRounding = RoundingOfPharmacy();
    FPaymentType = ptCash;
    FPfizerCustomerCard.clear();
    FMerzCustomerCard.clear();
    IsCreatedNew = true;
    N18Document.Clear();
    FStoredRows.Forget();
    SetModified(false);
}

void TSaleDocument::DateNow()
{
    const QDateTime Now = N18Now();
    FPaymentDate = FPaymentDate.addDays(FSaleDate.daysTo(Now));
    if (FInvoiceDate.date() < Now.date())
        FInvoiceDate = Now;
    const QDate Before = std::exchange(FSaleDate, Now).date();
    if (Before == Now.date())
        return;
    if (Doctor.ID() < 0 && property("PrescriptionDate").toDate() == Before) // no date was copied from a paper
        setProperty("PrescriptionDate", Now.date());
    if (Before.year() != Now.date().year())
        NumberForNewYear();
}

void TSaleDocument::DrawEntryKey()
{
    EntryKey = qint64(QRandomGenerator::system()->generate64());
}

void TSaleDocument::SetDiscount(const double& Percent)
{
    Publish(FDiscount, std::min(std::abs(Percent), 100.0));
}

double TSaleDocument::DiscountBy(TDiscountMethod Method, double Percent) const
{
    const bool Multiplies = Method == dmMathematical;
    if (Multiplies == (DiscountMethod() == dmMathematical))
        return Percent;
    if (Multiplies)
        return Percent * 100 / (100 + std::max(Percent, -99.99));
    if (Percent > 50)
        throw EError("С метод \"Търговски\" отстъпката е най-много половината от цената.\r\n"
                     "Намалете отстъпките над 50 % или оставете метод \"Матем.\".");
    return Percent * 100 / (100 - Percent);
}

void TSaleDocument::ChangeDiscountMethod(TDiscountMethod Method)
{
    const double Percent = DiscountBy(Method, Discount());
    SetDiscountMethod(Method);
    SetDiscountAsIs(Percent); // a rounded discount would change what was agreed
}

QString TSaleDocument::PaymentTypeName() const
{
    return GetQueryValue("SELECT NAME FROM N_PAYMENT_TYPE WHERE ID = :ID", {{"ID", PaymentTypeNumber()}})
        .toString();
}

QString TSaleDocument::CustomerCard(TCardProgramme Programme) const
{
    return Programme == cpPfizer ? PfizerCustomerCard() : MerzCustomerCard();
}

void TSaleDocument::SetCustomerCard(TCardProgramme Programme, const QString& Number)
{
    Publish(Programme == cpPfizer ? FPfizerCustomerCard : FMerzCustomerCard, Number);
}

bool TSaleDocument::HasCard() const
{
    return std::ranges::any_of(CardProgrammes, [this](TCardProgramme Programme) {
        return HasContract(Programme) && !CustomerCard(Programme).isEmpty();
    });
}

int TSaleDocument::ReserveID()
{
    if (FReservedID < 0)
        FReservedID = IsNew() ? NextID("SALE_ID") : ID();
    return FReservedID;
}

TReceiptSource TSaleDocument::ReceiptHeader(EReceiptKind Kind) const
{
    return {.Kind = Kind,
            .DocumentID = ID(),
            .DocumentNo = DocumentNo(),
            .UserID = UserID(),
            .Date = SaleDate(),
            .PaymentTypeID = PaymentType(),
            .Total = GetTotalPrice(),
            .Discount = Discount(),
            .DiscountMethod = DiscountMethod(),
            .IsTaxed = IsTaxed()};
}

TReceiptInvoice TSaleDocument::ReceiptInvoice() const
{
    Check(!InvoiceNo().isNull(), "InvoiceNo must be generated at this point.");
    return {.InvoiceNo = InvoiceNo().toLongLong(),
            .CompanyName = Customer.CompanyName(),
            .CompanyAddress = Customer.CompanyAddress(),
            .Bulstat = Customer.Bulstat(),
            .VatID = Customer.VatID(),
            .MOL = Customer.MOL(),
            .RecipientName = Customer.RecipientName()};
}
