#include "Src/nomenclatures/suppliers/Supplier.h"

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Library/texts/Texts.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"

namespace {

const TRecordTable Sespa{"SESPA_SUPPLIER",
                         {"ID", "POST_CODE=SespaPostCode", "LICENCE=SespaLicence",
                          "LICENCE_DRUGS=SespaLicenceDrugs",
                          "DO_NOT_REPORT_DELIVERIES=SespaDoNoReportDeliveries"}};

}

const TRecordTable& TSupplier::Table() const
{
    static const TRecordTable Result{"SUPPLIER",
                                     {"ID",
                                      "STICKER=Sticker",
                                      "NAME=Name",
                                      "DISCOUNT_METHOD=DiscountMethod",
                                      "ADDRESS=Address",
                                      "TEL=Tel",
                                      "TAX_NO=TaxNo",
                                      "BULSTAT=Bulstat",
                                      "BANK_NAME=BankName",
                                      "BANK_ACCOUNT=BankAccount",
                                      "BRANCH_NO=BranchNo",
                                      "BANK_ADDRESS=BankAddress",
                                      "BANK_CODE=BankCode",
                                      "IS_TAX_REGISTERED=IsTaxRegistered",
                                      "PHARMACY_CODE=PharmacyCode",
                                      "IBAN_BANK_CODE=IbanBankCode",
                                      "IBAN_BANK_ACCOUNT=IbanBankAccount",
                                      "IBAN_VAT_ACCOUNT=IbanVatAccount",
                                      "VAT_ID=VatID",
                                      "EMAIL=Email",
                                      "IS_NZOK_SUPPLIER=IsNZOKSupplier"},
                                     {"SUPPLIER_OVERRATE=SupplierOverrate", "IS_SPECIAL=IsSpecial"}};
    return Result;
}

void TSupplier::LoadFromDataSet(const TDataSet& Row)
{
    TNomenklatureObject::LoadFromDataSet(Row);
    const auto Agency = OpenQuery(
        "SELECT S.ID, A.* FROM SUPPLIER S LEFT JOIN SESPA_SUPPLIER A ON A.ID = S.ID WHERE S.ID = :ID",
        {{"ID", ID()}});
    Sespa.LoadFromDataSet(*this, *Agency);
    SetModified(false);
}

QString TSupplier::Validate()
{
    if (Sticker().size() == 1)
        return Refuse("Sticker", "Невалиден стикер");
    if (!Sticker().isEmpty() && QueryHasRows("SELECT ID FROM SUPPLIER WHERE STICKER = :STICKER AND ID <> :ID",
                                             {{"STICKER", Sticker()}, {"ID", ID()}}))
        return Refuse("Sticker", "Вече съществува доставчик с този стикер");
    if (Name().isEmpty())
        return Refuse("Name", "Въведете име на доставчика.");
    if (IsTaxRegistered() && VatID().isEmpty() &&
        ConfirmStaying(
            "Доставчикът е регистриран по ДДС, но няма въведен ИН по ДДС.\r\nЖелаете ли да останете и да го "
            "въведете?"))
        return "VatID";
    const QVariantList Known = GetQueryValue(R"(SELECT NAME, BULSTAT
                                                FROM SUPPLIER
                                                WHERE ID = :ID AND BULSTAT <> '' AND BULSTAT <> :BULSTAT
                                                  AND EXISTS (SELECT 1 FROM DELIVERY WHERE SUPPLIER_ID = :ID))",
                                             {{"ID", ID()}, {"BULSTAT", Bulstat()}})
                                   .toList();
    FIsOtherFirm =
        !Known.isEmpty() &&
        Confirm(QString("ЕИК на доставчика беше %1. Друга фирма ли е това сега?\r\n"
                        "Да: досегашните доставки остават от %2, ЕИК %1.\r\nНе: поправката важи и за тях.")
                    .arg(Known.value(1).toString(), Known.value(0).toString()));
    return {};
}

void TSupplier::Insert(bool NoCentralRequest, bool KeepID)
{
    if (!NoCentralRequest && SendUpdateRequest(uaAdd))
        return;
    if (!KeepID) {
        SetID(-1);
        return StoreUnder();
    }
    ChangeDatabase({lkArticles}, [this] {
        Table().StoreRow(*this);
        StoreOwnDecisions();
    });
    SetModified(false);
}

void TSupplier::Store()
{
    if (std::exchange(FIsOtherFirm, false))
        ExecSQL(R"(MERGE INTO DELIVERY D
                   USING (SELECT * FROM DELIVERY_SENDER WHERE SUPPLIER_ID = :ID) S
                      ON S.ID = D.ID AND D.SENDER_NAME IS NULL AND D.DEL_DATE < :TODAY
                   WHEN MATCHED THEN UPDATE SET SENDER_NAME = S.NAME, SENDER_BULSTAT = S.BULSTAT, SENDER_VAT_ID = S.VAT_ID,
                                                IS_FROM_OWN_FIRM = IIF(S.IS_OWN_FIRM, 'T', 'F'))",
                {{"ID", ID()}, {"TODAY", N18Date()}});
    TNomenklatureObject::Store();
    StoreOwnDecisions();
}

void TSupplier::StoreOwnDecisions()
{
    Sespa.StoreRow(*this);
}

void TSupplier::Remove()
{
    if (ID() == 1 || ID() == 2) // the program makes deliveries in their names
        throw EError("Този доставчик е служебен и не може да бъде изтрит.");
    if (!IsTrue(ExecStoredProc("SP_DELETE_SUPPLIER", {{"SUPPLIER_ID", ID()}}).value("ARES").toString()))
        throw EError("Доставчикът участва в документи и не може да бъде изтрит.");
}

void TSupplier::WriteToStream(TDVWriter& Writer) const
{
    TNomenklatureObject::WriteToStream(Writer);
    Writer.WriteBoolean(IsModified());
}

void TSupplier::ReadFromStream(TDVReader& Reader)
{
    TNomenklatureObject::ReadFromStream(Reader);
    SetModified(Reader.ReadBoolean());
}

TCentralRecord TSupplier::CentralRecord() const
{
    return {
        3, "доставчик",
        QString(
            "Вече е създадена заявка за добавяне на доставчик с наименование \"%1\" или стикер \"%2\", но не "
            "е "
            "обработена все още!\rАко го добавите отново ще се получи дублиране в централната номенклатура!")
            .arg(Name(), Sticker()),
        QString(
            "Вече съществува друг доставчик с наименование \"%1\" или стикер \"%2\" в базата данни !\rАко го "
            "добавите отново ще се получи дублиране в централната номенклатура!")
            .arg(Name(), Sticker())};
}

bool TSupplier::AreNamePropertiesIdentical(const TNomenklatureObject& Other) const
{
    return IsSameName(Sticker(), static_cast<const TSupplier&>(Other).Sticker()) ||
           TNomenklatureObject::AreNamePropertiesIdentical(Other);
}

std::unique_ptr<TSupplier> FindSupplierByText(const QString& Text)
{
    bool IsID = false;
    const int ID = Text.toInt(&IsID);
    if (!IsID && (Text.size() > 2 || ClassifyDigits(Text) != 0))
        return nullptr;
    const auto Row = IsID ? OpenQuery("SELECT * FROM SUPPLIER WHERE ID = :ID", {{"ID", ID}})
                          : OpenQuery("SELECT * FROM SUPPLIER WHERE STICKER = :STICKER", {{"STICKER", Text}});
    if (Row->IsEmpty())
        return nullptr;
    auto Result = std::make_unique<TSupplier>();
    Result->LoadFromDataSet(*Row);
    return Result;
}
