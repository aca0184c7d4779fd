#include "Src/nzok-reporting/file/ReportChecks.h"

#include "Library/texts/PersonalNumber.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Platform/values/Format.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/codes/Identifiers.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nomenclatures/lookups/SmallNomenclatures.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/nzok-reporting/file/ReportFile.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>
#include <QSet>

namespace {

// Lists for the checks that are read whole, such as the year's prescriptions, whose numbers must be unique.
class TReportLists {
public:
    TReportLists(TTransaction& Transaction, const TFundClaim& Claim, QDate First, QDate Last);

    struct TOther {
        int SaleID = 0, No = 0;
        TFundBlank Blank = fbWhite;
        int PartID = 0;
        QDate PrescriptionDate, SaleDate;
    };
    QList<TOther> WithNo(int No) const { return FByNo.values(No); }
    QList<TOther> WithPrescribersNo(const std::pair<int, QString>& No) const
    {
        return FByPrescribersNo.values(No);
    }
    bool IsChronic(const TFundClaim::TPrescription& P);

    const bool WithPacks, WithSuppliers;
    QSet<QString> FundStickers;
    QSet<std::pair<int, QString>> ReportedNos; // numbers whose repetition has been told
    QString Repetitions; // the prescriptions that share the last number that was looked at

private:
    TTransaction& FTransaction;
    QMultiHash<int, TOther> FByNo;
    QMultiHash<std::pair<int, QString>, TOther> FByPrescribersNo;
    QHash<QDate, QSet<QString>> FChronicOn;
};

using TPrescribersNo = std::pair<int, QString>;

TPrescribersNo PrescribersNo(const TFundClaim::TPrescription& P)
{
    return {P.DoctorID, P.AmbSheetPrescrNo.trimmed().toUpper()};
}

// Of the year's prescriptions, only those that share a number with the claim are kept.
TReportLists::TReportLists(TTransaction& Transaction, const TFundClaim& Claim, QDate First, QDate Last)
    : WithPacks(IsNHIFReportEMVSInfoDate(First)),
      WithSuppliers(First < GetNZOKWholesalerCodeNotRequiredStartDate()),
      FTransaction(Transaction)
{
    QSet<int> Nos;
    QSet<TPrescribersNo> PrescribersNos;
    for (const TFundClaim::TPrescription& P : Claim.Prescriptions()) {
        Nos << P.No;
        PrescribersNos << PrescribersNo(P);
    }
    ForEachRow(Transaction, R"(
        SELECT P.ID, P.PRESCRIPTION_NO, P.PRESCRIPTION_TYPE_ID, P.PART_ID, P.PRESCRIPTION_DATE, S.SALE_DATE, P.DOCTOR_ID,
               UPPER(TRIM(P.AMB_SHEET_PRESCR_NO)), TRIM(P.AMB_SHEET_NO)
        FROM PRESCRIPTION P
        LEFT JOIN SALE S ON S.ID = P.ID
        LEFT JOIN N18_SALE N ON N.ID = P.ID
        WHERE P.SALE_YEAR BETWEEN :FIRST AND :LAST AND N.IS_STORNED IS DISTINCT FROM 'T')",
               {{"FIRST", First.year()}, {"LAST", Last.year()}}, [&](const TStatement& Row) {
                   const int No = Row.Value(1).toInt();
                   const TPrescribersNo Given(Row.Value(6).toInt(), Row.Value(7).toString());
                   const bool IsShared = Nos.contains(No), IsRepeated = PrescribersNos.contains(Given);
                   if (!IsShared && !IsRepeated)
                       return;
                   const TOther Other{Row.Value(0).toInt(),
                                      No,
                                      TFundBlank(Row.Value(2).toInt()),
                                      Row.Value(3).toInt(),
                                      Row.Value(4).toDate(),
                                      Row.Value(5).toDate()};
                   if (IsShared)
                       FByNo.insert(No, Other);
                   if (IsRepeated && !Given.second.isEmpty())
                       FByPrescribersNo.insert(Given, Other);
               });
    if (WithSuppliers)
        ForEachRow(Transaction, "SELECT STICKER FROM SP_GET_NHIF_SUPPLIER(:DAY)", {{"DAY", First}},
                   [&](const TStatement& Row) { FundStickers << Row.Value(0).toString(); });
}

bool TReportLists::IsChronic(const TFundClaim::TPrescription& P)
{
    const QDate Day = P.SaleDate.date();
    if (!FChronicOn.contains(Day)) {
        QSet<QString>& Chronic = FChronicOn[Day];
        ForEachRow(FTransaction, "SELECT MKB FROM SP_GET_NHIF_DISEASE(:DAY) WHERE IS_CHRONIC = 'T'",
                   {{"DAY", Day}}, [&](const TStatement& Row) { Chronic << Row.Value(0).toString(); });
    }
    return std::ranges::any_of(P.Lines, [&](const auto& Line) { return FChronicOn[Day].contains(Line.MKB); });
}

// What a check looks at: a prescription, or one of its lines.
struct TReportCase {
    const TFundClaim::TPrescription& P;
    const TFundClaim::TLine& Line; // the first line when the check is about the whole prescription
    TReportLists& Lists;
    const TClaimSums Sums = TFundClaim::SumsOf(P);

    QString No() const { return QString::number(P.No); }
    const TFundClaim::TEUPatient& EU() const { return *P.EUPatient; }
};

using TBroken = std::function<qsizetype(const TReportCase&)>; // how often; each time has its remark
using TWords = std::function<QVariantList(const TReportCase&)>;

struct TReportCheck {
    TReportRemark::EKind Kind;
    QString Text;
    TBroken IsBroken;
    TWords Words = [](const TReportCase& C) { return QVariantList{C.No()}; };
};

// A check of foreign patients whose insurance is known.
TBroken OfEU(bool (*IsBroken)(const TFundClaim::TEUPatient&))
{
    return [IsBroken](const TReportCase& C) { return C.P.EUPatient && IsBroken(*C.P.EUPatient); };
}

TWords CodeAndNo()
{
    return [](const TReportCase& C) { return QVariantList{C.Line.NZOKCode, C.No()}; };
}

QString RepeatedNos(const TReportCase& C)
{
    const auto& P = C.P;
    if (P.AmbSheetNo.trimmed().isEmpty() || P.AmbSheetPrescrNo.trimmed().isEmpty() ||
        P.AmbSheetPrescrNo.trimmed().size() > 7 || P.SIndex != 0)
        return {};
    QStringList Lines;
    for (const auto& Other : C.Lists.WithPrescribersNo(PrescribersNo(P))) {
        const bool IsOtherPart =
            P.Blank() == fbChronic && Other.Blank == fbChronic && Other.PartID != P.PartID;
        if (Other.SaleID != P.SaleID && !IsOtherPart)
            Lines << Format("RpNo.: %d\tRp.Дата: %s\tДата на изп.: %s",
                            {Other.No, FormatDateTime("dd.mm.yyyy", Other.PrescriptionDate),
                             FormatDateTime("dd.mm.yyyy", Other.SaleDate)});
    }
    return Lines.join("\r\n");
}

const std::vector<TReportCheck>& HeadChecks()
{
    using enum TReportRemark::EKind;
    using TEU = TFundClaim::TEUPatient;
    static const std::vector<TReportCheck> Checks{
        {Error, "УИН на лекаря в рецепта номер %s е невалиден!\r\n%s",
         [](const TReportCase& C) {
             return C.P.DoctorUIN.trimmed() != C.P.DoctorUIN || C.P.DoctorUIN.size() != 10;
         },
         [](const TReportCase& C) {
             return QVariantList{C.No(), C.P.DoctorUIN};
         }},
        {Error, "ЕГН на пациента в рецепта %s e невалидно!",
         [](const TReportCase& C) { return !C.P.IsForeign() && !IsValidEGN(C.P.PatientEGN); }},
        {Error, "Не са попълнени данни за външноосигурен пациент в рецепта %s!",
         [](const TReportCase& C) { return C.P.IsForeign() && !C.P.EUPatient; }},
        {Error, "Кодът на държавата на чужденеца в рецепта %s не съсществува!", OfEU([](const TEU& EU) {
             TCodedName Country;
             return !FindISOCountry(EU.CountryCode, Country);
         })},
        {Error, "Не е въведен идентиф. номер на осигурителна институция на чужденеца в рецепта %s !",
         OfEU([](const TEU& EU) { return EU.CountryIDNo.isEmpty(); })},
        {Error, "Видът на удостоверителния документ на чужденеца в рецепта %s не съществува!",
         OfEU([](const TEU& EU) { return !CertificateDocTypeExists(EU.CertificateType); })},
        {Error,
         "Началната дата на валидност на удостоверителния документ на чужденеца в рецепта %s е след крайната дата!",
         OfEU([](const TEU& EU) { return EU.ValidTo.isValid() && EU.ValidTo < EU.ValidFrom; })},
        {Error, "Не е въведен номер на ЕЗОK на чужденеца в рецепта %s !",
         OfEU([](const TEU& EU) { return EU.CertificateNumber.isEmpty() && EU.CertificateType == "EHIC"; })},
        {Error,
         "Не е въведен персонален идентификационен (осигурителен) номер на ЗЗОЛ на чужденеца в рецепта %s !",
         OfEU([](const TEU& EU) { return EU.PersonalIDNo.isEmpty(); })},
        {Error, "Не е въведено името на чужденеца в рецепта %s !",
         OfEU([](const TEU& EU) { return EU.FirstName.isEmpty(); })},
        {Error, "Не е въведено презимето на чужденеца в рецепта %s !",
         OfEU([](const TEU& EU) { return EU.MiddleName.isEmpty(); })},
        {Error, "Не е въведена фамилията на чужденеца в рецепта %s !",
         OfEU([](const TEU& EU) { return EU.LastName.isEmpty(); })},
        {Remark, "Не са попълнени данни за номер на рецептурна книжка на пациента в рецепта %s!",
         [](const TReportCase& C) { return !HasBookletNo(C.P) && C.Lists.IsChronic(C.P); }},
        {Error, "Няма данни за специалност на лекаря в рецепта %s!",
         [](const TReportCase& C) { return C.P.DoctorSpecialty.isEmpty(); }},
        {Remark, "Посочената специалност на лекаря в рецепта %s не съществува!",
         [](const TReportCase& C) {
             return !C.P.DoctorSpecialty.isEmpty() && !DoctorSpecialtyExists(C.P.DoctorSpecialty);
         }},
        {Error, "Лекарската практика в рецепта %s е невалидна!",
         [](const TReportCase& C) { return !IsValidPracticeNo(C.P.PracticeNo); }},
        {Remark, "Няма данни за номер на амбулаторен лист в рецепта %s!",
         [](const TReportCase& C) { return C.P.AmbSheetNo.trimmed().isEmpty(); }},
        {Remark, "Няма данни за номер на рецепта, генериран от софтуера на лекаря в рецепта %s!",
         [](const TReportCase& C) { return C.P.AmbSheetPrescrNo.trimmed().isEmpty(); }},
        {Remark, "Съществува дублиране Лекар Rp.No \"%s\" от Rp.No: %d в следните рецепти\r\n%s",
         [](const TReportCase& C) {
             const TPrescribersNo No = PrescribersNo(C.P);
             C.Lists.Repetitions = C.Lists.ReportedNos.contains(No) ? QString() : RepeatedNos(C);
             if (C.Lists.Repetitions.isEmpty())
                 return false;
             C.Lists.ReportedNos << No;
             return true;
         },
         [](const TReportCase& C) {
             return QVariantList{C.P.AmbSheetPrescrNo.trimmed(), C.P.No, C.Lists.Repetitions};
         }},
        {Note, "Невалидна дата на обслужване в рецепта %s (отрязък %s)!",
         [](const TReportCase& C) {
             return C.P.Blank() == fbChronic && C.P.PartID > 1 &&
                    !IsPartDispenseDateValid(C.P.PartID, C.P.SIndex, C.P.PrescriptionDate,
                                             C.P.SaleDate.date());
         },
         [](const TReportCase& C) {
             return QVariantList{C.No(), C.P.PartID == 2 ? "B" : "C"};
         }},
        {Note,
         "Невалидна сума по рецепта %s. Цената при лекарства, заплащани от ЦУ-НЗОК на доставчик трябва да е 0.00лв.!",
         [](const TReportCase& C) { return C.P.IsFree() && ToCents(C.Sums.Paid) > 0; }},
        {Note,
         "Невалидна сума по рецепта %s. При лекарства, които не се заплащат от ЦУ-НЗОК на доставчик, цената трябва да е по-голяма от 0.00лв.!",
         [](const TReportCase& C) { return !C.P.IsFree() && ToCents(C.Sums.Paid) <= 0; }},
    };
    return Checks;
}

bool HasPriceLimits(const TReportCase& C)
{
    return C.P.SaleDate.date() >= QDate(2012, 11, 16) &&
           (C.Line.Terms.ProductGroup == pgMedicines || !GeneralOptions->NZOKLimitPricesOnlyForMedArticles());
}

Currency PatientLimit(const TFundClaim::TLine& Line)
{
    return ToCents(Line.Terms.MaxPatientPrice * (double(Line.Given) / Line.PackUnits));
}

bool IsBelowFundPrice(const TReportCase& C)
{
    return C.Line.UnitFund >= C.Line.Terms.Fund && C.Line.UnitPrice < C.Line.Terms.Fund;
}

TWords SumCodeAndNo(Currency TFundClaim::TLine::*Sum)
{
    return [Sum](const TReportCase& C) {
        return QVariantList{Format("%.2f", {(C.Line.*Sum).ToDouble()}), C.Line.NZOKCode, C.No()};
    };
}

// The sticker of a lot's supplier when it can't be right; otherwise empty.
QString WrongSticker(const TReportCase& C)
{
    for (const TFundClaim::TLot& Lot : C.Line.Lots)
        if (!C.Lists.FundStickers.contains(Lot.Sticker) || !IsValidStickerCode(Lot.Sticker))
            return Lot.Sticker.isEmpty() ? "?" : Lot.Sticker;
    return {};
}

const TSoldPack* PackWithoutBatch(const TFundClaim::TLine& Line)
{
    const auto Found =
        std::ranges::find_if(Line.Packs, [](const auto& Pack) { return Pack.BatchID.isEmpty(); });
    return Found == Line.Packs.end() ? nullptr : &*Found;
}

QString DeliveryTypeShortName(int DeliveryTypeID)
{
    return QStringList{"", "Своб.", "НЗОК", "Консигн."}.value(DeliveryTypeID);
}

QString DeliveryOf(const TFundClaim::TLine& Line, const TSoldPack& Pack)
{
    for (const TFundClaim::TLot& Lot : Line.Lots)
        if (Lot.ID == Pack.DeliveryItemID)
            return Format(" ( Доставка %s номер %d от дата %s )",
                          {DeliveryTypeShortName(Lot.DeliveryTypeID), Lot.DeliveryNo,
                           FormatDateTime("dd.mm.yyyy", Lot.DeliveryDate)});
    return {};
}

const std::vector<TReportCheck>& DrugChecks()
{
    using enum TReportRemark::EKind;
    using TClaimedLine = TFundClaim::TLine;
    constexpr int MostDays = 99;
    static const std::vector<TReportCheck> Checks{
        {Error, "Сумата за реимбурсиране %s на %s в рецепта номер %s е невалидна!",
         [](const TReportCase& C) {
             const Currency Paid = RoundCurrencyTo2(rmDown, C.Line.UnitFund);
             return C.P.IsFree() ? Paid != 0
                                 : Paid <= 0 || Paid > RoundCurrencyTo2(rmDown, C.Line.Terms.Fund);
         },
         SumCodeAndNo(&TClaimedLine::Fund)},
        {Remark, "Броят дни за предписване на лекарство %s (%d дни) в рецепта номер %s надвишава %d дни.",
         [](const TReportCase& C) {
             return C.Line.Days > MostDays && !GeneralOptions->SkipPrescriptionItemPeriodCheck();
         },
         [](const TReportCase& C) {
             return QVariantList{C.Line.NZOKCode, C.Line.Days, C.No(), MostDays};
         }},
        {Error, "Продажната цена %.2f на %s в рецепта номер %s надвишава %.2f - пределната по НЗОК!",
         [](const TReportCase& C) { return HasPriceLimits(C) && C.Line.UnitPrice > C.Line.Terms.MaxPrice; },
         [](const TReportCase& C) {
             return QVariantList{C.Line.UnitPrice.ToDouble(), C.Line.NZOKCode, C.No(),
                                 C.Line.Terms.MaxPrice.ToDouble()};
         }},
        {Error,
         "Доплащането от пациента %s за %s в рецепта номер %s надвишава %s - максималното позволено НЗОК!",
         [](const TReportCase& C) {
             return HasPriceLimits(C) && ToCents(C.Line.Paid - C.Line.Fund) > PatientLimit(C.Line);
         },
         [](const TReportCase& C) {
             return QVariantList{ToCents(C.Line.Paid - C.Line.Fund).ToString(), C.Line.NZOKCode, C.No(),
                                 PatientLimit(C.Line).ToString()};
         }},
        {Error, "Съществуват повече от една рецепта с номер %s",
         [](const TReportCase& C) {
             return std::ranges::count_if(C.Lists.WithNo(C.P.No), [&](const auto& Other) {
                 return Other.SaleID != C.P.SaleID && Other.SaleDate.year() == C.P.SaleDate.date().year();
             });
         }},
        {Error, "НЗОК кодът %s в рецепта %s е невалиден!",
         [](const TReportCase& C) {
             static const QRegularExpression Code("^\\D\\D\\d\\d\\d$");
             return !Code.match(C.Line.NZOKCode).hasMatch();
         },
         CodeAndNo()},
        {Error, "Лекарство %s в рецепта номер %s е отпаднало от списъка на НЗОК за деня на продажбата!",
         [](const TReportCase& C) { return !C.Line.Terms.IsListed; }, CodeAndNo()},
        {Error,
         "Списъкът на НЗОК за периода не е приложен или няма лекарство %s: количеството в рецепта номер %s ще се "
         "отчете в единици, а не в опаковки!",
         [](const TReportCase& C) {
             return GeneralOptions->UseNZOKReportQntRecalc2020() && C.Line.Terms.FundPackUnits < 1;
         },
         CodeAndNo()},
        {Error, "Не е въведено МКБ в рецепта %s за продукт %s!",
         [](const TReportCase& C) { return C.Line.MKB.isEmpty(); },
         [](const TReportCase& C) {
             return QVariantList{C.No(), C.Line.NZOKCode};
         }},
        {Remark, "Грешно МКБ (%s) в рецепта %s за продукт %s!",
         [](const TReportCase& C) { return C.Line.MKB != C.Line.MKB.toUpper(); },
         [](const TReportCase& C) {
             return QVariantList{C.Line.MKB, C.No(), C.Line.NZOKCode};
         }},
        {Error, "Невалиден брой дни за предписване на лекарството в рецепта %s!\r\nКод на лекарството: %s",
         [](const TReportCase& C) { return C.Line.Days < 1; },
         [](const TReportCase& C) {
             return QVariantList{C.No(), C.Line.NZOKCode};
         }},
        {Error, "Единичната цена %s на %s в рецепта номер %s e по-ниска от определената реимбурсация!",
         IsBelowFundPrice, SumCodeAndNo(&TClaimedLine::UnitPrice)},
        {Remark,
         "Сумата за реимбурсиране %s на %s в рецепта номер %s e по-ниска от определена реимбурсация в ном. на стоките!",
         [](const TReportCase& C) { return C.Line.UnitFund < C.Line.Terms.Fund; },
         SumCodeAndNo(&TClaimedLine::UnitFund)},
        {Error,
         "Отпуснатото количество на %s в рецепта номер %s е под една опаковка на НЗОК и се отчита като 0!",
         [](const TReportCase& C) { return C.Line.Given > 0 && ReportedQuantity(C.Line.Given, C.Line) == 0; },
         CodeAndNo()},
        {Error, "Стикера %s на %s в рецепта номер %s е невалиден!",
         [](const TReportCase& C) { return C.Lists.WithSuppliers && !WrongSticker(C).isEmpty(); },
         [](const TReportCase& C) {
             return QVariantList{WrongSticker(C), C.Line.NZOKCode, C.No()};
         }},
        {Remark,
         "Не са открити данни за верифициране / партидни номера в рецепта номер %s за позиция с НЗОК код %s!",
         [](const TReportCase& C) { return C.Lists.WithPacks && C.Line.Packs.isEmpty(); },
         [](const TReportCase& C) {
             return QVariantList{C.No(), C.Line.NZOKCode};
         }},
        {Error, "Липсва информация за задължителен номер на партида по позиция %s от рецепта номер %d.%s",
         [](const TReportCase& C) { return C.Lists.WithPacks && PackWithoutBatch(C.Line); },
         [](const TReportCase& C) {
             return QVariantList{C.Line.NZOKCode, C.P.No, DeliveryOf(C.Line, *PackWithoutBatch(C.Line))};
         }},
    };
    return Checks;
}

void Run(const std::vector<TReportCheck>& Checks, const TReportCase& Case, QList<TReportRemark>& Remarks)
{
    for (const TReportCheck& Check : Checks)
        for (qsizetype Times = Check.IsBroken(Case); Times > 0; --Times)
            Remarks.append({Check.Kind, Format(Check.Text, Check.Words(Case))});
}

// Tells of prescriptions that nobody has confirmed or checked, since the claim leaves them out.
void TellOfMissing(TTransaction& Transaction, QDate First, QDate Last, QList<TReportRemark>& Remarks)
{
    const QVariantList Counts = FirstRow(Transaction, R"(
        SELECT SUM(IIF(S.CUSTOMER_ID = 0, 1, 0)), SUM(IIF(C.IS_CHECKED = 'F', 1, 0))
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        LEFT JOIN PRESCRIPTION_ADD C ON C.ID = S.ID
        WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 2 AND P.PRESCRIPTION_NO <> 0)",
                                         {{"SINCE", First}, {"UNTIL", Last.addDays(1)}});
    const QString Texts[] = {
        "За периодът съществуват данни за %d непотвърдени рецепти, които няма да бъдат включени в отчета!",
        "За периодът съществуват данни за %d непроверени рецепти, които няма да бъдат включени в отчета!"};
    for (int At = 0; At < 2; ++At)
        if (const int Count = Counts.value(At).toInt())
            Remarks.append({TReportRemark::Remark, Format(Texts[At], {Count})});
}

} // namespace

TReportFindings CheckFundClaim(TTransaction& Transaction, const TFundClaim& Claim, QDate First, QDate Last)
{
    TReportFindings Found;
    if (!IsValidIBAN(GeneralOptions->CompanyNZOKIBANBankAccount()))
        Found.Remarks.append({TReportRemark::Error, "Невалидна IBAN сметка!"});
    TellOfMissing(Transaction, First, Last, Found.Remarks);
    TReportLists Lists(Transaction, Claim, First, Last);
    for (const TFundClaim::TPrescription& P : Claim.Prescriptions()) {
        Run(HeadChecks(), {P, P.Lines.front(), Lists}, Found.Remarks);
        for (const TFundClaim::TLine& Line : P.Lines) {
            const TReportCase Case{P, Line, Lists};
            Run(DrugChecks(), Case, Found.Remarks);
            if (IsBelowFundPrice(Case))
                Found.LowPrices << Format("Rp.No: %s, НЗОК код: %s, Ед. цена: %s",
                                          {Case.No(), Line.NZOKCode, Line.UnitPrice.ToString()});
        }
    }
    return Found;
}
