#include "Src/nzok-lists/FundLists.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Tests/Peers/http/HttpServer.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QCryptographicHash>
#include <QTemporaryDir>

namespace {

// Lists for a half-month that the sample doesn't have.
class FundLists : public TOpenPharmacyTest {
protected:
    QString Written(const QString& Name, QStringList Lines)
    {
        if (!QStringList{"EOF", "EOF|", "КРАЙ"}.contains(Lines.last()) && !Name.endsWith(".fix"))
            Lines += "EOF";
        const QString FileName = Folder.filePath(Name);
        WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, ToWin1251(Lines.join("\r\n") + "\r\n")); });
        return FileName;
    }
    QString Apply(TNZOKUpdateType Type, const QString& Name, const QStringList& Lines)
    {
        try {
            return ApplyFundList(Type, Written(Name, Lines)).join('\n');
        } catch (const EError& Error) {
            return "! " + Error.Message();
        }
    }
    std::string Said(const QString& Text) { return Text.toStdString(); }

    // All data that a list could have changed, as a text.
    QString State()
    {
        QString Rows;
        for (const char* Table : {"DRUG_DISEASE", "NHIF_DRUG_DIS_HIST", "DISEASE", "NHIF_DIS_HIST",
                                  "DRUG_DISEASE_AGE", "ARTICLE_NZOK", "NHIF_ART_NZOK_HIST", "NHIF_PERIOD",
                                  "SUPPLIER", "NZOK_UPDATE_FIX", "VOID_PATIENTS", "TVN_ENV_VARS"})
            Rows +=
                There(QString("SELECT COUNT(*) || '-' || COALESCE(SUM(MOD(HASH(%2), 1000003)), 0) FROM %1")
                          .arg(Table,
                               QString(Table) == "VOID_PATIENTS"      ? "EGN"
                               : QString(Table) == "TVN_ENV_VARS"     ? "VAR_NAME || COALESCE(VAR_VALUE, '')"
                               : QString(Table).startsWith("ARTICLE") ? "NZOK_CODE || IS_ACTIVE || MAX_PRICE"
                               : QString(Table) == "DISEASE"          ? "ID || COALESCE(IS_ACTIVE, '')"
                               : QString(Table) == "SUPPLIER"         ? "ID || COALESCE(IS_NZOK_SUPPLIER, '')"
                                                                      : "ID"))
                    .toString() +
                ' ';
        return Rows;
    }

    const QTemporaryDir Folder;
};

} // namespace

TEST_F(FundLists, ReplaceTheLinksOfMedicinesAndDiseasesWithTheirHistory)
{
    Change("INSERT INTO NZOK_INACTIVE_DRUG_DISEASE (NZOK_CODE, MKB) VALUES ('CF101', 'I10')");
    EXPECT_EQ(Said(Apply(ukDrugDisease, "Drug-MKB-01-03-2031.idl", {"CF101|i10*|", "CF102|I11|", "EOF|"})),
              "Актуализацията приключи успешно! Актуализирани са 2 записа.");
    const char Pairs[] = "SELECT LIST(NZOK_CODE || MKB, ' ') FROM %1";
    EXPECT_EQ(There(QString(Pairs).arg("DRUG_DISEASE")).toString(), "CF101I10 CF102I11");
    EXPECT_EQ(There(QString(Pairs).arg("NHIF_DRUG_DIS_HIST H JOIN NHIF_PERIOD P ON P.ID = H.NHIF_PERIOD_ID "
                                       "WHERE P.START_DATE = '2031-03-01' AND P.END_DATE = '2031-03-15'"))
                  .toString(),
              "CF101I10 CF102I11");
    EXPECT_EQ(RowsOf("NZOK_INACTIVE_DRUG_DISEASE"), 0);
    EXPECT_EQ(General.NZOKLastUpdateDrugDisease().date(), QDate(2031, 3, 1));
    EXPECT_EQ(RowsOf("NZOK_UPDATE_FIX WHERE FILE_NAME = 'Drug-MKB-01-03-2031.idl' AND FIX_INDEX = 0"), 1);
}

TEST_F(FundLists, ThatAreFaultyLeaveEverythingAsItWas)
{
    const struct {
        TNZOKUpdateType Type;
        const char* Name;
        QStringList Lines;
        const char* Answer;
    } Cases[] = {
        {ukDrugDisease,
         "Drug-MKB-01-03-2031.idl",
         {"CF101|I10", "CF102"},
         "На ред 2 от актуализационният файл"},
        {ukDrugDisease, "Drug-MKB-01-03-2031.idl", {"CF101|I10", "|I10"}, "Липсва код"},
        {ukDrugDisease, "Drug-MKB-01-03-2031.idl", {"EOF"}, "Файлът не съдържа данни"},
        {ukDrugDisease, "Drug-MKB.idl", {"CF101|I10"}, "датата на актуализационния файл"},
        {ukDrugAge, "Drugs-Age-01-03-2031.dau", {"CF101|18|x"}, "не е цяло число"},
        {ukNZOKSuppliers, "Stickers-01-03-2031.ddu", {"1|Някой|"}, "различен от 3"},
        {ukNZOKSuppliers, "Stickers-01-03-2031.ddu", {"1|Някой| |"}, "Липсва код"},
        {ukVoidPatients,
         "lica.txt",
         {"НАЧАЛО", "вчера", "x", "8001010000", "КРАЙ"},
         "Невалиден формат на файла"},
        {ukDrugs, "DrugsNew-01-03-2031.ndu", {"A|B|CF101|C|D|E|F|1|G||1|0|1|0|-1|0|0|1|1|0"}, "реинбурсация"},
        {ukDrugs, "DrugsNew-01-03-2031.ndu", {"A|B|CF101|C|D|E|F|1|G||1|0|1|0|1|0|0"}, "различен от 20"},
    };
    const QString Before = State();
    for (const auto& Case : Cases) {
        const QString Answer = Apply(Case.Type, Case.Name, Case.Lines);
        EXPECT_TRUE(Answer.startsWith("! ") && Answer.contains(Case.Answer)) << Said(Answer);
        EXPECT_EQ(Said(State()), Said(Before)) << Case.Name;
    }

    // An older list isn't taken over either. A list of the same date is, if the user wants it.
    Apply(ukDrugDisease, "Drug-MKB-16-03-2031.idl", {"CF101|I10"});
    const QString After = State();
    EXPECT_TRUE(
        Apply(ukDrugDisease, "Drug-MKB-01-03-2031.idl", {"CF102|I10"}).contains("стара актуализация"));
    Answers.Click("No", "приложите отново?");
    Apply(ukDrugDisease, "Drug-MKB-16-03-2031.idl", {"CF102|I10"});
    EXPECT_EQ(Said(State()), Said(After));
    Answers.Click("Yes");
    Apply(ukDrugDisease, "Drug-MKB-16-03-2031.idl", {"CF102|I10"});
    EXPECT_EQ(There("SELECT NZOK_CODE FROM DRUG_DISEASE").toString(), "CF102");
}

// Only a file that ends behind a complete line may still be
// whole. There the user decides; here he closes the question.
TEST_F(FundLists, ThatWereCutOffAreTakenWholeOrNotAtAll)
{
    const struct {
        TNZOKUpdateType Type;
        const char* Name;
        QStringList Lines;
    } Lists[] = {
        {ukDrugDisease, "Drug-MKB-01-03-2031.idl", {"CF101|I10", "CF102|I10.5", "CF110|I11"}},
        {ukDrugPrescription, "Drugs-Presc-01-03-2031.dpu", {"CF101|1", "CF102|12", "CF110|3"}},
        {ukNZOKSuppliers, "Stickers-01-03-2031.ddu", {"1|Медориста|SA", "2|Нов търговец|NT"}},
        {ukDiseases, "MkbPharm-01-03-2031.niu", {"I10|Хипертония|1", "I11|Болест|0"}},
        {ukVoidPatients,
         "lica.txt",
         {"НАЧАЛО", "01.03.2031г.-31.03.2031г. 28.02.2031г.", "ЕГН", "8001010000", "8001010001", "8001010002",
          "КРАЙ"}},
    };
    int Asked = 0;
    TForm::BeforeModal = [&Asked](TForm& Question) {
        ++Asked;
        return Question.close();
    };
    const QString Before = State();
    for (const auto& List : Lists) {
        const QByteArray Whole = ReadFile(Written(List.Name, List.Lines));
        for (qsizetype Size = 0; Size < Whole.size() - 2; ++Size) {
            const QString FileName = Folder.filePath(List.Name);
            WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Whole.left(Size)); });
            EXPECT_THROW(ApplyFundList(List.Type, FileName), EError) << List.Name << " cut at " << Size;
        }
        EXPECT_EQ(Said(State()), Said(Before)) << List.Name;
    }
    EXPECT_EQ(Asked, 3 + 3 + 2 + 2 + 2);
}

TEST_F(FundLists, SayWhatHoldsForAMedicineAtPresentAndInTheirPeriod)
{
    const auto Of = [&](const char* Columns, const char* Code) {
        const QString Sql = "SELECT %1 FROM ARTICLE_NZOK WHERE NZOK_CODE = '%2'";
        const QString Past =
            "SELECT %1 FROM NHIF_ART_NZOK_HIST H JOIN NHIF_PERIOD P ON P.ID = H.NHIF_PERIOD_ID "
            "WHERE NZOK_CODE = '%2' AND P.START_DATE = '2031-03-01'";
        const QString Now = There(Sql.arg(Columns, Code)).toString(),
                      Then = There(Past.arg(Columns, Code)).toString();
        return Said(Now == Then ? Now : Now + " but " + Then);
    };
    Apply(ukDrugPrescription, "Drugs-Presc-02-03-2031.dpu",
          {"CF101|2", "CF101|1", "CF102|3", "CF110|9", "CF115|2", "AF101|1", "AF101|1"});
    for (const auto& [Code, Type] : std::vector<std::pair<const char*, const char*>>{
             {"CF101", "7"}, {"CF102", "5"}, {"CF110", "8"}, {"CF115", "6"}, {"AF101", "1"}, {"AF112", "7"}})
        EXPECT_EQ(Of("PRESCRIPTION_TYPE_ID", Code), Type) << Code;
    // The list's period has begun, so its medicines can be sold.
    EXPECT_EQ(Of("IS_ACTIVE", "AF112"), "T");
    EXPECT_EQ(Of("IS_ACTIVE", "GF092"), "F");

    constexpr char Ages[] = "MIN_AGE || '-' || MAX_AGE";
    Apply(ukDrugAge, "Drugs-Age-02-03-2031.dau", {"CF101|18|216", "CF102|7|0"});
    EXPECT_EQ(Of(Ages, "CF101"), "1.50-18.00");
    EXPECT_EQ(Of(Ages, "CF102"), "0.58-0.00");
    Apply(ukDrugDiseaseAge, "Drugs-MKB-Age-02-03-2031.dia", {"CF101|I10|12|24"});
    EXPECT_EQ(Of(Ages, "CF101"), "0.00-0.00");
    EXPECT_EQ(There("SELECT NZOK_CODE || MKB || MIN_AGE || MAX_AGE FROM DRUG_DISEASE_AGE").toString(),
              "CF101I101224");
    Apply(ukDrugAge, "Drugs-Age-16-03-2031.dau", {"EOF"});
    EXPECT_EQ(RowsOf("ARTICLE_NZOK WHERE MIN_AGE > 0"), 0);

    Apply(ukDiseases, "MkbPharm-02-03-2031.niu", {"I10|Хипертония  |1", "Q99|Нова болест|0"});
    for (const char* Table : {"DISEASE", "NHIF_DIS_HIST H JOIN NHIF_PERIOD P ON P.ID = H.NHIF_PERIOD_ID"})
        EXPECT_EQ(There(QString("SELECT LIST(MKB || NAME || IS_CHRONIC, ' ') FROM %1 WHERE IS_ACTIVE = 'T'%2")
                            .arg(Table, *Table == 'D' ? "" : " AND P.START_DATE = '2031-03-01'"))
                      .toString(),
                  "I10ХипертонияT Q99Нова болестF");

    Apply(ukNZOKSuppliers, "Stickers-02-03-2031.ddu", {"1|Медориста|SA", "2|Нов търговец|NT"});
    EXPECT_EQ(There("SELECT LIST(NAME, ' ') FROM SUPPLIER WHERE IS_NZOK_SUPPLIER = 'T'").toString(),
              "Медориста Нов търговец");
}

TEST_F(FundLists, OfPeopleWithoutInsuranceHoldForTheirPeriod)
{
    const QStringList People{
        "НАЧАЛО", "01.03.2031г.-31.03.2031г. 28.02.2031г.", "ЕГН", " 8001010000", "80010100001", "КРАЙ"};
    Apply(ukVoidPatients, "lica.txt", People);
    EXPECT_EQ(There("SELECT LIST(EGN) FROM VOID_PATIENTS").toString(), "8001010000");
    EXPECT_EQ(General.NZOKVoidPeriodEnd(), QDate(2031, 3, 31));
    EXPECT_EQ(ReadEnvVar("NZOKVoidNOIDate", QDate()), QDate(2031, 2, 28));
    EXPECT_TRUE(Apply(ukVoidPatients, "lica.txt", QStringList(People).replaceInStrings("31.03", "30.03"))
                    .contains("Този файл съдържа актуализация за периода от 01.03.2031 до 30.03.2031."));
}

TEST_F(FundLists, OfTheOlderKindsComeThroughTheFundsDecoder)
{
    // The fund's decoder gets the names of two files between
    // number signs. This script just copies the first file.
    const QString Decoder = TAppOptions::ProgramFolder() + "/NZOKDecoder";
    const auto Remove = qScopeGuard([&] { QFile::remove(Decoder); });
    WriteFile(Decoder, [](QIODevice& File) {
        WriteAll(File, "#!/bin/sh\nfrom=${2#?} to=${3#?}\ncp \"${from%?}\" \"${to%?}\"\n");
    });
    QFile::setPermissions(Decoder, QFile::ReadOwner | QFile::ExeOwner);

    Apply(ukPractices, "practices.dpu", {"2201131001\tДКЦ Липа\t"});
    EXPECT_EQ(There("SELECT LIST(NUMBER || NAME) FROM DOCTOR_PRACTICE WHERE IS_ACTIVE = 'T'").toString(),
              "2201131001ДКЦ Липа");
    Apply(ukDivisibleDrugs, "01032031.dlu", {"CF101", "EOF"});
    EXPECT_EQ(There("SELECT LIST(NZOK_CODE) FROM ARTICLE_NZOK WHERE IS_DIVISIBLE = 'T'").toString(), "CF101");
    const QStringList Drugs{"01.03.2031",
                            "CF101\tКорвизанта\t3.10\t6.80\t30\t1\tамлодипин\t5 мг\tх 30\t\tТаблетка\t\t"
                            "Велмордис\t5\t1"};
    EXPECT_EQ(Said(Apply(ukOldDrugs, "old.ndu", Drugs)),
              "Актуализацията приключи успешно! Актуализирани са 1 записа.");
    EXPECT_EQ(
        There(
            "SELECT MAX_PRICE || IS_FREE || PRESCRIPTION_TYPE_ID FROM ARTICLE_NZOK WHERE NZOK_CODE = 'CF101'")
            .toString(),
        "6.8000T5");
    EXPECT_GT(RowsOf("ARTICLE_NZOK WHERE IS_ACTIVE = 'T'"), 20); // other medicines stay on the list
    EXPECT_TRUE(Apply(ukOldDrugs, "old.ndu", QStringList(Drugs).replaceInStrings("01.03.2031", "28.02.2031"))
                    .contains("стара актуализация"));
    Apply(ukOldDrugDisease, "old.idl", {"01.03.2031", "CF101\tI10"});
    Apply(ukOldDiseases, "old.niu", {"01.03.2031", "I10\tХипертония"});
    Apply(ukOldSuppliers, "01032031.ddu", {"1\tТърговец\tSA"});
    EXPECT_EQ(std::tuple(RowsOf("DRUG_DISEASE"), RowsOf("DISEASE WHERE IS_ACTIVE = 'T'"),
                         RowsOf("SUPPLIER WHERE NAME = 'Търговец'")),
              std::tuple(1, 1, 1));
}

TEST_F(FundLists, CanBeTakenFromAFileThatTheUserChooses)
{
    Answers.Click("No"); // wants no backup
    Answers.Choose({Written("practices.dpu", {"x"})});
    EXPECT_REFUSAL(ActualisePractices(),
                   "Файлът practices.dpu е в стар формат"); // only the fund's decoder can read it
    Answers.Click("No");
    Answers.Choose({Written("MkbPharm-01-03-2031.niu", {"I10|Хипертония|1"})});
    Answers.Click("OK");
    ActualiseDiseases();
    EXPECT_EQ(Answers.Last(), "Актуализацията приключи успешно! Актуализирани са 1 записа.");
    Answers.Click("No");
    Answers.Choose({});
    ActualiseDiseases();
}

TEST_F(FundLists, AreCorrectedOnlyByWhatTheMakersServerVouchesFor)
{
    const QString Fix =
        Written("tavorin.fix",
                {"/* <nzok_update_date>01.03.2031</nzok_update_date><FIX_INDEX>2</FIX_INDEX>",
                 "<comment>Поправка</comment>",
                 "<tvn_command><max_version>0.0.0.1</max_version>"
                 "<sql_cmd>DELETE FROM DRUG_DISEASE;</sql_cmd></tvn_command> */",
                 "UPDATE DISEASE SET NAME = NAME || ' (поправена)' WHERE MKB = 'I10';", "COMMIT WORK;"});
    const QString Name = There("SELECT NAME FROM DISEASE WHERE MKB = 'I10'").toString();
    QByteArray Digest = "0000";
    QCoreApplication::setApplicationVersion("1.2.3.4");
    THTTPServer Server([&](const THTTPRequest& Request, QTcpSocket& Socket) {
        Socket.write(
            THTTPServer::Reply(Request.Path.endsWith("/nzok_updates/tavorin.fix.sha256") ? Digest : ""));
    });
    GetChainHttpFolderURL.Write(Server.Address());
    EXPECT_REFUSAL(ApplyFundList(ukFix, Fix), "Добавката tavorin.fix не е приложена");
    EXPECT_EQ(RowsOf("NZOK_UPDATE_FIX"), 0);
    Digest = QCryptographicHash::hash(ReadFile(Fix), QCryptographicHash::Sha256).toHex();
    ApplyFundList(ukFix, Fix);
    ApplyFundList(ukFix, Fix); // another workstation takes the same fix
    EXPECT_EQ(There("SELECT NAME FROM DISEASE WHERE MKB = 'I10'").toString(), Name + " (поправена)");
    EXPECT_GT(RowsOf("DRUG_DISEASE"), 0); // the fix would delete these only for older programs
    EXPECT_EQ(RowsOf("NZOK_UPDATE_FIX WHERE FIX_INDEX = 2 AND UPDATE_DATE = '2031-03-01'"), 1);
}
