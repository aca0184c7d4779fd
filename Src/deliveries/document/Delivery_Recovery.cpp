#include "Src/deliveries/document/Delivery.h"

#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Library/streams/PassValues.h"
#include "Platform/files/Files.h"

#include <QDir>
#include <QFile>

namespace {

// Ends the IDs of known lines in the file. The lines whose expiry was agreed to follow, each as this number
// less its place, and then the end of the file.
constexpr int LoadedLinesFollow = -1;

void PassLine(auto& Stream, auto& L)
{
    int PacksKey = -1; // only holds its place in the file: a line holds its packs itself
    PassAll(Stream, L.SALE_PRICE, L.SUPPLIER_UNIT_PRICE, L.BUY_PRICE, L.OVERRATE, L.SUPPLIER_DISCOUNT, L.VAT,
            L.QUANTITY, L.DELIVERY_ID, L.PARCEL_ID, L.QUANTITY_LEFT, L.MEASURE_ID, L.ID, L.SHELF_ID,
            L.STICKER, TNullable{L.CERTIFICATE_DATE}, TNullable{L.CERTIFICATE_NO}, L.IsModified, L.ARTICLE_ID,
            TNullable{L.PARCEL_NO}, TNullable{L.EXPIRY_DATE}, L.MEASURE_NAME, L.ARTICLE_NAME, L.NZOK_CODE,
            L.IS_FULLY_PAID, L.AFACTOR, L.ARTICLE_VAT, L.REBATE, L.IS_NOT_FOR_SALE, L.IsChecked, PacksKey);
}

} // namespace

void TDeliveryItem::WriteRecoverData(TDVWriter& Writer) const
{
    PassLine(Writer, *this);
    EMVSInfo.WriteToStream(Writer);
}

void TDeliveryItem::ReadRecoverData(TDVReader& Reader)
{
    PassLine(Reader, *this);
    EMVSInfo.ReadFromStream(Reader);
}

// Passes all of the header but its ID, which comes first. Values that follow from others are not read back.
void TDelivery::PassHeader(auto& Stream, auto& D)
{
    bool Modified = true, IsNew = D.IsNew(), TaxChanged = false;
    int KindFromZero = D.DEL_TYPE_ID() - 1;
    PassAll(Stream, D.FSUPPLIER_ID, D.FDEL_TYPE_ID, D.FSUPPLIER_DISCOUNT, TNullable{D.FREMARK},
            D.FPAYMENT_DATE, D.FINVOICE_DATE, D.FDEL_DATE, TNullable{D.FINVOICE_NO}, D.FUSER_ID,
            D.FDOCUMENT_NO, Modified, IsNew, KindFromZero, D.FIS_TAXED, TaxChanged, D.SupplierName,
            D.FIS_REBATE, TNullable{D.FSPECIAL_FORM_NO}, TNullable{D.FSPECIAL_FORM_DATE}, D.FTOTAL_BUY_PRICE,
            D.FTOTAL_BUY_PRICE_VAT, PASSED(D, PAYMENT_TYPE_IDNumber), D.NotForSaleByDefault);
}

void TDelivery::WriteRecoverFile(const QString& FileName, const std::vector<TDeliveryItem>& Lines) const
{
    QDir().mkpath(QFileInfo(FileName).path());
    WriteFile(FileName, [&](QIODevice& File) {
        TDVBinWriter Writer(&File);
        Writer.WriteInteger(ID());
        PassHeader(Writer, *this);
        Writer.WriteInteger(int(Lines.size()));
        for (const TDeliveryItem& Line : Lines)
            Line.WriteRecoverData(Writer);
        for (const int Known : FKnownItems)
            Writer.WriteInteger(Known);
        for (size_t At = 0; At < Lines.size(); ++At)
            if (Lines[At].IsExpiryAgreed)
                Writer.WriteInteger(LoadedLinesFollow - 1 - int(At));
        Writer.WriteInteger(LoadedLinesFollow);
        for (const TDeliveryItem& Line : Lines)
            if (Line.Loaded)
                Line.Loaded->WriteRecoverData(Writer);
    });
}

void TDelivery::ReadRecoverFile(const QString& FileName)
{
    QFile File(FileName);
    OpenForReading(File);
    TDVBinReader Reader(&File);
    Clear();
    if (const int StoredID = Reader.ReadInteger(); StoredID > 0) {
        LoadByID(StoredID);
        LoadItems(); // lines that the file lacks were removed by the user
        Items.clear();
    }
    PassHeader(Reader, *this);
    for (int Count = Reader.ReadInteger(); Count > 0; --Count) {
        TDeliveryItem& Item = Items.emplace_back();
        Item.ReadRecoverData(Reader);
        ItemsChanged |= Item.ID < 0 || Item.IsModified;
    }
    // When the file names the lines that were stored then, any others have come since, and were not removed.
    if (!File.atEnd())
        FKnownItems.clear();
    while (!File.atEnd()) {
        const int Known = Reader.ReadInteger();
        if (Known == LoadedLinesFollow)
            break;
        if (Known > 0)
            FKnownItems += Known;
        else if (const int At = LoadedLinesFollow - 1 - Known; At >= 0 && At < int(Items.size()))
            Items[At].IsExpiryAgreed = true;
    }
    while (!File.atEnd()) {
        auto Loaded = std::make_shared<TDeliveryItem>();
        Loaded->ReadRecoverData(Reader);
        if (const auto Line = std::ranges::find(Items, Loaded->ID, &TDeliveryItem::ID); Line != Items.end())
            Line->Loaded = Loaded;
    }
    SetModified(true);
}
