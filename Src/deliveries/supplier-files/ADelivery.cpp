#include "Src/deliveries/supplier-files/ADelivery.h"

#include "Library/texts/Texts.h"
#include "Library/values/Rounding.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/supplier-files/DeliveredArticle.h"
#include "Src/deliveries/supplier-files/FileReaders.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/settings/AppGeneralOptions.h"

QString TInfoItem::Text() const
{
    switch (InfoType) {
    case itBadFormat:
        return "Грешен формат на данните във файла";
    case itAboveRegulatedPrice:
        return "Надвишена пределна цена";
    case itAboveNZOKPrice:
        return "Надвишена пределна цена според данните в номенклатурата";
    case itNoSalePrice:
        return "Нулева продажна цена от файла";
    case itAboveFreeSalePrice:
        return "Надвишена пределна продажна цена";
    case itOtherExpiry:
        return "Партидата вече е записана с друг срок на годност, който остава";
    case itBlockedBatch:
        return "Партидата е блокирана и няма да се продава";
    case itShortExpiry:
        break;
    }
    return Format("Оставащият срок на годност е по-кратък от %d дни.",
                  {GeneralOptions->ADParcelDateCheckPeriod()}) +
           (Line.EXPIRY_DATE <= N18Date() ? " Стоката вече е с изтекъл срок!" : "");
}

TADelivery::TADelivery(const TDeliveryFile& File, int SupplierID)
    : TDelivery(File.Kind),
      File(File),
      FDefaultShelfID(GetQueryValue("SELECT MIN(ID) FROM SHELF").toInt()),
      FKnownDelivery(NewestOfInvoice(File.InvoiceNo, SupplierID))
{
    TSupplier Supplier;
    if (!Supplier.Load(SupplierID))
        throw EError("Доставчикът не е намерен. Въведете го в номенклатурата и прочетете файла отново.");
    SetSUPPLIER_ID(SupplierID);
    SetIS_TAXED(Supplier.IsTaxRegistered());
    SetINVOICE_NO(File.InvoiceNo);
    SetREMARK("Автоматично завеждане");
    SupplierName = Supplier.Name();
    NotForSaleByDefault = GeneralOptions->IsDeliveryItemNotForSaleByDefault();
    FSticker = Supplier.Sticker();
    FPricing.emplace(*this);
}

void TADelivery::ReadFile()
{
    File.Format == EDeliveryFormat::Xml ? ReadXmlFile(*this) : ReadTextFile(*this);
}

void TADelivery::Read(const TProgress& Progress)
{
    ReadFile();
    for (int At = Lines.Count() - 1; At >= 0; --At)
        if (const double Quantity = Lines[At].ShownQuantity(); Quantity <= 0) {
            const QString Name = Lines.Take(At)->FileArticleName;
            AddRejected(Name, Name + (Quantity < 0 ? ": количеството е отрицателно. Върнатите стоки се "
                                                     "въвеждат с корекция на доставката им."
                                                   : ": няма количество"));
        }
    if (Lines.Count() == 0)
        throw EError(Infos.empty() ? "Файлът не съдържа данни!"
                                   : InvalidDeliveryFile + ("\r\n" + FormatFaults().join("\r\n")));
    for (int Done = 0; TADeliveryItem & Line : Lines) {
        SetArticle(Line, MatchArticle(Line));
        if (Progress)
            Progress(++Done, Lines.Count());
    }
    if (GeneralOptions->UseAvgBuyPricesForRebateAutoDel() && !File.IsCentral())
        AverageZeroPricedLines();
}

void TADelivery::AddFaulty(const TADeliveryItem& Line, const QString& Reason)
{
    Infos.push_back({itBadFormat, Reason, Line});
    Infos.back().Line.ARTICLE_NAME = Line.FileArticleName;
    Infos.back().Line.QUANTITY = int(Line.FileQuantity);
}

void TADelivery::AddRejected(const QString& Name, const QString& Reason)
{
    TADeliveryItem Line;
    Line.FileArticleName = Name;
    Line.EXPIRY_DATE = {};
    AddFaulty(Line, Reason + " (не се завежда)");
}

QStringList TADelivery::FormatFaults() const
{
    constexpr int Shown = 5;
    QStringList Reasons;
    for (const TInfoItem& Info : Infos)
        if (Info.InfoType == itBadFormat)
            Reasons += Info.Reason;
    return FirstFew(Reasons, Shown);
}

const QString TADelivery::Deliverable =
    " AND A.IS_SALABLE = 'T' AND COALESCE(I.BLOCK_ORDERS_AND_DELS, 'F') = 'F'";

TADelivery::TFound TADelivery::FindArticle(const std::vector<TMatch>& Ways) const
{
    for (const TMatch& Way : Ways) {
        if (Way.Value.isEmpty())
            continue;
        // An article that leaves the fund's list soon can still
        // be delivered, and one that joins it soon can already.
        const QString Sql =
            R"(SELECT FIRST 1 A.ID, IIF(COALESCE(N.IS_ACTIVE, 'T') = 'T', 'T', FN_IS_LISTED(A.ID, :TODAY))
               FROM %1
               LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
               LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
               WHERE %2)";
        const QVariantList Found =
            GetQueryValue(Sql.arg(Way.From, Way.Where),
                          Way.More + TParams{{"VALUE", Way.Value}, {"TODAY", N18Date()}})
                .toList();
        if (Found.isEmpty())
            continue;
        if (IsNZOK() && Way.MustBeActive && !IsTrue(Found[1].toString()))
            break;
        return {Found[0].toInt(), Way.IsGuess};
    }
    return {};
}

// Finds the article by the supplier's code, the name, the barcodes or the fund's code, in this order.
int TADelivery::MatchArticle(const TADeliveryItem& Line)
{
    const TFound Found = FindArticle({
        {Line.SupplierCode,
         "SUPPLIER_CODE C LEFT JOIN ARTICLE A ON A.ID = C.ARTICLE_ID",
         "C.SUPPLIER_ID = :SUPPLIER AND C.SUPPLIER_CODE = :VALUE" + Deliverable,
         true,
         {{"SUPPLIER", SUPPLIER_ID()}}},
        {Line.FileArticleName.toUpper(), "ARTICLE A",
         "(UPPER(A.CYR_NAME) = :VALUE OR UPPER(A.NAME) = :VALUE)" + Deliverable,
         !File.MayNameInactiveGoods()},
        {Line.Barcode1, "ARTICLE A", "A.BARCODE1 = :VALUE"},
        {Line.Barcode2, "ARTICLE A", "A.BARCODE2 = :VALUE"},
        {Line.FileNZOKCode.toUpper(), "ARTICLE_NZOK C LEFT JOIN ARTICLE A ON A.ID = C.ID",
         "C.NZOK_CODE = :VALUE" + Deliverable, true},
    });
    return Found.ArticleID;
}

void TADelivery::SetArticle(TADeliveryItem& Line, int ArticleID)
{
    const TDeliveredArticle Found =
        ArticleID > 0 ? LoadDeliveredArticle(ArticleID, SUPPLIER_ID()) : TDeliveredArticle();
    const auto Article = Found.Article ? Found.Article : std::make_shared<TArticle>();
    Line.SetArticle(*Article);
    Line.VAT = IS_TAXED() ? Article->VAT() : 0;
    Line.Article = Found.Article;
    Line.Measure = {};
    Line.SHELF_ID = FDefaultShelfID;
    Line.LastSalePrice = Line.LastBuyPrice = 0;
    Line.GroupName = Found.GroupName;
    Line.PacksInStock = 0;
    if (!Found.Article) {
        Line.ARTICLE_ID = -1;
        return;
    }
    const int MeasureID = File.CountsPacks() ? Article->PackMeasureID()
                                             : Article->GetAutoDeliveryMeasureForSupplier(SUPPLIER_ID());
    if (const int At = IndexOfMeasure(Article->Measures(), MeasureID); At >= 0)
        Line.Measure = Article->Measures()[At];
    Line.SHELF_ID = IsNZOK() ? Article->NZOK_SHELF_ID() : Article->SHELF_ID();
    Line.LastSalePrice = IsNZOK() ? GetLastNZOKDeliverySalePrice(ArticleID) : Found.LastFreeSalePrice;
    Line.LastBuyPrice = RoundCurrencyTo2(rmHalfUp, GetLastBuyPrice(ArticleID, DeliveryKind()));
    if (AppOptions->AdvancedOptions()->ShowArtQLeftInAutoDelConfirmDlg())
        Line.PacksInStock = double(GetArticleQuantityLeft(ArticleID, DeliveryKind())) / Line.Factor();
}

TADelivery::TOtherLines TADelivery::Link(TADeliveryItem& Line, int ArticleID)
{
    TOtherLines Others;
    TADeliveryItem Trial = Line;
    SetArticle(Trial, ArticleID); // refuses goods that can't be counted, before the code is learnt
    LinkSupplierCode(SUPPLIER_ID(), ArticleID, Line.SupplierCode);
    const bool HasCode = !Line.SupplierCode.isEmpty();
    const bool IsOnlyCode = HasCode && !GeneralOptions->IsAllowedToAssignSuppCodeToMoreThenOneArticle();
    const bool OthersFollow = IsOnlyCode || (HasCode && File.IsCentral()); // there a code is one article
    for (TADeliveryItem& Each : Lines) {
        const bool GetsIt = &Each == &Line || (OthersFollow && Each.SupplierCode == Line.SupplierCode);
        if (GetsIt || (IsOnlyCode && Each.ARTICLE_ID == ArticleID)) {
            if (!GetsIt)
                Others.Unlinked += Each.FileArticleName;
            else if (Each.FileArticleName.compare(Line.FileArticleName, Qt::CaseInsensitive) != 0)
                Others.Linked += Each.FileArticleName;
            SetArticle(Each, GetsIt ? ArticleID : -1);
            ShowSalePrice(Each);
        }
    }
    return Others;
}

// Spreads the cost of paid goods over the ones of the same article that came free.
void TADelivery::AverageZeroPricedLines()
{
    const Currency Nothing(0.001);
    QMap<int, QList<TADeliveryItem*>> ByArticle;
    for (TADeliveryItem& Line : Lines)
        if (Line.Article && !Line.HasBadBuyPrice)
            ByArticle[Line.ARTICLE_ID] += &Line;
    for (const QList<TADeliveryItem*>& Alike : ByArticle) {
        Currency SupplierSum, BuySum, FirstPrice;
        double Quantity = 0;
        bool HasFree = false;
        for (const TADeliveryItem* Line : Alike) {
            SupplierSum += Line->SUPPLIER_UNIT_PRICE * Line->FileQuantity;
            BuySum += Line->BUY_PRICE * Line->FileQuantity;
            Quantity += Line->FileQuantity;
            HasFree |= qAbs(Line->SUPPLIER_UNIT_PRICE) < Nothing || qAbs(Line->BUY_PRICE) < Nothing;
            if (FirstPrice.IsZero() && Line->SUPPLIER_UNIT_PRICE >= Currency(0.01))
                FirstPrice = Line->SUPPLIER_UNIT_PRICE;
        }
        if (!HasFree || Quantity == 0)
            continue;
        for (TADeliveryItem* Line : Alike) {
            Line->BUY_PRICE = RoundCurrencyTo2(rmHalfUp, BuySum / Quantity);
            if (Line->SUPPLIER_UNIT_PRICE < Nothing)
                Line->SUPPLIER_UNIT_PRICE =
                    FirstPrice.IsZero() ? RoundCurrencyTo2(rmHalfUp, SupplierSum / Quantity) : FirstPrice;
        }
    }
}
