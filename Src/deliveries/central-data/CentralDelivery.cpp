#include "Src/deliveries/central-data/CentralDelivery.h"

#include "Library/values/Rounding.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

const char CentralSupplier[] = "ИМПОРТ ЦЕНТРАЛ";

// The values in a line of such a file.
const std::vector<TRowValue> CentralValues{
    {"ARTICLE_ID", "", vkInteger},
    {"ATOMIC_FACTOR", "", vkInteger},
    {"ARTICLE_GROUP_ID", "", vkInteger},
    {"PRODUCER_ID", "", vkInteger},
    {"SHELF_ID", "", vkInteger},
    {"ARTICLE_CYR_NAME", "", vkTrimmed, 100},
    {"ARTICLE_NAME", "", vkTrimmed, 100},
    {"ARTICLE_BARCODE1", "", vkTrimmed},
    {"ARTICLE_BARCODE2", "", vkTrimmed},
    {"NZOK_CODE", "", vkTrimmed},
    {"ATOMIC_MEASURE_NAME", "", vkTrimmed},
    {"DELIVERY_ITEM_QUANTITY_LEFT", "", vkNumber},
    {"DELIVERY_ITEM_SUPPL_UNIT_PRICE", "", vkMoney},
    {"DELIVERY_ITEM_BUY_PRICE", "", vkMoney},
    {"DELIVERY_ITEM_SALE_PRICE", "", vkMoney},
    {"PARCEL_NO", "", vkTrimmed, 20},
    {"PARCEL_EXPIRY_DATE", "", vkDate, 0, QDate()},
    {"DELIVERY_ITEM_STICKER", "", vkTrimmed, 20},
};

void TakeLine(const TRow& Row, TADeliveryItem& Line)
{
    const auto Whole = [&](const char* Name) { return Row[Name].toInt(); };
    const auto Text = [&](const char* Name) { return Row[Name].toString(); };
    const auto Money = [&](const char* Name) { return Row[Name].value<Currency>(); };
    Line.Source = std::make_shared<TSourceArticle>(TSourceArticle{
        .ID = Whole("ARTICLE_ID"),
        .GroupID = Whole("ARTICLE_GROUP_ID"),
        .ProducerID = Whole("PRODUCER_ID"),
        .ShelfID = Whole("SHELF_ID"),
        .AtomicFactor = Whole("ATOMIC_FACTOR"),
        .Quantity = int(Row["DELIVERY_ITEM_QUANTITY_LEFT"].toDouble()),
        .AtomicMeasureName = Text("ATOMIC_MEASURE_NAME"),
        .LatinName = Text("ARTICLE_NAME"),
    });
    Line.QUANTITY = Line.Source->Quantity;
    Line.SupplierCode = QString::number(Line.Source->ID);
    Line.FileArticleName = Text("ARTICLE_CYR_NAME");
    Line.Barcode1 = Text("ARTICLE_BARCODE1");
    Line.Barcode2 = Text("ARTICLE_BARCODE2");
    Line.FileNZOKCode = Text("NZOK_CODE");
    Line.SUPPLIER_UNIT_PRICE = Money("DELIVERY_ITEM_SUPPL_UNIT_PRICE");
    Line.BUY_PRICE = RoundCurrencyTo2(rmHalfUp, Money("DELIVERY_ITEM_BUY_PRICE"));
    Line.SALE_PRICE = Money("DELIVERY_ITEM_SALE_PRICE");
    Line.PARCEL_NO = Text("PARCEL_NO");
    Line.EXPIRY_DATE = Row["PARCEL_EXPIRY_DATE"].toDate();
    Line.STICKER = Text("DELIVERY_ITEM_STICKER");
}

int ImportOf(int ItemID)
{
    return GetQueryValue("SELECT IMPORT_DATA_ID FROM IMPORT_DATA_ITEM WHERE ID = :ID", {{"ID", ItemID}})
        .toInt();
}

// The delivery that a file has become: -1 for none, null when the file is gone.
QVariant DeliveryOf(int ItemID)
{
    return GetQueryValue("SELECT COALESCE(DELIVERY_ID, -1) FROM IMPORT_DATA_ITEM WHERE ID = :ID",
                         {{"ID", ItemID}});
}

} // namespace

TCentralDelivery::TCentralDelivery(int ImportDataItemID, const TCentralFile& Described, const QString& Path,
                                   int SupplierID)
    : TADelivery({.Path = Path,
                  .InvoiceNo = Described.InvoiceNo,
                  .Kind = Described.Kind.value(),
                  .Format = EDeliveryFormat::Central},
                 SupplierID),
      ImportDataID(ImportOf(ImportDataItemID)),
      FItemID(ImportDataItemID),
      FEarlierDelivery(DeliveryOf(ImportDataItemID))
{
    SetINVOICE_DATE(DEL_DATE().date());
    SetPAYMENT_DATE(DEL_DATE().date());
    if (!Described.SpecialFormNo.isEmpty()) {
        SetSPECIAL_FORM_NO(Described.SpecialFormNo);
        SetSPECIAL_FORM_DATE(Described.SpecialFormDate);
    }
    FPricing->BuyPriceHasVAT = FPricing->KeepsGivenPrices = true;
}

void TCentralDelivery::ReadFile()
{
    TTaggedLines Rows(File.Path);
    Rows.Style.EmptyIsNull = false;
    const TRowFile Layout{"", "", CentralValues, [this](TRow& Row) { TakeLine(Row, Lines.Add()); }};
    TakeRows(Rows, Layout).Refuse();
}

int TCentralDelivery::MatchArticle(const TADeliveryItem& Line)
{
    const int SourceID = Line.Source->ID;
    if (const auto Known = FKnown.constFind(SourceID); Known != FKnown.cend())
        return Known->ArticleID;
    const auto Named = [](const QString& Name) -> TMatch {
        return {Name.toUpper(), "ARTICLE A",
                "(UPPER(A.CYR_NAME) = :VALUE OR UPPER(A.NAME) = :VALUE)" + Deliverable};
    };
    const auto Scanned = [](const QString& Barcode) -> TMatch {
        return {Barcode, "ARTICLE A", "(A.BARCODE1 = :VALUE OR A.BARCODE2 = :VALUE)"};
    };
    const auto ByFundCode = [&](bool ForTheFund) -> TMatch {
        return {IsNZOK() == ForTheFund ? Line.FileNZOKCode.toUpper() : QString(),
                "ARTICLE_NZOK C JOIN ARTICLE A ON A.ID = C.ID", "C.NZOK_CODE = :VALUE" + Deliverable, true};
    };
    const TFound Found = FindArticle({
        ByFundCode(true),
        Named(Line.FileArticleName),
        Scanned(Line.Barcode1),
        Scanned(Line.Barcode2),
        ByFundCode(false),
        Named(Line.Source->LatinName),
        {Line.SupplierCode, // finds a code of any supplier that both pharmacies know
         "IMPORT_SUPPLIER_CODE S JOIN SUPPLIER_CODE C "
         "ON C.SUPPLIER_ID = S.SUPPLIER_ID AND C.SUPPLIER_CODE = S.SUPPLIER_CODE "
         "JOIN ARTICLE A ON A.ID = C.ARTICLE_ID",
         "S.IMPORT_DATA_ID = :IMPORT AND S.IMPORT_ARTICLE_ID = :VALUE",
         false,
         {{"IMPORT", ImportDataID}}},
        {Line.SupplierCode, // finds what the line's code was linked with before
         "SUPPLIER_CODE C LEFT JOIN ARTICLE A ON A.ID = C.ARTICLE_ID",
         "C.SUPPLIER_ID = :SUPPLIER AND C.SUPPLIER_CODE = :VALUE" + Deliverable,
         false,
         {{"SUPPLIER", SUPPLIER_ID()}},
         true},
    });
    if (Found.ArticleID > 0)
        FKnown[SourceID] = Found;
    return Found.ArticleID;
}

bool TCentralDelivery::IsGuessed(const TADeliveryItem& Line) const
{
    const TFound Found = FKnown.value(Line.Source->ID);
    return Found.IsGuess && Found.ArticleID == Line.ARTICLE_ID;
}

void TCentralDelivery::SetArticle(TADeliveryItem& Line, int ArticleID)
{
    TADeliveryItem Linked = Line; // Line stays as it is when the quantity can't be converted
    TADelivery::SetArticle(Linked, ArticleID);
    TSourceArticle& Source = *Linked.Source;
    if (!Linked.Article) {
        Linked.AFACTOR = Source.AtomicFactor;
        Linked.QUANTITY = Source.Quantity;
        Source.IsRounded = false;
    } else if (!Linked.Article->HasAtomicMeasure())
        throw EError(Format("За стока с код %d няма данни за атомарна мярка!", {ArticleID}));
    else
        Linked.QUANTITY = ConvertCentralQuantity(Source, Linked.Factor());
    Line = std::move(Linked);
}

void TCentralDelivery::Store()
{
    ChangeDatabase({lkStock, lkArticles}, [this] {
        if (DeliveryOf(FItemID) != FEarlierDelivery)
            throw EError("Междувременно друга работна станция е завела или изтрила данните от този файл.\r\n"
                         "Затворете прозореца и проверете в списъка с файлове.");
        TADelivery::Store();
        ExecSQL("UPDATE IMPORT_DATA_ITEM SET IS_IMPORTED = 'T', DELIVERY_ID = :DELIVERY WHERE ID = :ID",
                {{"ID", FItemID}, {"DELIVERY", ID()}});
        NoteRoundedQuantities();
    });
}

void TCentralDelivery::NoteRoundedQuantities()
{
    auto Lot = Items.cbegin();
    for (const TADeliveryItem& Line : Lines) {
        if (Line.IsMarkedForDeletion)
            continue;
        if (Line.Source->IsRounded)
            ExecSQL(R"(INSERT INTO IMPORT_QUANTITY_COR (ID, IMPORT_DATA_ITEM_ID, IMP_QUANTITY,
                                                        IMP_ATOMIC_FACTOR, QUANTITY, ATOMIC_FACTOR,
                                                        DELIVERY_ITEM_ID)
                       VALUES (NEXT VALUE FOR IMPORT_QUANTITY_COR_ID, :ITEM, :SOURCE_QUANTITY, :SOURCE_FACTOR,
                               :QUANTITY, :FACTOR, :LOT))",
                    {{"ITEM", FItemID},
                     {"SOURCE_QUANTITY", Line.Source->Quantity},
                     {"SOURCE_FACTOR", Line.Source->AtomicFactor},
                     {"QUANTITY", Lot->QUANTITY},
                     {"FACTOR", Line.Factor()},
                     {"LOT", Lot->ID}});
        ++Lot;
    }
}

int GetCentralImportSupplierId()
{
    const auto Find = [] {
        return GetQueryValue("SELECT FIRST 1 ID FROM SUPPLIER WHERE UPPER(NAME) = :NAME",
                             {{"NAME", CentralSupplier}});
    };
    if (const QVariant ID = Find(); !ID.isNull())
        return ID.toInt();
    TSupplier Supplier;
    Supplier.SetName(CentralSupplier);
    Supplier.Save(false);
    if (IsVirelanMode())
        ShowWarning("Създадена е заявка за добавяне на нов доставчик!\r\n"
                    "Моля, изчакайте да бъде обработена!");
    return Supplier.IsNew() ? -1 : Supplier.ID();
}

int ConvertCentralQuantity(TSourceArticle& Source, int AtomicFactor)
{
    const qint64 Quantity = Source.Quantity, There = Source.AtomicFactor, Here = AtomicFactor;
    if (There <= 0)
        throw EError(
            Format("Липсват данни за атомарна мярка за стока с код %d от аптеката-източник!", {Source.ID}));
    bool IsRounded = false;
    const auto RoundedUp = [&](qint64 Parts) {
        IsRounded = Quantity % Parts != 0;
        return Quantity / Parts + IsRounded;
    };
    const qint64 Converted = Here % There == 0   ? Quantity * (Here / There)
                             : There % Here == 0 ? RoundedUp(There / Here)
                                                 : RoundedUp(There) * Here;
    if (Converted > std::numeric_limits<int>::max())
        throw EError(
            Format("Количеството на стока с код %d от аптеката-източник е твърде голямо!", {Source.ID}));
    Source.IsRounded = IsRounded;
    return int(Converted);
}
