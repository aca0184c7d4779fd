#include "Src/fiscal/receipts/Receipt.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Users.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/fiscal/receipts/LineWidths.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

// Capitals on one line: a tab or a line end would begin another field or record.
QString ReceiptName(const QString& Text)
{
    return Text.toUpper().replace('\t', ' ').replace('\r', ' ').replace('\n', ' ');
}

bool IsOfFund(const TReceiptSource& Source)
{
    return Source.Kind == EReceiptKind::Prescription || Source.Kind == EReceiptKind::Calculator;
}

// The patient pays later: only the fund's share is registered.
bool IsDeferredPrescription(const TReceiptSource& Source)
{
    return Source.Kind == EReceiptKind::Prescription && Source.PaymentTypeID == ptDeferred;
}

bool HidesDiscounts(const TReceiptSource& Source)
{
    const TAppAdvancedOptions& Options = *AppOptions->AdvancedOptions();
    return Source.Kind == EReceiptKind::Storno ||
           (IsOfFund(Source) ? Options.DoNotShowDiscountsInNZOKTickets()
                             : Options.DoNotShowDiscountsInTickets());
}

QString ArticleGroupName(int GroupID)
{
    return GetQueryValue("SELECT NAME FROM ARTICLE_GROUP WHERE ID = :ID", {{"ID", GroupID}}).toString();
}

} // namespace

TReceipt::TReceipt(const TReceiptSource& Document, EReceiptDevice Device) : Source(Document)
{
    const TAppAdvancedOptions& Advanced = *AppOptions->AdvancedOptions();
    const bool IsN18 = Device == EReceiptDevice::N18;
    LineWidth =
        IsN18
            ? GetN18FiscalDeviceLineWidth(AppOptions->N18FDDeviceType(), AppOptions->N18FDPaperIndex())
            : GetCashRegisterLineWidth(AppOptions->CashRegisterType(), AppOptions->CashRegisterPaperIndex());
    IsByGroups = Source.Kind == EReceiptKind::Sale && !N18Mode && Advanced.ShowAritclesByGroupsInTicket();
    IsFundPaying = IsOfFund(Source) && (IsN18 ? AppOptions->N18FDUseCashRegNZOKPaymentTicket()
                                              : AppOptions->UseCashRegNZOKPaymentTicket());
    if (Source.Invoice || Advanced.ShowUserInfoInTicket())
        UserName = GetUserName(Source.UserID);
    Total = IsDeferredPrescription(Source) ? 0 : ToCents(Source.Total);
    TakePayment(
        (IsN18 ? AppOptions->N18FDVaucherTicketPaymentType() : AppOptions->VaucherTickerPaymentType()) > 0);
    TakeLines();
    if (Source.Kind == EReceiptKind::Storno)
        RefundedSaleNo =
            GetQueryValue("SELECT DOCUMENT_NO FROM SALE WHERE ID = :ID", {{"ID", Source.Storno.SaleID}})
                .toInt();
    else
        DiscountTotal = GetGrossTotal(Items) - Total;

    // The older registers hide the lines' own discounts only; that of the sale still shows.
    if (HidesDiscounts(Source) && !IsN18)
        ClearLineDiscounts(Items);
    if (!IsDeferredPrescription(Source))
        FoldSaleDiscount(Items, Source.Discount, Source.DiscountMethod, Total);
    RoundToCents(Items);
    if (HidesDiscounts(Source) && IsN18)
        ClearLineDiscounts(Items);
    DropNegativeDiscounts(Items);
    if (IsOfFund(Source))
        AddFundBonus();
    else
        ReconcileLineTotals(Items, Total);
    if (!IsOfFund(Source)) // what costs less than half a cent has no line
        Items.removeIf([](const TReceiptItem& Item) { return Item.Total.IsZero(); });

    for (const TReceiptItem& Item : std::as_const(Items)) {
        TaxGroups.Add(Item.TaxGroup, Item.Total, Item.FundShare);
        FundTotal += Item.FundShare;
    }
}

void TReceipt::TakeLines()
{
    const bool ShowsMeasures = AppOptions->AdvancedOptions()->UseGroupedBySaleItemTickets();
    const bool IsFree = IsDeferredPrescription(Source);
    for (const TReceiptLine& Line : Source.Lines)
        Items += TReceiptItem{
            .Name = ReceiptName(Line.Name),
            .Measure = ReceiptName(Line.Measure),
            .QuantityText = ShowsMeasures && !Line.QuantityText.isEmpty() ? Line.QuantityText
                                                                          : QString::number(Line.Quantity),
            .Quantity = Line.Quantity,
            .AtomicFactor = Line.AtomicFactor,
            .GroupID = Line.GroupID,
            .TaxGroup = TaxGroups.GetTaxGroupOfVAT(Line.VAT),
            .Gross = IsFree ? 0 : Line.Gross,
            .Total = IsFree ? 0 : Line.Total,
            .FundShare = Line.FundShare,
            .Discount = IsFree ? 0 : Line.Discount,
        };
    if (IsByGroups)
        GroupItems();
    Items.removeIf([this](const TReceiptItem& Item) {
        return (Source.Kind == EReceiptKind::Sale && Item.Total <= 0) ||
               (Source.Kind == EReceiptKind::Storno && Item.Total.IsZero());
    });
}

void TReceipt::GroupItems()
{
    QList<TReceiptItem> Groups;
    for (const TReceiptItem& Item : std::as_const(Items)) {
        auto Group = std::ranges::find_if(Groups, [&](const TReceiptItem& Known) {
            return Known.GroupID == Item.GroupID && Known.TaxGroup == Item.TaxGroup;
        });
        if (Group == Groups.end())
            Group = Groups.insert(Groups.end(), TReceiptItem{
                                                    .Name = ReceiptName(ArticleGroupName(Item.GroupID)),
                                                    .GroupID = Item.GroupID,
                                                    .TaxGroup = Item.TaxGroup,
                                                });
        Group->Gross += Item.Gross;
        Group->Total += Item.Total;
    }
    Items = Groups;
}

void TReceipt::AddFundBonus()
{
    if (!AppOptions->AdvancedOptions()->StoreTicketInfoAboutFullyPaidBonus() ||
        std::ranges::none_of(Source.Lines, &TReceiptLine::FullyPaid))
        return;
    const QDate Date = Source.Kind == EReceiptKind::Prescription ? Source.Date.date() : N18Date();
    Items += TReceiptItem{
        .Name = ReceiptName("Бонус НЗОК Фикс. сума"),
        .Measure = ReceiptName("Брой"),
        .QuantityText = "1",
        .Quantity = 1,
        .TaxGroup = 1,
        .FundShare = ToCents(GeneralOptions->GetNHIFBonusAmountForDate(Source.IsProtocol, Date)),
    };
}

void TReceipt::TakePayment(bool HasVoucherPayment)
{
    TPaymentType TypeID = Source.Kind == EReceiptKind::Storno ? ptCash : Source.PaymentTypeID;
    PaymentTypeName =
        GetQueryValue("SELECT NAME FROM N_PAYMENT_TYPE WHERE ID = :ID", {{"ID", int(TypeID)}}).toString();
    Currency Amount = Total;
    if (TypeID == ptMixed) {
        TSaleMixedPaymentsInfo Split = Source.MixedPayments;
        Split.RemoveZeroPayments();
        const TSaleMixedPayment* Other = Split.FindOtherPayment(ptCash);
        IsMixed = Other != nullptr;
        TypeID = Other ? Other->PaymentTypeID : ptCash;
        Amount = Other ? std::min(ToCents(Other->PaymentAmount), Total) : Total;
    }
    const bool CountsAsCard =
        Source.Kind == EReceiptKind::Sale && !IsMixed && TypeID >= ptFirstAdded && TypeID <= ptVoucher;
    Payment = {
        .TypeID = TypeID,
        .BookedAs =
            CountsAsCard ? TPaymentType(AppOptions->DefaultCardPaymentIdForNewTypePayments()) : TypeID,
        .IsVoucher = TypeID == ptVoucher && HasVoucherPayment,
        .Amount = Amount,
    };
}
