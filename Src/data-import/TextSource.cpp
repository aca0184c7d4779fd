// The files that the other program has exported as texts. They
// name things by their numbers, which stay the same here.
#include "Src/data-import/Sources.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/doctors/Doctor.h"

namespace {

const char PackName[] = "Опаковка";

void NoteNumber(QSet<int>& Known, int ID)
{
    if (Known.contains(ID))
        throw ERowFault(Format("Номер %d се повтаря.", {ID}));
    Known.insert(ID);
}

// Number 0 stands for "none" in the other program.
std::function<bool(TRow&)> Numbered(QSet<int>& Known)
{
    return [&Known](TRow& Row) {
        const int ID = Row["ID"].toInt();
        if (ID == 0)
            return false;
        NoteNumber(Known, ID);
        return true;
    };
}

TRowFile Shelves(TImported& Imported)
{
    // The first shelf is there already, for goods that have no other.
    const auto Rule = [&Imported](TRow& Row) {
        const int ID = Row["ID"].toInt() + 1;
        Row["ID"] = ID;
        if (ID > 1) {
            constexpr int LastLetters = 5; // the letters before them tell whose shelf it is
            Row["NAME"] = Row["NAME"].toString().right(LastLetters).trimmed();
        }
        Imported.Shelves.insert(ID);
        return true;
    };
    return {"Storage",
            "Рафтове",
            {{"0", "ID", vkInteger}, {"1", "NAME", vkText, 200}, {"2", "DESCRIPTION", vkText, 200}},
            ByStatements({R"(
                MERGE INTO SHELF S
                USING (SELECT CAST(:ID AS INTEGER) SHELF_ID FROM RDB$DATABASE) N ON S.ID = N.SHELF_ID
                WHEN MATCHED AND S.ID = 1 THEN UPDATE SET NAME = :NAME, DESCRIPTION = :DESCRIPTION
                WHEN NOT MATCHED THEN INSERT (ID, NAME, DESCRIPTION) VALUES (:ID, :NAME, :DESCRIPTION))"}),
            Rule,
            3};
}

TRowFile MeasureNames(TImported& Imported)
{
    const auto Rule = [&Imported](TRow& Row) {
        const int ID = Row["ID"].toInt();
        NoteNumber(Imported.Measures, ID);
        Row["SHORT_NAME"] = Row["NAME"];
        Imported.MeasureNames.Keep(ID, Row["NAME"].toString());
        return true;
    };
    return {"MedForms",
            "Мерни единици",
            {{"0", "ID", vkInteger}, {"1", "NAME", vkTrimmed, 100}, {"", "SHORT_NAME"}},
            IntoTable("MEASURE_NAME"),
            Rule,
            2};
}

// An article's values in the file, some of them with a default.
const std::vector<TRowValue> ArticleValues{
    {"0", "ID", vkInteger},
    {"1", "BARCODE1", vkTrimmed, 20},
    {"2", "CYR_NAME", vkText, 100},
    {"", "NAME"},
    {"4", "DRUG_TYPE_ID", vkInteger, 0, 0},
    {"5", "WITH_PRESCRIPTION_ONLY", vkFlag},
    {"6", "IS_MEDICINE", vkFlag},
    {"7", "NZOK_CODE", vkTrimmed, 10},
    {"8", "QUANTITY_PER_PACK", vkInteger},
    {"9", "UNIT", vkInteger},
    {"10", "PRODUCER_ID", vkInteger},
    {"11", "SHELF_ID", vkInteger},
    {"12", "GROUP_ID", vkInteger, 0, 0},
    {"15", "MIN_RESERVE", vkInteger, 0, 1},
    {"16", "MIN_RESERVE_NZOK", vkInteger, 0, 1},
};

// Two statements, since an article without a code of the fund has no row in ARTICLE_NZOK.
TRowTarget KeepArticle(TImported& Imported)
{
    return TRowTarget([&Imported](const TRowFile& File) {
        const auto Article = ByStatements({R"(
            INSERT INTO ARTICLE (ID, GROUP_ID, PRODUCER_ID, NAME, CYR_NAME, BARCODE1, SHELF_ID, DRUG_TYPE_ID,
                                 WITH_PRESCRIPTION_ONLY, IS_MEDICINE, MIN_RESERVE, MAX_RESERVE, VAT, IS_SALABLE,
                                 IS_INVENTORISED, PRINT_BARCODE, IS_MINISTRY_PRICE, MAX_OVERRATE, DEFAULT_DISCOUNT,
                                 DO_NOT_USE_CLIENT_CARD_DISCOUNT)
            VALUES (:ID, :GROUP_ID, :PRODUCER_ID, :NAME, :CYR_NAME, :BARCODE1, :SHELF_ID, :DRUG_TYPE_ID,
                    :WITH_PRESCRIPTION_ONLY, :IS_MEDICINE, :MIN_RESERVE, 1, 20, 'T', 'F', 'F', 'F', 0, 0, 'F'))"})
                                 .Begin(File);
        const auto OfFund = ByStatements({R"(
            INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, QUANTITY_PER_PACK, MIN_RESERVE_NZOK, MAX_RESERVE_NZOK, MAX_PRICE,
                                      REINBURSEMENT, MAX_PRICE_OLD, REINBURSEMENT_OLD, MAX_PATIENT_PRICE, NZOK_GROUP,
                                      PRESCRIPTION_TYPE_ID, PRODUCT_GROUP_ID, NZOK_SHELF_ID, IS_FREE, HAS_STICKER,
                                      IS_DIVISIBLE, IS_ACTIVE, IS_STANDALONE, IS_CONTROLLED_DOSE, IS_CONTRACT_DISCOUNTED)
            VALUES (:ID, :NZOK_CODE, :QUANTITY_PER_PACK, :MIN_RESERVE_NZOK, 0, 0, 0, 0, 0, 0, 1, 1, 1, 1, 'F', 'F', 'T',
                    'T', 'F', 'F', 'F'))"})
                                .Begin(File);
        return [&Imported, Article, OfFund](TRow& Row) {
            Article(Row);
            if (!Row["NZOK_CODE"].isNull())
                OfFund(Row);
            const int ID = Row["ID"].toInt();
            Imported.WriteMeasures(ID, Imported.Goods.value(ID).Measures);
        };
    });
}

TRowFile Articles(TImported& Imported)
{
    const auto Rule = [&Imported](TRow& Row) {
        const int ID = Row["ID"].toInt();
        if (ID < 1 || Imported.Goods.contains(ID))
            throw ERowFault(Format("Номер на стока %d е зает или невалиден.", {ID}));
        Row["CYR_NAME"] = Row["NAME"] = Row["CYR_NAME"].toString().toUpper();
        const auto KnownOrNone = [&Row](const char* Column, const QSet<int>& Known, int None) {
            if (!Known.contains(Row[Column].toInt()))
                Row[Column] = None;
        };
        Row["SHELF_ID"] = Row["SHELF_ID"].toInt() + 1;
        KnownOrNone("SHELF_ID", Imported.Shelves, 1);
        KnownOrNone("GROUP_ID", Imported.Groups, 0);
        KnownOrNone("PRODUCER_ID", Imported.Producers, 0);
        if (const int Kind = Row["DRUG_TYPE_ID"].toInt(); Kind != 0)
            Row["DRUG_TYPE_ID"] = Kind == 1 ? 2 : 1;

        // A barcode or a code of the fund belongs to the first article that has it.
        const QString Barcode = Row["BARCODE1"].toString(), Code = Row["NZOK_CODE"].toString();
        if (Barcode.isEmpty() || Imported.Barcodes.contains(Barcode))
            Row["BARCODE1"] = QVariant();
        else
            Imported.Barcodes.insert(Barcode);
        if (Code.isEmpty() || Imported.FundCodes.contains(Code))
            Row["NZOK_CODE"] = QVariant();
        else
            Imported.FundCodes.insert(Code, ID);

        const int Units = std::max(Row["QUANTITY_PER_PACK"].toInt(), 1);
        Row["QUANTITY_PER_PACK"] = Units;
        if (Units > 1 && !Imported.Measures.contains(Row["UNIT"].toInt()))
            Row["UNIT"] = Imported.MeasureNames.IDOf("Брой");
        Imported.UsedID("ARTICLE", ID);
        Imported.Goods.insert(
            ID, {Imported.MakeMeasures(Imported.MeasureNames.IDOf(PackName), Row["UNIT"].toInt(), Units),
                 Row["SHELF_ID"].toInt()});
        return true;
    };
    return {"Articles", "Стоки", ArticleValues, KeepArticle(Imported), Rule, 13};
}

TRowFile SupplierFile(TImported& Imported)
{
    const auto Rule = [&Imported, IsNew = Numbered(Imported.Suppliers)](TRow& Row) {
        Row["IS_NZOK_SUPPLIER"] = !Row["STICKER"].toString().isEmpty();
        Imported.UsedID("SUPPLIER", Row["ID"].toInt());
        return IsNew(Row);
    };
    return {"Deliverers",
            "Доставчици",
            {{"0", "ID", vkInteger},
             {"1", "NAME", vkText, 100},
             {"2", "ADDRESS", vkText, 200},
             {"3", "TEL", vkText, 20},
             {"4", "STICKER", vkText, 2},
             {"", "IS_NZOK_SUPPLIER"},
             {"", "IS_TAX_REGISTERED", vkFlag, 0, true},
             {"", "DISCOUNT_METHOD", vkInteger, 0, 0}},
            IntoTable("SUPPLIER"),
            Rule,
            5};
}

// The program finds the distributor by this sticker, which the other program may have left empty.
void MarkDistributor()
{
    ExecSQL(R"(
        UPDATE SUPPLIER
        SET STICKER = 'LA', IS_NZOK_SUPPLIER = 'T'
        WHERE ID = (SELECT MIN(ID) FROM SUPPLIER WHERE UPPER(NAME) CONTAINING 'КВАРНЕЛ')
          AND NOT EXISTS (SELECT 1 FROM SUPPLIER WHERE STICKER = 'LA'))");
}

TRowFile SupplierCodes(TImported& Imported)
{
    const auto Seen = std::make_shared<QSet<QString>>();
    const auto Rule = [&Imported, Seen](TRow& Row) {
        QString Code = Row["SUPPLIER_CODE"].toString();
        if (Code.endsWith('K') || Code.endsWith('S')) // the last letter tells the store
            Code.chop(1);
        Row["SUPPLIER_CODE"] = Code;
        const int Supplier = Row["SUPPLIER_ID"].toInt(), Article = Row["ARTICLE_ID"].toInt();
        if (Code.isEmpty() || !Imported.Suppliers.contains(Supplier) || !Imported.Goods.contains(Article))
            return false;
        const QString ByCode = Format("%d:%s", {Supplier, Code}),
                      ByArticle = Format("%d/%d", {Supplier, Article});
        if (Seen->contains(ByCode) || Seen->contains(ByArticle))
            return false;
        Seen->insert(ByCode);
        Seen->insert(ByArticle);
        return true;
    };
    return {"Dlv_Codes",
            "Кодове на съотв.",
            {{RowNumber, "ID"},
             {"0", "SUPPLIER_ID", vkInteger},
             {"1", "SUPPLIER_CODE", vkText, 15},
             {"2", "ARTICLE_ID", vkInteger}},
            IntoTable("SUPPLIER_CODE"),
            Rule,
            4};
}

void KeepCustomer(TCustomer& Customer)
{
    Customer.Insert(false);
}

// The clients' numbers follow those that the database has used before.
TRowFile Clients(TImported& Imported)
{
    const auto Rule = [&Imported](TRow& Row) {
        const int No = Row["ID"].toInt(), ID = Imported.LastOldCustomer + No;
        if (No <= 0)
            return false;
        if (Imported.Customers.contains(ID))
            throw ERowFault(Format("Номер на клиент %d се повтаря.", {No}));
        Row["ID"] = ID;
        Imported.Customers.insert(ID);
        Imported.UsedID("CUSTOMER", ID);
        if (const QString EGN = Row["PatientEGN"].toString();
            !EGN.isEmpty() && !Imported.Patients.contains(EGN))
            Imported.Patients.insert(EGN, ID);
        return true;
    };
    return {"Clients",
            "Клиенти",
            {{"0", "ID", vkInteger},
             {"1", "Name", vkText, 100},
             {"2", "Address", vkText, 200},
             {"3", "Tel", vkText, 20},
             {"4", "PatientEGN", vkText, 10},
             {"5", "BookLetNo", vkText, 7}},
            AsRecord<TCustomer>(KeepCustomer),
            Rule,
            3};
}

TRowFile Doctors(TImported& Imported)
{
    const auto Rule = [&Imported](TRow& Row) {
        const int ID = Imported.NextID("DOCTOR");
        Row["ID"] = ID;
        const QString UIN = Row["UIN"].toString().trimmed();
        Imported.Doctors.insert({{UIN, Row["PRACTICE_NO"].toString().trimmed()}, ID});
        Imported.DoctorNames.insert(UIN, Row["NAME"].toString());
        Row["SPECIALTY_ID"] = Row["SPECIALTY_ID"].toString().toInt(); // 0 when it is no number
        return true;
    };
    return {"Doctor",
            "Лекари",
            {{"", "ID"},
             {"1", "NAME", vkText, 100},
             {"2", "ADDRESS", vkText, 200},
             {"3", "TEL", vkText, 20},
             {"4", "PRACTICE_NO", vkTrimmed, 10},
             {"5", "UIN", vkTrimmed, 20},
             {"6", "SPECIALTY_ID"}},
            IntoTable("DOCTOR"),
            Rule,
            7};
}

// Patients who are insured abroad. The sales name them by their numbers in this file.
TRowFile ForeignPatients(TImported& Imported)
{
    const auto Rule = [&Imported](TRow& Row) {
        const int ID = Imported.NextID("CUSTOMER");
        Row["ID"] = ID;
        Imported.Customers.insert(ID);
        Imported.Foreigners.insert(Row["0"].toInt(), ID);
        const QStringList Names{Row["FirstName"].toString(), Row["MiddleName"].toString(),
                                Row["LastName"].toString()};
        Row["Name"] = Names.join(' ').simplified().left(100);
        return true;
    };
    const auto Keep = [](TRow& Row) {
        TCustomer Patient;
        Row.CopyTo(Patient);
        KeepCustomer(Patient);
        ExecSQL("INSERT INTO TEMP_EU_IMPORT (ID, EU_ID) VALUES (:ID, :EU_ID)",
                {{"ID", Patient.ID()}, {"EU_ID", Row["0"]}});
    };
    return {"Foreign",
            "ЕС пациенти",
            {{"0", "", vkInteger},
             {"", "ID"},
             {"", "Name"},
             {"", "PatientEGN", vkText, 0, ForeignPatientEGN},
             {"1", "FirstName", vkText, 100},
             {"2", "MiddleName", vkText, 100},
             {"3", "LastName", vkText, 100},
             {"4", "DateOfBirth", vkDate},
             {"5", "Sex", vkInteger},
             {"6", "PersonalIDNo", vkText, 20},
             {"7", "CountryCode", vkText, 2},
             {"8", "CountryIDNo", vkText, 20},
             {"9", "CertificateType", vkText, 20},
             {"10", "IssueDate", vkDate},
             {"11", "ValidFromDate", vkDate},
             {"12", "ValidToDate", vkDate},
             {"13", "CertificateNumber", vkText, 20},
             {"14", "BookLetNo", vkText, 7}},
            Keep,
            Rule,
            15};
}

// The stock that the pharmacy has when it begins with the program.
TImportedFile Stock(TImported& Imported, const char* Name, const char* Label, TDeliveryKind Kind)
{
    const auto Deliveries = std::make_shared<std::optional<TOpeningDeliveries>>();
    const auto Rule = [&Imported](TRow& Row) {
        if (!Imported.Goods.contains(Row["ARTICLE"].toInt()))
            throw ERowFault(Format("Няма стока с номер %d.", {Row["ARTICLE"].toInt()}));
        RefuseNegativeStock(Row["ARTICLE"].toInt(), Row["QUANTITY"].toInt());
        return true;
    };
    const auto Keep = [&Imported, Deliveries, Kind](TRow& Row) {
        if (!*Deliveries)
            Deliveries->emplace(Imported, Kind, GetCurrentUserID(), N18Now(), QString());
        const int Quantity = Row["QUANTITY"].toInt();
        (*Deliveries)
            ->Add({.ArticleID = Row["ARTICLE"].toInt(),
                   .Quantity = Quantity,
                   .BuyPrice = Row["BUY_PRICE"].value<Currency>(),
                   .SalePrice = Row["SALE_PRICE"].value<Currency>(),
                   .ParcelNo = Row["PARCEL_NO"].toString(),
                   .ExpiryDate = Row["EXPIRY_DATE"].toDate()},
                  Quantity);
    };
    return {{Name,
             Label,
             {{"0", "ARTICLE", vkInteger},
              {"1", "PARCEL_NO", vkText, 20},
              {"2", "EXPIRY_DATE", vkDate},
              {"3", "BUY_PRICE", vkMoney, 0, Currency()},
              {"4", "SALE_PRICE", vkMoney, 0, Currency()},
              {"5", "QUANTITY", vkInteger}},
             Keep,
             Rule,
             6}};
}

} // namespace

std::vector<TImportedFile> TextFiles(TImported& Imported)
{
    const auto Named = [](const char* Name, const char* Label, std::vector<TRowValue> More, const char* Table,
                          QSet<int>& Known) {
        std::vector<TRowValue> Values{{"0", "ID", vkInteger}, {"1", "NAME", vkText, 100}};
        std::ranges::move(More, std::back_inserter(Values));
        return TRowFile{Name, Label, std::move(Values), IntoTable(Table), Numbered(Known), 2};
    };
    const auto Zero = [](const char* Column) { return TRowValue{"", Column, vkNumber, 0, 0.0}; };
    std::vector<TImportedFile> Files{
        {Named("Artgrp", "Група стоки",
               {{"", "TICKET_GROUP", vkInteger, 0, 1},
                Zero("MAX_OVERRATE"),
                Zero("DEFAULT_DISCOUNT"),
                Zero("DEFAULT_NZOK_DISCOUNT"),
                Zero("CUSTOM_CARDS_DISCOUNT")},
               "ARTICLE_GROUP", Imported.Groups)},
        {Shelves(Imported)},
        {MeasureNames(Imported)},
        {Named("Producer", "Производител", {{"", "IS_ACTIVE", vkFlag, 0, true}}, "PRODUCER",
               Imported.Producers)},
        {Articles(Imported), [&Imported] { Imported.MeasureNames.WriteNew(); }},
        {SupplierFile(Imported), MarkDistributor},
        {SupplierCodes(Imported)},
        {Clients(Imported)},
        {Doctors(Imported)},
        {ForeignPatients(Imported)},
    };
    for (TImportedFile& Sales : SalesFiles(Imported))
        Files.push_back(std::move(Sales));
    Files.push_back(Stock(Imported, "Free_avl", "Наличности своб.", dkFreeSale));
    Files.push_back(Stock(Imported, "NHIF_avl", "Наличности НЗОК", dkNZOK));
    return Files;
}
