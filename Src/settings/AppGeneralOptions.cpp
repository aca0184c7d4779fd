#include "Src/settings/AppGeneralOptions.h"

#include "Library/settings/StoredProperties.h"
#include "Platform/db/DatabaseError.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DatabaseSchema.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/TextRoutines.h"
#include "Src/core/users/Scramble.h"
#include "Src/settings/AppGeneralOptionsDialogForm.h"
#include "Src/settings/SettingsNews.h"

#include <QMetaProperty>
#include <QRegularExpression>

TAppGeneralOptions* GeneralOptions = nullptr;

namespace {

const QStringList NZOKUpdateDates = {
    "NZOKLastUpdateDrugs",   "NZOKLastUpdateDrugDisease",
    "NZOKLastUpdateDisease", "NZOKLastUpdateDrugPrescription",
    "NZOKLastUpdateDrugAge", "NZOKLastUpdateStickers",
};

// Settings that are kept in the rows of the fund's office to which the pharmacy belongs: the first two digits
// of its number.
const QStringList OfFundOffice = {"FundContractNo", "FundContractDate", "FundOfficeAddress",
                                  "FundOfficeBulstat"};

QVariant FromColumn(const QVariant& Value, const QVariant& Default)
{
    if (Value.isNull())
        return Default;
    if (Default.typeId() == QMetaType::Bool)
        return IsTrue(Value.toString());
    if (Default.metaType() == QMetaType::fromType<TSecret>())
        return QVariant::fromValue(TextToSecret(Value.toString()));
    return Value;
}

QVariant ToColumn(const QVariant& Value)
{
    return Value.metaType() == QMetaType::fromType<TSecret>() ? SecretToText(Value.value<TSecret>()) : Value;
}

// Refuses a value that the program can't use: it would
// pass it over, or take the default again, without a word.
void CheckChange(const TSetting& Setting, const QVariant& Value, const QVariant& Default)
{
    const bool IsMoment = Value.typeId() == QMetaType::QDate || Value.typeId() == QMetaType::QTime;
    if (IsMoment && Value.toString().isEmpty() && !Default.toString().isEmpty())
        throw EError(QString("Въведете стойност за „%1“.").arg(Setting.Caption));
    static const QRegularExpression PriceSources("^( *[123] *(/ *[123] *)*)?$");
    if (Setting.Name == "FreeSalePricingPriorityList" && !PriceSources.match(Value.toString()).hasMatch())
        throw EError(
            "Източниците на надценката са 1 (стоката), 2 (доставчикът) и 3 (производителят), например "
            "1/2/3.");
}

// Customers without a group belong to this one. It is stored in a transaction of its own, since whoever reads
// settings may be in the middle of a document.
void EnsureCustomerGroup()
{
    if (QueryHasRows("SELECT FIRST 1 ID FROM CUSTOMER_GROUP"))
        return;
    TTransaction Own(DM->MainDatabase, TTransaction::EWait::NoWait);
    try {
        Execute(Own, R"(
            INSERT INTO CUSTOMER_GROUP (ID, NAME, DEFAULT_DISCOUNT, DEFAULT_DISCOUNT_NZOK)
            VALUES (0, 'Неопр.', 0, 0))");
        Own.Commit();
    } catch (const EDatabaseError& Error) {
        if (!Error.IsDoubleKey() && !Error.IsConflict()) // else another workstation is just adding it
            throw;
    }
}

} // namespace

TAppGeneralOptions::TAppGeneralOptions() : FDefaults(PropertyValues(*this))
{
    Load();
    GeneralOptions = this;
}

TAppGeneralOptions::~TAppGeneralOptions()
{
    if (GeneralOptions == this)
        GeneralOptions = nullptr;
}

bool TAppGeneralOptions::KeepInColumn(const char* Name)
{
    FColumns.insert(Name);
    return true;
}

QStringList TAppGeneralOptions::NamedSettings() const
{
    QStringList Names;
    for (const QString& Name : FDefaults.keys())
        if (!FColumns.contains(Name) && !OfFundOffice.contains(Name))
            Names += Name;
    return Names;
}

void TAppGeneralOptions::Load()
{
    LoadCompanyData();
    LoadFundOffice();
    LoadNamedSettings(NamedSettings());
    SetNhifServicesTimeout(qMax(60, NhifServicesTimeout()));
    SetNhifServicesReadTimeout(qMax(60, NhifServicesReadTimeout()));
    VATLevels.Load();
    ArticlesMarkSigns.Load();
    WorkingMode.Load();
    EnsureCustomerGroup();
    FStored = PropertyValues(*this);
}

void TAppGeneralOptions::LoadCompanyData()
{
    const auto Row = OpenQuery("SELECT * FROM COMPANY_DATA");
    if (Row->RowCount() != 1)
        throw EError(
            QString("Данните за аптеката трябва да са на един ред в таблицата COMPANY_DATA, а редовете са "
                    "%1. Програмата не може да работи с тази база данни: възстановете я от архив или се "
                    "обърнете към поддръжката.")
                .arg(Row->RowCount()));
    for (const QString& Column : FColumns) {
        setProperty(Column.toLatin1(), FromColumn(Row->Field(Column).Value(), FDefaults[Column]));
        LimitLength(Column, Row->Field(Column).Def().Size);
    }
}

void TAppGeneralOptions::LoadFundOffice()
{
    const QVariantList Row =
        GetQueryValue(R"(SELECT R.COMPANY_CONTRACT_NO, R.COMPANY_CONTRACT_DATE, COALESCE(N.RZOK_ADDRESS, R.ADDRESS), N.RZOK_EIK
                         FROM RZOK R
                         LEFT JOIN N_RZOK_INFO N ON N.RZOK_CODE = :CODE
                         WHERE R.ID = :OFFICE)",
                      {{"OFFICE", PHARMACY_NO().left(2).toInt()}, {"CODE", PHARMACY_NO().left(2)}})
            .toList();
    for (int At = 0; At < OfFundOffice.size(); ++At)
        setProperty(OfFundOffice[At].toLatin1(), FromColumn(Row.value(At), FDefaults[OfFundOffice[At]]));
}

void TAppGeneralOptions::SaveFundOffice()
{
    const QString Address = FundOfficeAddress().left(200);
    ExecSQL(R"(UPDATE RZOK
               SET COMPANY_CONTRACT_NO = :CONTRACT_NO, COMPANY_CONTRACT_DATE = :CONTRACT_DATE, ADDRESS = :ADDRESS
               WHERE ID = :OFFICE)",
            {{"CONTRACT_NO", FundContractNo().left(50)},
             {"CONTRACT_DATE", FundContractDate()},
             {"ADDRESS", Address},
             {"OFFICE", PHARMACY_NO().left(2).toInt()}});
    ExecSQL("UPDATE N_RZOK_INFO SET RZOK_ADDRESS = :ADDRESS, RZOK_EIK = :EIK WHERE RZOK_CODE = :CODE",
            {{"ADDRESS", Address}, {"EIK", FundOfficeBulstat().left(20)}, {"CODE", PHARMACY_NO().left(2)}});
}

// Names the other setting whose value holds while this one has none.
const char* TAppGeneralOptions::SubstituteOf(const QString& Name) const
{
    for (const TSetting& Setting : Settings())
        if (Setting.Substitute && Setting.Name == Name)
            return Setting.Substitute;
    return nullptr;
}

void TAppGeneralOptions::LoadNamedSettings(const QStringList& Names)
{
    QStringList Misfits;
    {
        const TTVN2EnvironmentVariables All;
        for (const QString& Name : Names) {
            const char* const Substitute = SubstituteOf(Name);
            QVariant Value = Substitute ? property(Substitute) : FDefaults[Name];
            try {
                Value = ReadEnvVar(Name, Value, !Substitute);
            } catch (const EConvertError&) {
                Misfits += Name;
            }
            setProperty(Name.toLatin1(), Value);
            FStored[Name] = Value;
        }
    }
    TellOfMisfits(Misfits); // only now: the user takes his time to read it
}

void TAppGeneralOptions::Save()
{
    const QVariantMap Values = PropertyValues(*this);
    for (const TSetting& Setting : Settings())
        if (const QVariant Value = Values.value(Setting.Name); Value != FStored.value(Setting.Name))
            CheckChange(Setting, Value, FDefaults[Setting.Name]);
    ChangeDatabase({lkSettings}, [&] {
        QStringList Columns;
        bool ChangesOffice = false;
        for (const auto& [Name, Value] : Values.asKeyValueRange())
            if (Value == FStored[Name])
                continue;
            else if (OfFundOffice.contains(Name))
                ChangesOffice = true;
            else if (FColumns.contains(Name))
                Columns += Name;
            else
                WriteEnvVar(Name, Value);
        SaveCompanyData(Columns);
        if (ChangesOffice)
            SaveFundOffice();
        VATLevels.Save();
        ArticlesMarkSigns.Save();
        PostDatabaseEvent(SettingsEvent);
    });
    FStored = Values;
}

void TAppGeneralOptions::SaveCompanyData(const QStringList& Columns)
{
    if (Columns.isEmpty())
        return;
    QStringList Changes;
    TParams Params;
    for (const QString& Column : Columns) {
        Changes += Column + " = :" + Column;
        Params.append({Column, ToColumn(property(Column.toLatin1()))});
    }
    ExecSQL("UPDATE COMPANY_DATA SET " + Changes.join(", "), Params);
}

bool TAppGeneralOptions::Execute()
{
    return TAppGeneralOptionsDialogForm(*this).ShowModal() == mrOk;
}

int TAppGeneralOptions::ListenerPort() const
{
    return ReadEnvVar("ListenerPort", IsNotNet10Address(AUTOMATIC_ORDER_ADDRESS()) ? 3051 : 3052).toInt();
}

void TAppGeneralOptions::ReloadNZOKNextExportNo()
{
    SetNZOK_NEXT_EXPORT_NO(GetQueryValue("SELECT FIRST 1 NZOK_NEXT_EXPORT_NO FROM COMPANY_DATA").toInt());
    FStored["NZOK_NEXT_EXPORT_NO"] = NZOK_NEXT_EXPORT_NO();
}

void TAppGeneralOptions::ReloadNZOKUpdateDates()
{
    LoadNamedSettings(NZOKUpdateDates);
}

Currency TAppGeneralOptions::GetNHIFBonusAmountForDate(bool Protocol, QDate Date) const
{
    if (ProcedureExists("SP_GET_NHIF_BONUS_AMOUNT")) {
        const QVariantList Row =
            GetQueryValue("SELECT ARES, ARES_PROTOCOL FROM SP_GET_NHIF_BONUS_AMOUNT(:DOCUMENT_DATE)",
                          {{"DOCUMENT_DATE", Date}})
                .toList();
        if (const auto Amount = Row.value(Protocol).value<Currency>(); Amount > 0)
            return Amount;
    }
    return Date < FullyPaidArtsBonusAmountStartDate() ? FullyPaidArtsBonusAmountBefore()
                                                      : Tvn2NZOKBonusFixedAmount();
}

int TAppGeneralOptions::GetNZOKRecipesLeft(const QDateTime& Moment) const
{
    if (NZOKSPOROP() <= 0)
        return 0;
    const QDate Day = Moment.date();
    const QDate First(Day.year(), Day.month(), Day.day() > 15 ? 16 : 1);
    const QDate Next = Day.day() > 15 ? QDate(Day.year(), Day.month(), 1).addMonths(1) : First.addDays(15);
    const int Protocols = GetQueryValue(R"(
        SELECT COUNT(DISTINCT P.PROTOCOL_NO)
        FROM PRESCRIPTION P
        INNER JOIN SALE S ON S.ID = P.ID
        WHERE P.PROTOCOL_TYPE_ID > 1 AND S.SALE_TYPE_ID + 0 = 2
          AND S.SALE_DATE >= :FROM_DATE AND S.SALE_DATE < :TO_DATE)",
                                        {{"FROM_DATE", First}, {"TO_DATE", Next}})
                              .toInt();
    const double People = NZOKBMFOneAndHalf() * 1.5 + NZOKBMFOne() + NZOKBMFHalf() * 0.5;
    const double Minutes = People * 60 * NZOKWorkTime() * NZOKWorkDays();
    return static_cast<int>((Minutes - Protocols * NZOKSPOP()) / NZOKSPOROP());
}
