#include "Src/nzok-prescriptions/rules/FundRule.h"
#include "Tests/Src/nzok-prescriptions/rules/ValidPrescription.h"

#include <gmock/gmock-matchers.h>

#include <span>

namespace {

using T = TValidPrescriptionTest;
using testing::HasSubstr;

enum EEnd { IsAccepted, Stops, YesStays, NoStays };

// A single change to the valid prescription, and the rule that it breaks. A change that is accepted is just
// within the rule's limit.
struct TSingleChange {
    const char* Rule;
    void (*Change)(T& t);
    EEnd End = IsAccepted;
    const char* Says = "";
    const char* Field = "";
    int Line = -1;
    int Questions = 1; // more if the rule asks about each line, or another rule always asks, too
};

void PrintTo(const TSingleChange& Case, std::ostream* Out)
{
    *Out << Case.Rule;
}

// Makes the strips a product for an insulin pump. The fund pays 32 leva for a pack.
void PumpProduct(T& t, int Type, int Packs)
{
    t.SetFund("AF901", QString("MEDICAL_ARTICLE_TYPE_ID = %1").arg(Type));
    t.Only("AF901", "E10.9");
    t.Units(0, 50 * Packs);
}

void ShortUnderProtocol(T& t, QDate Protocol, QDate Written, QDate Sold)
{
    t.Only("NF110", "F20.0");
    t.Diagnose(0, "F20");
    t.LongAgo(Written, Sold);
    t.Rp.SetSIndex(4);
    t.Rp.SetProtocolTypeID(2);
    t.Rp.SetProtocolNo("1");
    t.Rp.SetProtocolDate(Protocol);
}

// A prescription written in one half of March 2020 and sold in
// the other one. In the given half the fund paid only CF110.
void UnpaidFrom(T& t, int FirstDay, int LastDay)
{
    t.LongAgo({2020, 3, 15}, {2020, 3, 16});
    t.Change(
        "INSERT INTO NHIF_DRUG_DIS_HIST (ID, NHIF_PERIOD_ID, MKB, NZOK_CODE) VALUES (-1, :ID, 'I10', 'CF110')",
        {{"ID", GenerateNHIFPeriod({2020, 3, FirstDay}, {2020, 3, LastDay})}});
    if (LastDay == 15) // otherwise this list would hold in the second half, too
        t.Change(R"(INSERT INTO NHIF_DRUG_DIS_HIST (ID, NHIF_PERIOD_ID, MKB, NZOK_CODE)
                    SELECT NEXT VALUE FOR NHIF_DRUG_DIS_HIST_ID, CAST(:ID AS INTEGER), MKB, NZOK_CODE FROM DRUG_DISEASE)",
                 {{"ID", GenerateNHIFPeriod({2020, 3, 16}, {2020, 3, 31})}});
}

void ForCOPD(T& t, int Line, const QString& ATC)
{
    t.Article(Line).SetATC_CODE(ATC);
    t.Diagnose(Line, "J44.8");
}

// clang-format off
const TSingleChange HeadChanges[] = {
    {"Nothing is changed", [](T&) {}},
    {"Infusion sets and reservoirs stay within their limit", [](T& t) { PumpProduct(t, 5, 9); },
     YesStays, "надвишен с 29,00 лв. (0,00 лв. - от предишни рецепти, 288,00 лв.", "NZOK_CODE"},
    {"Infusion sets and reservoirs stay within their limit", [](T& t) {
         PumpProduct(t, 5, 8);
         t.General.SetReimbursationLimitInsulinSetsAndTanks(Leva("255.991"));
         t.Cancelled(t.Had(5, {"AF901"}, "E10.9")); }},
    {"Infusion sets and reservoirs stay within their limit", [](T& t) {
         t.Change("UPDATE MEASURE_NAME SET NAME = 'Инсулинов резервоар' WHERE ID = 8");
         t.Had(5, {"AF120"}, "E10.9");
         PumpProduct(t, 0, 6); },
     YesStays, "(92,40 лв. - от предишни рецепти, 192,00 лв.", "NZOK_CODE"},
    {"Sensors stay within their limit", [](T& t) { PumpProduct(t, 8, 4); t.Had(29, {"AF901"}, "E10.9"); },
     YesStays, "надвишен с 23,20 лв. (32,00 лв. - от предишни", "NZOK_CODE", -1, 2},
    {"Sensors stay within their limit", [](T& t) { PumpProduct(t, 8, 4); t.Cancelled(t.Had(29, {"AF901"}, "E10.9")); }},
    {"A doctor is named", [](T& t) { t.Rp.Doctor.Assign(TDoctor()); }, Stops, "Не е въведен/избран лекар", "EGN"},
    {"A patient is named", [](T& t) { t.Rp.Customer.Assign(TCustomer()); }, Stops, "Не е въведен/избран пациент", "PatientEGN"},
    {"The patient has a personal number", [](T& t) { t.Rp.Customer.Load(22); }, Stops, "няма въведено ЕГН", "PatientEGN"},
    {"A doctor does not prescribe for himself", [](T& t) { t.Rp.Doctor.SetEGN(t.Rp.Customer.PatientEGN()); },
     Stops, "на себе си", "PatientEGN"},
    {"The fund knows the kind of practice", [](T& t) { t.Rp.Doctor.SetPracticeNo("2201'--001"); }, YesStays, "цифрите \"'--\"", "EGN"},
    {"The fund knows the kind of practice", [](T& t) { t.Change("DELETE FROM DOCTOR_PRACTICE"); }},
    {"The prescription has a number", [](T& t) { t.Rp.SetPrescriptionNo(0); }, Stops, "положително число", "PrescriptionNo"},
    {"A yellow or green blank has a number", [](T& t) { t.Yellow(); t.Rp.SetFormNo({}); }, YesStays, "Специален Регистър", "FormNo"},
    {"What gives nothing needs no valid dates", [](T& t) { t.Written(-5); t.Line(0).SetIsStorned(true); t.Line(1).SetIsStorned(true); }},

    {"The protocol has a number", [](T& t) { t.UnderProtocol(); t.Rp.SetProtocolNo(" "); }, Stops, "Номерът на протокола", "ProtocolNo"},
    {"The protocol comes before the prescription", [](T& t) { t.UnderProtocol(); t.Rp.SetProtocolDate(t.Today.addDays(1)); },
     Stops, "Датата на протокола не трябва", "ProtocolDate"},
    {"The protocol is less than six months old", [](T& t) { t.UnderProtocol(); t.Rp.SetProtocolDate(t.Today.addMonths(-6)); },
     YesStays, "превишена давност", "ProtocolDate"},
    {"The protocol is less than six months old", [](T& t) { t.UnderProtocol(); t.Rp.SetProtocolDate(t.Today.addMonths(-6).addDays(4)); }},
    {"The prescription is written while the protocol runs", [](T& t) { t.UnderProtocol(); t.Rp.PatientProtocol.SetEndDate(t.Today.addDays(-1)); },
     YesStays, "не е между началната и крайната", "ProtocolDate"},
    {"No more is given than the protocol allows", [](T& t) { t.UnderProtocol(); t.Units(0, 6 * 30); }, YesStays, "надхвърля максималното", "ProtocolNo"},
    {"No more is given than the protocol allows", [](T& t) { t.UnderProtocol(); t.Units(0, 5 * 30); }},
    {"No more is given than the protocol allows", [](T& t) {
         t.Change("UPDATE PATIENT_PROTOCOL SET ID = ID + 1000"); // as if it was deleted and entered again
         t.UnderProtocol(); t.Units(0, 6 * 30); }, YesStays, "надхвърля максималното", "ProtocolNo"},
    {"No more is given than the protocol allows", [](T& t) {
         t.UnderProtocol();
         t.General.SetUseAtomicQuantityInPatientProtocol(true);
         t.Rp.PatientProtocol.SetAllowedQuantity(59); },
     YesStays, "надхвърля максималното", "ProtocolNo"},

    {"It is written before it is served", [](T& t) { t.Written(-1); }, Stops, "по-късна от датата на продажбата", "PrescriptionDate"},
    {"A yellow or green blank is served within its few days", [](T& t) { t.Yellow(); t.Written(7); }, YesStays, "7 дневен срок", "PrescriptionDate"},
    {"A yellow or green blank is served within its few days", [](T& t) { t.Yellow(); t.Written(6, 0); }},
    {"Any other says how long it is valid", [](T& t) { t.Written(0, 0); }, Stops, "равна на 0", "PrescriptionPeriod"},
    {"It is still valid", [](T& t) { t.Written(30, 30); }, Stops, "давността й е 30 дни", "PrescriptionDate"},
    {"It is still valid", [](T& t) { t.Written(29, 30); }},
    {"With an S index it is valid thirty days longer", [](T& t) { t.Written(60, 30); t.Rp.SetSIndex(1); }, YesStays, "давността й е 60 дни", "PrescriptionDate"},
    {"With an S index it is valid thirty days longer", [](T& t) { t.Written(59, 30); t.Rp.SetSIndex(1); }},
    {"The pharmacy has the fund's lists of that time", [](T& t) { t.Written(400); t.Rp.SetSaleDate(t.Rp.SaleDate().addDays(-400)); },
     YesStays, "преди всички периоди", "SALE_DATE"},
    {"A disease treated under protocol IA gets no other medicines", [](T& t) { t.Rp.Customer.Load(T::ManWithProtocol); t.Diagnose(1, "F20.0"); },
     YesStays, "по Протокол IA", "NZOK_CODE"},
    {"A disease treated under protocol IA gets no other medicines", [](T& t) { t.Rp.Customer.Load(T::ManWithProtocol); }},

    {"A protocol is for one diagnosis", [](T& t) { t.UnderProtocol(); t.Add("AF101", "E11.9"); }, Stops, "само едно МКБ", "NZOK_CODE"},
    {"Parts B and C have the diagnoses of part A", [](T& t) { t.PartB(); },
     YesStays, "съдържа МКБ-та I10.", "NZOK_CODE"},
    {"Parts B and C have the diagnoses of part A", [](T& t) {
         t.PartB();
         t.Rp.SetAmbSheetNo("900027");
         t.Rp.DeleteItem(1); }},
    {"Fully and partly paid products have blanks of their own", [](T& t) { t.Add("AF101", "E11.9"); }, Stops, "напълно платени и частично", "NZOK_CODE"},
    {"What is paid to the supplier has a blank of its own", [](T& t) { t.Article(1).SetIS_FREE(true); }, Stops, "заплащани на доставчик", "NZOK_CODE"},
    {"Medicines, devices and foods have blanks of their own", [](T& t) { t.Article(1).SetPRODUCT_GROUP_ID(3); }, YesStays, "отделна рецепта", "NZOK_CODE"},
    {"Medicines, devices and foods have blanks of their own", [](T& t) { t.Article(1).SetPRODUCT_GROUP_ID(4); }},
    {"The previous part was served on an earlier day", [](T& t) { t.Chronic(2, 30, 0); }, Stops, "трябва да бъде по-ранна", "DispDatePrevPart"},
    {"The previous part was served after it was written", [](T& t) { t.Chronic(2, 30, 31); }, Stops, "трябва да бъде не по-ранна", "DispDatePrevPart"},
    {"This part is due", [](T& t) { t.Chronic(2, 24); }, YesStays, "\"B\" на хронична рецепта се изпълнява от 25 до 45", "SALE_DATE"},
    {"This part is due", [](T& t) { t.Chronic(3, 49); }, YesStays, "\"C\" на хронична рецепта се изпълнява от 50 до 75", "SALE_DATE"},
    {"This part is due", [](T& t) { t.Chronic(2, 25, 11); }},
    {"The previous part was served in time", [](T& t) { t.Chronic(2, 25, 10); }, YesStays, "\"A\" на хронична рецепта се изпълнява от 1 до 15", "DispDatePrevPart"},
    {"The previous part was served in time", [](T& t) { t.Chronic(3, 50, 5); }, YesStays, "\"B\" на хронична рецепта се изпълнява от 30 до 45", "DispDatePrevPart"},
    {"The doctor's sheet and number are used once in a year", [](T& t) { t.Had(0, {"HF101"}, "E03.9"); t.Rp.Doctor.Load(2); },
     YesStays, "вече се използват", "AmbSheetNo"},
    {"The doctor's sheet and number are used once in a year", [](T& t) { t.Cancelled(t.Had(0, {"HF101"}, "E03.9")); t.Rp.Doctor.Load(2); }},
};

const TSingleChange LineChanges[] = {
    {"A quantity is prescribed", [](T& t) { t.Line(1).SetPrescribedQuantity(0); }, Stops, "предписано количество за лекарство 2", "PrescribedQuantity", 1},
    {"A quantity is prescribed", [](T& t) { t.Line(0).Clear(true); }, Stops, "предписано количество за лекарство 1", "PrescribedQuantity", 0},
    {"A quantity is given", [](T& t) { t.Line(1).SetGivenQuantity(0); }, Stops, "Не е отпуснато количество за лекарство 2", "GivenQuantity", 1},
    {"The days of treatment are named", [](T& t) { t.Line(1).SetItemPeriod(0); }, Stops, "брой дни", "ItemPeriod", 1},
    {"The fund says how much a pack holds", [](T& t) { t.Article(1).SetQUANTITY_PER_PACK(0); }, Stops, "стоката CF141 са невалидни", "PrescribedQuantity", 1},
    {"Packs are given whole", [](T& t) { t.Article(1).SetQUANTITY_PER_PACK(20); }, YesStays, "опаковка 20 спуснато", "PrescribedQuantity", 1},
    {"Packs are given whole", [](T& t) { t.Article(1).SetQUANTITY_PER_PACK(0); t.Article(1).SetIS_DIVISIBLE(true); }},
    {"The price is within the fund's maximum", [](T& t) { t.Article(1).SetMAX_PRICE(Leva("11.5989")); }, YesStays, "Макс. цена: 11,60", "UnitSalePrice", 1},
    {"The price is within the fund's maximum", [](T& t) { t.Article(1).SetMAX_PRICE(Leva("11.599")); }},
    {"The patient's share is within the fund's maximum", [](T& t) { t.Article(1).SetMAX_PATIENT_PRICE(Leva("5.22")); },
     YesStays, "Доплащането от ЗЗОЛ за лекарство 2", "UnitSalePrice", 1},
    {"The patient's share is within the fund's maximum", [](T& t) { t.Article(1).SetMAX_PATIENT_PRICE(Leva("5.22")); t.Rp.SetDiscount(10); }},
    {"A medicine stands once", [](T& t) { t.Add("CF110", "I10"); }, Stops, "Лекарство 3 е вече изписано", "NZOK_CODE", 2},
    {"A therapeutic group stands once", [](T& t) { t.Add("CF142", "E78.0"); }, YesStays, "група като лекарство 3", "NZOK_CODE", 2},
    {"A therapeutic group stands once", [](T& t) { t.Add("CF142", "E78.0"); t.General.SetSkipTherapeutistGroupCheck(true); }},
    {"Some medicines stand alone", [](T& t) { t.Article(0).SetIS_STANDALONE(true); }, YesStays, "самостоятелна рецепта", "NZOK_CODE", 0},
    {"Some medicines stand alone", [](T& t) { t.Article(0).SetIS_STANDALONE(true); t.Rp.DeleteItem(1); }},
    {"Of some only a limited dose is paid", [](T& t) { t.Article(1).SetIS_CONTROLLED_DOSE(true); }, YesStays, "ограничена доза", "NZOK_CODE", 1},
    {"The medicine belongs on this kind of blank", [](T& t) { t.Article(1).SetNZOK_GROUP(3); }, Stops, "Лекарство 2 не може", "NZOK_CODE", 1},
    {"The medicine belongs on this kind of blank", [](T& t) { t.Chronic(1, 0); t.Add("RF101", "J45.0"); }, Stops, "Лекарство 3 не може", "NZOK_CODE", 2},
    {"The medicine belongs on this kind of blank", [](T& t) { t.Yellow(); t.Rp.SetPrescriptionTypeID(fbGreen); }, Stops, "Лекарство 1 не може", "NZOK_CODE", 0},
    {"The patient has not had it lately", [](T& t) { t.Had(30, {"CF141"}, "E78.0"); },
     YesStays, "закупени 30 табл./амп. от лекарство 2 през последните 30 дни", "NZOK_CODE", 1},
    {"The patient has not had it lately", [](T& t) { t.Had(31, {"CF141"}, "E78.0"); t.Cancelled(t.Had(3, {"CF110"}, "I10")); }},
    {"A stored prescription is not its own past", [](T& t) { t.Add("CF121", "I10"); t.Rp.Save(); }},
    {"A stored prescription is not its own past", [](T& t) { t.Rp.Save(); t.Diagnose(0, "I25.1"); }},
    {"The daily dose is kept", [](T& t) { t.General.SetCHECK_DAILY_DOSE(true); t.Article(1).SetDAY_DOSE_ALLOWED(0.99); },
     YesStays, "дневна доза от 0,99", "PrescribedQuantity", 1},
    {"The daily dose is kept", [](T& t) { t.General.SetCHECK_DAILY_DOSE(true); t.Article(1).SetDAY_DOSE_ALLOWED(1); }},
    {"Medicines against infections are given within ten days", [](T& t) {
         t.Recode(1, "JF100"); t.Article(1).SetPRESCRIPTION_TYPE_ID(1); t.LongAgo({2020, 3, 1}, {2020, 3, 12}); },
     NoStays, "JF100 след повече от 10 дни", "NZOK_CODE", 1},
    {"Medicines against infections are given within ten days", [](T& t) {
         t.Recode(1, "JF100"); t.Article(1).SetPRESCRIPTION_TYPE_ID(1); t.LongAgo({2020, 3, 1}, {2020, 3, 11}); }},
    {"Until April 2014: the patient's age suits the medicine", [](T& t) { t.LongAgo({2014, 4, 15}, {2014, 4, 15}); t.Article(1).SetMAX_AGE(18); },
     NoStays, "интервал за лекарство CF141!", "NZOK_CODE", 1},
    {"The patient's age suits the medicine for this diagnosis", [](T& t) { t.Change("INSERT INTO DRUG_DISEASE_AGE VALUES (-1, 'E78.0', 'CF141', 6, 216)"); },
     NoStays, "(0,50 - 18,00 години)", "NZOK_CODE", 1},
    {"The patient's age suits the medicine for this diagnosis", [](T& t) { t.Change("INSERT INTO DRUG_DISEASE_AGE VALUES (-1, 'E78.0', 'CF141', 216, 0)"); }},
    {"The patient's age suits the medicine for this diagnosis", [](T& t) { t.Change("INSERT INTO DRUG_DISEASE_AGE VALUES (-1, 'I10', 'CF141', 6, 216)"); }},
};

const TSingleChange PatientChanges[] = {
    {"Three different medicines for a diagnosis in a half-month", [](T& t) { t.Had(0, {"CF101", "CF115"}, "I10"); t.Add("CF121", "I10"); },
     YesStays, "за МКБ I10 през настоящият период", "NZOK_CODE", 0, 2},
    {"Three different medicines for a diagnosis in a half-month", [](T& t) { t.Had(0, {"CF101", "CF115"}, "I10"); }},
    {"Three different medicines for a diagnosis in a half-month", [](T& t) { t.Had(0, {"CF101", "CF115"}, "I25.1"); t.Add("CF121", "I10"); }},
    {"He has not had three medicines for the diagnosis lately", [](T& t) { t.Had(20, {"CF142"}, "E78.0"); t.Had(30, {"CF142", "BF105"}, "E78.0"); },
     NoStays, "с МКБ E78.0 в рамките на последните 30 дни", "NZOK_CODE", 1},
    {"He has not had three medicines for the diagnosis lately", [](T& t) { t.Had(20, {"CF101", "CF115", "CF121"}, "I10"); t.Rp.Save(); }},
    {"He has not had three medicines for the diagnosis lately", [](T& t) { t.Had(20, {"CF101", "CF115", "CF121"}, "I25.1"); }},
    {"He has had no prescription of the old protocol type lately", [](T& t) {
         t.Had(9, {"HF101"}, "E03.9", [](TPrescription& Rp) { Rp.SetPrescriptionTypeID(fbOldProtocolB); }); },
     NoStays, "по протокол НЗОК/РЗОК", "NZOK_CODE"},
    {"A substance is given for one diagnosis in a half-month", [](T& t) { t.Had(0, {"CF102"}, "I25.1"); t.Add("CF101", "I10"); },
     YesStays, "АТЦ код: C08CA01, МКБ-та: I25.1,I10!", "NZOK_CODE"},
    {"A substance is given for one diagnosis in a half-month", [](T& t) { t.Had(16, {"CF102"}, "I25.1"); t.Add("CF101", "I10"); }},
    {"A substance is given for one diagnosis in a half-month", [](T& t) { t.Had(0, {"CF102"}, "I10"); t.Add("CF101", "I10"); }},
    {"All that the report to the fund needs is entered", [](T& t) { t.Rp.Customer.Load(T::WithoutBooklet); }, YesStays, "рецептурна книжка", "PatientBookletNoVisual"},
    {"All that the report to the fund needs is entered", [](T& t) { t.Rp.Customer.Load(T::WithoutBooklet); t.Yellow(); }},
    {"All that the report to the fund needs is entered", [](T& t) { t.General.SetNZOKIgnoreZeroItemPeriod(true); t.Line(1).SetItemPeriod(0); },
     YesStays, "- Лекарство 2 : бр. дни", "NZOK_CODE"},
    {"All that the report to the fund needs is entered", [](T& t) { t.Line(1).SetMKB({}); }, YesStays, "- Лекарство 2 : диагноза (МКБ)", "MKB", 1},
    {"One glucometer is given", [](T& t) { t.Article(1).SetMEDICAL_ARTICLE_TYPE_ID(1); }, YesStays, "(позиция CF141)", "NZOK_CODE", 1},
    {"The fund has not withdrawn the product", [](T& t) { t.Change("INSERT INTO NZOK_INACTIVE_AFTER_DATE VALUES ('CF141')"); },
     YesStays, "CF141 е неактивна за рецепти с дата на издаване след 01.06.2009", "NZOK_CODE", 1},
    {"The fund has not withdrawn it for this diagnosis", [](T& t) { t.Change("INSERT INTO NZOK_INACTIVE_DRUG_DISEASE VALUES ('CF141', 'E78.0')"); },
     YesStays, "CF141 не може да бъде изписвана по МКБ E78.0", "NZOK_CODE", 1},
    {"The fund has not withdrawn it for this diagnosis", [](T& t) { t.Change("INSERT INTO NZOK_INACTIVE_DRUG_DISEASE VALUES ('CF141', 'I10')"); }},
    {"A man has no woman's disease", [](T& t) { t.Rp.Customer.Load(T::ManWithProtocol); t.Diagnose(1, "N80"); }, YesStays, "от мъжки пол", "NZOK_CODE", 1},
    {"A man has no woman's disease", [](T& t) { t.Diagnose(1, "N80"); }},
    {"A woman has no man's disease", [](T& t) { t.Add("GF101", "N40"); }, YesStays, "от женски пол", "NZOK_CODE", 2},
    {"A woman has no man's disease", [](T& t) { t.Add("GF101", "N40"); t.Rp.Customer.SetPatientEGN("5504129510"); }},
    {"Several products for one ostomy diagnosis need as many stomas", [](T& t) { t.Diagnose(0, "Z43.2"); t.Diagnose(1, "Z43.2"); },
     NoStays, "Съответства ли броят на стомите", "NZOK_CODE"},
    {"Several products for one ostomy diagnosis need as many stomas", [](T& t) { t.Diagnose(0, "Z43.2"); t.Add("CF121", "I10"); }},
    {"Each ostomy diagnosis has a blank of its own", [](T& t) { t.Diagnose(0, "Z43.2"); t.Diagnose(1, "Z43.5"); }, YesStays, "повече от един такъв", "NZOK_CODE"},
    {"Each ostomy diagnosis has a blank of its own", [](T& t) { t.Diagnose(0, "Z43.2"); }},
    {"The fund pays so much for a stoma in thirty days", [](T& t) { t.General.SetReimbursationLimitForZ433andZ432(1); t.Diagnose(0, "z43.2"); },
     YesStays, "стойностен лимит от 1", "NZOK_CODE", 0},
    {"The fund pays so much for a stoma in thirty days", [](T& t) { t.General.SetReimbursationLimitForZ433andZ432(1); }},
    {"A patient has one kind of diabetes", [](T& t) { t.Diagnose(0, "E11.9"); t.Diagnose(1, "E10.9"); }, YesStays, "по МКБ E10 в следните", "NZOK_CODE"},
    {"A patient has one kind of diabetes", [](T& t) { t.Had(0, {"AF120"}, "E10.9"); t.Diagnose(1, "E11.9"); }, YesStays, "НЗОК код: AF120", "NZOK_CODE"},
    {"A patient has one kind of diabetes", [](T& t) { t.Had(0, {"AF120"}, "E10.9"); t.Diagnose(1, "E10.9"); }},
    {"Strictly: the fund paid it for this diagnosis when it was prescribed", [](T& t) { UnpaidFrom(t, 1, 15); t.General.SetUseStrictMKBArticleNZOKCheck(true); },
     Stops, "трябва да бъдат коригирани", "NZOK_CODE", 1},
    {"The fund paid it for this diagnosis when it was prescribed", [](T& t) { UnpaidFrom(t, 1, 15); },
     YesStays, "'CF141' по МКБ 'E78.0' не е позволено за периода - 01.03.2020 - 15.03.2020", "NZOK_CODE", 1},
    {"The fund paid it for this diagnosis when it was prescribed", [](T& t) { UnpaidFrom(t, 1, 15); t.Rp.DeleteItem(1); }},
    {"Strictly: the fund pays it for this diagnosis when it is given", [](T& t) { UnpaidFrom(t, 16, 31); t.General.SetUseStrictMKBArticleNZOKCheck(true); },
     Stops, "трябва да бъдат коригирани", "NZOK_CODE", 1},
    {"The fund pays it for this diagnosis when it is given", [](T& t) { UnpaidFrom(t, 16, 31); }, YesStays, "16.03.2020 - 31.03.2020", "NZOK_CODE", 1},
    {"The fund pays it for this diagnosis when it is given", [](T& t) { UnpaidFrom(t, 16, 31); t.Rp.DeleteItem(1); }},
};

const TSingleChange ParticularChanges[] = {
    {"AF373 and AF374 do not stand together", [](T& t) { t.Add("CF121", "I10"); t.Recode(2, "AF373"); t.Recode(1, "AF374"); },
     YesStays, "едновременното изписване на AF373 и AF374", "NZOK_CODE", 1},
    {"Neither stands with another sulfonylurea", [](T& t) { t.Recode(0, "AF373"); t.Add("AF112", "E11.9"); }, YesStays, "AF112", "NZOK_CODE", 2},
    {"Neither follows another sulfonylurea", [](T& t) { t.Recode(1, "AF374"); t.Had(30, {"AF112"}, "E11.9"); }, YesStays, "НЗОК код: AF112", "NZOK_CODE", 1},
    {"Neither follows another sulfonylurea", [](T& t) { t.Recode(1, "AF374"); t.Had(31, {"AF112"}, "E11.9"); t.Cancelled(t.Had(2, {"AF112"}, "E11.9")); }},
    {"No other sulfonylurea follows them", [](T& t) { t.Had(20, {"HF101"}, "E03.9"); t.SetFund("HF101", "NZOK_CODE = 'AF373'"); t.Add("AF112", "E11.9"); },
     YesStays, "с продукти AF373 и/или AF374", "NZOK_CODE", 2},
    {"The diagnoses are certified in the patient's booklet", [](T& t) { t.General.SetCheckPatientDiseasesListInPrescr(true); t.Add("HF101", "E03.9"); },
     YesStays, "E03.9", "NZOK_CODE"},
    {"The diagnoses are certified in the patient's booklet", [](T& t) { t.General.SetCheckPatientDiseasesListInPrescr(true); }},
    {"A substance stands once on the blank", [](T& t) {
         t.General.SetCheckNZOKSameATCForPatient(true);
         t.General.SetSkipTherapeutistGroupCheck(true);
         t.Only("CF101", "I10");
         t.Add("CF102", "I10"); },
     YesStays, "един и същи АТЦ код: C08CA01", "NZOK_CODE", 0, 2},
    {"He has not had the substance lately as another product", [](T& t) {
         t.General.SetCheckNZOKSameATCForPatient(true); t.Had(29, {"CF102"}, "I10"); t.Add("CF101", "I10"); },
     YesStays, "C08CA01 като този на CF101", "NZOK_CODE", 2},
    {"Without a protocol a diagnosis has four characters", [](T& t) { t.Diagnose(1, "E78"); }, YesStays, "По рецепти без протокол", "MKB", 1},
    {"Without a protocol a diagnosis has four characters", [](T& t) { t.General.SetIgnore3SignMKBWarningWhenNo4Sign(false); },
     YesStays, "По рецепти без протокол", "MKB", 0},
    {"Without a protocol a diagnosis has four characters", [](T& t) { t.Diagnose(1, "E78"); t.LongAgo({2013, 11, 30}, {2013, 12, 1}); }},
    {"So it has under a protocol issued after 2013", [](T& t) { ShortUnderProtocol(t, {2014, 1, 1}, {2014, 1, 9}, {2014, 1, 9}); },
     YesStays, "след 31.12.2013 протоколи", "MKB", 0, 2},
    {"So it has under any protocol when prescribed after August 2014", [](T& t) { ShortUnderProtocol(t, {2013, 12, 31}, {2014, 9, 1}, {2014, 9, 29}); },
     YesStays, "издадени след 31.08.2014", "MKB", 0, 2},
    {"So it has under any protocol when given after September 2014", [](T& t) { ShortUnderProtocol(t, {2013, 12, 31}, {2014, 8, 31}, {2014, 9, 30}); },
     YesStays, "след 30.09.2014", "MKB", 0, 2},
    {"A short diagnosis is at least that of the protocol", [](T& t) { ShortUnderProtocol(t, {2013, 12, 31}, {2014, 8, 31}, {2014, 9, 29}); },
     YesStays, "Проверете в протокола", "MKB", 0},
    {"Medical devices on a blank are of one type", [](T& t) { t.Article(0).SetMEDICAL_ARTICLE_TYPE_ID(5); t.Article(1).SetMEDICAL_ARTICLE_TYPE_ID(8); },
     YesStays, "Сензори за инсулинова помпа", "NZOK_CODE"},
    {"Some treatments are paid for a limited time", [](T& t) { t.Line(1).SetTreatmentDuration(200); }, YesStays, "CF141 до 6 мес.", "NZOK_CODE", 1},
    {"The booklet follows the notes of Appendix 6", [](T& t) { t.Chronic(1, 0); t.Diagnose(1, "I10"); t.Add("NF105", "G63.2"); },
     YesStays, "Рубрика: Полиневропатия", "MKB", 2},
    {"The booklet follows the notes of Appendix 6", [](T& t) { t.Add("NF105", "G63.2"); }},
    {"For COPD, R03AK goes with none of R03AC, R03BA and R03AL", [](T& t) { ForCOPD(t, 0, "R03AK06"); ForCOPD(t, 1, "R03BA02"); },
     YesStays, "CF141 / R03BA02 / Аторвелинда 20 мг табл. х 30 - текуща рецепта", "NZOK_CODE"},
    {"For COPD, R03AK goes with none of R03AC, R03BA and R03AL", [](T& t) { t.Article(0).SetATC_CODE("R03AK06"); ForCOPD(t, 1, "R03BA02"); }},
    {"For COPD, LAMA + LABA goes with no LAMA", [](T& t) { ForCOPD(t, 1, "R03AL04"); t.Had(30, {"RF120"}, "J44.8"); },
     YesStays, "RF120 / R03BB04", "NZOK_CODE"},
    {"For COPD, LAMA + LABA goes with no LAMA", [](T& t) { ForCOPD(t, 1, "R03AL04"); t.Had(20, {"RF120"}, "J45.0"); t.Had(31, {"RF120"}, "J44.8"); }},
    {"For COPD, LAMA + LABA goes with no LABA", [](T& t) { ForCOPD(t, 1, "R03AC13"); t.SetATC("RF120", "R03AL04"); t.Had(9, {"RF120"}, "J44.8"); },
     YesStays, "и Група \"LABA\"", "NZOK_CODE"},
    {"For COPD, LAMA + LABA goes with no LABA", [](T& t) { ForCOPD(t, 1, "R03AL04"); t.SetATC("RF120", "R03AL04"); t.Had(20, {"RF120"}, "J45.0"); }},
    {"For COPD, LAMA + LABA goes with no LABA", [](T& t) {
         ForCOPD(t, 1, "R03AL04"); t.Had(9, {"RF105"}, "J44.8"); t.Change("INSERT INTO LABA_EXCEPTION VALUES (1, 'RF105')"); }},
    {"What he got last time is used up", [](T& t) {
         AppOptions->AdvancedOptions()->SetExtPrescriptionItemPeriodCheck(true);
         t.Had(33, {"CF141"}, "E78.0", [](TPrescription& Rp) { Rp.GetItem(0).SetItemPeriod(34); }); },
     YesStays, "/ CF141", "NZOK_CODE"},
    {"What he got last time is used up", [](T& t) {
         AppOptions->AdvancedOptions()->SetExtPrescriptionItemPeriodCheck(true);
         t.Had(33, {"CF141"}, "E78.0", [](TPrescription& Rp) { Rp.GetItem(0).SetItemPeriod(33); }); }},
};
// clang-format on

class SingleChange : public T, public testing::WithParamInterface<TSingleChange> {};
class FundRules : public T {};

} // namespace

TEST_P(SingleChange, RaisesExactlyItsRulesQuestion)
{
    const TSingleChange& Case = GetParam();
    Case.Change(*this);

    const TVerdict Escaped = Answering("Esc"); // changes nothing, so that the same question follows
    EXPECT_EQ(Escaped.IsValid, Case.End == IsAccepted);
    const TVerdict Staying = Answering(Case.End == NoStays ? "No" : "Yes");
    if (Case.End == IsAccepted) {
        EXPECT_EQ(Staying.Said.join("\n"), "");
        EXPECT_TRUE(Staying.IsValid);
        return;
    }
    ASSERT_EQ(Staying.Said.size(), 1) << qPrintable(Staying.Said.join("\n"));
    EXPECT_TRUE(Staying.Said[0].contains(Case.Says)) << qPrintable(Staying.Said[0]);
    EXPECT_FALSE(Staying.IsValid);
    EXPECT_EQ(Staying.Field.toStdString(), Case.Field);
    EXPECT_EQ(Staying.Line, Case.Line);

    const TVerdict GoingOn = Answering(Case.End == NoStays ? "Yes" : "No");
    EXPECT_EQ(GoingOn.Said.size(), Case.Questions) << qPrintable(GoingOn.Said.join("\n"));
    EXPECT_EQ(GoingOn.IsValid, Case.End != Stops);
}

INSTANTIATE_TEST_SUITE_P(Head, SingleChange, testing::ValuesIn(HeadChanges));
INSTANTIATE_TEST_SUITE_P(Line, SingleChange, testing::ValuesIn(LineChanges));
INSTANTIATE_TEST_SUITE_P(Patient, SingleChange, testing::ValuesIn(PatientChanges));
INSTANTIATE_TEST_SUITE_P(Particular, SingleChange, testing::ValuesIn(ParticularChanges));

// The table above has the same order as the list of rules.
TEST(FundRuleList, HasAChangeForEachRuleAndKeepsItsOrder)
{
    std::vector<std::string> Changed, Listed;
    using TChanges = std::span<const TSingleChange>;
    for (const TChanges Changes :
         std::initializer_list<TChanges>{HeadChanges, LineChanges, PatientChanges, ParticularChanges})
        for (const TSingleChange& Case : Changes)
            if (Case.End != IsAccepted && (Changed.empty() || Changed.back() != Case.Rule))
                Changed.push_back(Case.Rule);
    for (const TFundChapters* Chapters : {&RulesOfEveryPrescription(), &RulesOfDispensing()})
        for (const TFundChapter& Chapter : *Chapters)
            for (const TFundRule& Rule : Chapter.Rules)
                Listed.push_back(Rule.Name);
    EXPECT_EQ(Changed, Listed);
}

TEST_F(FundRules, FinishALineBeforeTheNextAndRememberDiagnosesThatWereWavedThrough)
{
    General.SetCheckPatientDiseasesListInPrescr(true);
    Add("HF101", "E03.9");
    Article(1).SetQUANTITY_PER_PACK(20);
    Article(0).SetIS_CONTROLLED_DOSE(true);
    Rp.Doctor.SetPracticeNo("2201");

    const QStringList Expected = {"лекарска практика", "ограничена доза", "не е кратно",
                                  "заверените диагнози"};
    const TVerdict First = Answering("No");
    ASSERT_EQ(First.Said.size(), Expected.size());
    for (int At = 0; At < Expected.size(); ++At)
        EXPECT_THAT(First.Said[At].toStdString(), HasSubstr(Expected[At].toStdString()));
    EXPECT_TRUE(First.IsValid);

    EXPECT_EQ(RowsOf("PATIENT_DISEASE WHERE PATIENT_ID = 25 AND MKB = 'E03.9'"), 1);
    EXPECT_EQ(Answering("No").Said.size(), Expected.size() - 1);
}
