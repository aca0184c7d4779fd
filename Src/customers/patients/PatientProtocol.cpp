#include "Src/customers/patients/PatientProtocol.h"

#include "Library/values/Rounding.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/lookups/LookupID.h"
#include "Src/settings/AppGeneralOptions.h"

#include <cmath>

namespace {

constexpr int DaysOfProtocolMonth = 30;

const TRecordTable ProtocolTable{"PATIENT_PROTOCOL",
                                 {"ID", "PATIENT_ID=PatientID", "PROTOCOL_NO=ProtocolNo",
                                  "BEGIN_DATE=BeginDate", "END_DATE=EndDate",
                                  "ALLOWED_QUANTITY=AllowedQuantity"}};

const QString OfThatNumber = "UPPER(PROTOCOL_NO) = UPPER(:NUMBER)";

QStringList ProtocolsNumbered(int PatientID, const QString& ProtocolNo)
{
    return FillStringsFromQuery("SELECT ID FROM PATIENT_PROTOCOL WHERE PATIENT_ID = :PATIENT AND " +
                                    OfThatNumber + " ORDER BY ID",
                                "ID", {{"PATIENT", PatientID}, {"NUMBER", ProtocolNo}});
}

bool SelectProtocol(int& ID, const QString& Key, const QString& MoreSql, const TParams& Params)
{
    return SelectIDFromLookup(
        ID,
        {
            .Caption = "Протоколи",
            .Key = Key,
            .Sql =
                R"(SELECT ID, PROTOCOL_NO, BEGIN_DATE, END_DATE, COALESCE(ALLOWED_QUANTITY, 0) ALLOWED_QUANTITY
                   FROM PATIENT_PROTOCOL
                   WHERE PATIENT_ID = :PATIENT )" +
                MoreSql,
            .Params = Params,
            .Columns = {{"PROTOCOL_NO", "Номер протокол", 20},
                        {"BEGIN_DATE", "Начална дата", 13},
                        {"END_DATE", "Крайна дата", 13},
                        {"ALLOWED_QUANTITY", TPatientProtocol::QuantityCaption(), 26}},
        });
}

} // namespace

TPatientProtocol::TPatientProtocol()
{
    FBeginDate = N18Date();
    FEndDate = FBeginDate.addDays(GeneralOptions->PatientProtocolDefaultPeriodInDays());
}

void TPatientProtocol::Assign(const TPatientProtocol& Other)
{
    FID = Other.FID;
    FPatientID = Other.FPatientID;
    FProtocolNo = Other.FProtocolNo;
    FBeginDate = Other.FBeginDate;
    FEndDate = Other.FEndDate;
    FAllowedQuantity = Other.FAllowedQuantity;
    RememberLike(*this, Other);
}

double TPatientProtocol::ProtocolPeriodInMonths() const
{
    return RoundByMode(rmHalfUp, double(ProtocolPeriodInDays()) / DaysOfProtocolMonth, 100);
}

void TPatientProtocol::SetProtocolPeriodInDays(int Days)
{
    if (Days > 0)
        SetEndDate(BeginDate().addDays(Days));
}

void TPatientProtocol::SetProtocolPeriodInMonths(double Months)
{
    if (Months > 0)
        SetEndDate(
            BeginDate().addDays(std::llrint(Months * DaysOfProtocolMonth))); // half days go to the even one
}

QString TPatientProtocol::QuantityCaption()
{
    return GeneralOptions->UseAtomicQuantityInPatientProtocol() ? "Макс. кол. в най-малка мярка"
                                                                : "Макс. бр. опаковки";
}

void TPatientProtocol::LoadFromDataSet(const TDataSet& Row)
{
    ProtocolTable.LoadFromDataSet(*this, Row);
}

bool TPatientProtocol::LoadByID(int ID)
{
    return ProtocolTable.Load(*this, ID);
}

bool TPatientProtocol::FindByNumber(int PatientID, const QString& ProtocolNo, bool TakeFirst)
{
    const QStringList Found = ProtocolsNumbered(PatientID, ProtocolNo);
    int ID = Found.value(0, "-1").toInt();
    const bool IsChosen = Found.size() < 2 || TakeFirst ||
                          SelectProtocol(ID, "ProtocolsSameNo", "AND " + OfThatNumber + " ORDER BY ID",
                                         {{"PATIENT", PatientID}, {"NUMBER", ProtocolNo}});
    if (IsChosen && LoadByID(ID))
        return true;
    Clear();
    return false;
}

bool TPatientProtocol::SelectForPatient(int PatientID)
{
    int Chosen = ID();
    return SelectProtocol(Chosen, "PatientProtocolSelect", "ORDER BY PROTOCOL_NO",
                          {{"PATIENT", PatientID}}) &&
           LoadByID(Chosen);
}

bool TPatientProtocol::Validate(QString& Property) const
{
    const auto Refuse = [&Property](const QString& Faulty, const QString& Message) {
        Property = Faulty;
        ShowError(Message);
        return false;
    };
    const QString WrongPeriod = "Крайната дата на протокола трябва да е след началната!";
    if (PatientID() == -1)
        return Refuse({}, "Не е избран пациент!");
    if (ProtocolNo().isEmpty())
        return Refuse("ProtocolNo", "Номерът на протокола трябва да е попълнен...");
    if (!EndDate().isValid() || !BeginDate().isValid())
        return Refuse(EndDate().isValid() ? "BeginDate" : "EndDate", WrongPeriod);
    if (EndDate() <= BeginDate())
        return Refuse("ProtocolPeriodInDays", WrongPeriod);
    if (EndDate() > BeginDate().addYears(10)) // the period may be a scanned number
        return Refuse("ProtocolPeriodInDays", "Периодът на протокола е над 10 години. Проверете го!");

    QStringList Others = ProtocolsNumbered(PatientID(), ProtocolNo());
    Others.removeOne(QString::number(ID()));
    Property = "ProtocolNo";
    return Others.isEmpty() ||
           Confirm("Вече съществува въведен протокол със същия номер за този пациент в базата данни!\n"
                   "Сигурни ли сте, че желаете да въведете нов протокол?");
}

void TPatientProtocol::Save()
{
    ChangeDatabase({lkPatientProtocols}, [this] { ProtocolTable.Store(*this); });
}

void DeletePatientProtocol(int ID)
{
    ChangeDatabase({lkPatientProtocols}, [ID] { ProtocolTable.Delete(ID); });
}
