#include "Src/nzok-reporting/veterans/AccDocument.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-reporting/veterans/AccDocumentEditDialog.h"
#include "Src/settings/AppGeneralOptions.h"

#include <algorithm>

namespace {

const TRecordTable AccDocuments{
    "ACC_DOCUMENT",
    {"ID", "INVOICE_DATE=InvoiceDate", "INVOICE_NO=InvoiceNo", "DOC_TYPE_ID=DocType", "REMARK=Remark",
     "COR_DOC_ID=CorDocID", "TOTAL_PRICE=TotalPrice", "TOTAL_PRICE_NO_VAT=TotalPriceNoVat",
     "TOTAL_VAT=TotalVat", "CONTRACT_NO=ContractNo", "CONTRACT_DATE=ContractDate"}};
const TRecordTable AccDocumentItems{"ACC_DOCUMENT_ITEM",
                                    {"ID", "ACC_DOCUMENT_ID", "ITEM_QUANTITY", "ITEM_NAME", "ITEM_PRICE",
                                     "ITEM_TOTAL_NO_VAT", "ITEM_PRICE_NO_VAT", "ITEM_TOTAL", "ITEM_BUY_PRICE",
                                     "ITEM_PRICE_NO_DISCOUNT", "ITEM_DISCOUNT_PERCENT", "ITEM_TYPE",
                                     "PRESCRIPTIONS"}};

constexpr double StandardVAT = 1.2;

// Rounds half cents to the even one, so that the sums of many lines don't drift.
Currency ToEvenCents(Currency Sum)
{
    return Sum / 100 * 100;
}

Currency SetNet(TAccDocumentItem& Item, Currency Net)
{
    Item.SetITEM_PRICE_NO_VAT(Net);
    Item.SetITEM_TOTAL_NO_VAT(Net);
    return Net;
}

} // namespace

bool TAccDocument::Load(int ID)
{
    if (!AccDocuments.Load(*this, ID))
        return false;
    Items.Clear();
    const auto Rows =
        OpenQuery("SELECT * FROM ACC_DOCUMENT_ITEM WHERE ACC_DOCUMENT_ID = :ID ORDER BY ID", {{"ID", ID}});
    for (; !Rows->IsEof(); Rows->Next())
        AccDocumentItems.LoadFromDataSet(Items.Add(), *Rows);
    SetModified(false);
    return true;
}

void TAccDocument::Save()
{
    AccDocuments.Store(*this);
    QStringList Kept{"0"};
    for (TAccDocumentItem& Item : Items) {
        Item.SetACC_DOCUMENT_ID(ID());
        AccDocumentItems.Store(Item);
        Kept << QString::number(Item.ID());
    }
    ExecSQL("DELETE FROM ACC_DOCUMENT_ITEM WHERE ACC_DOCUMENT_ID = :ID AND ID NOT IN (" + Kept.join(", ") +
                ")",
            {{"ID", ID()}});
}

void TAccDocument::Delete()
{
    AccDocuments.Delete(ID()); // deletes the document with its lines
}

TAccDocumentItem& TAccDocument::AddItem(const QString& Name, Currency Total, Currency TotalNoVAT)
{
    TAccDocumentItem& Item = Items.Add();
    Item.SetITEM_NAME(Name);
    Item.SetITEM_QUANTITY(1);
    Item.SetITEM_PRICE(Total);
    Item.SetITEM_TOTAL(Total);
    SetNet(Item, TotalNoVAT);
    SetModified(true);
    return Item;
}

const TAccDocumentItem* TAccDocument::FindItemByName(const QString& Name) const
{
    for (const TAccDocumentItem& Item : Items)
        if (Item.ITEM_NAME().compare(Name, Qt::CaseInsensitive) == 0)
            return &Item;
    return nullptr;
}

// Works out the totals. Whatever the setting for VAT, the net total is the gross one less the VAT.
void TAccDocument::CalcMasterTotals()
{
    Currency Total, Net;
    for (const TAccDocumentItem& Item : Items) {
        Total += Item.ITEM_TOTAL();
        Net += Item.ITEM_TOTAL_NO_VAT();
    }
    Total = ToEvenCents(Total);
    const bool FixesLines = GeneralOptions->cFixBrokenVATCalculations();
    if (FixesLines || GeneralOptions->FixVeteranRoundingErrorsInVat())
        Net = ToCents(Total / StandardVAT);
    SetTotalPrice(Total);
    SetTotalVat(Total - ToEvenCents(Net));
    SetTotalPriceNoVat(Total - TotalVat());

    // The net amounts of the lines add up to the total. The first line that is worth something takes what
    // rounding leaves over.
    Currency Left = TotalPriceNoVat();
    for (TAccDocumentItem& Item : Items)
        Left -=
            SetNet(Item, ToCents(FixesLines ? Item.ITEM_TOTAL() / StandardVAT : Item.ITEM_TOTAL_NO_VAT()));
    for (TAccDocumentItem& Item : Items)
        if (Item.ITEM_TOTAL() != Currency()) {
            SetNet(Item, Item.ITEM_TOTAL_NO_VAT() + Left);
            break;
        }
}

bool TAccDocument::Correct(const TAccDocument& Invoice)
{
    SetCorDocID(Invoice.ID());
    SetDocType(Invoice.DocType());
    Items.Clear();
    for (const TAccDocumentItem& Invoiced : Invoice.Items) {
        TAccDocumentItem& Item = AddItem(Invoiced.ITEM_NAME(), {}, {});
        Item.SetITEM_TYPE(Invoiced.ITEM_TYPE());
        Item.InvoicedTotal = Invoiced.ITEM_TOTAL();
    }
    if (TAccDocumentEditDialog(*this, Invoice).ShowModal() != mrOk)
        return false;
    for (TAccDocumentItem& Item : Items) {
        Item.SetITEM_PRICE(Item.ITEM_TOTAL());
        Item.SetITEM_PRICE_NO_DISCOUNT(Item.ITEM_TOTAL());
        SetNet(Item, ToCents(Item.ITEM_TOTAL() / StandardVAT));
    }
    CalcMasterTotals();
    return TotalPrice() != Currency();
}
