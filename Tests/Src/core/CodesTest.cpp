#include "Src/core/codes/CodeChecks.h"
#include "Src/core/codes/Identifiers.h"
#include "Tests/Support/Pharmacy.h"

TEST(Codes, AreToldByTheirForm)
{
    const struct {
        bool (*IsValid)(const QString&);
        QStringList Good, Bad;
    } Kinds[] = {
        {IsValidIBAN,
         {"BG80BNBG96611020345678"},
         {"bg80BNBG96611020345678", "BG8ABNBG96611020345678", "BG80BNBG9661102034567",
          "BG80BNBG96611020345678\n"}},
        {IsValidDoctorUIN, {"0400001234"}, {"040000123", "BG0400001234", "04000O1234"}},
        {IsValidDispenserUIN, {"0400001234", "BG0400001234"}, {"bg0400001234", "BG04000012"}},
        {IsValidBarcode,
         {"123456", "-12345", QString(20, '7')},
         {"12345", QString(21, '7'), "      ", "12345A"}},
        {IsInternalEAN13, {"2800000000011"}, {"3800000000011", "280000000001"}},
        {IsValidNZOKCode, {"AF123"}, {"A1123", "AF12", "AF12X"}},
        {IsValidStickerCode, {"LA", "02"}, {"00", "01", "ЛА", "LAB"}},
    };
    for (const auto& Kind : Kinds) {
        for (const QString& Text : Kind.Good)
            EXPECT_TRUE(Kind.IsValid(Text)) << qPrintable(Text);
        for (const QString& Text : Kind.Bad)
            EXPECT_FALSE(Kind.IsValid(Text)) << qPrintable(Text);
    }
}

TEST(Codes, TypedInCyrillicComeOutLatin)
{
    QString Latin;
    for (const QChar Char : QString("ЖЯЪвх7-FЧЫ"))
        Latin += TransliterateCyrillicChar(Char);
    EXPECT_EQ(Latin, "VQYwh7-F" + QString(2, QChar()));
    EXPECT_EQ(TransliterateCyrillicCode("ЦФ110 е78.0", TKeyboardLayout::Phonetic), "CF110 e78.0");
    EXPECT_EQ(TransliterateCyrillicCode("ЪО110 е78л0 ,21.1 I10", TKeyboardLayout::BDS),
              "CF110 e78.0 q21.1 I10");

    const auto IsKnown = [](const QString& Code) {
        return Code == "CF110" || Code == "I10" || Code == "S10";
    };
    for (const auto& [Typed, Code] : {std::pair{"ъо110", "CF110"},
                                      {"ЦФ110", "CF110"},
                                      {"И10", "I10"},
                                      {"С10", "I10"},
                                      {"С11", "I11"},
                                      {"ФЭ101", "BV101"}})
        EXPECT_EQ(ReadTypedCode(Typed, IsKnown, TKeyboardLayout::BDS), Code) << Typed;
}

TEST(Codes, CarryTheBirthdayThroughThreeCenturies)
{
    const std::pair<QDate, QString> Days[] = {
        {{1985, 3, 15}, "850315"}, {{2000, 1, 1}, "004101"}, {{1899, 7, 2}, "992702"}};
    for (const auto& [Born, Prefix] : Days) {
        EXPECT_EQ(GetEGNDatePrefix(Born), Prefix);
        EXPECT_EQ(GetBirthDateFromEGN(Prefix + "0000"), Born);
    }
    for (const char* Bad : {"8515150000", "8502310000", "85031", "85+315"})
        EXPECT_EQ(GetBirthDateFromEGN(Bad), UnknownBirthDate) << Bad;
}

using PatientNumbers = TPharmacyTest;

TEST_F(PatientNumbers, AreTheFirstThatNobodyElseHas)
{
    const int First = GetQueryValue("SELECT MIN(ID) FROM PATIENT").toInt(),
              Last = GetMaxValue("ID", "PATIENT");
    Change("UPDATE PATIENT SET EGN = '8503150000' WHERE ID = :ID", {{"ID", First}});
    EXPECT_EQ(GenerateUniquePatientEGN(Last, {1985, 3, 15}), "8503150001");
    EXPECT_EQ(GenerateUniquePatientEGN(First, {1985, 3, 15}), "8503150000");
}
