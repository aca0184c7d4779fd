#include "Src/nomenclatures/doctors/Doctor.h"

#include "Library/texts/PersonalNumber.h"
#include "Library/texts/Texts.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/nomenclatures/doctors/DoctorNomForm.h"
#include "Src/nomenclatures/lookups/SmallNomenclatures.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

namespace {

constexpr int UINLength = 10;

TPickedRow PickDoctor(const QString& Condition, const TParams& Params, int Current, bool Quiet)
{
    return ExecuteDocumentLookup({
        .Caption = "Лекари / стоматолози...",
        .Key = "DoctorSelect",
        .Sql = "SELECT ID, EGN, NAME, PRACTICE_NO, UIN FROM DOCTOR " + Condition + " ORDER BY NAME",
        .Params = Params,
        .Columns = {{"ID", "Код", 8},
                    {"EGN", "ЕГН", 12},
                    {"NAME", "Име", 40},
                    {"PRACTICE_NO", "Практика No", 14},
                    {"UIN", "УИН", 13}},
        .Current = Current,
        .Quiet = Quiet,
    });
}

} // namespace

const TRecordTable& TDoctor::Table() const
{
    static const TRecordTable Result{"DOCTOR",
                                     {"ID", "NAME=Name", "UIN", "PRACTICE_NO=PracticeNo", "EGN",
                                      "ADDRESS=Address", "TEL=Tel", "SPECIALTY_ID=SpecialtyID"}};
    return Result;
}

QString TDoctor::SpecialtyVis() const
{
    return SpecialtyID() > 0 ? GetDoctorSpecialtyName(SpecialtyID()) : QString();
}

bool TDoctor::FindByUINOrEGN(const QString& Code, bool& Cancelled)
{
    Cancelled = false;
    if (Code.trimmed().isEmpty())
        return false;
    const TPickedRow Found =
        PickDoctor("WHERE UIN = :CODE OR EGN = :CODE", {{"CODE", Code.trimmed()}}, ID(), true);
    Cancelled = Found.Outcome() == ELookupOutcome::Cancelled;
    return Found && Load(Found["ID"].toInt());
}

bool TDoctor::SelectByEGN()
{
    const TPickedRow Found = PickDoctor("", {}, ID(), false);
    return Found && Load(Found["ID"].toInt());
}

bool TDoctor::EditInDialog(QWidget* Owner)
{
    TDoctor Copy;
    Copy.Assign(*this);
    if (TDoctorEditForm(Copy, Owner).ShowModal() != mrOk)
        return false;
    Assign(Copy);
    return true;
}

QString TDoctor::Validate()
{
    if (Name().trimmed().isEmpty())
        return Refuse("Name", "Въведете името на лекаря.");
    if (!UIN().isEmpty() && (UIN().size() != UINLength || !IsDigitsOnly(UIN())))
        return Refuse("UIN", "УИН се състои от 10 цифри.");
    if (!EGN().isEmpty() && !IsValidEGN(EGN()))
        return Refuse("EGN", "Невалидно ЕГН.");
    if (!UIN().isEmpty() && QueryHasRows(R"(
        SELECT ID
        FROM DOCTOR
        WHERE UIN = :UIN AND COALESCE(PRACTICE_NO, '') = :PRACTICE_NO AND ID <> :ID)",
                                         {{"UIN", UIN()}, {"PRACTICE_NO", PracticeNo()}, {"ID", ID()}}))
        return Refuse("UIN", "Вече има лекар с този УИН и номер на практика.");
    return {};
}

void TDoctor::Store()
{
    if (ID() == 0)
        Table().StoreRow(*this);
    else
        TNomenklatureObject::Store();
}

void TDoctor::Remove()
{
    for (const char* Document : {"PRESCRIPTION", "PRESCRIPTION_SALE", "DRUG_SALE"})
        if (QueryHasRows(QString("SELECT FIRST 1 ID FROM %1 WHERE DOCTOR_ID = :ID").arg(Document),
                         {{"ID", ID()}}))
            throw EError("Има рецепти от този лекар. Той не може да бъде изтрит.");
    TNomenklatureObject::Remove();
}

bool FindDoctorByText(const QString& Text, int& ID, QString& Name)
{
    const QString Code = Text.trimmed();
    const bool IsNumber = !Code.isEmpty() && Code.size() <= UINLength && IsDigitsOnly(Code);
    const QString Condition = !IsNumber                  ? "UPPER(NAME) = UPPER(CAST(:CODE AS VARCHAR(255)))"
                              : Code.size() == UINLength ? "UIN = :CODE"
                                                         : "ID = CAST(:CODE AS BIGINT)";
    const auto Found = OpenQuery("SELECT FIRST 1 ID, NAME FROM DOCTOR WHERE " + Condition, {{"CODE", Code}});
    if (Found->IsEmpty())
        return false;
    ID = Found->Field(0).AsInteger();
    Name = Found->Field(1).AsString();
    return true;
}
